/*
 * Checks how a guild's picture is judged, fitted, encoded and handed to the uploader. The first
 * tests call the picture functions directly on generated images. The later ones share a fixture
 * with a whole client, whose guild state is fed in by hand and whose uploader talks to a scripted
 * server. There a choice goes from the file list, or from a phone's chooser, to the uploader, and
 * what goes wrong comes back as a question that told() reads.
 */
#include "engine/data/image_files.h"
#include "src/Chat/testi_gioco.h"
#include "src/Guilds/guild_mark_uploader.h"
#include "src/Guilds/guild_marks.h"
#include "src/Guilds/guild_picture_upload.h"
#include "src/Network/network_manager.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Social/mark_list_window.h"
#include "tests/kit/scripted_server.h"
#include "tests/kit/told_client_test.h"

namespace {

constexpr auto MARK = GuildPicture::stemma, SYMBOL = GuildPicture::bandiera;

// The default is red, so that a test can lay red over blue and see afterwards whether blue has
// remained.
Image plain(int width, int height, Color color = {1, 0, 0}) {
    Image image(width, height);
    for (int i = 0; i < width * height; ++i) image.set_color(i % width, i / width, color);
    return image;
}

// The rows also fix the order of the checks: 17 x 13 is wrong both ways for a mark, yet the width
// is what gets reported.
TEST(GuildPictures, TellWhatIsWrong) {
    const struct {
        Image image;
        GuildPicture kind;
        std::string problem;
    } CASES[] = {
        {{}, MARK, "FILE_FORMAT"},
        {plain(16, 12), MARK, ""},
        {plain(17, 13), MARK, "16_WIDTH"},
        {plain(16, 13), MARK, "12_HEIGHT"},
        {plain(64, 128), SYMBOL, ""},
        {plain(16, 12), SYMBOL, "64_WIDTH"},
        {plain(64, 12), SYMBOL, "128_HEIGHT"},
    };
    for (const auto& [image, kind, problem] : CASES)
        EXPECT_EQ(controlla(image, kind), problem.empty() ? "" : "GUILDMARK_UPLOADER_ERROR_" + problem);
}

TEST(GuildPictures, FittingKeepsTheMiddle) {
    // A mark is 4:3, so of 100 x 50 a strip of 50 * 16 / 12 = 67 columns is kept, starting at
    // column 16. That strip is red and the sides are blue, so one blue pixel in the result would
    // show a wrong cut.
    Image wide = plain(100, 50, {0, 0, 1});
    wide.put(plain(67, 50), 16, 0);
    EXPECT_EQ(adatta(wide, MARK), plain(16, 12));
    // A symbol is twice as high as it is wide: of 64 x 64 the middle 32 columns remain, from 16 to
    // 47, and are then enlarged to 64 x 128.
    Image square = plain(64, 64, {0, 0, 1});
    square.put(plain(32, 64), 16, 0);
    EXPECT_EQ(adatta(square, SYMBOL), plain(64, 128));
    EXPECT_EQ(adatta(plain(16, 12).as(Pixels::rgb8), MARK), plain(16, 12));
}

TEST(GuildPictures, GoOutAsTheServerTakesThem) {
    // 16 * 12 pixels of 4 bytes make 768. The bytes go out as blue, green, red and alpha, so the
    // orange {1, 0.4, 0} begins with 0, 0.4 * 255 = 102, 255, 255.
    const Bytes mark = stemma_bgra(plain(16, 12, {1, 0.4f, 0}));
    EXPECT_EQ(mark.size(), 768u);
    EXPECT_EQ(Bytes(mark.begin(), mark.begin() + 4), (Bytes{0, 102, 255, 255}));

    // Noise hardly compresses, which makes the JPEG big enough to need shrinking. The fixed start
    // value gives the same noise in every run.
    Image noise(1000, 1000);
    u32 state = 1;
    for (u8& byte : noise.bytes) byte = u8((state = state * 1664525 + 1013904223) >> 24);
    // The bytes must become fewer than at quality 0.92 while the picture keeps its width of 1000,
    // so the saving may not come from scaling it down.
    const Bytes best = encode_jpeg(noise, 0.92), sent = bandiera_jpg(noise);
    EXPECT_LT(sent.size(), best.size());
    EXPECT_EQ(decode_image(sent).width, 1000);
}

// ---- From the window to the server ----

class GuildPictureUploadTest : public ToldClientTest {
protected:
    // One file is damaged, one fits a symbol exactly and one has an ending that the list leaves
    // out. The scripted socket must be in place before a test starts an upload, or the uploader
    // would use its own.
    GuildPictureUploadTest() {
        user_data.write("upload/crow.bmp", "no picture at all");
        user_data.write("upload/BANNER.JPG", as_text(encode_jpeg(plain(64, 128), 0.9)));
        user_data.write("upload/notes.png", as_text(encode_png(plain(16, 12))));
        gc.game_manager.player_name = "Arvid";
        become_master(3, 4);
        gc.network_manager._game_server_address = "core.example";
        gc.network_manager._game_server_port = 14002;
        gc.guild_marks.uploader._socket = std::make_unique<ScriptedServer>();
    }
    // Puts the player at grade 1 and gives that grade the rights. The tests use 4, which is enough
    // to change pictures, and 3, which as 1 + 2 lacks that bit.
    void become_master(int level, u8 rights) {
        gc.guild.update_guild_info({.guild_id = 7, .name = "Lupi", .master_pid = 1, .level = level});
        gc.guild.update_guild_members({{.pid = 1, .name = "Arvid", .grade = 1}});
        gc.guild.update_grade_auth(1, rights);
    }
    // What the client tells the player, who reads it.
    std::string told() {
        // The question may need a frame to appear. The text is read before the answer, and the
        // loop ends right there, because answering can change the tree that is being walked.
        frame();
        for (Question* question : root.descendants<Question>()) {
            const std::string text = question->text();
            question->answer(0);
            return text;
        }
        return "";
    }
    // Needs the window, so choose_guild_picture must have opened it before.
    std::vector<std::string> listed() {
        std::vector<std::string> names;
        for (const ListItem& item : *gc.mark_list_ui->descendant<ItemList>()->items) names.push_back(item.text);
        return names;
    }
};

// Level 2 is too low for a mark even with the right to change it; the fixture's level 3 is enough.
// A refusal comes before the file list is made, so no window may exist at the end.
TEST_F(GuildPictureUploadTest, OnlyWhoMayIsAskedForAPicture) {
    become_master(2, 4);
    choose_guild_picture(gc, MARK);
    EXPECT_EQ(told(), testo("GUILD_MARK_NOT_ENOUGH_LEVEL"));
    become_master(2, 3);
    choose_guild_picture(gc, SYMBOL);
    EXPECT_EQ(told(), testo("GUILD_NO_NOTICE_PERMISSION"));
    EXPECT_FALSE(gc.mark_list_ui);
}

// The list depends on the kind: a mark may come from a .bmp or a .jpg, a symbol from a .jpg alone,
// and capitals in the ending don't matter. The .png shows up in neither.
TEST_F(GuildPictureUploadTest, HeChoosesAmongHisFiles) {
    choose_guild_picture(gc, MARK);
    EXPECT_EQ(listed(), (std::vector<std::string>{"BANNER.JPG", "crow.bmp"}));
    look("mark_list");
    // Accepting without a choice tells him so and leaves the window open, since the next lines go
    // on using it.
    find_button(*gc.mark_list_ui, "AcceptButton")->press();
    EXPECT_EQ(told(), testo("GUILDMARK_UPLOADER_ERROR_SELECT"));
    gc.mark_list_ui->descendant<ItemList>()->press(1);
    // Row 1 is crow.bmp. The window closes first, and only the decoding finds out that this is no
    // picture.
    find_button(*gc.mark_list_ui, "AcceptButton")->press();
    EXPECT_FALSE(gc.mark_list_ui->visible);
    EXPECT_EQ(told(), testo("GUILDMARK_UPLOADER_ERROR_FILE_FORMAT"));

    choose_guild_picture(gc, SYMBOL);
    EXPECT_EQ(listed(), std::vector<std::string>{"BANNER.JPG"});
    gc.mark_list_ui->descendant<ItemList>()->press(0);
    find_button(*gc.mark_list_ui, "AcceptButton")->press();
    EXPECT_TRUE(gc.guild_marks.uploader.occupato());
    // The size in the log equals the size on the disk, which shows that a fitting JPEG isn't
    // encoded a second time.
    const i64 size = user_data.size("upload/BANNER.JPG");
    EXPECT_TRUE(logged(fill_text("(bandiera, gilda 7, %d byte)", size)));  // as it is
    EXPECT_EQ(carica(gc, SYMBOL, Bytes(1)), "ERROR_CONNECT");              // one at a time
}

TEST_F(GuildPictureUploadTest, APhonesChooserTakesAnyPicture) {
    user_data.write("photo.png", as_text(encode_png(plain(300, 200))));
    platform.mobile = true;
    // Stands in for the phone's own dialog and answers at once, within the call. The photo has
    // neither the ending nor the size that the list asks for, yet the upload begins, so on this
    // way it is converted and fitted first.
    platform.choose_file = [](const std::string&, const std::string&, const auto& chosen) {
        chosen(user_data.absolute("photo.png"));
        return "";
    };
    choose_guild_picture(gc, MARK);
    EXPECT_TRUE(gc.guild_marks.uploader.occupato());
    EXPECT_FALSE(gc.mark_list_ui);
}

}  // namespace
