/*
 * Brings the game up to date before it starts: it fetches the manifest, downloads what is due and
 * emits `completato` when nothing is left to do. An update of the app comes first, then one of the
 * code, then the data. `list_entries` sets `_mode` and `_entries`, on which the later steps rest;
 * `download` starts the transfer, `update` follows it frame by frame, and `finish` or `fail`
 * decides by the mode how to go on. Where the player has to decide, `offer` stores the next step
 * for the main button.
 */
#include "src/UI/Intro/pacchetti_ui.h"

#include <algorithm>

#include "engine/core/tree.h"
#include "engine/net/http.h"
#include "engine/platform/platform.h"
#include "src/Services/locale.h"
#include "src/UI/Intro/intro_style.h"

using namespace IntroStyle;

namespace {

constexpr i64 KB = 1 << 10, MB = 1 << 20, GB = 1 << 30;
constexpr size_t MOST_PACKAGES = 1000;   // to download; each has a line on the screen
constexpr i64 MARGINE_SPAZIO = 64 * MB;  // stays free on the disk

// KB are whole and rounded down: 1536 bytes give "1 KB", 1000 give "0 KB".
std::string size_text(i64 bytes) {
    if (bytes >= GB) return fill_text("%.2f GB", double(bytes) / GB);
    if (bytes >= MB) return fill_text("%.1f MB", double(bytes) / MB);
    return fill_text("%d KB", bytes / KB);
}

// 3725 seconds give "1h 02m", 125 give "2:05".
std::string time_text(i64 seconds) {
    if (seconds >= 3600) return fill_text("%dh %02dm", seconds / 3600, seconds / 60 % 60);
    return fill_text("%d:%02d", seconds / 60, seconds % 60);
}

// "mappe" is looked up as PCK_NAME_MAPPE. Only a to z are raised, so other bytes stay as they are.
// Without a translation the package's plain name is shown.
std::string name_of(const std::string& nome) {
    std::string key = "PCK_NAME_" + nome;
    std::ranges::transform(key, key.begin(), [](char c) { return c >= 'a' && c <= 'z' ? char(c - 'a' + 'A') : c; });
    const std::string known = translated(key);
    return known == key ? nome : known;
}

// Both points lie on the middle line, and the negative margins open it by half the height on
// either side, so the bar stays centred in a higher row.
progress_bar bar(float height) {
    return {
        .place = stretched({0, 0.5f}, {1, 0.5f}, {0, -height / 2, 0, -height / 2}),
        .min_size = {220, height},
        .share = 1,
        .most = 1,
        .percentage = true,
        .under = stile_9("ambra/gauge_166x15.png", 4, 3),
        .fill = BoxStyle{.fill = C_GOLD_DIM},
    };
}

// The whole counts as at least 1, so an entry of size 0 gives 0 instead of a division by zero.
float part(i64 done, i64 whole) { return float(double(done) / double(std::max(whole, i64(1)))); }

}  // namespace

// Either the caller or the command line can do away with the questions; downloads and the app's
// update then start without a press.
PacchettiUI::PacchettiUI(Pacchetti& packages, bool without_questions)
    : Control(control{.name = "PacchettiUI"}),
      automatico(without_questions || platform.has_argument("--pacchetti-auto")),
      _packages(packages) {
    build();
}

void PacchettiUI::build() {
    // It grows upwards, so that the button stays where it is and the game's name in the picture free.
    constexpr Place BELOW_THE_NAME = {.parent_point = {0.5f, 0.95f}, .own_point = {0.5f, 1}};
    add(sfondo("login_bg.jpg"));
    add(velo(Edge::bottom, 0.6f, 0.7f));
    const auto line = [](float size, Color color) {
        return etichetta({
            .min_size = {0, size * 1.5f},
            .font_size = size,
            .color = color,
            .align = Align::centre,
            .wrap = true,
        });
    };
    // The page button reads `_entries.front()`, so it may be visible only while the app's entry is
    // listed. `offer` and `offer_app` see to that.
    add(panel{.place = BELOW_THE_NAME, .min_size = {720, 0}, .style = stile_pannello()}(column{.gap = 8}(
        _title = titolo({.text = translated("PCK_TITLE"), .font_size = 24}),
        riga(),
        _info = line(18, C_TEXT),
        _list = scroll{}(_rows = grid{.columns = 3, .gap = 14, .row_gap = 4}),
        _total = bar(26),
        _speed_line = line(16, C_TEXT_DIM),
        _status = line(19, C_GOLD),
        row{.place = centred, .gap = 14}(
            _main = bottone(
                "connetti",
                {
                    .name = "MainButton",
                    .min_size = {280, TOCCO},
                    .visible = false,
                    .font_size = 22,
                    .pressed = {this, &PacchettiUI::press_main},
                }
            ),
            _page = bottone(
                "esci",
                {
                    .name = "PageButton",
                    .min_size = {280, TOCCO},
                    .visible = false,
                    .text = translated("PCK_APK_SITE"),
                    .font_size = 20,
                    .pressed = {this, [this] { platform.open_address(Pacchetti::pagina_apk(_entries.front())); }},
                }
            )
        )
    )));
    _total->visible = false;
}

void PacchettiUI::entered() { check(); }

// ---- What is new ----

Task PacchettiUI::ask_server() {
    constexpr double PATIENCE_S = 20;
    say(translated("PCK_CHECKING"));
    _info->text = "";
    const std::string address = _packages.url_base() + "pacchetti.json";
    // Stands for the address that isn't asked: it then takes the same way as a failed call.
    HttpAnswer answer = {.result = HttpResult::bad_address};
    // Everything that is downloaded rests on this answer, so it has to come from whom it should.
    if (address.starts_with("https://")) {
        log_line("[Pacchetti] manifest %s", address);
        const HttpRequest request = {
            .url = encoded_url(address),
            .headers = {"Cache-Control: no-cache"},
            .limits = {.whole = PATIENCE_S},
        };
        answer = co_await http_call(request);
    } else {
        log_warning("[Pacchetti] %s isn't asked: its address must begin with https://", address);
    }
    // Anything but a complete answer with status 200 counts as no manifest at all.
    _manifest = answer.complete() && answer.status == 200 ? parse_json(answer.body).value : Json();
    const Json packs = _manifest["pacchetti"];
    // The list of packages may be absent, but if there is something in its place, it has to be a
    // list.
    if (_manifest.is_object() && (packs.is_null() || packs.is_list())) {
        // Saved only after the check above, because `go_on_offline` relies on this copy; an error
        // page mustn't replace it.
        Pacchetti::salva_manifest_locale(_manifest);
        _packages.pulisci_parziali(_manifest);
        check_manifest();
    } else {
        const int outcome = int(answer.result);
        log_line("[Pacchetti] manifest non raggiungibile (risultato %d, HTTP %d)", outcome, answer.status);
        go_on_offline();
    }
}

// Without the server the game may go on only if the last saved manifest has nothing left to load.
void PacchettiUI::go_on_offline() {
    _manifest = Pacchetti::manifest_locale();
    const std::vector<PackageEntry> due = _packages.da_scaricare(_manifest);
    // The size is asked first because an empty manifest has nothing missing either and would pass
    // for a complete one.
    if (_manifest.size() > 0 && missing(due) == 0) {
        // Packages that are due with all their bytes here still have to be checked and installed,
        // which `check_data` starts without a question.
        if (!due.empty()) return check_data();
        say(translated("PCK_OFFLINE"));
        return complete_in(1.5);
    }
    complain(translated("PCK_ERR_NET"));
    offer("PCK_RETRY", &PacchettiUI::check);
}

// Only one kind is handled at a time. New code ends in a restart, so the data are looked at only
// if there is none or if loading it fails.
void PacchettiUI::check_manifest() {
    if (const auto entry = _packages.apk_da_aggiornare(_manifest)) return offer_app(*entry);
    const auto entry = _packages.codice_da_scaricare(_manifest);
    if (!entry) return check_data();
    const std::string version = entry->offer.get("versione", "?");
    log_line("[Pacchetti] codice nuovo: %s (in uso %s)", version, _packages.versione_codice());
    list_entries(code, {*entry});
    // `list_entries` has just written sizes and space there; code is loaded without asking, so
    // they go again.
    _info->text = "";
    download();
}

void PacchettiUI::check_data() {
    const std::vector<PackageEntry> due = _packages.da_scaricare(_manifest);
    log_line("[Pacchetti] da scaricare: %d su %d", due.size(), _manifest["pacchetti"].size());
    if (due.empty()) return completato.emit();
    // Each entry becomes three controls in the grid, so a list beyond the limit is refused instead
    // of shown.
    if (due.size() > MOST_PACKAGES) {
        complain(translated("PCK_ERR_LIST", due.size()));
        return offer("PCK_RETRY", &PacchettiUI::check);
    }
    list_entries(data, due);
    // `missing` is 0 when the partial files already have their full size.
    if (automatico || missing(due) == 0) return download();  // what is here only has to be checked
    say("");
    offer("PCK_START", &PacchettiUI::download);
}

void PacchettiUI::offer_app(const PackageEntry& entry) {
    const std::string lowest = entry.offer.get("minimo", "?");
    log_line("[Pacchetti] APK da aggiornare: installato %s, minimo %s", _packages.versione_apk(), lowest);
    // Without a size the app can't be loaded from here, and only the button for its page remains.
    const bool loadable = entry.dimensione > 0;
    const i64 size = entry.offer.get("dimensione", i64(0));
    list_entries(app, {entry});
    _list->visible = loadable;
    // The texts come after `list_entries`, which would overwrite `_info`.
    _title->text = translated("PCK_APK_TITLE");
    _info->text = translated("PCK_APK_INTRO", entry.nome_app, size > 0 ? size_text(size) : "?");
    say("");
    // `offer` sets this too, but isn't reached when the app can't be loaded.
    _page->visible = !Pacchetti::pagina_apk(_entries.front()).empty();
    if (!loadable) return;  // the player has to get it from its page
    if (Pacchetti::file_apk(entry).empty()) offer("PCK_APK_UPDATE", &PacchettiUI::download);
    else offer("PCK_APK_INSTALL", &PacchettiUI::install_app);
    // Both ways above have called `offer`, so `_action` is set when the button is pressed on the
    // player's behalf.
    if (automatico) press_main();
}

// Replaces the list and its rows. `_bars[i]` belongs to `_entries[i]`, and `update` uses the
// download's `indice` for both, so their order mustn't change while it runs.
void PacchettiUI::list_entries(Mode mode, std::vector<PackageEntry> entries) {
    constexpr float ROW = 30, PART_OF_SCREEN = 0.29f;  // so that the board fits with all its lines
    _mode = mode;
    _entries = std::move(entries);
    for (Node* old : _rows->children()) old->free();
    // The bars belong to the rows that were just freed.
    _bars.clear();
    for (const PackageEntry& entry : _entries) {
        _rows->add(etichetta({.min_size = {0, ROW}, .text = name_of(entry.nome), .font_size = 18, .color = C_TEXT}));
        _bars.push_back(_rows->add(bar(20)));
        // What an earlier run has left behind shows from the start.
        _bars.back()->value = part(_packages.byte_parziali(entry), entry.dimensione);
        _rows->add(etichetta({
            .text = size_text(entry.dimensione),
            .font_size = 16,
            .color = C_TEXT_DIM,
            .align = Align::right,
        }));
    }
    // A row takes 34 with its gap. On a screen 720 high the limit is about 209: six rows need 204
    // and fit, seven need 238 and scroll.
    _list->min_size = Vec2(0, std::min(float(_entries.size()) * (ROW + 4), screen.size.y * PART_OF_SCREEN));
    // `total()` and `space_line()` read `_entries`, so this has to follow its replacement.
    _info->text = translated("PCK_INTRO", size_text(total())) + "\n" + space_line();
}

// ---- Downloading it ----

void PacchettiUI::download() {
    // What an interrupted run has installed needn't come again.
    if (_mode == data) list_entries(data, _packages.da_scaricare(_manifest));
    // The renewed list may turn out empty, and then the work is already done.
    if (_entries.empty()) return finish();
    const i64 coming = missing(_entries), needed = coming + MARGINE_SPAZIO, free = Pacchetti::spazio_libero();
    // A negative `free` means that the space is unknown, and the download is tried. Nothing
    // missing needs no room either. With 100 MB to come and 120 MB free, 164 MB are needed and 44
    // MB are reported as lacking.
    if (coming > 0 && free >= 0 && needed > free) {
        complain(translated("PCK_NO_SPACE", size_text(needed - free)));
        // New code can wait, so a full disk doesn't keep the player from the data.
        if (_mode == code) check_data();
        else offer("PCK_RETRY", &PacchettiUI::download);
        return;
    }
    _page->visible = false;
    _total->visible = true;
    // Zero makes `show_speed` begin a new measurement instead of counting the time since the last
    // download.
    _sampled_at = 0, _speed = 0;
    say("");
    _downloading = true;
    _packages.avvia(_entries);
}

void PacchettiUI::update(double) {
    if (!_downloading) return;
    const DownloadProgress now = _packages.stato();
    const bool loading = now.fase == DownloadProgress::SCARICA, checking = now.fase == DownloadProgress::VERIFICA;
    // Entries before the current one are full. The current one moves only while it loads and keeps
    // its value during the check.
    for (size_t i = 0; i < _bars.size(); ++i) {
        if (int(i) < now.indice || now.fase == DownloadProgress::FINITO) _bars[i]->value = 1;
        else if (int(i) == now.indice && loading) _bars[i]->value = part(now.fatti, now.dim);
    }
    // During the check the current package counts with its full size, so the total doesn't fall
    // back. With 30 MB done before and 4 of 10 MB loaded it is 34 MB, and 40 MB while checking.
    const i64 done = now.scaricati_tot + (loading ? now.fatti : checking ? now.dim : 0);
    if (now.fase != DownloadProgress::ERRORE) _total->value = part(done, total());
    if (loading) {
        const std::string name = name_of(now.nome);
        if (_mode == code) say(translated("PCK_CODE_UPDATING", size_text(now.dim)));
        else say(translated("PCK_DOWNLOADING", name, now.indice + 1, _entries.size()));
        show_speed(done);
    }
    if (checking) say(translated("PCK_VERIFYING", name_of(now.nome)));
    // Has to be set before `finish` and `fail`: these can start the next download, for example
    // from failed code to the data, and a later assignment would stop `update` from following it.
    _downloading = loading || checking;
    if (now.fase == DownloadProgress::FINITO) finish();
    if (now.fase == DownloadProgress::ERRORE) fail(now);
}

void PacchettiUI::show_speed(i64 done) {
    constexpr i64 BETWEEN_SAMPLES_MS = 500;
    const i64 now = platform.milliseconds(), passed = now - _sampled_at;
    // A count lower than the last one would give a negative speed, so measuring starts afresh, as
    // it does at the first sample.
    const bool from_here_on = _sampled_at == 0 || done < _sampled_bytes;  // some of it comes once more
    if (!from_here_on && passed < BETWEEN_SAMPLES_MS) return;
    const i64 before = std::exchange(_sampled_bytes, done);
    _sampled_at = now;
    if (from_here_on) return;
    const double rate = double(done - before) * 1000 / double(passed);
    // The first rate is taken as it is, later ones weigh 30%, so that the figure doesn't jump: 2
    // MB/s followed by a measured 4 MB/s gives 2.6 MB/s.
    _speed = _speed <= 0 ? rate : _speed * 0.7 + rate * 0.3;
    std::string line = translated("PCK_SPEED", size_text(i64(_speed)));
    // Also keeps the division below from a speed of zero.
    if (_speed > 1) line += "   " + translated("PCK_ETA", time_text(i64(double(total() - done) / _speed)));
    _speed_line->text = line + "   " + translated("PCK_TOTAL", size_text(done), size_text(total()));
}

// The app goes on to its installation, code to a restart, and only data lead to `completato`.
void PacchettiUI::finish() {
    _packages.concludi();
    _speed_line->text = "";
    if (_mode == app) return install_app();
    if (_mode == code) {
        log_line("[Pacchetti] codice scaricato: riavvio");
        say(translated("PCK_CODE_RESTART"));
        // The pause leaves time to read why the game restarts.
        after(1.2, [] { Pacchetti::riavvia(); });
        return;
    }
    // Set before `completato` is emitted, so its receivers already find it true.
    contenuto_nuovo = true;
    say(translated("PCK_DONE"));
    _total->value = 1;
    log_line("[Pacchetti] download completato");
    complete_in(0.8);
}

void PacchettiUI::fail(const DownloadProgress& progress) {
    log_line("[Pacchetti] errore %s su %s", progress.errore, progress.nome);
    if (_mode == code) {  // the game can be played without it
        _packages.concludi();
        _speed_line->text = "";
        return check_data();
    }
    // A wrong checksum has a message of its own that names the package; other errors are shown by
    // their code.
    if (progress.errore == "sha256") complain(translated("PCK_ERR_HASH", name_of(progress.nome)));
    else complain(translated("PCK_ERR_DOWNLOAD", progress.errore));
    // The retry begins at `download` and not at the manifest; for data, the list is made anew
    // there.
    offer("PCK_RETRY", &PacchettiUI::download);
}

void PacchettiUI::install_app() {
    const std::string file = Pacchetti::file_apk(_entries.front());
    // The file may be gone since it was offered, and then it has to be loaded again.
    if (file.empty()) return offer("PCK_APK_UPDATE", &PacchettiUI::download);
    _total->value = 1;
    say(translated("PCK_APK_READY"));
    if (!Pacchetti::apri_apk(file)) complain(translated("PCK_ERR_DOWNLOAD", "install"));
    // The button is offered even after a successful opening: the player can still turn the
    // installation down and may want to try again.
    offer("PCK_APK_INSTALL", &PacchettiUI::install_app);
}

// ---- Texts and buttons ----

void PacchettiUI::say(const std::string& words) {
    _status->text = words;
    _status->color = C_GOLD;
}

// Unlike `say`, this also clears the line with the speed, which no longer holds after a failure.
void PacchettiUI::complain(const std::string& words) {
    _status->text = words;
    _status->color = C_RED;
    _speed_line->text = "";
}

void PacchettiUI::offer(const std::string& key, Action action) {
    _main->text = translated(key);
    _main->visible = true;
    // The mode is tested first, because after a failed check `_entries` can be empty and has no
    // front.
    _page->visible = _mode == app && !Pacchetti::pagina_apk(_entries.front()).empty();
    _action = action;
}

void PacchettiUI::press_main() {
    // Hidden before the action runs, because the action may offer the next step and show the
    // button again.
    _main->visible = false;
    (this->*_action)();
}

void PacchettiUI::complete_in(double seconds) {
    after(seconds, [this] { completato.emit(); });
}

i64 PacchettiUI::total() const {
    i64 sum = 0;
    for (const PackageEntry& entry : _entries) sum += entry.dimensione;
    return sum;
}

// An entry with more bytes than expected counts as 0 and doesn't lessen the others: 10 of 30 MB
// here and 12 of 10 MB there leave 20 MB missing, not 18.
i64 PacchettiUI::missing(const std::vector<PackageEntry>& entries) const {
    i64 sum = 0;
    for (const PackageEntry& entry : entries)
        sum += std::max(entry.dimensione - _packages.byte_parziali(entry), i64(0));
    return sum;
}

std::string PacchettiUI::space_line() const {
    // A negative value means that the free space couldn't be found out, and a "?" stands for it.
    const i64 free = Pacchetti::spazio_libero();
    return translated("PCK_SPACE", size_text(missing(_entries)), free < 0 ? "?" : size_text(free));
}
