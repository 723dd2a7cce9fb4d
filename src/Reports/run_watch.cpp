/*
 * Other threads put lines, beats, pauses and places into _news under _lock, and the watching
 * thread takes them with take_news() four times a second. Trace writes the lines to the trace log,
 * while Freeze compares the last beat with the clock and keeps the freeze record up to date. Both
 * are locals of watch() and used by its thread alone, so they need no lock. Their disk work is
 * done without holding _lock, so a slow disk doesn't hold up whoever logs or beats.
 */
#include "src/Reports/run_watch.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <optional>
#include <utility>

#include "engine/files/user_data.h"
#include "engine/platform/platform.h"
#include "engine/text/fill.h"
#include "engine/text/utf8.h"
#include "src/Reports/crash_files.h"
#include "src/Reports/log_excerpts.h"
#include "src/Reports/own_work.h"
#include "src/Reports/redaction.h"

namespace {

constexpr double BETWEEN_LOOKS = 0.25;

double in_seconds(i64 milliseconds) { return double(milliseconds) / 1000; }
double rounded(double seconds) { return std::round(seconds * 10) / 10; }

// What an earlier run left, and no report needs any more.
void remove_old_files() {
    // In seconds. What a run left within the last ten minutes stays, as a report may still want
    // it.
    constexpr double OLD = 600;
    for (const std::string& name : user_data.files_in(CrashFiles::FOLDER)) {
        const std::string file = CrashFiles::FOLDER + name;
        const bool ours = name.starts_with("traccia_") || name.starts_with("blocco_");
        if (ours && platform.unix_time() - user_data.changed_at(file) > OLD) user_data.remove(file);
    }
}

}  // namespace

// ---- The trace log ----

class RunWatch::Trace {
public:
    explicit Trace(i64 inizio) : _head(LogExcerpts::trace_head(inizio) + platform.system) { begin(""); }

    bool is_open() const { return _file.is_open(); }
    const std::string& last_line() const { return _last; }

    // Only lines from the log become _last. The watch's own remarks go through the string
    // overload, so "ultima_riga" in a freeze record names what the game said last, not what the
    // guard did.
    void write(const Line& line) { write(_last = line.stamped()); }
    void tell(const std::string& text) { write(fill_text("%.2f %s", in_seconds(platform.milliseconds()), text)); }
    void write(const std::string& line) {
        _file << line << '\n';
        _size += i64(line.size()) + 1;
    }

    void end_look() {
        constexpr i64 LONGEST = 1 << 20;
        _file.flush();
        _file.clear();  // a full disk may have room again
        // Checked once a look, so a file may grow past 1 MiB by the lines of that look. The full
        // one then becomes the older trace, and a new one starts with the same head.
        if (_size <= LONGEST) return;
        _file.close();
        const int process = platform.process_id;
        user_data.rename(LogExcerpts::trace_of(process), LogExcerpts::older_trace_of(process));
        begin(" (continua)");
    }

private:
    void begin(const std::string& more) {
        const std::string path = LogExcerpts::trace_of(platform.process_id);
        // An earlier process may have had the same number; its trace must not run on into this
        // one.
        user_data.remove(path);
        _file = user_data.append(path);
        _size = 0;
        write(_head + more);
        _file.flush();
    }

    const std::string _head;
    std::ofstream _file;
    i64 _size = 0;
    std::string _last;
};

// ---- Standing still ----

class RunWatch::Freeze {
public:
    explicit Freeze(i64 inizio) : _inizio(inizio) {}

    // With a beat at 10000 and now at 12500, the game has stood still for 2500 ms, more than
    // SHORTEST, and the freeze counts from 10000. Looks come every 250 ms, but line and record are
    // renewed at most once a second.
    void look(const News& news, Trace& trace) {
        constexpr i64 SHORTEST = 2000, BETWEEN_RECORDS = 1000;
        const i64 now = platform.milliseconds(), still = now - news.beat;
        if (news.paused || news.beat == 0 || still < SHORTEST) return end(now, news, trace);
        if (!_since) _since = news.beat;
        // The longest of the whole run, never set back, so it also appears in the records of
        // later, shorter freezes.
        _longest = std::max(_longest, still);
        if (_told && now - *_told < BETWEEN_RECORDS) return;
        _told = now;
        trace.tell(fill_text("[guardia] gioco fermo da %.1f s (%s)", in_seconds(still), news.place));
        Json record = record_of(news, true);
        record.set("fermo_s", rounded(in_seconds(still)));
        record.set("ultima_riga", trace.last_line());
        CrashFiles::write(freeze_record_of(platform.process_id), record);
    }

private:
    // Called at every look that finds no freeze, and does nothing unless one was going on. A pause
    // ends a freeze as well. The record is rewritten with "in_corso" false rather than removed, so
    // that a later report still learns of it.
    void end(i64 now, const News& news, Trace& trace) {
        if (!_since) return;
        trace.tell(fill_text("[guardia] gioco ripreso dopo %.1f s (%s)", in_seconds(now - *_since), news.place));
        CrashFiles::write(freeze_record_of(platform.process_id), record_of(news, false));
        _since = _told = {};
    }
    Json record_of(const News& news, bool in_corso) const {
        return {
            {"inizio", _inizio},
            {"in_corso", in_corso},
            {"fermo_max_s", rounded(in_seconds(_longest))},
            {"dove", news.place},
            {"quando", i64(platform.unix_time())},
        };
    }

    const i64 _inizio;
    std::optional<i64> _since;  // the last frame before it stood still
    std::optional<i64> _told;
    i64 _longest = 0;
};

std::string RunWatch::freeze_record_of(int process) {
    return CrashFiles::FOLDER + fill_text("blocco_%d.json", process);
}

// ---- The thread ----

void RunWatch::start(i64 inizio) {
    // The beat comes before the thread, so that a standstill ahead of the first frame is noticed
    // too: a beat of 0 would count as none yet.
    remove_old_files();
    beat();
    _worker.start([this, inizio](const std::stop_token& stop) { watch(stop, inizio); });
}

void RunWatch::stop() { _worker.stop(); }

void RunWatch::watch(const std::stop_token& stop, i64 inizio) {
    const OwnWork own;
    Trace trace(inizio);
    Freeze freeze(inizio);
    const auto write = [&trace](const News& news) {
        for (const Line& line : news.lines) trace.write(line);
        if (news.lost) trace.write(fill_text("[guardia] %d righe perse (troppe in 250 ms)", news.lost));
    };
    while (trace.is_open() && !platform.stopped_within(stop, BETWEEN_LOOKS)) {
        const News news = take_news();
        write(news);
        freeze.look(news, trace);
        trace.end_look();
    }
    if (!trace.is_open()) return;
    // Lines heard since the last look are still written. No end_look() follows, so the rest
    // reaches the file when the stream closes with the trace. A trace without the closing line
    // comes from a run that didn't stop in order.
    write(take_news());
    trace.tell("[guardia] uscita");
}

// ---- What the others tell ----

std::string RunWatch::Line::stamped() const { return fill_text("%.2f %s", in_seconds(at), text); }

void RunWatch::hear(const LogEntry& entry) {
    if (entry.kind == LogEntry::line) return add_line(entry.text);
    add_line(fill_text("%s (%s:%d %s)", line_of(entry), entry.file, entry.row, entry.function));
}

void RunWatch::add_line(std::string text) {
    constexpr size_t LONGEST = 1000, MOST = 4000;
    // For a text of blanks alone, find_last_not_of gives npos, and npos + 1 is 0, which empties
    // it.
    text.resize(text.find_last_not_of(" \t\r\n\v\f") + 1);
    if (text.empty()) return;
    // Redacted before the cut, since a cut through something to be hidden could leave a piece that
    // redacted() doesn't recognise.
    if (text.size() > LONGEST) text = cut_to_length(redacted(text), LONGEST);
    const i64 now = platform.milliseconds();
    const std::lock_guard held(_lock);
    // Bounds what can pile up between two looks: of 4100 lines the first 4000 are kept, and 100
    // are counted as lost.
    if (_news.lines.size() < MOST) _news.lines.push_back({now, std::move(text)});
    else ++_news.lost;
}

void RunWatch::beat() {
    const std::lock_guard held(_lock);
    _news.beat = platform.milliseconds();
}

void RunWatch::set_paused(bool paused) {
    const std::lock_guard held(_lock);
    _news.paused = paused;
    if (!paused) _news.beat = platform.milliseconds();  // the time in the background doesn't count
}

void RunWatch::set_place(const std::string& place) {
    const std::lock_guard held(_lock);
    _news.place = place;
}

// Only reads: the lines stay in _news and still reach the trace. They are copied under the lock
// and put together after it, so that others wait as briefly as possible.
std::string RunWatch::waiting_lines() const {
    std::unique_lock held(_lock);
    const std::vector<Line> lines = _news.lines;
    held.unlock();
    std::string text;
    for (const Line& line : lines) text += line.stamped() + "\n";
    return text;
}

RunWatch::News RunWatch::take_news() {
    const std::lock_guard held(_lock);
    // Moved out first, so that the copy below takes no lines along. Beat, pause and place stay
    // behind, because they hold until somebody changes them; lines and losses belong to one look
    // only.
    std::vector<Line> lines = std::exchange(_news.lines, {});
    News news = _news;
    news.lines = std::move(lines);
    _news.lost = 0;
    return news;
}
