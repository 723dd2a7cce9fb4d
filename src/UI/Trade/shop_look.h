// How a player's shop looks: its title on one of six plates, and one of thirteen models. He leads through both.
//
//     _look->show(title, style, model);
//     if (_look->stile() != 2) ...
#pragma once

#include "engine/ui/controls.h"

class Pager;
class ShopPlate;

class ShopLookChoice : public Control {
public:
    ShopLookChoice();

    void show(const std::string& title, int style, int model);
    void show_title(const std::string& title);
    int stile() const;
    int modello() const;

private:
    Ref<ShopPlate> _plate;
    Ref<Pager> _style, _model;
};
