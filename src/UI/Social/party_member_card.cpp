/*
 * Lays out one party member's card and cuts the button looks for the whole panel out of one shared
 * picture, by name. The constructor makes the children once, at fixed places; show() then only
 * changes their visibility, text, colour, style and tooltips, so it can be called again with any
 * record. The gauge is painted from the health that show() has stored. A press on the card and a
 * press on its role button both end in `touched`, so the owner needs to listen in one place only.
 */
#include "src/UI/Social/party_member_card.h"

#include <algorithm>

#include "engine/ui/canvas.h"
#include "src/Chat/testi_gioco.h"

namespace {

const std::string PATTERN = "Assets/Textures/UI/pattern/";
constexpr const char* WINDOWS = "Assets/Textures/UI/windows.png";

// ---- The pictures ----

struct Sprite {
    std::string_view name;
    Vec2 size;
    Vec2 normal, hover, pressed;  // where they lie
};
constexpr Vec2 ROLE = {22, 36}, BAR = {111, 20}, ACTION = {32, 32};
constexpr Sprite SPRITES[] = {
    {"party_state_normal", ROLE, {244, 295}, {266, 295}, {288, 295}},
    {"party_state_leader", ROLE, {178, 295}, {200, 295}, {222, 295}},
    {"party_state_attacker", ROLE, {266, 259}, {288, 259}, {310, 259}},
    {"party_state_tanker", ROLE, {376, 295}, {398, 295}, {420, 295}},
    {"party_state_buffer", ROLE, {398, 259}, {420, 259}, {442, 259}},
    {"party_state_skill_master", ROLE, {310, 295}, {332, 295}, {354, 295}},
    {"party_state_berserker", ROLE, {332, 259}, {354, 259}, {376, 259}},
    {"party_state_defender", ROLE, {464, 259}, {486, 259}, {156, 295}},
    {"party_expel", ROLE, {485, 73}, {156, 259}, {178, 259}},
    {"party_menu_open", BAR, {391, 20}, {227, 53}, {338, 53}},
    {"party_menu_close", BAR, {280, 0}, {391, 0}, {280, 20}},
    {"party_skill_heal", ACTION, {476, 195}, {156, 227}, {188, 227}},
    {"party_disband", ACTION, {284, 195}, {316, 195}, {348, 195}},
    {"party_exit", ACTION, {380, 195}, {412, 195}, {444, 195}},
};

struct Bonus {
    const char* text;
    float x;  // on the card
    Vec2 sprite;
};
// A row's place here is also its index in the record's `bonuses` and in `_bonuses`, so rows can't
// be reordered alone, and there must be BONUSES of them.
constexpr Bonus BONUS[] = {
    {"PARTY_BONUS_EXP", 22, {244, 246}},
    {"PARTY_BONUS_ATTACKER", 34, {220, 246}},
    {"PARTY_BONUS_TANKER", 46, {232, 246}},
    {"PARTY_BONUS_BUFFER", 34, {220, 246}},
    {"PARTY_BONUS_SKILL_MASTER", 46, {220, 246}},
    {"PARTY_BONUS_BERSERKER", 58, {292, 246}},
    {"PARTY_BONUS_DEFENDER", 70, {280, 246}},
    {"PARTY_INCREASE_AREA_150", 82, {256, 246}},
    {"PARTY_INCREASE_AREA_200", 94, {268, 246}},
};

// Counted up from the lower edge: 36 - 12 - 14 + 1 = 11. The gauge ends at 25 while the icons
// begin at 24, so they overlap by one.
constexpr float ICON = 12, GAUGE_HEIGHT = 14, GAUGE_AT = PartyMemberCard::SIZE.y - ICON - GAUGE_HEIGHT + 1;
constexpr Color NEAR = {0.7607f, 0.7607f, 0.7607f}, AWAY = {0.5f, 0.5f, 0.5f};

}  // namespace

// The name must be one from SPRITES, because the result of the search is used without a check.
ButtonStyle party_sprite(std::string_view name) {
    const Sprite& sprite = *std::ranges::find(SPRITES, name, &Sprite::name);
    const auto look = [&](Vec2 corner) { return Picture(WINDOWS, {corner, sprite.size}); };
    return picture_looks(look(sprite.normal), look(sprite.hover), look(sprite.pressed));
}

// The state is an index into NAMES, so their order has to follow the numbers of the states: 1
// gives "party_state_leader". A number outside 0 to 7, such as the -1 of an unknown role, takes
// the normal look.
ButtonStyle role_sprite(int state) {
    constexpr const char* NAMES[] =
        {"normal", "leader", "attacker", "tanker", "buffer", "skill_master", "berserker", "defender"};
    const bool known = state >= 0 && state < std::ssize(NAMES);
    return party_sprite(std::string("party_state_") + NAMES[known ? state : STATE_NORMAL]);
}

PartyMemberCard::PartyMemberCard(u32 number) : Control(control{.place = top_left({}), .min_size = SIZE}), pid(number) {
    add(_role = button{
            .place = top_left({}),
            .min_size = ROLE,
            .visible = false,
            .focusable = false,
            .pressed = {this, [this] { touched.emit(); }},
        });
    // It begins 2 above the card and is 11 + 2 = 13 high, so it ends just where the gauge starts.
    add(_name = label{
            .place = top_left({ROLE.x + 2, -2}),
            .min_size = {SIZE.x - ROLE.x - 2, GAUGE_AT + 2},
            .font_size = 11,
            .ellipsis = true,
            .outline = 2,
        });
    add(_gauge = painting{
            .place = top_left({ROLE.x, GAUGE_AT}),
            .min_size = {SIZE.x - ROLE.x, GAUGE_HEIGHT},
            .paint = {this, [this](const Canvas& canvas, Vec2) { draw_gauge(canvas); }},
        });
    for (int i = 0; i < BONUSES; ++i)
        add(_bonuses[size_t(i)] = picture_box{
                .place = top_left({BONUS[i].x, SIZE.y - ICON}),
                .min_size = Vec2(ICON),
                .pointer = Pointer::pass,
                .picture = Picture(WINDOWS, {BONUS[i].sprite, Vec2(ICON)}),
            });
    // An empty record gives every child a defined look before the first real member is shown.
    show({});
}

// A `vid` of 0 means that he is out of sight: the gauge and the icons go, and the name turns
// darker. The role button depends on the role alone and is hidden while that is negative.
void PartyMemberCard::show(const PartyMemberRecord& member) {
    const bool near = member.vid != 0;
    _role->visible = member.role >= 0;
    _role->style = role_sprite(member.role);
    _name->text = member.name.empty() ? testo("PARTY_MEMBER_OFFLINE") : member.name;
    _name->color = near ? NEAR : AWAY;
    _gauge->visible = near;
    if (std::exchange(_hp, member.hp_percent) != _hp) looks_changed(*_gauge);
    // A list shorter than BONUSES counts as zeros for the rest, and a bonus of zero or less hides
    // its icon.
    for (size_t i = 0; i < BONUSES; ++i) {
        const int bonus = i < member.bonuses.size() ? member.bonuses[i] : 0;
        _bonuses[i]->visible = near && bonus > 0;
        _bonuses[i]->tooltip = formatta(BONUS[i].text, bonus);
    }
}

void PartyMemberCard::draw_gauge(const Canvas& canvas) const {
    // The gauge is 106 - 22 = 84 wide, so the caps cover 0 to 16 and 68 to 84, and the centre is
    // tiled between them. The red starts at 12, over the left cap, and at full health ends at 72,
    // which leaves 12 on either side.
    constexpr float CAP = 16, BEFORE = 12, FULL = 60;
    const float end = _gauge->size().x - CAP;
    const auto slot = [&](const char* part, float from, float to) {
        canvas.picture(
            {{from, 0}, {to - from, GAUGE_HEIGHT}},
            PATTERN + "gauge_slot_" + part + ".png",
            {.fit = Fit::tile}
        );
    };
    slot("left", 0, CAP);
    slot("center", CAP, end);
    slot("right", end, end + CAP);
    // Half health gives 60 * 0.5 = 30. Values outside 0 to 100 are clamped, and less than one unit
    // isn't drawn: 1 percent would be 0.6. The red comes after the slot because it lies on top of
    // it.
    const float red = FULL * std::clamp(float(_hp) / 100, 0.0f, 1.0f);
    if (red >= 1) canvas.picture({{BEFORE, 0}, {red, GAUGE_HEIGHT}}, PATTERN + "gauge_red.png", {.fit = Fit::tile});
}

// Everything but the wheel is answered with true; the wheel stays unclaimed.
bool PartyMemberCard::pointer_input(const PointerEvent& event) {
    if (event.kind == PointerEvent::press) touched.emit();
    return event.kind != PointerEvent::wheel;
}
