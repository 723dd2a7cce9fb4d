/*
 * Lists the guild's posts and passes on what the player does with them. show builds the rows anew
 * from the PlayerGuild; writing, deleting and refreshing only emit signals, so the list stays as
 * it is until the next show. The red note and the disabled button are more than looks:
 * invia_commento reads both to decide whether a text may go out.
 */
#include "engine/text/trim.h"
#include "src/Chat/testi_gioco.h"
#include "src/Network/guild_comandi.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/touch_ui.h"
#include "src/UI/Social/guild_pages.h"

using namespace Kalvo2Ui;

namespace {

constexpr int BOARD_LINE_MAX_NUM = 12, LONGEST = 49;
constexpr Vec2 AUTHOR = {110, 22};

}  // namespace

GuildBoardPage::GuildBoardPage() : GuildPage(column{.gap = 8}) {
    const auto enter = [this](const std::string&) { invia_commento(); };
    const auto typed = [this](const std::string&) { check(); };
    label who = small_text(interfaccia("GUILD_BOARD_ID"), GOLD),
          what = small_text(interfaccia("GUILD_BOARD_TEXT"), GOLD);
    // As wide as the author in each post, so that the heading stands over its column.
    who.min_size = AUTHOR;
    what.share = 1;
    add(row{}(
        std::move(who),
        std::move(what),
        button{
            .name = "RefreshButton",
            .text = testo("GUILD_REFRESH"),
            .font_size = FONT_SIZE,
            .pressed = {this, [this] { refresh_pressed.emit(); }},
        }
    ));
    add(scroll{.share = 1}(_posts = column{.gap = 2}));
    add(_note = label{
            .visible = false,
            .text = testo("GUILD_NO_NOTICE_PERMISSION"),
            .font_size = FONT_SIZE,
            .color = RED,
            .wrap = true});
    add(row{.gap = 8}(
        commento =
            line_edit{.share = 1, .most_characters = LONGEST, .changed = {this, typed}, .submitted = {this, enter}},
        _post =
            button{
                .name = "PostCommentButton",
                .text = testo("GUILD_COMMENT"),
                .pressed = {this, &GuildBoardPage::invia_commento},
            }
    ));
}

std::unique_ptr<Row> GuildBoardPage::line(const GuildCommentRecord& post, bool his_to_delete) {
    // is_notice() serves as a number here: a notice loses its first character, the mark, and
    // another post loses none. The content mustn't be empty, which show sees to.
    const std::string text = post.content.substr(post.is_notice());
    auto made = row{.min_size = {0, 24}}(
        label{.min_size = AUTHOR, .text = post.author, .font_size = FONT_SIZE, .color = GRIGIO_TESTO, .ellipsis = true},
        label{
            .share = 1,
            .pointer = Pointer::pass,
            .tooltip = text,
            .text = text,
            .font_size = FONT_SIZE,
            .color = post.is_notice() ? GOLD : theme.text,
            .ellipsis = true,
        }
    );
    if (his_to_delete) {
        // Takes the id by value, for the post itself is only a copy that show drops after this
        // line is made.
        Button& cross = made->add(button{
            .name = "Delete",
            .place = centred,
            .tooltip = testo("GUILD_DELETE"),
            .style = pulsante_sub("close_button_0"),
            .pressed = {this, [this, id = post.id] { deleted.emit(id); }},
        });
        widen_for_fingers(cross, 5);
    }
    return made;
}

void GuildBoardPage::show(const PlayerGuild& guild) {
    _may_give_notices = guild.ho_permesso(GuildComandi::AUTH_NOTICE);
    // Needs _may_give_notices from the line above: a text already begun with '!' gains or loses
    // its note when the rights change.
    check();
    _post->disabled = !guild.ha_gilda();
    for (Node* old : _posts->children()) old->free();
    const GuildMemberRecord* own = guild.me();
    int lines = 0;
    // A copy, since the placeholders for a missing name or text are written into it and mustn't
    // reach the guild's own data.
    for (GuildCommentRecord post : guild->comments) {
        if (post.id == 0 && post.author.empty()) post.author = testo("UI_NONAME");
        if (post.id == 0 && post.content.empty()) post.content = testo("UI_NOCONTENTS");
        // Empty posts are passed over before the counter moves, so they don't use up any of the
        // twelve lines.
        if (post.content.empty() || ++lines > BOARD_LINE_MAX_NUM) continue;
        const bool is_his = own && own->name == post.author;
        // Id 0 never gets a cross, even for the leader. Otherwise the player may delete his own
        // posts, and the leader all of them; `own` may be null.
        _posts->add(line(post, post.id != 0 && (is_his || guild.sono_capo())));
    }
}

void GuildBoardPage::check() { _note->visible = commento->text->starts_with('!') && !_may_give_notices; }

void GuildBoardPage::invia_commento() {
    // Enter comes here too and isn't held back by the disabled button, so the conditions are
    // tested again. Trimming serves only this test: the text goes out as typed.
    if (trimmed(*commento->text).empty() || _note->visible || _post->disabled) return;
    const std::string text = commento->text;
    commento->text = "";
    posted.emit(text);
}

std::string GuildBoardPage::descrivi() const {
    std::string text;
    for (const Row* post : _posts->children<Row>()) {
        // Relies on line() adding the author first and the text second. Two posts read "Odo: hello
        // / Arvid: hi".
        const auto labels = post->children<Label>();
        text += fill_text("%s%s: %s", text.empty() ? "" : " / ", *labels[0]->text, *labels[1]->text);
    }
    return text;
}
