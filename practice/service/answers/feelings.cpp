// Feelings that the characters show: "/clap", "/kiss Sunna". Everybody on the map sees them.
#include "practice/service/answers.h"
#include "practice/service/service.h"

namespace practice {

namespace answers {

namespace {

// Shows a character's feelings by sending a command to everybody on his map. FEELINGS ties each
// chat command to a function that alone() or together() makes; these fill in the vids of those
// concerned and pass the text on to here.
void show(Player& player, const std::string& feeling) { player.map.tell_all(say::chat(say::COMMAND, 0, feeling)); }

// The function keeps the bare pointer, so the text must live as long as the table; the literals
// below do.
Commands::Run alone(const char* feeling) {
    return [feeling](Player& player, const std::string&) { show(player, fill_text("%s %d", feeling, player.vid)); };
}
Commands::Run together(const char* feeling) {
    return [feeling](Player& player, const std::string& with) {
        PracticeService& service = player.map.service;
        const Player* other = service.find_player(service.called(with));
        // Without a partner on the same map, or with himself as partner, nothing is shown and
        // nobody is told.
        if (other && other != &player && &other->map == &player.map)
            show(player, fill_text("%s %d %d", feeling, player.vid, other->vid));
    };
}

// In the village everybody may show everybody all of them.
void allow(Player& player, const std::string&) { player.hear("^FEELINGS_ARE_FREE*^"); }

// The command and the feeling sent needn't match: "/cheer" shows cheer1, and the dances beyond 6
// start over, so "/dance8" shows dance2 and "/dance16" dance4.
const Commands FEELINGS = {
    {"/emotion_allow", allow},
    {"/clap", alone("clap")},
    {"/cheer", alone("cheer1")},
    {"/cheer1", alone("cheer1")},
    {"/cheer2", alone("cheer2")},
    {"/dance1", alone("dance1")},
    {"/dance2", alone("dance2")},
    {"/dance3", alone("dance3")},
    {"/dance4", alone("dance4")},
    {"/dance5", alone("dance5")},
    {"/dance6", alone("dance6")},
    {"/dance7", alone("dance1")},  // six dances are enough for a village
    {"/dance8", alone("dance2")},
    {"/dance9", alone("dance3")},
    {"/dance10", alone("dance4")},
    {"/dance11", alone("dance5")},
    {"/dance12", alone("dance6")},
    {"/dance13", alone("dance1")},
    {"/dance14", alone("dance2")},
    {"/dance15", alone("dance3")},
    {"/dance16", alone("dance4")},
    {"/congratulation", alone("congratulation")},
    {"/forgive", alone("forgive")},
    {"/angry", alone("angry")},
    {"/attractive", alone("attractive")},
    {"/sad", alone("sad")},
    {"/shy", alone("shy")},
    {"/cheerup", alone("cheerup")},
    {"/banter", alone("banter")},
    {"/joy", alone("joy")},
    {"/kiss", together("kiss")},
    {"/french_kiss", together("french_kiss")},
    {"/slap", together("slap")},
};

}  // namespace

}  // namespace answers

}  // namespace practice
