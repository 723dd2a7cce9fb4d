// The flags below the first screen's form, one for each language. Another one than the present is asked for first,
// because the game starts again in it.
//
//     std::make_unique<LanguageFlags>(*this, Signal<>(this, reload_game))
#pragma once

#include <string>

#include "engine/core/signal.h"
#include "engine/ui/containers.h"

class LanguageFlags : public Row {
public:
    LanguageFlags(Control& screen, Signal<> changed);  // the question lies over that one

private:
    void _chiedi_lingua(const std::string& code);
    void _cambia_lingua(const std::string& code);

    Control& _screen;
    const Signal<> _changed;
    Ref<Control> _question;
};
