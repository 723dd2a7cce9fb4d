// The conversations about guild marks, with a server that says what the test wants.
#include "practice/service/say/guild_marks.h"
#include "src/Guilds/guild_mark_uploader.h"
#include "src/Guilds/mark_download.h"
#include "tests/kit/session_test.h"

namespace {

// Puts both sessions, download and upload, on one game session and gives each its own scripted
// server. Tests let the server speak, move time on with step() or pass(), and then look at what
// was heard, at the atlas and at the reported outcomes.
class MarkSessionTest : public SessionTest {
protected:
    MarkSessionTest() {
        session->_game_server_address = "core.example";
        session->_game_server_port = 14002;
        // Counting shows a second completion as well as a missing one, and the list keeps the
        // order in which uploads ended.
        download.completed.connect(&root, [this] { ++completed; });
        uploader.finito.connect(&root, [this](const std::string& esito) { outcomes.push_back(esito); });
    }
    // The reference is taken before the pointer moves into the session. The server stays where it
    // is in memory, but it now belongs to the session and lives no longer than its socket.
    template <class Session> ScriptedServer& server_of(Session& one) {
        auto scripted = std::make_unique<ScriptedServer>();
        ScriptedServer& made = *scripted;
        one._socket = std::move(scripted);
        return made;
    }
    // Up to the first request.
    void greet(ScriptedServer& core) {
        // The first step lets the session notice its connection. The handshake has to come before
        // the login phase, which is what brings out the first requests; the last step sends them.
        step();
        core.phase(PHASE_HANDSHAKE);
        core.say(GC_HANDSHAKE, zeros<12>);
        core.phase(PHASE_LOGIN);
        step();
    }
    static Image red_mark() {
        Image mark(16, 12);
        for (int i = 0; i < 16 * 12; ++i) mark.set_color(i % 16, i / 16, {1, 0, 0});
        return mark;
    }
    // The first byte of a packet is its header, so an empty packet may not get in here.
    static std::vector<int> headers(const std::vector<Bytes>& packets) {
        std::vector<int> all;
        for (const Bytes& packet : packets) all.push_back(packet[0]);
        return all;
    }

    practice::Guild wolves = {.id = 7, .mark = red_and_blue_swapped(red_mark())};  // the mark lies in block 1
    // The order of these fields matters, as they are initialized from top to bottom: the download
    // needs the atlas, and the two servers need the sessions whose sockets they replace.
    MarkAtlas atlas;
    MarkDownload& download = root.add<MarkDownload>(*session, atlas);
    GuildMarkUploader& uploader = root.add<GuildMarkUploader>(*session);
    ScriptedServer& shelf = server_of(download);
    ScriptedServer& desk = server_of(uploader);
    int completed = 0;
    std::vector<std::string> outcomes;
};

// The way of a good download: log in, ask for the index, then fetch the images that the index
// mentions, one by one, and close.
TEST_F(MarkSessionTest, FetchesTheListAndThenEachPicture) {
    download.start();
    EXPECT_EQ(shelf.calls, std::vector<std::string>{"core.example:14002"});
    greet(shelf);
    const std::vector<Bytes> heard = shelf.heard();
    ASSERT_EQ(headers(heard), (std::vector{100, 104}));
    EXPECT_EQ(heard[0], packet_of(CG_MARK_LOGIN, zeros<8>));

    // Three bytes at a time cut every packet into pieces, even within its length, so the session
    // has to collect them. The passes give it the time.
    shelf.bytes_at_a_time = 3;
    shelf.say(GC_PING);
    // The length counts the whole packet: 1 byte of header, 4 of length and 2 for the number of
    // entries make 7, and three entries of 4 bytes make 12. Guilds 7 and 8 share mark 7. Mark 2560
    // is the first of image 2, at 1280 marks an image, so images 0 and 2 are asked for and 1 is
    // skipped.
    shelf.say(GC_MARK_IDXLIST, u32(7 + 12), u16(3), u16(7), u16(7), u16(9), u16(1280 * 2), u16(8), u16(7));
    pass(4);
    shelf.say(practice::say::mark_blocks({&wolves}, 0));
    pass(4);
    // An image without blocks: 1 + 4 + 1 + 4 = 10 bytes. It must still count as received, or the
    // download would wait for it.
    shelf.say(GC_MARK_BLOCK, u32(10), u8(2), u32(0));  // nothing there
    pass(4);
    const std::vector<Bytes> asked = shelf.heard();
    ASSERT_EQ(headers(asked), (std::vector{254, 101, 101}));
    // The answer to the ping carries the first byte of the sequence table, so the login and the
    // index request before it haven't used one up.
    EXPECT_EQ(asked[0][1], build_settings.sequence_table[0]);
    EXPECT_EQ(asked[1][1], 0);
    EXPECT_EQ(asked[2][1], 2);
    EXPECT_EQ(completed, 1);
    EXPECT_FALSE(download.is_open());
    EXPECT_EQ(atlas.mark_of(7), red_mark());
    EXPECT_EQ(atlas.mark_of(8), red_mark());
    EXPECT_TRUE(atlas.mark_of(9).empty());
}

// Whatever happens, the session must close and name its reason, and the next start() must work on
// the same object.
TEST_F(MarkSessionTest, ADownloadEndsWhateverTheServerDoes) {
    struct Case {
        std::string reason;
        std::function<void()> happens;
    };
    // The limit of 20 seconds holds for the whole download: in the second case a ping each second
    // keeps the line busy and still doesn't extend it. Lengths are refused at both ends, 0 as well
    // as the greatest u32.
    const Case CASES[] = {
        {"timeout", [&] { pass(20.1); }},
        {"timeout",
         [&] {
             for (int i = 0; i < 25; ++i) shelf.say(GC_PING), pass(1);
         }},
        {"stato socket 0", [&] { shelf.hang_up(); }},
        {"header sconosciuto 7", [&] { shelf.say(7); }},
        {"lunghezza impossibile del pacchetto 102", [&] { shelf.say(GC_MARK_IDXLIST, u32(0), zeros<8>); }},
        {"lunghezza impossibile del pacchetto 100", [&] { shelf.say(GC_MARK_BLOCK, ~u32(0), zeros<8>); }},
    };
    for (const Case& one : CASES) {
        // Otherwise the reason of an earlier case could satisfy the check of a later one, as with
        // the two timeouts.
        log.clear();
        download.start();
        greet(shelf);
        EXPECT_TRUE(download.is_open());
        one.happens();
        step();
        EXPECT_FALSE(download.is_open()) << one.reason;
        EXPECT_TRUE(logged("connessione chiusa: " + one.reason)) << testing::PrintToString(log);
    }
    shelf.answers = false;  // it can't even be reached
    download.start();
    pass(20.1);
    EXPECT_FALSE(download.is_open());
    EXPECT_EQ(completed, 0);
}

TEST_F(MarkSessionTest, DamagedBlocksLeaveTheOthersAlone) {
    const Bytes answer = practice::say::mark_blocks({&wolves}, 0);
    // Cuts out the packed pixels alone: 10 bytes of packet head, 1 for the place and 4 for the
    // size come before them.
    const Bytes block(answer.begin() + 15, answer.end());
    const auto in_place = [&](u8 place, const Bytes& packed) { return packet_of(place, u32(packed.size()), packed); };
    // Four blocks of which one is good. An image has places 0 to 79, so 80 lies outside; the next
    // one lacks its last byte; 79 is whole; the last promises far more bytes than follow.
    const Bytes blocks = packet_of(
        in_place(80, block),
        in_place(1, Bytes(block.begin(), block.end() - 1)),
        in_place(79, block),
        u8(0),
        u32(1'000'000)  // more than there is
    );
    download.start();
    greet(shelf);
    // Mark 7 is the eighth in the top row of the image, the last column of block 1. With 32 marks
    // in a row, 1279 - 3 * 32 = 1183 is column 31 of row 36, the same corner of block 79. The
    // pixels made for guild 7 therefore show up for guild 8.
    shelf.say(GC_MARK_IDXLIST, u32(7 + 8), u16(2), u16(7), u16(7), u16(8), u16(1279 - 3 * 32));
    step();
    // The count says 1000 blocks though the packet ends within the fourth, so reading has to stop
    // at the packet's end and not at the count.
    shelf.say(GC_MARK_BLOCK, u32(10 + blocks.size()), u8(0), u32(1000), blocks);
    step();
    EXPECT_EQ(download.blocks(), 1);
    EXPECT_TRUE(atlas.mark_of(7).empty());
    EXPECT_FALSE(atlas.mark_of(8).empty());
    // Damage costs the block and not the download, which still completes.
    EXPECT_EQ(completed, 1);
}

TEST_F(MarkSessionTest, AnUploadEndsOnceAllHasGoneOut) {
    const Bytes pixels(768, 5);
    EXPECT_TRUE(uploader.avvia(GuildPicture::stemma, 7, pixels));
    EXPECT_FALSE(uploader.avvia(GuildPicture::stemma, 7, pixels));  // one at a time
    // From here the server leaves bytes waiting in the socket, as a slow line would.
    desk.takes_all = false;
    greet(desk);
    // The upload steps over the unknown header 7 and still answers the ping behind it, whereas a
    // download closes at the same header.
    desk.say(7, u8(44));  // nonsense, and a ping
    pass(5);
    EXPECT_TRUE(outcomes.empty());
    const std::vector<Bytes> heard = desk.heard();
    ASSERT_EQ(headers(heard), (std::vector{100, 102, 254}));
    // 1 byte of header, 4 for the guild and 768 of pixels make 773; what follows them isn't
    // compared.
    EXPECT_EQ(Bytes(heard[1].begin(), heard[1].begin() + 773), packet_of(CG_MARK_UPLOAD, u32(7), pixels));

    // Success isn't told at the moment the last byte leaves. The session waits on, between 1.4 and
    // 1.7 seconds here, which gives the server time to hang up.
    desk.takes_all = true;
    pass(1.4);
    EXPECT_TRUE(outcomes.empty());
    pass(0.3);
    EXPECT_EQ(outcomes, std::vector<std::string>{"INVIATO"});
}

// Wrong sizes are refused on the spot, with false and no outcome. A server out of reach gives
// false too, but reports ERROR_CONNECT.
TEST_F(MarkSessionTest, AnUploadTellsHowItFailed) {
    const auto send_symbol = [&](size_t size) { return uploader.avvia(GuildPicture::bandiera, 7, Bytes(size)); };
    EXPECT_FALSE(uploader.avvia(GuildPicture::stemma, 7, Bytes(767)));
    EXPECT_FALSE(send_symbol(0));
    EXPECT_FALSE(send_symbol(SYMBOL_MAX + 1));
    EXPECT_TRUE(outcomes.empty());

    desk.reachable = false;
    EXPECT_FALSE(send_symbol(1));
    desk.reachable = true;
    EXPECT_TRUE(send_symbol(1));
    step();
    // The same hang-up ends in three ways: before the greeting nothing has been sent, after it
    // everything has, and on the slow line a part is still here. Only the second counts as sent.
    desk.hang_up();
    step();
    EXPECT_TRUE(send_symbol(SYMBOL_MAX));
    greet(desk);
    desk.hang_up();
    step();
    desk.takes_all = false;  // a slow line: half of it is still here when the server goes
    EXPECT_TRUE(send_symbol(SYMBOL_MAX));
    greet(desk);
    desk.hang_up();
    step();
    // The line is still slow from the case before, so the picture never gets out and the limit of
    // 15 seconds ends the attempt.
    EXPECT_TRUE(send_symbol(SYMBOL_MAX));
    greet(desk);
    pass(15.1);
    const std::vector<std::string> ENDS =
        {"ERROR_CONNECT", "CHIUSA_DAL_SERVER", "INVIATO_E_CHIUSA", "CHIUSA_DAL_SERVER", "TIMEOUT"};
    EXPECT_EQ(outcomes, ENDS);
}

}  // namespace
