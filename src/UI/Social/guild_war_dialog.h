// Declares war on a guild, or answers the declaration of another one. Escape doesn't close it: he who has been asked
// would say no by it.
//
//     GuildWarDialog& dialog = gc.ui_container.add<GuildWarDialog>();                      // whom, and how?
//     gc.ui_container.add<GuildWarDialog>(GuildWarDialog::Declaration{"Lupi", 1});        // yes or no?
#pragma once

#include "src/UI/Kit/kalvo2_ui.h"

class GuildWarDialog : public Control {
public:
    struct Declaration {
        std::string guild;
        int type;
    };
    GuildWarDialog();                                   // declares a war
    explicit GuildWarDialog(const Declaration& asked);  // answers this one

    const bool answers;
    const std::string guild;  // that has declared it
    int type() const;
    Ref<LineEdit> field;  // where he writes whom he means; null in an answer
    Ref<Button> ok, cancel;

    Signal<void(const std::string& guild, int type)> agreed;  // OK, with the name without the blanks around it
    Signal<void(const std::string& guild)> cancelled;

private:
    GuildWarDialog(const Declaration& asked, bool answers);
    void entered() override;
    void agree();
    void close();

    const std::shared_ptr<ButtonGroup> _types = std::make_shared<ButtonGroup>();
};
