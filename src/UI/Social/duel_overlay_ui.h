// The start and the end of a duel, in large signs over the middle of the screen: 3, 2, 1, go, and who has won. What
// comes next takes the place of what still shows.
//
//     duel.avvia_conto(3, "Arvid", "Odo");
//     duel.risultato("Arvid", "Odo", gc.game_manager.player_name);
#pragma once

#include <string>
#include <vector>

#include "engine/core/wait.h"
#include "engine/ui/controls.h"

class DuelOverlayUI : public Layer {
public:
    DuelOverlayUI();

    void avvia_conto(int secondi, const std::string& sfidante = "", const std::string& accettante = "");
    void via();  // unless the countdown has said so already
    void risultato(const std::string& vincitore, const std::string& perdente, const std::string& io);

    std::string ultimo_evento;  // the last line of the log, for the live test

private:
    struct DuelStep {
        double duration;
        std::string picture;  // or instead of it:
        std::string title = {}, line = {};
        Color color = {};
    };
    void start(std::vector<DuelStep> steps);
    Task play(std::vector<DuelStep> steps);
    void begin(const DuelStep& step);
    void show_at(const DuelStep& step, float part);
    void tell(const std::string& event);

    Ref<PictureBox> _picture;
    Ref<Label> _title, _line;
    Task _playing;
    bool _gone = false;  // "go" has been shown since the last countdown began
};
