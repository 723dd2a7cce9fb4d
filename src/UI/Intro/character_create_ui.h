// Where the player makes a character: its class, sex, looks and name.
#pragma once

#include <array>
#include <string>

#include "engine/core/wait.h"
#include "engine/ui/containers.h"
#include "src/UI/Intro/character_stage.h"
#include "src/UI/Intro/intro_tables.h"
#include "src/UI/Intro/text_pages.h"
#include "src/UI/Kit/escape_chain_window.h"

class ClassStats;
class KingdomRow;
class NetworkManager;
class PopupIntro;

class CharacterCreateUI : public CharacterStage, public EveryFrame, public EscapeChainWindow {
public:
    explicit CharacterCreateUI(const NetworkManager& session);

    // `job` is the race, 0 to 7; `shape` one of two bodies, 0 or 1.
    Signal<void(int slot, const std::string& char_name, int job, int shape)> create_confirmed;
    Signal<> create_cancelled;

    void setup(int slot);             // for a new character; whoever shows the screen calls it first
    void on_create_failed(int tipo);  // 1: the name is taken
    bool esc_premuto() override;

    // ---- What the player does here ----
    void _select_job(int job);  // a class, from 0 to 3
    void _select_sex(bool donna);
    void write_name(const std::string& char_name);
    void _on_confirm();
    void _on_cancel();

private:
    std::unique_ptr<Control> choices_board();
    std::unique_ptr<Control> description_board();
    std::unique_ptr<Grid> name_and_buttons();
    std::unique_ptr<Control> class_card(int classe);

    void _select_shape(int shape);
    int race_of(int classe) const;  // in the chosen sex, where the class has it

    Task create(std::string char_name);
    void end_creation();
    void _abilita(bool on);
    void _messaggio(const std::string& message);
    void _on_message_closed();

    void update(double delta) override;
    float kept_below(const Control& board, float between) const override;
    Rect arrange_figure(Rect centre) override;
    float keyboard_lift() const;

    const NetworkManager& _session;
    int _slot = 0;
    int _classe = 0;
    bool _donna = false;
    int _shape = 0;
    bool _in_creazione = false;  // from the player's wish to the server's answer
    Task _creating;              // ends when the wish is told
    float _keyboard_lift = 0;

    Ref<KingdomRow> _kingdom;
    std::array<Ref<Panel>, NUM_CLASSI> _cards;
    std::array<Ref<Button>, 2> _sexes, _shapes;

    Ref<Label> _class_name;
    Ref<PictureBox> _calligraphy;
    TextPages _pages;
    Ref<ClassStats> _stats;

    Ref<Grid> _bottom;
    Ref<LineEdit> _name_input;
    Ref<Button> _confirm, _cancel;
    Ref<PopupIntro> _message;
};
