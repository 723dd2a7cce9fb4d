// What neighbours do about guilds: they follow an invitation, and who leads one takes in whoever asks for it and
// fights whoever declares war.
#include "engine/core/wait.h"
#include "practice/service/neighbours/neighbour.h"
#include "src/Network/guild_comandi.h"
#include "src/Packets/guild_fields.h"

namespace practice {

namespace {

constexpr int ALL_GUILDS = 0, APPLICANTS = 4;  // lists, by their tabs
enum Request { APPLY, WITHDRAW, ACCEPT };

void follow(Neighbour& me, const GuildInvitation& p) {
    me.soon([&me, guild = p.guild] { GuildComandi::rispondi_invito(me, guild, true); });
}

// ---- Who leads one looks now and then whether somebody would like to join ----

class LooksForApplicants : public Node {
public:
    explicit LooksForApplicants(Neighbour& neighbour) : Node("LooksForApplicants"), me(neighbour) {}

private:
    void entered() override {
        constexpr double BETWEEN_LOOKS = 4;
        every(BETWEEN_LOOKS, [this] {
            if (me.in_game()) me.send_guild_request_page(APPLICANTS, 1);
        });
    }
    Neighbour& me;
};

void look_for_applicants(Neighbour& me, const GuildMembers& p) {
    const bool leads = !p.members.empty() && p.members.front().record().name == me.name;
    if (leads && !me.child<LooksForApplicants>()) me.add<LooksForApplicants>(me);
}

void accept_all(Neighbour& me, const GuildListPage<ApplicantEntry>& p) {
    for (const ApplicantEntry& one : p.entries) me.send_guild_request(one.row().id, ACCEPT);
}

// ---- What one can ask them for ----

void apply_there(Neighbour& me, const GuildsFound& p) {
    if (p.guilds.empty()) return me.answer("I can't find that guild.");
    me.send_guild_request(p.guilds.front().row().id, APPLY);
    me.answer("I have asked them to take me in.");
}
void apply(Neighbour& me, const std::string& guild) {
    if (guild.empty()) return me.answer("To which guild? Say: apply Old Oars");
    me.soon([&me, guild] { me.send_guild_request_name(ALL_GUILDS, guild); });
}

void write_on_board(Neighbour& me, const std::string& text) {
    me.soon([&me, text] { me.send_guild_post_comment(text.empty() ? "Good day to all!" : text); });
}

// ---- Who leads one doesn't shy away from a war ----

struct KnownGuilds : std::map<u32, std::string> {};  // that he has heard

void note_names(Neighbour& me, const GuildNames& p) {
    for (const GuildName& one : p.names) me.notes.get_or_add<KnownGuilds>()[one.guild] = one.name;
}

void accept_war(Neighbour& me, const GuildWar& p) {
    if (p.state != GuildWarRecord::IS_DECLARED || !me.child<LooksForApplicants>()) return;
    const std::string opponent = me.notes.get_or_add<KnownGuilds>()[p.opponent];
    me.soon([&me, opponent] { me.send_chat("/war " + opponent); });
}

const PacketTable<Neighbour> NEWS = {
    {.kind_at = 3},
    {
        {GuildNews::MEMBERS, look_for_applicants},
        {GuildNews::INVITATION, follow},
        {GuildNews::WAR, accept_war},
        {GuildNews::GUILD_NAMES, note_names},
    },
};
const PacketTable<Neighbour> LISTS = {{.kind_at = 5}, {{GUILDS_FOUND, apply_there}, {APPLICANT_PAGE, accept_all}}};

const Manners GUILDS = {{GC_GUILD, NEWS}, {GC_GUILD_REQUEST, LISTS}};
const Wishes GUILD_WISHES = {
    {"guild", with_friend([](Neighbour& me, u32 other) { GuildComandi::invita(me, other); })},
    {"apply", apply},
    {"post", write_on_board},
};

}  // namespace

}  // namespace practice
