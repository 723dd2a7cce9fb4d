// Whom the player has targeted: chosen by a click, by Tab or by an attack, told to the server, and shown with what one
// can do with him.
//
//     gc.targets._on_entity_clicked(vid);  // as if he had been clicked
//
// What lies on the ground is picked up from here too: by a click, or the nearest.
#pragma once

#include <vector>

#include "src/UI/Display/target_menu.h"
#include "src/World/Actors/entity.h"

class GameClient;

class Targeting : public Node, public EveryFrame {
public:
    explicit Targeting(GameClient& game_client) : Node("Targeting"), gc(game_client) {}

    // ---- Whom ----
    Entity* target() const;  // null: nobody who is here
    void _on_entity_clicked(u32 entity_id);
    void choose(u32 vid);  // without doing anything to him
    void _on_target_deselected();
    void select(u32 vid);  // nothing is sent: the server has chosen him
    void _deselect_current_target();
    void show(const Entity& actor);                   // his health, in the display
    static std::string name_of(const Entity& actor);  // empty: nobody knows it
    static Color color_of(const Entity* actor);       // of his name: an enemy, another player or somebody peaceful
    void forget();                                    // he is gone
    void end_fight();                                 // one of the two has died: he isn't attacked when they rise
    bool was_just_left(u32 vid) const;                // the server may still tell of him

    // ---- What one can do with another player ----
    std::vector<TargetMenuEntry> aggiorna_menu_bersaglio();  // in every frame: parties, fights and ways change
    void segui_giocatore(u32 vid, const std::string& nome);  // again: no longer
    void stop_following();
    void leave_party();

    // ---- Whom he wants to fight: a RegolePvp::PkMode ----
    void cambia_pk(int modo);
    void pk_cambiato(int modo);  // the server has agreed

    // ---- The ground ----
    void _on_ground_item_clicked(u32 vid);
    void _pickup_nearest_ground_item();

private:
    void update(double) override { aggiorna_menu_bersaglio(); }
    std::vector<TargetMenuEntry> menu_for(const Entity& other);
    void ask_in_chat(const std::string& command, u32 vid);

    GameClient& gc;
    i64 _left = -1;  // whom the player has let go last,
    double _left_at = 0;
};
