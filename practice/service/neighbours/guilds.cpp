// What neighbours do about guilds: they follow an invitation, and who leads one takes in whoever asks for it and
// fights whoever declares war.
#include "engine/core/wait.h"
#include "practice/service/neighbours/neighbour.h"
#include "src/Network/guild_comandi.h"
#include "src/Player/player_guild.h"

namespace practice {

namespace {

constexpr int ALL_GUILDS = 0, APPLICANTS = 4;  // lists, by their tabs
enum Request { APPLY, WITHDRAW, ACCEPT };

struct Invitation : Packet<20> {
    u32 guild = at(4);
};
void follow(Neighbour& me, const Invitation& p) {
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

struct Member : Packet<38> {
    u8 grade = at(4);
    std::string name = text(13, 25);
};
struct Members : Packet<4> {
    std::vector<Member> members = pieces<Member>(4);
};
void look_for_applicants(Neighbour& me, const Members& p) {
    const bool leads = !p.members.empty() && p.members.front().name == me.name;
    if (leads && !me.child<LooksForApplicants>()) me.add<LooksForApplicants>(me);
}

struct Applicant : Packet<43> {
    u32 id = at(2);
};
struct Applicants : Packet<19> {
    std::vector<Applicant> people = pieces<Applicant>(19);
};
void accept_all(Neighbour& me, const Applicants& p) {
    for (const Applicant& one : p.people) me.send_guild_request(one.id, ACCEPT);
}

// ---- What one can ask them for ----

struct FoundGuild : Packet<29> {
    u32 id = at(2);
};
struct FoundGuilds : Packet<11> {
    std::vector<FoundGuild> guilds = pieces<FoundGuild>(11);
};
void apply_there(Neighbour& me, const FoundGuilds& p) {
    if (p.guilds.empty()) return me.answer("I can't find that guild.");
    me.send_guild_request(p.guilds.front().id, APPLY);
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

struct GuildNames : std::map<u32, std::string> {};  // that he has heard

struct Name : Packet<16> {
    u32 guild = at(0);
    std::string name = text(4, 12);
};
struct Names : Packet<4> {
    std::vector<Name> names = pieces<Name>(4);
};
void note_names(Neighbour& me, const Names& p) {
    for (const Name& one : p.names) me.notes.get_or_add<GuildNames>()[one.guild] = one.name;
}

struct War : Packet<14> {
    u32 opponent = at(8);
    u8 state = at(13);
};
void accept_war(Neighbour& me, const War& p) {
    if (p.state != GuildWarRecord::IS_DECLARED || !me.child<LooksForApplicants>()) return;
    const std::string opponent = me.notes.get_or_add<GuildNames>()[p.opponent];
    me.soon([&me, opponent] { me.send_chat("/war " + opponent); });
}

const PacketTable<Neighbour> NEWS = {
    {.kind_at = 3}, {{2, look_for_applicants}, {14, follow}, {15, accept_war}, {16, note_names}}};
const PacketTable<Neighbour> LISTS = {{.kind_at = 5}, {{1, apply_there}, {2, accept_all}}};

const Manners GUILDS = {{75, NEWS}, {234, LISTS}};
const Wishes GUILD_WISHES = {
    {"guild", with_friend([](Neighbour& me, u32 other) { GuildComandi::invita(me, other); })},
    {"apply", apply},
    {"post", write_on_board},
};

}  // namespace

}  // namespace practice
