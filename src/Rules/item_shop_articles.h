// What the item mall sells. The server tells all of it, and the catalogue keeps it by category.
//
//     articles.aggiungi(2, 0, article);
//     for (const auto& article : in_shown_order(articles.all())) ...
//
// Sums are exact, up to the largest that the protocol carries.
#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/numbers.h"

struct ItemShopArticle {
    static constexpr int GETTONE_COSTUME = 51130;  // the item that some are paid with
    static constexpr u8 VALUTA_GETTONE = 1;        // their currency; all others cost coins of the mall

    u32 id = 0;
    u32 vnum = 0;
    i64 price = 0;    // of one
    int top = -1;     // its place among the hot ones, from 0 to 10; others have none
    u8 discount = 0;  // in percent
    i64 time = 0;     // when its sale ends, in Unix seconds; 0: never
    i64 added = 0;    // when it came, too
    int max = 0;      // how many can still be bought
    u8 currency = 0;
    friend bool operator==(const ItemShopArticle&, const ItemShopArticle&) = default;

    bool for_tokens() const { return currency == VALUTA_GETTONE; }
    bool ranked() const { return top >= 0 && top <= 10; }
    bool has_deadline() const;  // one that is near enough to be told
    bool is_offer() const { return discount > 0 || has_deadline(); }
    bool is_new() const;
    bool expired() const;
    bool sold_out() const { return max == 0; }

    int most_at_once() const;             // 1 to 20; what costs more than anybody can own isn't sold
    i64 full_price(int count = 1) const;  // without the discount
    i64 price_of(int count = 1) const;
};

using ItemShopArticles = std::vector<std::shared_ptr<const ItemShopArticle>>;
ItemShopArticles in_shown_order(ItemShopArticles articles);

class ItemShopCatalogue {
public:
    static constexpr int SUBCATEGORIES = 10;

    int update_time = -1;   // the server's version of it
    void svuota(int time);  // unless it is this one already
    void aggiungi(int category, int subcategory, const ItemShopArticle& article);
    // Every article with that id; false: there is none.
    bool change(u32 id, const std::function<void(ItemShopArticle& article)>& change_it);

    // In the order in which they came, by category.
    ItemShopArticles all() const;
    ItemShopArticles all_of(int category, int subcategory = -1) const;  // -1: of all ten
    std::shared_ptr<const ItemShopArticle> with_id(u32 id) const;       // null: it isn't sold here
    std::shared_ptr<const ItemShopArticle> with_vnum(int vnum) const;

    // What the featured view shows: what is hot, on offer or new, and all when nothing is.
    ItemShopArticles vetrina() const;
    ItemShopArticles popolari() const;
    ItemShopArticles offerte() const;

    std::vector<int> categories() const;

private:
    using Shelf = std::vector<std::shared_ptr<ItemShopArticle>>;
    struct Category {
        int number;
        std::array<Shelf, SUBCATEGORIES> shelves;
    };
    ItemShopArticles chosen(const std::function<bool(const ItemShopArticle&)>& fits) const;

    std::vector<Category> _categories;
};
