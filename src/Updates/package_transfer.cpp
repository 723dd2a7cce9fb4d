/*
 * Fetches one package into its partial file, either in several stretches at once or over a single
 * connection, and goes on from the bytes that are already there. StretchesTransfer plans the
 * parts, asks for each with a Range request, writes each piece at its own offset, and saves the
 * map of what has come about once a second. Answers come back through take and answered, which
 * move a part on, let it be asked for again or end the transfer by setting _end. Both ways return
 * an empty string for success; "senza_range" tells the caller to use the single connection
 * instead.
 */
#include "src/Updates/package_transfer.h"

#include <algorithm>
#include <optional>

#include "engine/core/log.h"
#include "engine/files/placed_file.h"
#include "engine/net/http.h"
#include "engine/platform/platform.h"
#include "engine/text/trim.h"

namespace {

constexpr const char* WHO_ASKS = "User-Agent: QuenmarWorld-Mobile";
constexpr i64 BETWEEN_NEWS_MS = 50;

std::string word_of(HttpResult result) {
    switch (result) {
        case HttpResult::bad_address: return "url";
        case HttpResult::no_connection:
        case HttpResult::certificate: return "connessione";
        case HttpResult::timeout: return "timeout";
        case HttpResult::not_sent: return "richiesta";
        case HttpResult::no_answer: return "risposta";
        // Also for a call that ended well by itself but brought too few bytes.
        default: return "incompleto";
    }
}

class StretchesTransfer {
public:
    StretchesTransfer(const PackageTransfer& order, int connections)
        : _order(order), _connections(connections), _usable(connections) {}

    std::string run() {
        if (!_file.is_open()) return "scrittura";
        // Without the map, a later start would take the gaps in the file for bytes that have come.
        if (!save()) return "scrittura";
        tell();
        while (!_end && present() < _order.entry.dimensione) go_on();
        // Saved also after a failure or a stop, so that the next start knows of the bytes since
        // the last regular save.
        save();
        tell();
        return _end.value_or("");
    }

private:
    struct Part : Stretch {
        bool served = false;
        int failures = 0;        // since the last byte came
        i64 not_before = 0;      // in milliseconds
        std::string asked = {};  // the Content-Range that the answer has to have
    };

    std::vector<Part> planned() const {
        std::vector<Part> parts;
        for (const Stretch& stretch : _order.partial.plan(_connections)) parts.push_back({stretch});
        return parts;
    }

    // One round: hand waiting parts to free connections, let the calls work, then save and tell if
    // it is time. A part is waiting if it lacks bytes, has no call and its pause is over.
    void go_on() {
        if (_order.stop.stop_requested()) return end("annullato");
        const i64 now = platform.milliseconds();
        for (Part& part : _parts) {
            if (int(_calls.running()) >= _usable) break;
            if (part.missing() > 0 && !part.served && now >= part.not_before) ask_for(part);
        }
        // Each 503 or 429 has taken one connection away; with none left, nothing could ever finish
        // the file.
        if (_usable == 0) return end("HTTP 503");
        _calls.run();
        constexpr i64 SALVA_TRATTI_MS = 1000;
        if (now - _saved_at >= SALVA_TRATTI_MS) save();
        if (now - _told_at >= BETWEEN_NEWS_MS) tell();
    }

    void ask_for(Part& part) {
        const i64 last = part.end - 1;
        part.served = true;
        // Kept as text because part.next() moves with each piece. A part from 1000 up to 5000 of a
        // file of 20000 asks for bytes=1000-4999 and expects "bytes 1000-4999/20000".
        part.asked = fill_text("bytes %d-%d/%d", part.next(), last, _order.entry.dimensione);
        _calls.start(
            {
                .url = _order.address,
                .headers = {WHO_ASKS, fill_text("Range: bytes=%d-%d", part.next(), last)},
                .receive =
                    [this, &part](const HttpAnswer& answer, BytesView piece) {
                        return as_asked(part, answer) && take(part, piece);
                    },
            },
            [this, &part](const HttpAnswer& answer) { answered(part, answer); }
        );
    }

    // Tested before a piece is written: bytes of another range would land at the wrong offset and
    // spoil the file.
    static bool as_asked(const Part& part, const HttpAnswer& answer) {
        return answer.status == 206 && trimmed(answer.header("Content-Range")) == part.asked;
    }

    bool take(Part& part, BytesView piece) {
        // Bytes beyond the part's end are dropped, as they belong to the next part. With 500
        // missing and a piece of 700, 500 are written and false ends the call.
        const size_t wanted = std::min(piece.size(), size_t(part.missing()));
        if (!_file.write(part.next(), piece.first(wanted))) {
            end("scrittura");
            return false;
        }
        // Counted only after the write has succeeded, so the map doesn't claim bytes that were
        // never written.
        part.received += i64(wanted);
        _received += i64(wanted);
        part.failures = 0;
        return wanted == piece.size();
    }

    void answered(Part& part, const HttpAnswer& answer) {
        part.served = false;
        // A part that is whole is done however its call ended, also if take broke it off because
        // of surplus bytes.
        if (_end || _order.stop.stop_requested() || part.missing() == 0) return;
        if (answer.status == 0) return failed(part, word_of(answer.result));
        if (answer.status == 503 || answer.status == 429) {
            log_line("[Pacchetti] HTTP %d su una connessione: si continua con le altre", answer.status);
            // The part itself isn't charged with a failure and has no pause; it is asked for again
            // when one of the remaining connections is free.
            --_usable;
        } else if (answer.status == 200) {
            // A 200 means the whole file instead of the range, so stretches are no use with this
            // server.
            end("senza_range");
        } else if (answer.status != 206) {
            end(fill_text("HTTP %d", answer.status));
        } else if (!as_asked(part, answer)) {
            log_line("[Pacchetti] Content-Range inatteso (chiesto %s)", part.asked);
            end("senza_range");
        } else {
            failed(part, word_of(answer.result));
        }
    }

    void failed(Part& part, const std::string& reason) {
        constexpr int TENTATIVI_TRATTO = 3;
        const auto number = &part - _parts.data();
        log_line("[Pacchetti] tratto %d: %s (%d/%d)", number, reason, ++part.failures, TENTATIVI_TRATTO);
        // The pauses are 2, 4 and 8 seconds and hold up this part alone. The fourth failure
        // without a byte in between ends the whole transfer.
        if (part.failures > TENTATIVI_TRATTO) return end(reason);
        part.not_before = platform.milliseconds() + (i64(1000) << part.failures);
    }

    void end(const std::string& reason) { _end = reason; }

    i64 present() const {
        i64 sum = 0;
        for (const Part& part : _parts) sum += part.received;
        return sum;
    }
    bool save() {
        _saved_at = platform.milliseconds();
        // Copies only the Stretch in each Part; calls, failures and pauses mean nothing to a later
        // start.
        return _order.partial.save({_parts.begin(), _parts.end()});
    }
    void tell() {
        _told_at = platform.milliseconds();
        // The first figure includes bytes from earlier starts, _received only those of this
        // transfer.
        _order.tell({present(), _connections, int(_parts.size()), _received});
    }

    const PackageTransfer& _order;
    const int _connections;
    int _usable;                                  // the server may want fewer
    std::vector<Part> _parts = planned();         // this deletes a file that doesn't fit
    const PlacedFile _file{_order.partial.file};  // and this makes a new one
    i64 _received = 0;
    i64 _saved_at = 0, _told_at = 0;
    std::optional<std::string> _end = {};
    HttpClient _calls{_order.stop};  // the last, so that it goes first
};

}  // namespace

std::string PackageTransfer::in_stretches(int connections) const { return StretchesTransfer(*this, connections).run(); }

std::string PackageTransfer::over_one_connection() const {
    // An earlier transfer in stretches may have left gaps, while this one can only go on from a
    // single offset.
    partial.keep_beginning();
    if (partial.present() > entry.dimensione) partial.remove();
    const i64 before = partial.present(), size = entry.dimensione;
    tell({before});
    // Nothing is left to ask for; a range that starts at the file's end would be refused.
    if (before == size) return "";
    const PlacedFile file(partial.file);
    if (!file.is_open()) return "scrittura";

    i64 done = before, told_at = platform.milliseconds() - BETWEEN_NEWS_MS;  // the first part is news at once
    bool begun = false, written = true;
    // A 206 fits only if a range was asked for.
    const auto fits = [&](int status) { return status == 200 || (status == 206 && before > 0); };
    HttpRequest request = {.url = address, .headers = {WHO_ASKS}};
    if (before > 0) request.headers.push_back(fill_text("Range: bytes=%d-", before));
    request.receive = [&](const HttpAnswer& answer, BytesView piece) {
        if (!fits(answer.status)) return false;
        // The server sends all of it again.
        if (!std::exchange(begun, true) && answer.status == 200) written = file.cut(done = 0);
        if (i64(piece.size()) > size - done) {
            // The surplus is counted but not written, which leaves a mark for the end: with size
            // 100, 90 done and a piece of 20, done becomes 110.
            done += i64(piece.size());
            return false;
        }
        written = written && file.write(done, piece);
        if (!written) return false;
        done += i64(piece.size());
        if (platform.milliseconds() - told_at >= BETWEEN_NEWS_MS) {
            told_at = platform.milliseconds();
            tell({done});
        }
        return true;
    };
    const HttpAnswer answer = HttpClient(stop).fetch(request);
    // Asked first, since a stop also breaks the call off and would otherwise pass for a network
    // error. What has been written stays for the next start.
    if (stop.stop_requested()) return "annullato";
    if (!written) return "scrittura";
    if (answer.status && !fits(answer.status)) return fill_text("HTTP %d", answer.status);
    tell({std::min(done, size)});
    if (done == size) return "";
    if (done > size) partial.remove();  // it is another file
    // A timeout keeps its own word even if part of the answer came; other short answers are told
    // with their byte counts.
    if (answer.status == 0 || answer.result == HttpResult::timeout) return word_of(answer.result);
    return fill_text("incompleto %d/%d", done, size);
}
