/*
 * Ties sounds to what happens elsewhere, so that windows needn't ask for them. On entering the
 * tree it reads its sound tables and options, then listens for added nodes: buttons, text fields
 * and the packet session get handlers as they come in. These handlers end in suona_2d, with a
 * reason for the log. Item sounds go from a cell to the item's number, and from there through the
 * registry's table to a pair of sounds, one for use and one for moving.
 */
#include "src/Services/audio_manager.h"

#include "engine/core/find.h"
#include "engine/core/tree.h"
#include "engine/core/wait.h"
#include "engine/files/settings.h"
#include "engine/platform/platform.h"
#include "engine/ui/controls.h"
#include "src/Network/client_packets.h"
#include "src/Services/heard_game.h"
#include "src/Services/item_sounds.h"

namespace {

const std::string CLICK = "sound/ui/click.wav";

// Without a registry, or for an item it doesn't list, the sounds are empty ones.
ItemSounds sounds_of_item(int vnum) {
    const auto* registry = service<AssetRegistry>();
    const ItemProtoEntry* item = registry ? find_in(registry->item_proto, vnum) : nullptr;
    return item ? sounds_of_item(*item) : ItemSounds();
}

bool is_mute(const Node& control) { return control.notes.get<AudioMuto>(); }

std::string reason_of(const Button& button) {
    const auto* reason = button.notes.get<AudioMotivo>();
    return reason ? reason->motivo : "click_pulsante";
}

}  // namespace

void AudioManager::entered() {
    _files.read_index();
    read_map_sounds();
    read_options();
    // Only nodes added from here on are noticed, so this node has to enter before the windows that
    // it shall give sounds to.
    tree().node_added.connect(this, &AudioManager::node_entered);
    // In a live test the sound doesn't depend on whether the window has the focus.
    if (!platform.has_argument("--live-test")) {
        tree().lost_focus.connect(this, [this] { set_muted(true); });
        tree().gained_focus.connect(this, [this] { set_muted(false); });
    }
    log_line(
        "[AudioManager] %d file audio del client, volume musica %.2f, effetti grado %d",
        _files.size(),
        opzione_musica,
        _sound_grade
    );
}

void AudioManager::read_options() {
    const Settings settings("settings.cfg");
    // Settings hold percent, the options a share: 50 becomes 0.5, and a missing entry counts as
    // full volume.
    imposta_opzione_musica(settings.get("audio", "music_volume", 100.0) / 100);
    imposta_opzione_suoni(settings.get("audio", "sound_volume", 100.0) / 100);
    set_sound_volume_grade(_sound_grade);
}

void AudioManager::update(double delta) {
    update_listener();
    update_music(delta);
    update_ambience();
}

// ---- Sounds that nobody has to ask for ----

void AudioManager::node_entered(Node& node) {
    if (auto* button = dynamic_cast<Button*>(&node)) give_sounds_to(*button);
    if (auto* field = dynamic_cast<LineEdit*>(&node)) give_sounds_to(*field);
    if (auto* session = dynamic_cast<ClientPackets*>(&node)) follow_items_of(*session);
}

// What the player did may have closed the window. Its memory stays until the frame ends, so the controls can still be
// asked whether they sound.

void AudioManager::give_sounds_to(Button& button) {
    // A node that changes its place is announced again; a second connection would click twice for
    // one press.
    if (button.pressed.is_heard_by(this)) return;  // it has only moved
    button.pressed.connect(this, [this, &button] {
        // Asked at each press and not on connecting, because a window may start listening to
        // `toggled` after the button has entered the tree.
        const bool stays_down = button.toggled.is_heard() || button.style->mark.kind != MarkStyle::none;
        if (!stays_down && !is_mute(button)) suona_2d(CLICK, reason_of(button));
    });
}

void AudioManager::give_sounds_to(LineEdit& field) {
    if (field.changed.is_heard_by(this)) return;
    field.changed.connect(this, [this, &field](const std::string&) {
        if (!is_mute(field)) suona_2d("sound/ui/type.wav", "digitazione");
    });
    field.submitted.connect(this, [this, &field](const std::string&) {
        if (!is_mute(field)) suona_2d(CLICK, "invio_testo");
    });
}

void AudioManager::follow_items_of(ClientPackets& session) {
    session.item_used.connect(this, [this](int window, int cell) { suona_oggetto_uso(vnum_in_cella(window, cell)); });
    session.item_moved.connect(this, [this](int window, int cell) {
        suona_oggetto_sposta(vnum_in_cella(window, cell));
    });
    session.money_dropped.connect(this, [this] { suona_2d("sound/ui/money.wav", "vazo_butta"); });
}

// ---- Items ----

void AudioManager::suona_oggetto_uso(int vnum, const std::string& motivo) {
    suona_2d(sounds_of_item(vnum).used, motivo);
}
void AudioManager::suona_oggetto_sposta(int vnum, const std::string& motivo) {
    suona_2d(sounds_of_item(vnum).moved, motivo);
}
void AudioManager::suona_oggetto_terra(int vnum, Vec3 pos, const std::string& motivo) {
    constexpr double FALL = 0.3;  // seconds
    // The values are copied into the task, since the caller is long done when it runs. The item is
    // looked up only then.
    after(FALL, [=, this] { suona_3d(sounds_of_item(vnum).moved, pos, motivo); });
}

int AudioManager::vnum_in_cella(int finestra, int cella) {
    const HeardGame* game = heard_game();
    const std::optional<ItemCell> cell = cell_at(finestra, cella);
    return game && cell ? game->item_at(*cell) : 0;
}
