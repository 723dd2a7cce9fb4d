/*
 * Lets him choose a style and a model with two pagers, under a preview of the plate. The pagers
 * themselves hold the choice, counted from 0, and stile() and modello() just read their pages. The
 * preview follows the style pager, while its title comes from the owner through show_title().
 */
#include "src/UI/Trade/shop_look.h"

#include "src/Player/player_shop.h"
#include "src/Services/asset_registry.h"
#include "src/UI/Kit/pager.h"
#include "src/UI/Trade/shop_plate.h"

namespace {

std::string style_title(int style) { return fill_text("%d/%d", style + 1, ShopState::STYLES); }

// Without the registry, or without a name in it, the vnum stands in for the name.
std::string model_title(int model) {
    const int vnum = ShopState::FIRST_MODEL + model;
    const auto* registry = service<AssetRegistry>();
    const std::string name = registry ? registry->get_nome_mob(vnum) : "";
    return fill_text("%d/%d %s", model + 1, ShopState::MODELS, name.empty() ? std::to_string(vnum) : name);
}

}  // namespace

ShopLookChoice::ShopLookChoice() {
    // The preview is cut off at its room. A plate in a special style is 6 * 35 + 160 = 370 wide
    // with 35 characters, so longer titles reach beyond it.
    constexpr Vec2 LONGEST_PLATE = {370, 50};
    constexpr float LONGEST_NAME = 200;
    const auto show_style = [this](int style) { _plate->style = style; };
    add(column{.gap = 6}(
        space{
            .min_size = LONGEST_PLATE,
            .clipping = Clipping::rect}(_plate = shop_plate{.name = "Cartello", .place = centred}),
        _style =
            pager{
                .name = "Stile",
                .pages = ShopState::STYLES,
                .title_width = LONGEST_NAME,
                .title = style_title,
                .changed = {this, show_style},
            },
        _model =
            pager{
                .name = "Modello",
                .pages = ShopState::MODELS,
                .title_width = LONGEST_NAME,
                .title = model_title,
            }
    ));
}

void ShopLookChoice::show(const std::string& title, int style, int model) {
    show_title(title);
    // Sets the plate as well as the pager, so the preview doesn't depend on the pager reporting a
    // page that was set from code.
    _plate->style = style;
    _style->page = style;
    _model->page = model;
}

void ShopLookChoice::show_title(const std::string& title) { _plate->text = title; }
int ShopLookChoice::stile() const { return _style->page; }
int ShopLookChoice::modello() const { return _model->page; }
