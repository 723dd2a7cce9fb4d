// What a smith offers to make of an item: each offer a page, with the materials, the price and the chance of success.
//
//     window(gc, gc.refine_ui).show_refine(offers);
//
// It judges nothing: the player may accept whatever he has, and the server refuses.
#pragma once

#include <array>

#include "src/UI/Kit/draggable_window.h"
#include "src/UI/Workshops/workshop.h"

class Button;
class GameClient;
class ItemGrid;
class Label;
class RichText;

struct RefineRecipe {
    int type = 0;
    int pos = -1;  // where the item lies in the bag
    int result_vnum = 0;
    std::vector<Ingredient> materials = {};  // at most five
    i64 cost = 0;
    int chance = 0;  // in percent
    int special_storage = 1;
    int index = 0;
};

class RefineUI : public DraggableWindow {
public:
    RefineUI();
    void wire(GameClient& gc);

    std::vector<RefineRecipe> arriving;  // pages of the next offer, until the server has it shown
    void show_refine(std::vector<RefineRecipe> offers);
    std::pair<int, int> pagina() const { return {_page + 1, int(_voci.size())}; }  // which one, and of how many
    const RefineRecipe& shown_offer() const { return _voci[size_t(_page)]; }

    Signal<void(const RefineRecipe& offer)> refine_confirmed;
    Signal<> refine_cancelled;

    void _on_confirm() { refine_confirmed.emit(shown_offer()); }
    bool esc_premuto() override;

private:
    static constexpr int MATERIAL_SLOTS = 5;
    struct MaterialRow {
        Ref<Control> row;
        Ref<ItemGrid> cell;
        Ref<RichText> text;
    };
    std::unique_ptr<Control> arrow(const std::string& name, Rect picture, int way);
    void show_page(int page);
    void show_material(const MaterialRow& row, const Ingredient& material);

    std::vector<RefineRecipe> _voci;
    int _page = 0;
    Ref<ItemGrid> _result;
    std::array<MaterialRow, MATERIAL_SLOTS> _materials;
    Ref<Label> _name, _cost, _chance, _page_box;
    Ref<ProgressBar> _chance_bar;
    struct Arrow {
        Ref<Button> button;
        int way;
    };
    std::vector<Arrow> _arrows;
};
