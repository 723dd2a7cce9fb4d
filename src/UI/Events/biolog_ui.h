// What the biologist wants, and what he gives for it. The player brings him things of one kind, each after some time,
// then a stone, and gets a bonus. How far he is, the server says.
//
//     window(gc, gc.biolog_ui).load_data(4, 5, next_delivery);  // five of what the fourth mission wants
//     gc.biolog_ui->load_gift(4);                               // he may choose what he gets
//
// It lives on hidden, and tells when the biologist takes the next thing.
#pragma once

#include <array>
#include <functional>
#include <string>

#include "engine/ui/controls.h"
#include "src/Rules/biolog_missions.h"
#include "src/UI/Kit/draggable_window.h"
#include "src/UI/Kit/stays_on_other_maps.h"

class GameClient;
class ItemGrid;

class BiologUI : public DraggableWindow, public StaysOnOtherMaps, public EveryFrame {
public:
    BiologUI();
    void wire(GameClient& gc);

    void show_window() override;

    // ---- What the server tells. A number without a mission is none. ----
    void load_data(int level, int count, i64 tempo);  // from then on he takes the next one; 0: now
    void load_stone(int level);
    void load_gift(int level);
    void load_empty();

    // ---- What the player does ----
    void give_mission();
    void click_gift(int indice);
    void open_shop() { command.emit("/open_shop 8"); }

    Signal<void(const std::string& line)> command;  // for the server
    Signal<void(const std::string& text)> chat_info;

    int bio_level = 0, bio_count = 0;  // the mission, 0: none, and what he has brought
    i64 bio_time = 0;
    Ref<Label> _mission_name, _mission_status_text, _status_text;
    Ref<Button> _ozut_check, _unut_check;  // whether he adds these to what he brings

private:
    static constexpr int BONUSES = 4;
    struct Support {
        Ref<Control> all;
        Ref<ItemGrid> item;
    };
    std::unique_ptr<Control> deliveries();
    std::unique_ptr<Control> rewards();
    std::unique_ptr<Control> support(Support& made, Ref<Button>& check);

    void update(double delta) override;
    void count_down();
    const BiologMission* begin(int level, int count, i64 tempo);  // null: there is none, and nothing shows
    void show_item(int vnum);
    void show_count(int count, const BiologMission& mission);
    void show_supports(bool visible);
    void show_bonuses(const BiologMission& mission);
    void offer_bonuses(const BiologMission& mission);

    void read_checks(const std::string& player);
    void write_checks() const;

    std::function<i64()> _ora_server;
    std::function<i64()> _livello_pg;
    std::function<std::string()> _player_name;

    bool need_update = false;  // the time until the next one shows, or that it has passed
    bool can_select_bonus = false;

    Ref<ItemGrid> _mission_item;
    std::array<Support, 2> _supports;
    Ref<Button> _notify_check;
    Ref<Label> _bonus_text;
    std::array<Ref<Button>, BONUSES> _bonus_buttons;
};
