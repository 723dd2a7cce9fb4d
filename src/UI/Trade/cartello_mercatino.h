// The plates above the shops of players. A press on one opens that shop, and one on the player's own his panel.
//
//     window(gc, gc.shop_signs).mostra(actor, 2, "Good swords");  // until the actor leaves, or nascondi()
//
// They lie below all windows.
#pragma once

#include "src/UI/Trade/shop_plate.h"
#include "src/World/Actors/entity.h"

class GameClient;

class Cartello : public ShopPlate {
public:
    Cartello(Entity& actor, int style);

    const u32 vid;
    const Ref<Entity> entita;
    bool nascosto = false;  // the server has taken it down
    float away = 0;         // from the eye, when it was last seen
    Signal<> toccato;

private:
    bool pointer_input(const PointerEvent& event) override;
    double _touched_at = -1;
};

class CartelloMercatino : public Layer, public EveryFrame {
public:
    // For developers, who start with --cartelli-nodi: false makes each sign that comes of many controls.
    static inline std::optional<bool> disegno_unico;

    CartelloMercatino();
    void wire(GameClient& gc);

    void mostra(Entity& actor, int style, const std::string& text);
    void nascondi(u32 vid);
    void togli(u32 vid);
    void tocca(u32 vid);
    Cartello* cartello(u32 vid) const;  // null: there is none

    struct Description {
        u32 vid;
        int stile;
        std::string nome_stile, testo;
        std::array<std::string, 8> cornice;
        bool visibile;
        Vec2 dimensione, posizione;
    };
    std::vector<Description> descrizione() const;

private:
    int update_priority() const override { return 2000; }  // once everybody stands where he will be seen
    void update(double delta) override;
    bool place(Cartello& sign) const;
    void show_nearest_above();

    GameClient* _gc = nullptr;
};
