// An article of the item mall among the others: what it is, what it costs, and how many of it one wants.
#pragma once

#include <memory>

#include "engine/ui/controls.h"
#include "src/Rules/item_shop_articles.h"

class ItemShopCard : public Panel {
public:
    explicit ItemShopCard(std::shared_ptr<const ItemShopArticle> its_article);

    const std::shared_ptr<const ItemShopArticle> article;
    void refresh();  // the article has changed

    Signal<> tried;
    Signal<void(int count)> wanted;

private:
    void add_to_count(int more);

    int _count = 1;
    Ref<RichText> _price;
    Ref<Label> _count_label;
    Ref<Button> _buy;
};
