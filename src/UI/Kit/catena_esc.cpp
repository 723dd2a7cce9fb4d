/*
 * Finds the windows in the tree, stamps each with a rising number when it is seen to open, and
 * offers Escape to the highest stamp first. entered() gathers the nodes that exist and listens for
 * new ones; update() keeps the stamps current. A key goes from raw_key() to premi_esc(), which
 * tries blocking windows, then open ones, then the actions of the EscapeGame, and stops at the
 * first that uses it.
 */
#include "src/UI/Kit/catena_esc.h"

#include <algorithm>
#include <ranges>

#include "engine/core/find.h"
#include "engine/core/tree.h"
#include "engine/platform/platform.h"
#include "engine/ui/popups.h"

namespace {

// A node outside of any layer counts as layer 0.
int layer_number(const Node& node) {
    const auto* layer = dynamic_cast<const Layer*>(&node);
    if (!layer) layer = node.ancestor<Layer>();
    return layer ? layer->number : 0;
}

// A menu lies above all windows and closes itself.
bool a_menu_is_open() { return std::ranges::any_of(tree().root().descendants<PopupMenu>(), is_shown); }

}  // namespace

// ---- Members ----

void CatenaEsc::entered() {
    // Null under a parent that is no EscapeGame; premi_esc() then does nothing.
    _game = dynamic_cast<EscapeGame*>(parent());
    _istanza = this;
    // A node that is met both by the signal and by the walk is listed once, as _su_nodo() looks
    // for it first.
    tree().node_added.connect(this, &CatenaEsc::_su_nodo);
    for (Node* node : tree().root().descendants()) _su_nodo(*node);
}

void CatenaEsc::leaving() {
    // Another chain may have taken this place already, and it has to keep it.
    if (_istanza == this) _istanza = nullptr;
}

void CatenaEsc::_su_nodo(Node& node) {
    auto* window = dynamic_cast<EscapeChainWindow*>(&node);
    if (!window || find_in(_finestre, window, &Member::window)) return;
    _finestre.push_back({.node = node, .window = window});
}

// All that opened since the last look share a stamp; then the one that is drawn above counts as the later one.
void CatenaEsc::_aggiorna_ordine() {
    // The window pointer is a plain one and dangles once its node is gone, so such members are
    // dropped before anything asks them.
    std::erase_if(_finestre, [](const Member& member) { return !member.node; });
    // Fixed before the loop: with the counter at 5, two windows that opened together both get 6,
    // and one seen a frame later gets 7.
    const int stamp = _contatore + 1;
    for (Member& member : _finestre) {
        const bool open = member.open();
        if (open && !member.was_open) member.stamp = _contatore = stamp;
        member.was_open = open;
    }
}

void CatenaEsc::in_cima(const Node& window) {
    if (!_istanza) return;
    const auto member = std::ranges::find(_istanza->_finestre, &window, [](const Member& one) -> Node* {
        return one.node;
    });
    // For a window that has only just been shown, was_open is still false, so the next look stamps
    // it once more: 6 here, then 7.
    if (member != _istanza->_finestre.end()) member->stamp = ++_istanza->_contatore;
}

std::vector<Node*> CatenaEsc::opened_after(const Node& window) {
    std::vector<Node*> later;
    if (!_istanza) return later;
    for (const Member& member : _istanza->open_from_top()) {
        // A window that isn't open is never met, and then all open ones are returned.
        if (member.node == &window) break;
        later.push_back(member.node);
    }
    return later;
}

bool CatenaEsc::Member::above(const Member& other) const {
    if (stamp != other.stamp) return stamp > other.stamp;
    const int own_layer = layer_number(*node), its_layer = layer_number(*other.node);
    // In the same layer, the later node in the tree is drawn above.
    return own_layer != its_layer ? own_layer > its_layer : other.node->before(*node);
}

std::vector<CatenaEsc::Member> CatenaEsc::open_from_top() {
    _aggiorna_ordine();
    std::vector<Member> open;
    std::ranges::copy_if(_finestre, std::back_inserter(open), &Member::open);
    std::ranges::sort(open, &Member::above);
    return open;
}

std::vector<std::string> CatenaEsc::finestre_aperte() {
    std::vector<std::string> names;
    for (const Member& member : open_from_top()) names.push_back(member.node->kind());
    return names;
}

// ---- Escape ----

bool CatenaEsc::raw_key(const KeyEvent& event) {
    // Releases and repeats of Escape are used up too, without closing anything; of "ui_cancel",
    // only a fresh press counts.
    const bool escape = event.key == Key::escape || event.physical == Key::escape;
    const bool pressed = event.pressed && !event.repeated;
    if (!escape && !(pressed && event.is("ui_cancel"))) return false;
    if (a_menu_is_open()) return false;
    if (pressed) premi_esc();
    return true;
}

// Windows free themselves and each other while they close, so this walks over copies.
std::string CatenaEsc::close_topmost(const std::string& tag) {
    for (const Member& member : open_from_top()) {
        // A window asked earlier may have closed this one and yet answered false.
        if (!member.open()) continue;
        // Taken before the call, after which the node may no longer exist.
        const std::string name = member.node->kind();
        if (member.window->esc_premuto()) return tag + name;
    }
    return "";
}

std::string CatenaEsc::premi_esc() {
    if (!_game) return "";
    if (!_game->esc_in_gioco()) return _fuori_dal_gioco();
    _aggiorna_ordine();
    for (const Member& member : std::vector(_finestre)) {
        if (!member.open() || !member.window->esc_bloccante()) continue;
        const std::string name = member.node->kind();
        // The answer doesn't matter: a blocking window uses up the key even if it stays open.
        member.window->esc_premuto();
        return "bloccata:" + name;
    }
    if (const std::string closed = close_topmost("finestra:"); !closed.empty()) return closed;
    if (_game->esc_lascia_bersaglio()) return "bersaglio";
    if (_game->esc_lascia_chat()) return "chat";
    if (screen.dragged) {
        screen.dragged = nullptr;
        return "trascinamento";
    }
    return _game->esc_apre_menu() ? "menu" : "";
}

std::string CatenaEsc::_fuori_dal_gioco() {
    // On a phone, the first Back only puts the keyboard away; what lies beneath waits for the next
    // one.
    if (platform.mobile && platform.keyboard_height > 0) {
        platform.hide_keyboard();
        screen.focus = nullptr;
        return "tastiera";
    }
    if (const std::string closed = close_topmost("fuori:"); !closed.empty()) return closed;
    if (_game->esc_annulla_creazione()) return "annulla_creazione";
    return _game->esc_lascia_selezione() ? "esci_selezione" : "";
}
