// Escape, and a phone's Back: closes the window that was opened last. When none is open, it leaves what else the
// player is in the middle of, and at last opens the system menu.
//
//     add<CatenaEsc>();                // by the main controller, which is an EscapeGame
//     CatenaEsc::in_cima(*window);     // brought to the front while it was open already
//
// Windows take part by deriving from EscapeChainWindow.
#pragma once

#include <string>
#include <vector>

#include "engine/core/input.h"
#include "src/UI/Kit/escape_chain_window.h"

// What the chain asks of the game around it. Each action answers false when there is nothing to do.
class EscapeGame {
public:
    virtual bool esc_in_gioco() const = 0;  // rather than logging in or choosing a character
    virtual bool esc_lascia_bersaglio() { return false; }
    virtual bool esc_lascia_chat() { return false; }
    virtual bool esc_apre_menu() { return false; }
    virtual bool esc_annulla_creazione() { return false; }
    virtual bool esc_lascia_selezione() { return false; }

protected:
    ~EscapeGame() = default;
};

class CatenaEsc : public Node, public EveryFrame, public RawInput {
public:
    CatenaEsc() : Node("CatenaEsc") {}

    static void in_cima(const Node& window);     // the next Escape reaches it first
    std::string premi_esc();                     // as if the player did; tells what it has closed: "finestra:ShopUI"
    std::vector<std::string> finestre_aperte();  // the topmost first
    static std::vector<Node*> opened_after(const Node& window);  // and are open still

private:
    struct Member {
        Ref<Node> node;
        EscapeChainWindow* window;
        int stamp = 0;  // the higher, the later it was opened
        bool was_open = false;

        bool open() const { return node && node->in_tree() && window->esc_aperta(); }
        bool above(const Member& other) const;
    };

    void entered() override;
    void leaving() override;
    void update(double) override { _aggiorna_ordine(); }
    int update_priority() const override { return -100; }
    bool raw_key(const KeyEvent& event) override;

    void _su_nodo(Node& node);
    void _aggiorna_ordine();
    std::vector<Member> open_from_top();
    std::string close_topmost(const std::string& tag);
    std::string _fuori_dal_gioco();

    static inline CatenaEsc* _istanza = nullptr;
    EscapeGame* _game = nullptr;
    std::vector<Member> _finestre;
    int _contatore = 0;
};
