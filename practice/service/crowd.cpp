/*
 * Fills a map with made-up visitors who stand, talk, dance and stroll. The constructor invents
 * them, gathers places to stand and gives each visitor one; entered() shows them and starts the
 * beat of the dance. From then on update() calls act() for whoever's time has come, while dance()
 * moves the dancers. _places and _people belong together: a visitor's place is the one whose
 * taken_by is his vid, and go() must change both at once.
 */
#include "practice/service/crowd.h"

#include <algorithm>
#include <glm/geometric.hpp>

#include "engine/core/find.h"
#include "engine/core/tree.h"
#include "engine/platform/chance.h"
#include "engine/text/fill.h"
#include "practice/service/market_clothes.h"
#include "practice/service/service.h"
#include "practice/service/story.h"

namespace practice {

namespace {

std::string any_name() {
    constexpr const char* BEGINNINGS[] = {"Ar",  "Bel", "Cor", "Dag", "El",  "Fen", "Gor", "Hal", "Isa", "Jor", "Kat",
                                          "Lin", "Mor", "Nil", "Os",  "Per", "Ruv", "Sig", "Tov", "Ul",  "Var", "Yl"};
    constexpr const char* ENDINGS[] =
        {"a", "an", "da", "ek", "en", "ia", "ik", "in", "is", "la", "mar", "na", "ric", "us"};
    return std::string(one_of(BEGINNINGS)) + one_of(ENDINGS);
}

// Place and clothes are still missing here; take_places() and dress() add them.
Passerby any_visitor(u32 vid) {
    Passerby person;
    person.vid = vid;
    person.kind = ActorKind::PLAYER;
    person.race = happens(0.03) ? WOLFMAN : u32(platform.random_whole(WARRIOR, SHAMAN));
    person.name = any_name();
    person.level = platform.random_whole(1, 60);
    person.outfit.mount = happens(0.06) ? HORSE : 0;
    // Riders never stroll, and neither does one in ten of those on foot: go() makes them run.
    person.strolls = !person.outfit.mount && happens(0.9);
    // Spreads the first acts over some seconds, so that they don't all move at once.
    person.acts_at = now() + 10 * platform.random();
    return person;
}

// ---- Where they stand ----

constexpr float HORSE_REACHES = 1.3f * METRE;  // farther than a man

// Distance to the nearest point of the way, not of the endless line through it. The lower limit of
// 1 avoids dividing by zero when both ends are the same; then it is the distance to that point.
float from_way(Vec2 at, Vec2 from, Vec2 to) {
    const Vec2 way = to - from;
    const float along = glm::dot(at - from, way) / std::max(glm::dot(way, way), 1.0f);
    return glm::distance(at, from + way * std::clamp(along, 0.0f, 1.0f));
}

bool is_rider(const Passerby& person) { return person.outfit.mount != 0; }
// Riders get only places for riders, and nobody else gets those. The musician's place is left out,
// as it is for the minstrel among the merchants.
bool suits(const StandingPlace& place, const Passerby& person) {
    return place.taken_by == 0 && place.use != StandingPlace::FOR_MUSICIAN &&
           (place.use == StandingPlace::FOR_RIDER) == is_rider(person);
}

// ---- What players see of them ----

void feel(GameMap& map, u32 vid, const std::string& feeling) {
    map.tell_all(say::chat(say::COMMAND, 0, fill_text("%s %d", feeling, vid)));
}

// Where he is now, without a way there.
void show_again(GameMap& map, const Actor& who) {
    // Taking him away first makes the clients set him down afresh at his new position.
    map.tell_all(say::disappears(who.vid));
    map.tell_all(say::appears(who));
}

}  // namespace

Crowd::Crowd(GameMap& map, int people, Vec2 opened_from)
    : Node("Crowd"), _map(map), _dance(opened_from + DANCE), _things(map, opened_from, FARTHEST_VISITOR) {
    for (int i = 0; i < people; ++i) _people.push_back(any_visitor(map.service.new_vid()));
    // Counted before the places are gathered, since riders need places of their own: 40 visitors
    // with 3 riders ask for 37 and 3.
    const int riders = int(std::ranges::count_if(_people, is_rider));
    _places = gather(map, _things, opened_from, {.people = people - riders, .riders = riders});
    take_places();
    dress(_people, _places, map, opened_from);
}

// Whoever finds none goes home.
void Crowd::take_places() {
    if (StandingPlace* place = find_in(_places, StandingPlace::FOR_MUSICIAN, &StandingPlace::use))
        for (const auto& [vid, merchant] : _map.merchants())
            if (merchant.race == MINSTREL) place->taken_by = vid;
    std::erase_if(_people, [this](Passerby& person) {
        // The first place that suits is taken, so those at the front of the list fill up first.
        const auto place = std::ranges::find_if(_places, [&](const StandingPlace& one) { return suits(one, person); });
        if (place == _places.end()) return true;
        place->taken_by = person.vid;
        person.at = place->at;
        person.turn_to(place->faces);
        // One comes when they are in the middle of it.
        if (place->use == StandingPlace::FOR_ONLOOKER) person.acts_at = now() + platform.random();
        return false;
    });
}

// Players who are there already are shown the crowd here. The minstrel is moved to his place
// without walking and so has to be shown again.
void Crowd::entered() {
    constexpr double MEASURE = 2.4;  // as long as each dance of the client
    for (const Player* player : _map.players()) show_to(player->line);
    if (Merchant* plays = minstrel()) {
        // Surely found, as minstrel() itself goes by the vid noted at the place.
        const StandingPlace& place = *find_in(_places, plays->vid, &StandingPlace::taken_by);
        plays->at = place.at;
        plays->turn_to(place.faces);
        show_again(_map, *plays);
    }
    every(MEASURE, [this] { dance(); });
}

// Undoes entered(): the minstrel goes back to his own stand, and the visitors vanish for the
// players.
void Crowd::leaving() {
    if (Merchant* plays = minstrel()) {
        plays->at = plays->stand->at;
        plays->turn(plays->stand->direction);
        show_again(_map, *plays);
    }
    for (const Passerby& person : _people) _map.tell_all(say::disappears(person.vid));
}

void Crowd::show_to(Line& line) const {
    for (const Passerby& person : _people) {
        line.send(say::appears(person));
        line.send(say::details(person, person.outfit, person.kingdom));
        if (person.strolls) line.send(say::runs(person.vid, false));
    }
}

void Crowd::update(double) {
    for (Passerby& person : _people)
        if (now() >= person.acts_at) act(person);
}

// ---- The dance ----

bool Crowd::has_dance() const { return find_in(_places, StandingPlace::FOR_DANCER, &StandingPlace::use); }

// Looked up anew each time by the vid at the musician's place; null when there is no such place.
Merchant* Crowd::minstrel() const {
    const StandingPlace* place = find_in(_places, StandingPlace::FOR_MUSICIAN, &StandingPlace::use);
    return place ? _map.merchant(place->taken_by) : nullptr;
}

// Each pair has its own order. They wait while a player walks through between them.
void Crowd::dance() {
    constexpr int ORDER[] = {3, 1, 3, 2};  // of the client's dances; the third one hand in hand
    ++_measures;
    int dancer = 0;
    for (const StandingPlace& place : _places) {
        if (place.use != StandingPlace::FOR_DANCER) continue;
        // Dancers 0 and 1 are the first pair, 2 and 3 the second. In measure 1 the first pair
        // dances number 1 and the second number 3. The count goes on even for those who wait, so
        // the other pairs keep their turn.
        const int number = ORDER[(_measures + dancer++ / 2) % int(std::size(ORDER))];
        const auto is_in_way = [&](const Player* player) {
            return glm::distance(player->at, place.faces) < 1.2f * METRE;
        };
        if (std::ranges::none_of(_map.players(), is_in_way)) feel(_map, place.taken_by, fill_text("dance%d", number));
    }
}

// So that each one does something else, and something new each time.
void Crowd::look_on(Passerby& person) {
    constexpr const char* IN_TURN[] = {"clap", "banter", "clap", "cheer1"};
    constexpr double LASTS = 1.5;  // until the hands sink
    person.acts_at = now() + LASTS;
    // Neighbouring vids are one step apart, and each 1.5 seconds move everyone one step on: at 3
    // seconds vid 6 claps and vid 7 banters.
    feel(_map, person.vid, IN_TURN[(person.vid + size_t(now() / LASTS)) % std::size(IN_TURN)]);
}

// ---- What the others do ----

// Most stand and talk, and go over to others now and then when the way is free; who has room around him may practise a
// blow. Who is near the dance looks over to it at times.
void Crowd::act(Passerby& person) {
    constexpr int FIRST_BLOW = 14;
    constexpr double LONGEST_REST = 9;
    constexpr float SEES_DANCE = 12 * METRE;
    // One to ten seconds of rest. look_on() and go() replace this with times of their own.
    person.acts_at = now() + 1 + LONGEST_REST * platform.random();
    // Everyone has a place: those without one were sent home, and go() hands over one for another.
    StandingPlace& place = *find_in(_places, person.vid, &StandingPlace::taken_by);
    if (place.use == StandingPlace::FOR_DANCER) return;
    if (place.use == StandingPlace::FOR_ONLOOKER) return look_on(person);
    // On arrival he only turns to where his new place faces. on_way is cleared in the same step,
    // so this happens once for each way.
    const bool arrives = std::exchange(person.on_way, false);
    const bool looks_over = !arrives && happens(0.3) && has_dance() && glm::distance(person.at, _dance) < SEES_DANCE;
    const int before = person.direction;
    person.turn_to(looks_over ? _dance : place.faces);
    // A turn is all he does this time. One who looked over to the dance turns back in the same
    // manner later.
    if (arrives || person.direction != before) return _map.tell_all(say::moves(person, say::STAND));
    if (place.use == StandingPlace::ALONE && person.outfit.weapon && happens(0.4))
        return _map.tell_all(say::moves(person, say::COMBO, platform.random_whole(FIRST_BLOW, FIRST_BLOW + 3)));
    // Of those on foot who get this far, 93 in 100 stay, and not quite half of these make a
    // gesture. Riders make none and always look for another place.
    if (!is_rider(person) && happens(0.93)) {
        constexpr const char* SAYS[] = {"banter", "banter", "congratulation", "clap", "cheer1"};  // with his hands
        if (happens(0.45)) feel(_map, person.vid, one_of(SAYS));
        return;
    }
    go_elsewhere(person, place);
}

void Crowd::go_elsewhere(Passerby& person, StandingPlace& from) {
    constexpr float FARTHEST_WAY = 15 * METRE;
    std::vector<StandingPlace*> free;
    // His own place is out of the question, since it is taken by himself. The costly test of the
    // way comes last.
    for (StandingPlace& other : _places)
        if (suits(other, person) && glm::distance(other.at, person.at) < FARTHEST_WAY && is_free_way(person, other.at))
            free.push_back(&other);
    // If no place can be reached he stays, and tries again when his next turn comes.
    if (!free.empty()) go(person, from, *one_of(free));
}

void Crowd::go(Passerby& person, StandingPlace& from, StandingPlace& to) {
    constexpr float STROLL = 1.1f * METRE, RUN = 8 * METRE;  // a second
    const double seconds = glm::distance(to.at, person.at) / (person.strolls ? STROLL : RUN);
    from.taken_by = 0;
    to.taken_by = person.vid;
    // Turned before he is moved, while there is still a direction from the old place to the new
    // one.
    person.turn_to(to.at);
    // For the service he is there at once; only the clients show the walk. 5.5 metres at a stroll
    // take 5 seconds, sent as 5000 milliseconds, and he next acts when they are over.
    person.at = to.at;
    person.on_way = true;
    person.acts_at = now() + seconds;
    _map.tell_all(say::moves(person, say::GO, 0, int(1000 * seconds)));
}

bool Crowd::is_free_way(const Passerby& person, Vec2 to) const {
    constexpr float STEP = METRE / 2;
    const Vec2 way = to - person.at;
    const float room = is_rider(person) ? HORSE_REACHES + METRE : METRE;
    // Nobody crosses the dance floor, even if both ends of the way lie outside it.
    if (has_dance() && from_way(_dance, person.at, to) < DANCE_FLOOR) return false;
    // He is left out himself, as he stands at the start of the way and would block it. The goal
    // needs half a metre more room than the way.
    if (is_in_way(person.at, to, room, &person) || _map.has_anybody_near(to, room + METRE / 2)) return false;
    const auto is_met = [&](const Actor& one) { return from_way(one.at, person.at, to) < room; };
    if (std::ranges::any_of(_map.players(), [&](const Player* player) { return is_met(*player); }) ||
        std::ranges::any_of(_map.merchants(), [&](const auto& merchant) { return is_met(merchant.second); }))
        return false;
    // Looks for walls and things every half metre. With a way of no length the loop doesn't run,
    // so nothing without length is normalized.
    for (float done = STEP; done < glm::length(way); done += STEP) {
        const Vec2 there = person.at + glm::normalize(way) * done;
        if (_map.is_wall(there) || _things.cover(there, STEP)) return false;
    }
    return true;
}

// Riders in the way are given 1.3 metres more: one on foot, who needs 1 metre, keeps 2.3 from
// them. Whoever is walking counts as standing at his goal.
bool Crowd::is_in_way(Vec2 from, Vec2 to, float room, const Passerby* except) const {
    return std::ranges::any_of(_people, [&](const Passerby& person) {
        return &person != except && from_way(person.at, from, to) < room + (is_rider(person) ? HORSE_REACHES : 0);
    });
}

}  // namespace practice
