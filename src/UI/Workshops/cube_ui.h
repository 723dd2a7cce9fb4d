// What the player can have made of his materials, one recipe at a time.
//
//     gc.cube_ui->set_recipes({{.result_vnum = 404, .chance = 80, .materials = {{.vnum = 505, .count = 2}}}});
//     gc.cube_ui->show_recipe(0);
#pragma once

#include <array>

#include "src/UI/Kit/draggable_window.h"
#include "src/UI/Workshops/workshop.h"

class Button;
class GameClient;
class ItemGrid;
class ItemList;
class Label;

struct CubeRecipe {
    int number = 0;  // the server's, who may leave some out
    int result_vnum = 0;
    int result_count = 1;
    int chance = 0;                          // in percent
    std::vector<Ingredient> materials = {};  // the first five show
};

class CubeUI : public DraggableWindow {
public:
    CubeUI();
    void wire(GameClient& gc);

    void set_recipes(std::vector<CubeRecipe> recipes);
    void put_recipe(CubeRecipe recipe);  // behind the others, or in place of its number's; the selection stays
    void show_recipe(int index);         // as listed; nothing happens for one that isn't there

    Signal<void(int number)> craft_requested;

private:
    static constexpr int MAX_MATERIALS = 5;
    struct MaterialCell {
        Ref<ItemGrid> cell;
        Ref<Label> name;
    };
    void show_details(const CubeRecipe& recipe);

    std::vector<CubeRecipe> _recipes;
    int _selected_recipe = -1;
    Ref<ItemList> _list;
    std::array<MaterialCell, MAX_MATERIALS> _materials;
    Ref<ItemGrid> _result;
    Ref<Label> _result_name;
    Ref<ProgressBar> _chance;
    Ref<Button> _ok;
};
