/*
 * Puts the chosen article on a dummy and offers it for sale, with chips for class and sex where
 * its variants name races. seleziona gathers the variants and the races they suit, then picks a
 * race; a click on a chip comes in later at change_to, which may swap the article for a sold
 * variant. Both end in stand_as, which sets class and sex, has the figure built and refreshes the
 * texts. The buy button emits whatever article is current by then, so it sells what is seen.
 */
#include "src/UI/Trade/item_shop_preview.h"

#include <algorithm>
#include <bit>

#include "engine/scene/mesh_node.h"
#include "src/Chat/chat_codes.h"
#include "src/Chat/testi_gioco.h"
#include "src/Rules/classes.h"
#include "src/Services/items.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/touch_ui.h"
#include "src/UI/Trade/item_shop_costumes.h"
#include "src/UI/Trade/item_shop_figure.h"
#include "src/UI/Trade/item_shop_texts.h"
#include "src/World/Actors/pc_models.h"

using namespace Kalvo2Ui;

namespace {

int race_of(int which_class, int sex) { return CLASSI[which_class].razze[size_t(sex)]; }
bool has(u32 races, int race) { return (races >> race & 1) != 0; }
// 0 stands both for an unlisted vnum and for one that suits everybody, so such a variant adds no
// bit to _races.
u32 races_of(int vnum) {
    const auto row = ItemShopCostumes::info(vnum);
    return row ? row->race_mask : 0;
}

}  // namespace

ItemShopAnteprima::ItemShopAnteprima(const ItemShopCatalogue& catalogue)
    : Control(space{.name = "Anteprima", .min_size = {250, 0}}), _catalogue(catalogue) {
    const auto chip = [](const std::string& text, const std::shared_ptr<ButtonGroup>& group, Callback<> pressed) {
        button made = {
            .min_size = {0, for_fingers(24, 34)},
            .share = 1,
            .text = testo(text),
            .font_size = 12,
            .ellipsis = true,
            .style = theme.tab,
            .group = group,
        };
        made.pressed.connect(std::move(pressed));
        return made;
    };
    const auto classes = std::make_shared<ButtonGroup>(), sexes = std::make_shared<ButtonGroup>();
    const auto class_chip = [&](int number) {
        // Changes the class and keeps the sex; the sex chips do the reverse. Both values are read
        // at the click, not when the chip is made.
        const auto choose = [this, number] { change_to(race_of(number, _sex)); };
        return _class_chips[size_t(number)] = chip(
                   fill_text("CATEGORY_2_SUB_%d_NAME", number),
                   classes,
                   {this, choose}
               );
    };
    const auto sex_chip = [&](int number) {
        const auto choose = [this, number] { change_to(race_of(_class, number)); };
        return _sex_chips[size_t(number)] = chip(number ? "ITEMSHOP_SEX_F" : "ITEMSHOP_SEX_M", sexes, {this, choose});
    };
    // art is set by then: the button stays hidden until aggiorna has found an article.
    const auto buy = [this] { compra.emit(*art); };
    BoxStyle frame = slot_bar();
    frame.padding = {1, 1};  // the picture reaches its edge
    add(column{.gap = 6}(
        label{
            .text = semplice("ITEMSHOP_PREVIEW"),
            .color = GOLD,
            .align = Align::centre,
            .ellipsis = true,
        },
        panel{.min_size = {250, 300}, .style = frame}(
            _figure = std::make_unique<ItemShopFigure>(),
            _hint =
                label{
                    .place = stretched({0, 0}, {1, 1}, 12),
                    .text = semplice("ITEMSHOP_PREVIEW_HINT"),
                    .color = GRIGIO_TESTO,
                    .align = Align::centre,
                    .wrap = true,
                }
        ),
        _name = label{.color = GOLD, .align = Align::centre, .wrap = true},
        _note = label{.font_size = FONT_SIZE, .color = GREY, .align = Align::centre, .ellipsis = true},
        _chips = column{.visible = false, .gap = 4}(
            grid{.columns = 2, .gap = 4}(each(CLASSES, class_chip)),
            row{}(each(SEXES, sex_chip))
        ),
        _buy = button{.min_size = {0, for_fingers(32, 36)}, .visible = false, .ellipsis = true, .pressed = {this, buy}}
    ));
}

int ItemShopAnteprima::razza_manichino() const { return race_of(_class, _sex); }
bool ItemShopAnteprima::shows_model() const { return _figure->figure(); }

// ---- What it shows, and on whom ----

void ItemShopAnteprima::seleziona(const std::shared_ptr<const ItemShopArticle>& article) {
    if (!article) return;
    art = article;
    const int vnum = int(art->vnum);
    _variants = ItemShopCostumes::varianti(vnum);
    _races = 0;
    for (const int variant : _variants) _races |= races_of(variant);
    _creature = ItemShopFigure::is_creature(item_kind(vnum));

    const int race = mia_razza();
    // The player's own race comes first, with the article as clicked if it suits him, otherwise
    // with a variant that does.
    if (ItemShopCostumes::fits(vnum, race)) return stand_as(race);
    if (has(_races, race)) return change_to(race);
    // Nothing here suits the player, so the lowest race of the article itself stands in: mask 12
    // (binary 1100) gives race 2. The mask can't be 0 here, since fits would have accepted it.
    stand_as(std::countr_zero(races_of(vnum)));
}

// With the variant that suits that race, if the mall sells it.
void ItemShopAnteprima::change_to(int race) {
    // The article stays when it suits the race already. Otherwise the first variant that both
    // suits and is in the catalogue takes its place. If none is sold, the old article stays and is
    // shown on the new race.
    if (!has(races_of(int(art->vnum)), race))
        for (const int variant : _variants) {
            const auto sold = has(races_of(variant), race) ? _catalogue.with_vnum(variant) : nullptr;
            if (!sold) continue;
            art = sold;
            break;
        }
    stand_as(race);
}

void ItemShopAnteprima::stand_as(int race) {
    // Masks may hold bits beyond the 8 races that the chips can express; these fall back to race
    // 0.
    if (race < 0 || race >= CLASSES * SEXES) race = 0;
    _class = classe_di_race(race);
    // 1 if the race is the second of its class, otherwise 0. The class must be set first.
    _sex = race_of(_class, 1) == race;
    show_model();
    aggiorna();
}

void ItemShopAnteprima::show_model() {
    const std::string problem = _figure->show(int(art->vnum), razza_manichino());
    // The hint lies over the figure's panel and appears only with a problem to tell.
    _hint->visible = !problem.empty();
    _hint->text = problem;
}

void ItemShopAnteprima::aggiorna() {
    // The window calls this after a change to any article, also before one has been chosen.
    if (!art) return;
    show_chips();
    _name->text = item_name(int(art->vnum));
    const bool one_of_many = ItemShopCostumes::info(int(art->vnum)) && _variants.size() > 1;
    _note->visible = one_of_many;
    _note->text = one_of_many ? formatta("ITEMSHOP_VARIANTS", _variants.size()) : "";
    _buy->text = without_codes(art->for_tokens() ? in_tokens(art->price) : in_coins(art->price_of()));
    _buy->visible = true;
}

void ItemShopAnteprima::show_chips() {
    // Creatures need no wearer, and without race bits there is nothing to choose between.
    _chips->visible = !_creature && _races != 0;
    // A class stays open if either sex has a variant, but a sex is judged for the current class
    // only. With bits for race_of(0, 0) and race_of(1, 1) alone, both classes can be chosen, and
    // each leaves one sex.
    for (int number = 0; number < CLASSES; ++number)
        _class_chips[size_t(number)]->disabled = !has(_races, race_of(number, 0)) && !has(_races, race_of(number, 1));
    for (int number = 0; number < SEXES; ++number)
        _sex_chips[size_t(number)]->disabled = !has(_races, race_of(_class, number));
    // Set here too, because the race may come from seleziona rather than from a click on a chip.
    _class_chips[size_t(_class)]->down = true;
    _sex_chips[size_t(_sex)]->down = true;
}

// ---- For whoever looks for a fault ----

std::string ItemShopAnteprima::descrizione() const {
    const Node3D* model = _figure->figure();
    // Without a model, the hint still holds the problem that show returned.
    if (!model) return fill_text("nessun modello (%s)", *_hint->text);
    const std::vector<MeshNode*> meshes = model->descendants<MeshNode>();
    const auto hair = std::ranges::count_if(meshes, [](const MeshNode* m) { return m->name.starts_with("Capelli_"); });
    const PCModels::Descrizione known = PCModels::descrivi(*model);
    return fill_text(
        "vnum %d razza %d mob %s: %d mesh, %d capelli, %d armi agganciate, stola [%s], varianti %d, prezzo '%s'",
        art->vnum,
        razza_manichino(),
        _creature,
        meshes.size(),
        hair,
        known.armi.size(),
        known.stola,
        _variants.size(),
        *_buy->text
    );
}
