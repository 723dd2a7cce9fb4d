/*
 * Builds the guild window's page of figures, enemies and master's buttons, and refills it from a
 * PlayerGuild. The constructor lays the controls out once and keeps Refs to those that change;
 * show() then only writes texts, colours and visibility into them, so it can run again for each
 * new state. The buttons do no work themselves but emit the page's signals. The mark arrives
 * separately through aggiorna_marchio(), and descrivi() reads back what the controls hold.
 */
#include <numeric>

#include "engine/text/numbers.h"
#include "src/Chat/testi_gioco.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Social/guild_pages.h"
#include "src/UI/Social/guild_request_immagini.h"

using namespace Kalvo2Ui;

namespace {

// Captions and figures are paired by position alone: values() must return its texts in this order,
// and the names in descrivi() follow it too. One more entry also needs a larger _values array.
constexpr const char* CAPTIONS[] = {
    "GUILD_INFO_NAME",
    "GUILD_INFO_MASTER",
    "GUILD_INFO_LEVEL",
    "GUILD_INFO_CUR_EXP",
    "GUILD_INFO_REST_EXP",
    "GUILD_INFO_MEMBER_NUM",
    "GUILD_INFO_MEMBER_AVG_LEVEL",
    "GUILD_MONEY",
};

// Without a guild the array comes back full of empty strings, so the labels turn blank instead of
// keeping the last guild's figures.
std::array<std::string, std::size(CAPTIONS)> values(const PlayerGuild& guild) {
    // Applied to experience only, just before display: 250 of 1000 reads as 25000, with 75000
    // still to go.
    constexpr i64 UNIT = 100;
    if (!guild.ha_gilda()) return {};
    const GuildInfoRecord& info = guild->info;
    const GuildMemberRecord* master = guild->member(info.master_pid);
    // GUILDEXP[level] is what the present level needs. At the table's last index nothing more can
    // be reached, so needed and exp both become 0. With 21 entries, level 19 still grows and level
    // 20 doesn't.
    const bool grows = size_t(info.level) + 1 < GUILDEXP.size();
    const i64 needed = grows ? GUILDEXP[size_t(info.level)] : 0, exp = grows ? info.exp : 0;
    const bool limited = info.max_member_count != GuildInfoRecord::NO_LIMIT;
    const std::string most = limited ? std::to_string(info.max_member_count) : "INFINITY";
    const auto add = [](i64 sum, const GuildMemberRecord& member) { return sum + member.level; };
    // The i64 start value sets the type of the sum. The average below is a whole-number division:
    // levels 30, 41 and 50 give 121 / 3 = 40, and an empty list is divided by 1.
    const i64 levels = std::accumulate(guild->members.begin(), guild->members.end(), i64(0), add);
    return {
        info.name,
        master ? master->name : "Noname",
        std::to_string(info.level),
        grouped(exp * UNIT),
        grouped(std::max<i64>(0, needed - exp) * UNIT),
        fill_text("%d / %s", info.member_count, most),
        std::to_string(levels / std::max<i64>(1, std::ssize(guild->members))),
        grouped(info.gold),
    };
}

}  // namespace

GuildInfoPage::GuildInfoPage() : GuildPage(column{.gap = 10}) {
    const auto line = [this](int i) {
        return row{}(small_text(interfaccia(CAPTIONS[i])), _values[size_t(i)] = value());
    };
    const auto enemy = [this](int i) { return _enemies[size_t(i)] = label{.font_size = FONT_SIZE, .ellipsis = true}; };
    // The signal is captured by reference, so it has to live as long as the button. The callers
    // below pass members of the page.
    const auto for_master = [this](const char* name, const char* caption, Signal<>& pressed) {
        return button{.name = name, .text = interfaccia(caption), .pressed = {this, [&pressed] { pressed.emit(); }}};
    };
    constexpr Vec2 MARK = {48, 36};  // three times its own
    add(row{.gap = 18}(
        column{.share = 3, .gap = 6}(heading(interfaccia("GUILD_INFO")), each(int(std::size(CAPTIONS)), line)),
        column{.min_size = {150, 0}, .share = 2}(
            heading(interfaccia("GUILD_INFO_ENEMY_GUILD")),
            each(int(_enemies.size()), enemy),
            _declare_war = for_master("DeclareWarButton", "GUILD_INFO_DECALRE_WAR", war_pressed),
            heading(interfaccia("GUILD_MARK")),
            _mark = picture_box{.place = top_centre(0), .min_size = MARK, .sharp = true},
            _new_mark = for_master("UploadGuildMarkButton", "GUILD_INFO_UPLOAD_MARK", mark_pressed),
            _new_symbol = for_master("UploadGuildSymbolButton", "GUILD_INFO_UPLOAD_SYMBOL", symbol_pressed)
        )
    ));
    add(row{.gap = 8}(
        _offer =
            button{
                .name = "OfferButton",
                .share = 1,
                .text = interfaccia("GUILD_INFO_OFFER_EXP"),
                .pressed = {this, [this] { offer_pressed.emit(); }},
            },
        button{
            .name = "requestButton",
            .share = 1,
            .text = testo("GUILD_REQUEST_TITLE"),
            .font_size = FONT_SIZE,
            .style = GuildRequestImmagini::looks_of("refresh"),
            .pressed = {this, [this] { requests_pressed.emit(); }},
        }
    ));
}

void GuildInfoPage::show(const PlayerGuild& guild) {
    const auto texts = values(guild);
    for (size_t i = 0; i < texts.size(); ++i) _values[i]->text = texts[i];
    bool at_peace = true;
    for (size_t i = 0; i < _enemies.size(); ++i) {
        const u32 enemy = guild->enemies[i];
        const std::string name = enemy == 0 ? "" : guild.nome_gilda(enemy);
        // Zero marks a free slot. An enemy whose name comes back empty is treated the same way:
        // hidden, and not counted against peace.
        _enemies[i]->text = name;
        // Set on each call, because the notice below may have left the first slot grey.
        _enemies[i]->color = RED;
        _enemies[i]->visible = !name.empty();
        at_peace &= name.empty();
    }
    // With no enemy to name, the first slot carries the notice, so this has to come after the loop
    // that hid it.
    if (at_peace) {
        _enemies[0]->text = interfaccia("GUILD_INFO_ENEMY_GUILD_EMPTY");
        _enemies[0]->color = GREY;
        _enemies[0]->visible = true;
    }
    _declare_war->visible = _new_mark->visible = guild.sono_capo();
    _new_symbol->visible = guild.sono_capo() && guild->info.has_land;
    _offer->disabled = !guild.ha_gilda();
}

void GuildInfoPage::aggiorna_marchio(const Picture& mark) {
    _mark->picture = mark;
    _mark->visible = bool(mark);
}

std::string GuildInfoPage::descrivi() const {
    constexpr const char* NAMES[] = {"nome", "capo", "livello", "exp", "exp_rest", "membri", "media", "vazo"};
    std::string text;
    for (size_t i = 0; i < _values.size(); ++i)
        text += fill_text("%s%s=%s", i ? ", " : "", NAMES[i], *_values[i]->text);
    text += " | nemici [";
    // Goes by visibility, so in peace the notice itself is listed here. The bracket at the end of
    // the text tells that no name came before, and no comma is needed.
    for (const Ref<Label>& enemy : _enemies)
        if (enemy->visible) text += (text.ends_with('[') ? "" : ", ") + *enemy->text;
    return text + fill_text("] capo:%s stemma:%s", *_declare_war->visible, bool(*_mark->picture));
}
