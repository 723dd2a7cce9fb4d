/*
 * Plays live tests one after the other in the same client, round after round, and ends the program
 * with 0 if all went well or 1 if not. play is the loop: play_chapter runs a LiveProtocolTest
 * under the chapter's own options, then tell_chapter sums it up. Meanwhile the log watch counts
 * faults and frame_drawn gathers times; tell_chapter empties both, so they belong to one chapter
 * at a time. At the end growth compares the first kept sizes with the last.
 */
#include "src/LiveTest/long_play.h"

#include "engine/application.h"
#include "engine/files/read_file.h"
#include "engine/platform/heap.h"
#include "engine/platform/platform.h"
#include "src/Client/Play/auto_caccia.h"
#include "src/Client/made_windows.h"
#include "src/LiveTest/live_protocol_test.h"
#include "src/Reports/machine_state.h"
#include "src/UI/Events/auto_hunt_ui.h"
#include "src/UI/Kit/catena_esc.h"
#include "src/World/world_manager.h"

namespace {

constexpr double LONG = 50;      // milliseconds
constexpr double SETTLED = 600;  // seconds

// A file that can't be read gives no chapters, and play then ends at once with FAIL. The chapter
// ["seconds=60", "esc"] becomes "--live-test-seconds=60" and "--live-test-esc".
std::vector<std::vector<std::string>> chapters_in(const std::string& path) {
    const Json content = parse_json(as_text(read_file(path).value_or(Bytes()))).value;
    std::vector<std::vector<std::string>> chapters;
    for (const Json& chapter : content.items())
        for (chapters.emplace_back(); const Json& option : chapter.items())
            chapters.back().push_back("--live-test-" + option.as(""));
    return chapters;
}

}  // namespace

void LongPlay::entered() {
    const std::string file = live_test_option("--live-test-programma=").value_or("");
    const double minutes = Json(live_test_option("--live-test-minuti=").value_or("")).as(60.0);
    const auto chapters = chapters_in(file);
    // The watch has to stand before play begins, or errors of the first chapter would be missed.
    _watch = watch_log([this](const LogEntry& entry) {
        const bool failed = entry.text.starts_with("[LIVETEST ") && entry.text.find("FAIL") != entry.text.npos;
        // Every kind but plain lines and warnings counts as an error. An entry that is both this
        // and a FAIL line counts once.
        const bool broke = entry.kind != LogEntry::line && entry.kind != LogEntry::warning;
        if (failed || broke) ++_faults;
    });
    tree().frame_drawn.connect(this, &LongPlay::frame_drawn);
    log("%d capitoli per %.0f minuti", chapters.size(), minutes);
    play(chapters, minutes * 60);
}

// The chapters come by value because the coroutine outlives the list in entered. The time is
// looked at only between chapters: one that has begun is played out, so the whole may last longer
// than asked.
Task LongPlay::play(std::vector<Options> chapters, double seconds) {
    for (int round = 1; !chapters.empty() && clock() < seconds; ++round)
        for (size_t chapter = 0; chapter < chapters.size() && clock() < seconds; ++chapter) {
            co_await play_chapter(chapters[chapter]);
            tell_chapter(chapter, round);
        }
    bool grows = false;
    // Has to come before passed, since this call is what sets grows.
    const std::string grown = growth(grows);
    const bool passed = !chapters.empty() && _all_faults == 0 && !grows;
    log("%s dopo %.0f minuti: errori=%d %s", passed ? "PASS" : "FAIL", clock() / 60, _all_faults, grown);
    platform.quit(passed ? 0 : 1);
}

Task LongPlay::play_chapter(Options options) {
    constexpr double LONGEST = 420;
    log("INIZIO %s", Json(options).to_text());
    // Kept to be put back after the chapter, or its options would hold for all that follow.
    const Options own = platform.arguments;
    platform.arguments.insert(platform.arguments.end(), options.begin(), options.end());
    // Read only after the chapter's options are in place, as its own seconds are among them.
    const double length = Json(live_test_option("--live-test-seconds=").value_or("")).as(LONGEST);
    _chapter_over = false;
    const Ref<LiveProtocolTest> run = add<LiveProtocolTest>(gc);
    // Counted from here, entry into the world included, whereas the test counts from its arrival.
    // With seconds=60 the run is therefore still going when this wait ends, and the second wait
    // covers the rest.
    co_await within(length, [this] { return _chapter_over; });
    // A scenario that has taken over may go on for good. All others have that time from their arrival on.
    if (run && !run->_done) co_await within(LONGEST, [this] { return _chapter_over; });
    if (run && !run->_done) log("FAIL non finito");
    if (run) run->free();
    platform.arguments = own;
    tidy_up();
    // tell_chapter runs only after this pause, so these 2 seconds of frames still count for the
    // chapter.
    co_await pause(2);
}

// As the player would, so that the next chapter finds all as it would in a game of its own.
void LongPlay::tidy_up() {
    if (gc.auto_caccia && gc.auto_caccia->attiva) window(gc, gc.auto_hunt_ui).autohunt_toggled.emit(false);
    auto* escape = gc.child<CatenaEsc>();
    // At most as many presses as there were windows at the start, so one that refuses to close
    // can't hold the loop for ever. The list is asked again each time because one press may close
    // several.
    for (size_t left = escape->finestre_aperte().size(); left > 0; --left)
        if (!escape->finestre_aperte().empty()) escape->premi_esc();  // one more would open the menu
}

// ---- Figures ----

// What the processor did for the game counts: how long a picture takes, is a matter of the graphics card.
void LongPlay::frame_drawn() {
    const double game = last_frame.game * 1000;
    const WorldMark world = world_mark();
    ++_frames.count;
    _frames.length += last_frame.length * 1000;
    _frames.game += game;
    _frames.most = std::max(_frames.most, game);
    if (game > LONG) {
        ++_frames.long_ones;
        // Nodes before and after, a changed world and a new picture are told along with the time,
        // as they hint at what made the frame long.
        constexpr auto TOLD = "LUNGO gioco %.0f ms disegno %.0f totale %.0f: nodi %d->%d mondo_nuovo=%s foto=%s";
        log(TOLD,
            game,
            last_frame.drawing * 1000,
            last_frame.length * 1000,
            _before.nodes,
            Node::count(),
            world != _before.world,
            pictures_taken != _before.pictures);
    }
    // Last of all, so that the comparisons above still see the state after the previous frame.
    _before = {Node::count(), pictures_taken, world};
}

void LongPlay::tell_chapter(size_t chapter, int round) {
    const Frames frames = std::exchange(_frames, {});
    const int faults = _faults.exchange(0);
    _all_faults += faults;
    give_up_returned_memory();  // what nobody uses any more hasn't grown
    const Json memory = MachineState::memoria();
    const double taken = double(taken_memory()) / (1 << 20);
    // The first round and the first 600 seconds leave no sizes, so what is loaded once isn't taken
    // for growth.
    if (round > 1 && clock() > SETTLED) {  // windows and their pictures stay once they have been opened
        const Size size = {taken, double(Node::count())};
        // try_emplace stores the pair only the first time; the second half is overwritten each
        // time. Sizes of 500, 510 and 520 MiB leave 500 and 520.
        _sizes.try_emplace(chapter, size, size).first->second.second = size;
    }
    const double count = std::max(1, frames.count);
    log("FINE %d.%d errori=%d t=%.0fs presa=%.0fMB statica=%sMB texture=%sMB processo=%sMB nodi=%s oggetti=%s "
        "fotogrammi=%d totale_medio=%.0f gioco_medio=%.1f gioco_massimo=%.0f lunghi=%d",
        round,
        chapter + 1,
        faults,
        clock(),
        taken,
        memory["statica_mb"].to_text(),
        memory["texture_mb"].to_text(),
        memory["processo_mb"].to_text(),
        memory["nodi"].to_text(),
        memory["oggetti"].to_text(),
        frames.count,
        frames.length / count,
        frames.game / count,
        frames.most,
        frames.long_ones);
}

// All chapters together: whoever happens to be near after one of them doesn't count for much.
std::string LongPlay::growth(bool& grows) const {
    constexpr double BY_CHANCE = 1.03;
    Size first, last;
    for (const auto& [chapter, sizes] : _sizes) {
        first.memory += sizes.first.memory, first.nodes += sizes.first.nodes;
        last.memory += sizes.second.memory, last.nodes += sizes.second.nodes;
    }
    // Up to 3 percent more is let pass: from 1000 MiB, 1020 is no growth and 1040 is. If no sizes
    // were kept, zero is compared with zero and nothing has grown, so a short run is judged by its
    // faults alone.
    grows = last.memory > first.memory * BY_CHANCE || last.nodes > first.nodes * BY_CHANCE;
    const double chapters = double(std::max<size_t>(1, _sizes.size()));
    constexpr auto TOLD = "dal secondo giro e dal minuto %.0f: presa %.0f->%.0f MB nodi %.0f->%.0f";
    return fill_text(
        TOLD,
        SETTLED / 60,
        first.memory / chapters,
        last.memory / chapters,
        first.nodes / chapters,
        last.nodes / chapters
    );
}

template MadeScenario made<LongPlay>(GameClient& gc);
