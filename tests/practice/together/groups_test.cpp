// What players do together: two of them, or one with the village's own people.
#include "engine/net/packet.h"
#include "practice/service/fighting.h"
#include "practice/service/together/party.h"
#include "tests/kit/practice_test.h"

using practice::Party;

namespace {

// Players are looked up by name at each use and not kept, since one who changes the map or hangs
// up can be gone from the service for a while.
class TogetherTest : public PracticeTest {
protected:
    practice::Player& player(const std::string& name) { return service->player(name); }
    // What a client has heard stays until it is cleared. A test that waits for the same thing a
    // second time has to clear first, or the old packet may answer.
    void until_heard(const Client& client, u8 opcode, std::string_view text = "") {
        until([&] { return !client.last(opcode).empty() && client.heard_text(opcode, text); });
    }
    // find_player() is asked first, as there may be nobody by that name while the change of map is
    // under way.
    void warp(const std::string& name, const std::string& map) {
        player(name).warp(map);
        until([&] { return service->find_player(name) && player(name).map.kind.name == map; });
    }
    // Arvid asks and so leads the party, which later tests rely on. The wait looks at the server;
    // the clients may still have news of the party on its way.
    void unite() {
        arvid->send_party_invite(player("Selma").vid);
        until_heard(*selma, GC_PARTY_INVITE);
        selma->send_party_invite_answer(true, player("Arvid").vid);
        until([&] { return Party::of(player("Selma")); });
    }

    // Held by Ref, so that a test can free a client and put a new login in its place.
    Ref<Client> arvid = log_in("guest", 0), selma = log_in("guest2", 0);
};

TEST_F(TogetherTest, PartiesKnowWhereTheirPeopleAre) {
    // As the client has it: the numbers may come in any order.
    const auto until_members_are = [&](const Client& client, std::multiset<std::string> names) {
        until([&] {
            // Keyed by the number at 1 to 4, so a later packet replaces what was known of that
            // member. After Selma hangs up, her number comes again with an empty name, which gives
            // "Arvid" and "".
            std::map<u32, std::string> members;
            for (const Bytes& packet : client.heard)
                if (packet[0] == GC_PARTY_ADD)
                    members[PacketField{packet, 1}] = field_text(BytesView(packet).subspan(5));
            std::multiset<std::string> found;
            for (const auto& [number, name] : members) found.insert(name);
            return found == names;
        });
    };
    unite();
    until_heard(*selma, GC_PARTY_LINK);
    until_members_are(*arvid, {"Arvid", "Selma"});
    // On another map she remains in the party, but the link between the two is cut.
    warp("Selma", "map_b2");
    until_heard(*arvid, GC_PARTY_UNLINK);
    // Hanging up doesn't end her membership: her place stays with an empty name, and the next
    // login fills it again without an invitation.
    selma->free();
    until_members_are(*arvid, {"Arvid", ""});
    selma = log_in("guest2", 0);
    until_members_are(*selma, {"Arvid", "Selma"});
    until_members_are(*arvid, {"Arvid", "Selma"});

    selma->send_party_remove(player("Arvid").character.id);  // only he himself may
    // Cleared before Selma sends herself away, so the removal that Arvid hears is this one.
    arvid->heard.clear();
    // Whoever names himself leaves, which needs no lead. Both orders take the same line, so the
    // refused one has been dealt with before this.
    selma->send_party_remove(player("Selma").character.id);
    until_heard(*arvid, GC_PARTY_REMOVE);
    EXPECT_FALSE(Party::of(player("Arvid"))) << "alone, he is no party";
    EXPECT_EQ(mistakes(), std::vector<std::string>({"[practice] Selma: sends somebody away, but leads no party"}));
}

// Arvid leads, so he sets both Selma's role and the way experience is shared; the test waits for
// both on the server before anybody earns something.
TEST_F(TogetherTest, PartiesShareWhatTheyEarn) {
    unite();
    // Side by side, so that distance doesn't keep Selma from her share or from the healing.
    player("Selma").at = player("Arvid").at;
    const u32 selmas = player("Selma").character.id;
    arvid->send_party_set_state(selmas, Party::ATTACKER);
    arvid->send_party_parameter(Party::EQUALLY);
    until([&] { return Party::of(player("Selma"))->shares == Party::EQUALLY; });
    until([&] { return player("Selma").party_role == Party::ATTACKER; });
    EXPECT_GT(player("Selma").strength(), 0);
    const i64 before = player("Selma").character.exp;
    gain_together(player("Arvid"), 20);
    // An even split of 20 would give 10 to each; a party of two earns a little more, and her share
    // is 11.
    EXPECT_EQ(player("Selma").character.exp, before + 11);

    // The leader's healing isn't there from the start, so using it before this word would come too
    // early.
    until_heard(*arvid, GC_CHAT, "PartyHealReady");
    player("Selma").hurt(20);
    arvid->send_party_use_skill(1, 0);
    until([&] { return player("Selma").hp == player("Selma").most_hp; });
}

// Torben asks Selma, a plain member, yet the request reaches Arvid, and his answer counts. Later
// the leader sends away first Selma and then himself.
TEST_F(TogetherTest, TheLeaderDecidesWhoJoins) {
    unite();
    Client& torben = log_in("guest3", 0);
    const auto ask_and_answer = [&](const char* answer) {
        // Without this the second round could take the request of the first for its own, and
        // answer before Torben has asked again.
        arvid->heard.clear();
        torben.send_chat(fill_text("/party_request %d", player("Selma").vid));
        until_heard(*arvid, GC_CHAT, fill_text("PartyRequest %d", player("Torben").vid));
        arvid->send_chat(fill_text("/party_request_%s %d", answer, player("Torben").vid));
    };
    ask_and_answer("deny");
    until_heard(torben, GC_CHAT, "PartyRequestDenied");
    pass(6);  // before he may ask again
    ask_and_answer("accept");
    until([&] { return Party::of(player("Torben")); });
    // Two are left after this, so the party goes on, unlike one that shrinks to a single member.
    arvid->send_party_remove(player("Selma").character.id);
    until_heard(*selma, GC_CHAT, "Selma ^SENT_FROM_PARTY*^");
    EXPECT_FALSE(Party::of(player("Selma")));
    EXPECT_TRUE(Party::of(player("Torben")));
    // Torben may have heard of Selma when he joined; now he has to hear that she is back.
    torben.heard.clear();
    Party::unite(player("Arvid"), player("Selma"));
    until_heard(torben, GC_PARTY_ADD, "Selma");
    // When the leader names himself the whole party ends, though Selma and Torben would still be
    // two.
    arvid->send_chat(fill_text("/party_remove %d", player("Arvid").vid));
    until_heard(torben, GC_CHAT, "^PARTY_IS_OVER*^");
    EXPECT_FALSE(Party::of(player("Torben")));
}

// Whoever asks while another question waits, or again right after a no, hears that; nothing opens for the other one.
TEST_F(TogetherTest, NobodyIsAskedTwiceAtOnce) {
    Client& torben = log_in("guest3", 0);
    const u32 selmas = player("Selma").vid;
    arvid->send_party_invite(selmas);
    until_heard(*selma, GC_PARTY_INVITE);
    // From here on Selma's client must not get another invitation until Torben's second try, which
    // the check for an empty packet below proves.
    selma->heard.clear();
    torben.send_party_invite(selmas);
    until_heard(torben, GC_CHAT, "Selma: ^ASK_LATER*^");
    selma->send_party_invite_answer(false, player("Arvid").vid);
    until_heard(*arvid, GC_CHAT, "^NO_THANKS*^");
    // A no holds for a while against the one who got it. Torben, who was only put off, may ask
    // right afterwards.
    arvid->send_party_invite(selmas);
    until_heard(*arvid, GC_CHAT, "^REFUSED_JUST_NOW*^");
    EXPECT_TRUE(selma->last(GC_PARTY_INVITE).empty());

    torben.send_party_invite(selmas);
    until_heard(*selma, GC_PARTY_INVITE);
    // Taken while he is still there; once he has left he can't be looked up, but Selma's client
    // would still answer with this number.
    const u32 torbens = player("Torben").vid;
    torben.free();
    until([&] { return !service->find_player("Torben"); });
    selma->send_party_invite_answer(true, torbens);
    until_heard(*selma, GC_CHAT, "^ASKER_IS_GONE*^");

    // Long enough for her earlier no to wear off, so that Arvid may ask again.
    pass(6);
    arvid->send_party_invite(selmas);
    until_heard(*selma, GC_PARTY_INVITE);
    // Lets the question run out. Both sides are told, and a yes that comes after it must find no
    // asker, just as if he had left.
    pass(30);
    until_heard(*arvid, GC_CHAT, "Selma: ^NO_ANSWER*^");
    until_heard(*selma, GC_CHAT, "Arvid ^WAITS_NO_MORE*^");
    selma->send_party_invite_answer(true, player("Arvid").vid);
    until_heard(*selma, GC_CHAT, "^ASKER_IS_GONE*^");
}

TEST_F(TogetherTest, ADuelEndsWithOneOfThem) {
    // The same command challenges and accepts: sent back by the one who was challenged, it means
    // yes.
    const auto challenge = [&](Client& client, const char* whom) {
        client.send_chat(fill_text("/pvp %d", player(whom).vid));
    };
    player("Selma").at = player("Arvid").at;
    // Comes before any challenge, so it does no harm and is noted; the last check expects this as
    // the single mistake.
    arvid->send_attack(player("Selma").vid);  // they are at peace
    challenge(*arvid, "Selma");
    until_heard(*selma, GC_PVP);
    until_heard(*selma, GC_CHAT, "Arvid ^CHALLENGES_YOU*^");
    challenge(*selma, "Arvid");
    until_heard(*arvid, GC_CHAT, "DuelGo");
    selma->send_target(player("Arvid").vid);
    // Reads the health anew at every try, so it holds when the packet has caught up with the
    // server, after a wound as well as after healing.
    const auto sees_health = [&] { return u32(PacketField{selma->last(GC_TARGET), 6}) == u32(player("Arvid").hp); };
    player("Arvid").hurt(20);
    until(sees_health);
    player("Arvid").heal(10);
    until(sees_health);
    // Fights with real attack packets, with a little time between the blows, until Arvid has
    // fallen.
    while (!player("Arvid").dead()) {
        selma->send_attack(player("Arvid").vid);
        pass(0.25);
        until([] { return true; });
    }
    until_heard(*arvid, GC_CHAT, "DuelResult Selma Arvid");
    until([&] { return arvid->last(GC_PVP).back() == 3; });  // he may take revenge

    // Who rises beside the other still sees how he is, and is seen; in town they have lost each other.
    const auto target_of = [](const Client& client) { return u32(PacketField{client.last(GC_TARGET), 1}); };
    // Vid and health must both fit, so a target packet from before the latest wound doesn't count.
    const auto sees = [&](const Client& client, const std::string& name) {
        const u32 hp = PacketField{client.last(GC_TARGET), 6};
        return target_of(client) == player(name).vid && hp == u32(player(name).hp);
    };
    arvid->send_target(player("Selma").vid);
    until([&] { return sees(*arvid, "Selma"); });
    // With false he rises where he fell, with true in town. That decides whether the two keep each
    // other as targets.
    player("Arvid").rise(false);
    // Changes her health, so Arvid's client must be sent a fresh packet if she is still his
    // target; the old one no longer fits.
    player("Selma").hurt(7);
    until([&] { return sees(*arvid, "Selma") && sees(*selma, "Arvid"); });
    player("Arvid").kill();
    player("Arvid").rise(true);
    player("Selma").hurt(7);
    until([&] { return target_of(*arvid) == 0 && !sees(*selma, "Arvid"); });
    EXPECT_EQ(mistakes(), std::vector<std::string>({"[practice] Arvid: attacks Selma, with whom he lives in peace"}));
}

// A client attacks whoever seems to be of another kingdom as soon as one clicks him.
TEST_F(TogetherTest, KingdomsFightNeitherInTheVillageNorInAParty) {
    player("Selma").line.account->kingdom = 2;
    // Brings both to the map, Arvid first, so that his client is told of Selma as she arrives.
    // Gives back whether she is shown with a kingdom at all; 0 means that a click on her doesn't
    // attack.
    const auto fight_on = [&](const std::string& map) {
        warp("Arvid", map);
        until([&] { return arvid->in_game(); });
        warp("Selma", map);
        // Read after the warp, since the wait must find the packet about her as she is on this
        // map.
        const u32 vid = player("Selma").vid;
        until([&] { return u32(PacketField{arvid->last(GC_CHAR_ADDITIONAL_INFO), 1}) == vid; });
        const int kingdom = arvid->last(GC_CHAR_ADDITIONAL_INFO)[54];
        // What the client shows and what the server allows have to agree: if only one said
        // foreign, clicks would turn into refused attacks, or foes couldn't be fought.
        EXPECT_EQ(kingdom == 2, practice::victim(player("Arvid"), vid, METRE) != nullptr) << "both see the same";
        return kingdom != 0;
    };
    EXPECT_FALSE(fight_on("map_a2"));
    EXPECT_TRUE(fight_on("map_b2"));
    // On map_b2 she was just a foe, so the party alone makes the difference, first while both
    // stand there and then after the maps are entered again.
    unite();
    until([&] { return arvid->last(GC_CHAR_ADDITIONAL_INFO)[54] == 0; });  // at once
    EXPECT_FALSE(fight_on("map_b2"));
    EXPECT_EQ(practice::kingdom_of(player("Arvid"), player("Arvid")), 1) << "else his own people would seem foreign";
}

TEST_F(TogetherTest, WhoChallengesHearsWhatBecomesOfIt) {
    arvid->send_chat(fill_text("/pvp %d", player("Selma").vid));
    until_heard(*arvid, GC_CHAT, "Selma ^IS_ASKED*^");
    // Longer than a challenge stays open. Both are told that it has lapsed, and the next one
    // starts afresh.
    pass(61);
    until_heard(*arvid, GC_CHAT, "Selma: ^NO_ANSWER*^");
    until_heard(*selma, GC_CHAT, "Arvid ^WAITS_NO_MORE*^");

    arvid->send_chat(fill_text("/pvp %d", player("Selma").vid));
    until_heard(*selma, GC_CHAT, "Arvid ^CHALLENGES_YOU*^");
    selma->send_chat(fill_text("/pvp %d", player("Arvid").vid));
    until_heard(*arvid, GC_CHAT, "DuelCountdown");
    // Leaving during the countdown loses the duel: the result names the winner first, here Arvid.
    selma->free();  // her line is lost
    until_heard(*arvid, GC_CHAT, "DuelResult Arvid Selma");
    // Gives a countdown that was left running time to go on; DuelGo must not follow the result.
    pass(4);
    EXPECT_FALSE(arvid->ever_heard(GC_CHAT, "DuelGo"));
}

TEST_F(TogetherTest, PeopleMarryAndPart) {
    // The command names nobody, so the target chosen here decides who is asked.
    arvid->send_target(player("Selma").vid);
    arvid->send_chat("/ceremony");
    until_heard(*selma, GC_QUEST_CONFIRM, "Arvid ^WILL_YOU_MARRY*^");
    // This question is answered with the character's id, whereas party invitations take the vid.
    selma->send_quest_confirm(true, player("Arvid").character.id);
    until_heard(*arvid, GC_LOVER_INFO, "Selma");
    until_heard(*selma, GC_LOVER_INFO, "Arvid");
    until_heard(*selma, GC_LOVE_POINT_UPDATE);  // while he is near
    warp("Selma", "map_b2");
    arvid->send_chat("/warp_to_partner");
    until([&] { return service->find_player("Arvid") && player("Arvid").map.kind.name == "map_b2"; });
    // Selma's word is enough: Arvid sends nothing, yet his client and his character lose the
    // partner.
    selma->send_chat("/divorce");
    until([&] { return !arvid->heard_text(GC_LOVER_INFO, "Selma"); });
    EXPECT_TRUE(player("Arvid").character.partner.empty());
}

// Runa accepts the invitation by herself; after that whispered words make her leave, propose and
// challenge, and Arvid answers like any player.
TEST_F(TogetherTest, NeighboursComeAlong) {
    bring_in("Runa");
    arvid->send_party_invite(player("Runa").vid);
    until_heard(*arvid, GC_PARTY_LINK);
    arvid->heard.clear();
    arvid->send_whisper("Runa", "leave");
    until_heard(*arvid, GC_PARTY_REMOVE);
    arvid->send_whisper("Runa", "marry");
    until_heard(*arvid, GC_QUEST_CONFIRM);
    // The id is 0 here instead of that of her character, and the yes must count all the same.
    arvid->send_quest_confirm(true, 0);
    until_heard(*arvid, GC_LOVER_INFO, "Runa");
    arvid->send_whisper("Runa", "duel");
    until_heard(*arvid, GC_PVP);
    arvid->send_chat(fill_text("/pvp %d", player("Runa").vid));
    until_heard(*arvid, GC_CHAT, "DuelResult Runa Arvid");  // he only stands there
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

}  // namespace
