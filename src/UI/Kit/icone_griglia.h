// Draws the items of a grid over its cells: a tall one covers the cells below its own, and each shows how many there
// are.
//
//     _icons = add<IconeGriglia>(cells, COLUMNS);  // beside the grid and above it
//     _icons->imposta(3, item.vnum, "5");
//     const int cell = _icons->proprietario(clicked);
//
// The cells stay what one clicks; this is like air.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/text/text.h"
#include "engine/ui/buttons.h"

class IconeGriglia : public Control, public EveryFrame {
public:
    IconeGriglia(std::vector<Ref<Button>> cells, int columns);

    const std::vector<Ref<Button>> celle;  // row by row
    const int colonne;

    // Whether an item of that height would lie within the grid. Others may be in its way.
    static bool entra(int cell, int height, int columns, int cells) {
        return cell >= 0 && cell + (height - 1) * columns < cells;
    }

    int imposta(int cell, int vnum, const std::string& text = "");  // answers how many cells it covers
    void svuota(int cell);

    int proprietario(int cell) const;  // the cell whose item lies there; mostly itself
    int taglia_in(int cell) const;

private:
    struct Item {
        Picture icon;
        int height = 1;
        Text text;
    };
    struct Shown {  // where and how an item is seen
        Rect area;
        Color tint;
        friend bool operator==(const Shown&, const Shown&) = default;
    };
    void update(double) override;
    void draw(const Canvas& canvas) const override;
    std::map<int, Shown> shown() const;

    std::map<int, Item> _items;  // by cell
    std::map<int, Shown> _shown;
};
