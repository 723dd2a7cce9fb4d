// The column in which one tries on what the item mall sells, before buying it. Where a costume comes in variants, one
// chooses for whom, and sees and buys the one for him.
//
//     _preview->seleziona(article);
#pragma once

#include <array>
#include <memory>

#include "engine/ui/controls.h"
#include "src/Rules/item_shop_articles.h"

class ItemShopFigure;

class ItemShopAnteprima : public Control {
public:
    explicit ItemShopAnteprima(const ItemShopCatalogue& catalogue);

    std::function<int()> mia_razza = [] { return 0; };
    void seleziona(const std::shared_ptr<const ItemShopArticle>& article);  // null: nothing happens
    void aggiorna();                                                        // its price may have changed
    int razza_manichino() const;

    Signal<void(const ItemShopArticle& article)> compra;

    std::shared_ptr<const ItemShopArticle> art;  // the shown one; null: none yet
    bool shows_model() const;
    std::string descrizione() const;  // for whoever looks for a fault

private:
    static constexpr int CLASSES = 4, SEXES = 2;

    void stand_as(int race);
    void change_to(int race);
    void show_model();
    void show_chips();

    const ItemShopCatalogue& _catalogue;
    std::vector<int> _variants;
    u32 _races = 0;  // whom any of the variants suits, by bits
    bool _creature = false;
    int _class = 0, _sex = 0;

    Ref<ItemShopFigure> _figure;
    Ref<Label> _hint, _name, _note;
    Ref<Control> _chips;
    std::array<Ref<Button>, CLASSES> _class_chips;
    std::array<Ref<Button>, SEXES> _sex_chips;
    Ref<Button> _buy;
};
