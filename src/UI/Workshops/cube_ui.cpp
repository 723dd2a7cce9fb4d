/*
 * Lists recipes and shows the materials, result and chance of the one selected. Rows of the list
 * and entries of _recipes share their index, which put_recipe keeps in step, while the server
 * knows a recipe by its number. set_recipes starts afresh by putting recipes one at a time, and
 * show_recipe selects one and enables the button that asks for it.
 */
#include "src/UI/Workshops/cube_ui.h"

#include <algorithm>

#include "engine/text/utf8.h"
#include "src/Chat/testi_gioco.h"
#include "src/Services/items.h"
#include "src/UI/Kit/item_grid.h"
#include "src/UI/Kit/kalvo2_ui.h"

using namespace Kalvo2Ui;

namespace {

// An item without a known name still gets a readable row.
std::string name_of(int vnum) {
    const std::string known = item_name(vnum);
    return known.empty() ? "???" : known;
}

}  // namespace

CubeUI::CubeUI() : DraggableWindow({.name = "CubeUI", .place = top_left({200, 150}), .visible = false}) {
    const auto material = [this](int number) {
        MaterialCell& made = _materials[size_t(number)];
        return column{.min_size = {64, 0}, .gap = 2}(
            made.cell = item_grid{.place = pinned({0.5f, 0}), .side = 38},
            made.name = label{.min_size = {0, 16}, .font_size = 11, .align = Align::centre, .ellipsis = true}
        );
    };
    // Sends the recipe's own number, not its row, as numbers may have gaps. The index is valid
    // because the button stays disabled while the selection is -1.
    const auto craft = [this] { craft_requested.emit(_recipes[size_t(_selected_recipe)].number); };
    add(board{.title = interfaccia("CUBE_RENEWAL_TITLE"), .close = {this, &CubeUI::hide_window}}(column{.gap = 8}(
        panel{.style = theme.field.normal}(scroll{
            .min_size = {0, 140}}(_list = item_list{.font_size = 13, .pressed = {this, &CubeUI::show_recipe}})),
        row{.gap = 4}(each(MAX_MATERIALS, material)),
        row{.gap = 8}(
            _result = item_grid{.side = 46},
            _result_name = label{.share = 1, .color = GOLD, .ellipsis = true}
        ),
        _chance = chance_bar(),
        _ok = button{.place = centred, .min_size = {120, 30}, .text = interfaccia("OK"), .pressed = {this, craft}}
    )));
    // Comes after add, because it writes to widgets that exist only once the tree is built.
    set_recipes({});
}

void CubeUI::set_recipes(std::vector<CubeRecipe> recipes) {
    _recipes.clear();
    _list->items = std::vector<ListItem>();
    _selected_recipe = -1;
    for (CubeRecipe& recipe : recipes) put_recipe(std::move(recipe));
    // A default recipe has no materials and result 0, so it empties every cell left from the last
    // selection.
    show_details({});
    _ok->disabled = true;
}

void CubeUI::put_recipe(CubeRecipe recipe) {
    // An unknown number gives the end, so index equals the size and the resize adds one entry.
    // With numbers 3 and 7 listed, 7 gives index 1 and replaces it, while 9 gives index 2 and
    // makes the size 3.
    const auto same = std::ranges::find(_recipes, recipe.number, &CubeRecipe::number);
    const size_t index = size_t(same - _recipes.begin());
    _recipes.resize(std::max(_recipes.size(), index + 1));
    _list->items.change([&](std::vector<ListItem>& rows) {
        rows.resize(_recipes.size());
        // Reads the recipe here, before it is moved into _recipes below.
        rows[index] = {.text = name_of(recipe.result_vnum), .icon = item_icon(recipe.result_vnum)};
    });
    _recipes[index] = std::move(recipe);
    // The selected recipe may just have been replaced, so its details are drawn again.
    if (int(index) == _selected_recipe) show_recipe(_selected_recipe);
}

void CubeUI::show_recipe(int index) {
    if (index < 0 || index >= std::ssize(_recipes)) return;
    _selected_recipe = index;
    _list->select(index);
    show_details(_recipes[size_t(index)]);
    _ok->disabled = false;
}

void CubeUI::show_details(const CubeRecipe& recipe) {
    constexpr size_t LETTERS = 8;
    // Goes over the cells rather than the materials: unused cells are emptied, and materials
    // beyond the fifth are left out.
    for (size_t i = 0; i < _materials.size(); ++i) {
        const auto& [cell, name] = _materials[i];
        const bool needed = i < recipe.materials.size();
        const Ingredient material = needed ? recipe.materials[i] : Ingredient();
        const ItemRecord item = {.vnum = material.vnum, .count = material.count};
        cell->show(0, needed ? &item : nullptr);
        name->text = needed ? cut_to_length(item_name(item), LETTERS) : "";
    }
    const ItemRecord result = {.vnum = recipe.result_vnum, .count = recipe.result_count};
    // A result_vnum of 0 means that there is no result to show.
    _result->show(0, recipe.result_vnum ? &result : nullptr);
    _result_name->text = recipe.result_vnum ? name_of(recipe.result_vnum) : "";
    show_chance(*_chance, recipe.chance);
}
