// Guilds: what their members may do, and how one gets into one.
#include "practice/service/say/guilds.h"

#include <algorithm>

#include "engine/text/numbers.h"
#include "engine/text/trim.h"
#include "engine/text/utf8.h"
#include "practice/service/answers.h"
#include "practice/service/naming.h"
#include "practice/service/service.h"
#include "practice/service/together/questions.h"
#include "src/Network/client_orders.h"
#include "src/Network/guild_comandi.h"
#include "src/Player/player_guild.h"

namespace practice {

namespace answers {

namespace {

using namespace GuildComandi;

// Carries out what players wish of guilds: founding, joining, grades, the board, skills and the
// lists for finding one another. Packets arrive through ORDERS, LISTS and found(), chat commands
// through GUILD_COMMANDS. Most functions first fetch the player's guild from guild_allowing(),
// which also checks his right, then change the Guild in place and tell all its members the part
// that is new. Joining takes two steps, either an invitation and its answer or an application and
// a decision, and the second step looks up the present state again.
constexpr auto MEMBERSHIP = "guild";  // what one asks whom one invites

Guilds& guilds_of(const Player& player) { return player.map.service.guilds; }

// His guild. Null, and he hears why, when he has none or his grade lacks that right.
constexpr int ANYBODY = 0, ONLY_THE_MASTER = 256;
// On null the player has already heard the reason, so callers just stop.
Guild* guild_allowing(Player& player, int right) {
    Guild* guild = guilds_of(player).of(player.character);
    const u32 id = player.character.id;
    // 256 doesn't fit into the one byte of a grade's rights, so it can't be mistaken for one of
    // them; it is compared with the master himself instead.
    const bool may = guild && (right == ONLY_THE_MASTER ? guild->master().id == id : guild->allows(id, right));
    if (!may) player.hear(guild ? "^GUILD_NOT_ALLOWED*^" : "^GUILD_NONE*^");
    return may ? guild : nullptr;
}

// ---- Founding one ----

void begin_founding(Player& player, const std::string&) {
    if (guilds_of(player).of(player.character)) return player.hear("^GUILD_HAS_ONE*^");
    player.line.send(say::ask_for_guild_name());
}

struct Name : Packet<14> {
    std::string name = text(1, 13);
};
void found(Player& player, const Name& p) {
    Guilds& guilds = guilds_of(player);
    const std::string name = what_it_is_called(p.name), letters = letters_of(name);
    // Asked again although begin_founding() did: he may have joined one while he was typing, and
    // this packet can come without the command.
    if (guilds.of(player.character)) return player.hear("^GUILD_HAS_ONE*^");
    if (!fits_somebody(letters)) return player.hear("^NAME_UNFIT*^");
    const bool taken = guilds.named(name) || player.map.service.name_taken(letters);  // it invites by its name
    if (taken) return player.hear("^GUILD_NAME_TAKEN*^");
    guilds.found(name, player);
}

// ---- Members ----

struct Invite : Packet<6> {
    u32 vid = at(2);
};
void invite(Player& player, const Invite& p) {
    Guild* guild = guild_allowing(player, AUTH_ADD_MEMBER);
    Player* other = player.map.player(p.vid);
    if (!guild) return;
    if (!other || other == &player) return player.line.mistake("invites %d, who isn't here", p.vid);
    if (guilds_of(player).of(other->character)) return player.hear("^GUILD_HAS_ONE*^");
    // The client shows the invitation only if ask() has accepted the question; otherwise there
    // would be nothing to answer.
    if (ask(player, *other, MEMBERSHIP))
        other->line.send(say::guild_news(GuildNews::INVITATION, guild->id, fixed_text<12>(guild->name)));
}

struct AnswerInvitation : Packet<7> {
    u32 guild = at(2);
    u8 yes = at(6);
};
void answer_invitation(Player& player, const AnswerInvitation& p) {
    // Closes the question either way, so one invitation can't be answered twice.
    Player* asker = answer(player, MEMBERSHIP, p.yes != 0);
    if (!asker) return;
    if (!p.yes) return asker->hear(player.name + ": ^NO_THANKS*^");
    // The asker's guild as it is now: he may have left it or changed it since he asked, and then
    // the number in the packet no longer fits.
    Guild* guild = guilds_of(player).of(asker->character);
    if (!guild || guild->id != p.guild) return player.hear("^ASKER_IS_GONE*^");
    // He too may have found a guild since he was invited.
    if (guilds_of(player).of(player.character)) return player.hear("^GUILD_HAS_ONE*^");
    if (!guilds_of(player).join(*guild, player.character)) player.hear("^GUILD_FULL*^");
}

struct OfMember : Packet<6> {
    u32 id = at(2);
    u8 value = at(6);  // not in all of them
};

// Whoever removes himself leaves. The master's guild goes with him.
void remove(Player& player, const OfMember& p) {
    const bool himself = p.id == player.character.id;
    // Leaving needs no right, removing somebody else does.
    Guild* guild = guild_allowing(player, himself ? ANYBODY : AUTH_REMOVE_MEMBER);
    if (!guild) return;
    if (!guild->member(p.id)) return player.line.mistake("removes %d, who isn't in the guild", p.id);
    // Nobody else can remove the master; he himself can go, which ends the guild.
    if (!himself && p.id == guild->master().id) return player.hear("^GUILD_NOT_ALLOWED*^");
    guilds_of(player).leave(*guild, p.id, !himself);
}

// "/leave_guild"; its master says "/leave_guild yes", because it ends without him.
void leave(Player& player, const std::string& said) {
    Guild* guild = guild_allowing(player, ANYBODY);
    if (!guild) return;
    const u32 id = player.character.id;
    if (guild->master().id == id && said != "yes") return player.hear("^GUILD_ENDS_WITH_YOU*^");
    guilds_of(player).leave(*guild, id);
}

// Null without a guild stays silent here, because guild_allowing() has already spoken; only an
// unknown member is reported.
GuildMember* member_to_change(Player& player, Guild* guild, u32 id) {
    GuildMember* member = guild ? guild->member(id) : nullptr;
    if (guild && !member) player.line.mistake("changes %d, who isn't in the guild", id);
    return member;
}

void give_grade(Player& player, const OfMember& p) {
    Guild* guild = guild_allowing(player, ONLY_THE_MASTER);
    GuildMember* member = member_to_change(player, guild, p.id);
    if (!member) return;
    // The master's grade can't be changed, nor can anybody be given it: the new one must lie
    // behind MASTER and go no further than NEWCOMER.
    if (member->grade == Guild::MASTER || p.value <= Guild::MASTER || p.value > Guild::NEWCOMER)
        return player.line.mistake("gives %s the grade %d", member->name, p.value);
    member->grade = p.value;
    guilds_of(player).tell(*guild, say::guild_news(GuildNews::MEMBER_GRADE, member->id, p.value));
}

void make_general(Player& player, const OfMember& p) {
    Guild* guild = guild_allowing(player, ONLY_THE_MASTER);
    GuildMember* member = member_to_change(player, guild, p.id);
    if (!member) return;
    // Any value but 0 makes him a general, and 0 takes it back.
    member->general = p.value != 0;
    guilds_of(player).tell(*guild, say::guild_news(GuildNews::MEMBER_GENERAL, member->id, member->general));
}

// ---- Grades ----

struct OfGrade : Packet<4> {
    u8 grade = at(2);
    // Rights and name begin at the same byte, since two orders share this type: change_rights()
    // reads the one, rename_grade() the other.
    u8 rights = at(3);
    std::string name = text(3, 9);
};
GuildGrade* grade_to_change(Player& player, Guild* guild, u8 number) {
    if (!guild) return nullptr;
    // Grades count from 1 but the array from 0, so grade 2 is grades[1]. The master's own is out
    // of reach, for renaming as for rights.
    if (number > Guild::MASTER && number <= Guild::NEWCOMER) return &guild->grades[number - 1u];
    player.line.mistake("changes grade %d", number);
    return nullptr;
}

void rename_grade(Player& player, const OfGrade& p) {
    Guild* guild = guild_allowing(player, ONLY_THE_MASTER);
    GuildGrade* grade = grade_to_change(player, guild, p.grade);
    const std::string name = what_it_is_called(p.name);
    if (!grade) return;
    // Tests the cleaned name, so one of which nothing remains is refused too.
    if (name.empty()) return player.line.mistake("calls grade %d \"%s\"", p.grade, p.name);
    grade->name = name;
    guilds_of(player).tell(*guild, say::guild_news(GuildNews::GRADE_NAME, p.grade, fixed_text<9>(name)));
}

void change_rights(Player& player, const OfGrade& p) {
    Guild* guild = guild_allowing(player, ONLY_THE_MASTER);
    GuildGrade* grade = grade_to_change(player, guild, p.grade);
    if (!grade) return;
    grade->rights = p.rights;
    guilds_of(player).tell(*guild, say::guild_news(GuildNews::GRADE_RIGHTS, p.grade, p.rights));
}

// ---- The board ----

struct Post : Packet<3> {
    // The text fills the packet from byte 3 on, so its size follows from the packet's length.
    std::string said = text(3, length());
};
void post(Player& player, const Post& p) {
    // A post that starts with "!" is a notice and needs its own right; others are open to each
    // member.
    Guild* guild = guild_allowing(player, p.said.starts_with('!') ? AUTH_NOTICE : ANYBODY);
    if (!guild || p.said.empty()) return;
    // The newest post stands in front and has the highest id. On an empty board the first gets 1.
    const u32 last = guild->posts.empty() ? 0 : guild->posts.front().id;
    guild->posts.insert(guild->posts.begin(), {last + 1, player.name, p.said});
    // One comes in, so at most one has to go: the oldest, at the back.
    if (guild->posts.size() > Guild::MOST_POSTS) guild->posts.pop_back();
    guilds_of(player).tell(*guild, say::guild_board(*guild));
}

struct DeletePost : Packet<6> {
    u32 id = at(2);
};
void delete_post(Player& player, const DeletePost& p) {
    Guild* guild = guild_allowing(player, ANYBODY);
    if (!guild) return;
    const auto found = std::ranges::find(guild->posts, p.id, &GuildPost::id);
    if (found == guild->posts.end()) return player.line.mistake("deletes post %d, which isn't there", p.id);
    // The author is known by his name. Anybody else must be the master, and hears it if he isn't.
    if (found->author != player.name && !guild_allowing(player, ONLY_THE_MASTER)) return;
    guild->posts.erase(found);
    guilds_of(player).tell(*guild, say::guild_board(*guild));
}

void read_board(Player& player, const Packet<2>&) {
    if (const Guild* guild = guild_allowing(player, ANYBODY)) player.line.send(say::guild_board(*guild));
}

// ---- What it grows by, and what it can do then ----

struct Amount : Packet<6> {
    u32 amount = at(2);
};
void offer_experience(Player& player, const Amount& p) {
    constexpr u32 UNIT = 100;
    constexpr u32 GENEROSITY = 50;  // or nobody here would see a guild that may have a mark
    Guild* guild = guild_allowing(player, ANYBODY);
    if (!guild) return;
    // Only whole hundreds count: of 250 offered he loses 200, his offer grows by 200, and the
    // guild gains 2 * 50 = 100.
    const u32 hundreds = p.amount / UNIT;
    // Compared in 64 bits, as his experience is. Less than a hundred is refused like more than he
    // has.
    if (hundreds == 0 || i64(hundreds) * UNIT > player.character.exp)
        return player.line.mistake("offers %d of %d experience", p.amount, player.character.exp);
    player.character.exp -= i64(hundreds) * UNIT;
    player.refresh_points();
    // He is surely a member, since guild_allowing() found the guild through him.
    guild->member(player.character.id)->offer += hundreds * UNIT;
    guild->exp += hundreds * GENEROSITY;
    const int before = guild->level;
    // One offer may lift it several levels. Each costs the table's entry for the level it leaves,
    // and the rest stays: 120 against an entry of 100 leaves 20. The size check stops it at the
    // end of the table.
    while (size_t(guild->level) + 1 < GUILDEXP.size() && guild->exp >= GUILDEXP[size_t(guild->level)])
        guild->exp -= GUILDEXP[size_t(guild->level++)];
    // One skill point for each level gained.
    guild->skill_points += guild->level - before;
    Guilds& guilds = guilds_of(player);
    guilds.tell(*guild, say::guild_news(GuildNews::EXPERIENCE, u8(guild->level), guild->exp));
    guilds.tell(*guild, say::guild_members(*guild));
    // The skills go out only after a new level, because only then have the points changed.
    if (guild->level > before) guilds.tell(*guild, say::guild_skills(*guild));
}

void refill_power(Player& player, const Amount& p) {
    constexpr i64 GOLD_A_POINT = 100;
    Guild* guild = guild_allowing(player, ANYBODY);
    if (!guild) return;
    // Buys no more than is missing, so he never pays for power that doesn't fit. The smaller is
    // taken while still unsigned, so a huge amount can't turn negative.
    const int points = int(std::min<u32>(p.amount, u32(guild->most_power() - guild->power)));
    // 40 points cost 4000 gold. He gets all of them or none.
    if (points * GOLD_A_POINT > player.character.gold) return player.hear("^MISSING_MONEY*^");
    player.character.gold -= points * GOLD_A_POINT;
    player.refresh_points();
    guild->power += points;
    guilds_of(player).tell(*guild, say::guild_skills(*guild));
}

u8* skill_of(Player& player, Guild* guild, u32 number) {
    if (!guild) return nullptr;
    // A number below FIRST wraps round to a huge one, so the single comparison below catches both
    // ends.
    const u32 place = number - GuildSkillsRecord::FIRST;
    if (place < guild->skills.size()) return &guild->skills[place];
    player.line.mistake("names guild skill %d", number);
    return nullptr;
}

void learn_skill(Player& player, const std::string& number) {
    Guild* guild = guild_allowing(player, AUTH_SKILL);
    // What isn't a number becomes 0, and skill_of() judges it like any other.
    u8* level = skill_of(player, guild, read_number<u32>(number).value_or(0));
    if (!level) return;
    // Both limits are tested before anything changes, so level and points move together.
    if (guild->skill_points == 0) return player.hear("^NO_SKILL_POINTS*^");
    if (*level == GUILD_SKILL_MAX_LEVEL) return player.hear("^NO_BETTER*^");
    ++*level;
    --guild->skill_points;
    guilds_of(player).tell(*guild, say::guild_skills(*guild));
}

// Each of them makes all members on the map stronger for a while.
struct UseSkill : Packet<10> {
    u32 skill = at(2);
};
void use_skill(Player& player, const UseSkill& p) {
    constexpr int PRICE = 15;
    const SkillKind how = {.lasts = 120};
    Guild* guild = guild_allowing(player, AUTH_SKILL);
    const u8* level = skill_of(player, guild, p.skill);
    if (!level) return;
    if (*level == 0) return player.line.mistake("uses guild skill %d, which nobody has learned", p.skill);
    if (guild->power < PRICE) return player.hear("^GUILD_NO_POWER*^");
    // The guild pays once, however many members are on the map.
    guild->power -= PRICE;
    // Looks through those on this player's map only; members elsewhere and dead ones go without.
    for (Player* member : player.map.players())
        if (guild->member(member->character.id) && !member->dead()) member->strengthen(int(p.skill), *level, how);
    guilds_of(player).tell(*guild, say::guild_skills(*guild));
}

// ---- The lists of those who look for a guild, and of those who look for members ----

constexpr int ROWS = 8, APPLICANTS = 4;  // the tab behind those of all guilds and of each kingdom

// Fills in `page` and returns its rows. With 17 rows there are (17 + 7) / 8 = 3 pages, and the
// third begins at row 16 and holds one. A wanted page of 0 becomes 1, one too high becomes the
// last, and an empty list still has one empty page.
template <class Row> std::vector<Row> cut_page(const std::vector<Row>& rows, say::ListPage& page, u32 wanted) {
    page.pages = std::max(1, int(rows.size() + ROWS - 1) / ROWS);
    page.page = int(std::clamp<u32>(wanted, 1, u32(page.pages)));
    page.first = size_t((page.page - 1) * ROWS);
    return {rows.begin() + i64(page.first), rows.begin() + i64(std::min(page.first + ROWS, rows.size()))};
}

std::vector<Guild*> guilds_for(Player& player, u8 tab) {
    std::vector<Guild*> guilds = guilds_of(player).all();
    // Tab 0 keeps all guilds; any other is compared with the kingdom.
    std::erase_if(guilds, [tab](const Guild* guild) { return tab != 0 && guild->kingdom != tab; });
    // Most points first. Being stable, the sort keeps equal guilds in the same order, so they
    // don't jump between pages.
    std::ranges::stable_sort(guilds, std::greater(), &Guild::points);
    return guilds;
}

void show_list(Player& player) {
    // The tab and page he chose last, so request() can show the same list again after a change.
    const auto [tab, wanted] = player.guild_list;
    say::ListPage page = {.tab = tab};
    if (tab != APPLICANTS) {
        const std::vector<Guild*> shown = cut_page(guilds_for(player, tab), page, wanted);
        return player.line.send(say::guild_page(page, shown, player.character.id));
    }
    Guild* guild = guilds_of(player).of(player.character);
    // Without the right he gets an empty page rather than a refusal.
    const bool may = guild && guild->allows(player.character.id, AUTH_ADD_MEMBER);
    const std::vector<GuildMember> applicants = may ? guild->applicants : std::vector<GuildMember>();
    const std::vector<GuildMember> shown = cut_page(applicants, page, wanted);
    player.line.send(say::applicant_page(page, shown));
}

struct ListRequest : Packet<7> {
    u8 tab = at(2);
    u32 page = at(3);
};
void choose_list(Player& player, const ListRequest& p) {
    player.guild_list = {p.tab, p.page};
    show_list(player);
}

struct Search : Packet<16> {
    u8 tab = at(2);
    // Made small while it is read; the guilds' names are made small for the comparison, so case
    // doesn't matter.
    std::string name = in_small_letters(trimmed(text(3, 13)));
};
void search(Player& player, const Search& p) {
    std::vector<Guild*> guilds = guilds_for(player, p.tab);
    // The text may stand anywhere in the name, and an empty one fits all guilds.
    std::erase_if(guilds, [&](const Guild* one) { return in_small_letters(one->name).find(p.name) == p.name.npos; });
    player.line.send(say::guilds_found(p.tab, guilds, player.character.id));
}

void apply(Player& player, u32 id) {
    Guild* guild = guilds_of(player).with_id(id);
    if (!guild) return player.hear("^ASKER_IS_GONE*^");
    if (guilds_of(player).of(player.character)) return player.hear("^GUILD_HAS_ONE*^");
    const Character& c = player.character;
    // Applying twice leaves one entry. It is a record of him as he is now.
    if (std::ranges::count(guild->applicants, c.id, &GuildMember::id) == 0) guild->applicants.push_back(member_like(c));
}

void withdraw(Player& player, u32 id) {
    Guild* guild = guilds_of(player).with_id(id);
    // Whoever isn't on the list, or names an unknown guild, changes nothing.
    if (guild) std::erase_if(guild->applicants, [&](auto& one) { return one.id == player.character.id; });
}

void decide(Player& player, u32 id, bool accepted) {
    Guild* guild = guild_allowing(player, AUTH_ADD_MEMBER);
    if (!guild) return;
    const auto found = std::ranges::find(guild->applicants, id, &GuildMember::id);
    if (found == guild->applicants.end()) return player.hear("^ASKER_IS_GONE*^");
    // Copied, because the erasing below destroys the entry it comes from.
    const std::string name = found->name;
    Account* account = player.map.service.account_with(name);
    // Strikes whoever is rejected or has no account any more. An accepted one isn't struck here.
    if (!accepted || !account) guild->applicants.erase(found);
    // Joins through his account, so he needn't be playing when he is accepted.
    if (accepted && account && !guilds_of(player).join(*guild, *account->character(name))) player.hear("^GUILD_FULL*^");
}

struct Request : Packet<7> {
    enum What : u8 { APPLY, WITHDRAW, ACCEPT, REJECT };
    u32 id = at(2);
    u8 what = at(6);
};
void request(Player& player, const Request& p) {
    switch (p.what) {
        case Request::APPLY: apply(player, p.id); break;
        case Request::WITHDRAW: withdraw(player, p.id); break;
        case Request::ACCEPT:
        case Request::REJECT: decide(player, p.id, p.what == Request::ACCEPT); break;
        default: return player.line.mistake("has the unknown wish %d for a guild", p.what);
    }
    // Each known wish ends with the list he was looking at, whether it succeeded or not.
    show_list(player);
}

const PacketTable<Player> ORDERS = {
    {.kind_at = 1},
    {
        {GuildOrder::INVITE, invite},
        {GuildOrder::REMOVE, remove},
        {GuildOrder::RENAME_GRADE, rename_grade},
        {GuildOrder::CHANGE_RIGHTS, change_rights},
        {GuildOrder::OFFER_EXPERIENCE, offer_experience},
        {GuildOrder::POST, post},
        {GuildOrder::DELETE_POST, delete_post},
        {GuildOrder::READ_BOARD, read_board},
        {GuildOrder::GIVE_GRADE, give_grade},
        {GuildOrder::USE_SKILL, use_skill},
        {GuildOrder::MAKE_GENERAL, make_general},
        {GuildOrder::ANSWER_INVITATION, answer_invitation},
        {GuildOrder::REFILL_POWER, refill_power},
    },
};
// The second byte decides here as well, but its numbers are separate from those of GuildOrder.
const PacketTable<Player> LISTS = {{.kind_at = 1}, {{0, choose_list}, {1, search}, {2, request}}};

}  // namespace

// Founding has a packet of its own that goes straight to found(); the other two are sorted further
// by their tables.
const Answers GUILDS = {{CG_GUILD, ORDERS}, {CG_ANSWER_MAKE_GUILD, found}, {CG_GUILD_REQUEST, LISTS}};
const Commands GUILD_COMMANDS = {
    {"/found_guild", begin_founding},
    {"/leave_guild", leave},
    {"/gskillup", learn_skill},
};

}  // namespace answers

}  // namespace practice
