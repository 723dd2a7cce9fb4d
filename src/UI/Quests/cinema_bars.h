// Black bars above and below the world while somebody tells a story. The game's display makes room for them: the
// windows beside them are hidden, and come back when the bars are gone.
//
//     bars._tenda(CinemaBars::IN);   // a page begins
//     bars._tenda(CinemaBars::OUT);  // the story is over
//
// Bars that nobody sends away after a page has closed go by themselves.
#pragma once

#include <vector>

#include "engine/ui/control.h"

class CinemaBars : public Control, public EveryFrame {
public:
    CinemaBars();

    enum Way { OUT = -1, STAY = 0, IN = 1 };
    void _tenda(Way way);
    void page_open(bool open);  // while none is, standing bars only wait for the next one
    void vanish();              // at once

    void update(double delta) override;
    void leaving() override { _ripristina_finestre(); }  // some windows stay when the others go

private:
    static float _altezza_tenda();
    void draw(const Canvas& canvas) const override;
    void _nascondi_finestre();
    void _ripristina_finestre();

    Way _tenda_modo = STAY;
    float _tenda_pos = 0;  // how far they reach into the screen
    bool _tenda_alzata = false;
    bool _page_open = false;
    double _orfana = 0;  // seconds without a page
    std::vector<Ref<Control>> _nascoste;
};
