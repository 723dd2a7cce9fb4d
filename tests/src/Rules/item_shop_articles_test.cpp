// What the item mall sells: in which order it is shown, and what it costs.
#include "src/Rules/item_shop_articles.h"

#include <limits>

#include "tests/kit/content_test.h"

namespace {

using Ids = std::vector<u32>;

constexpr i64 NOW = 1'800'000'000, DAY = 86400, MOST = std::numeric_limits<i64>::max();

class ItemShopArticlesTest : public ContentTest {
protected:
    ItemShopArticlesTest() {
        platform.unix_time = [] { return double(NOW); };
    }
    // A new time makes the catalogue drop what it held. Articles are numbered from 1 and put by
    // turns into places 0 and 1 of category 3, so the even numbers are in place 1.
    void sell(std::vector<ItemShopArticle> articles) {
        catalogue.svuota(++_time);
        for (size_t i = 0; i < articles.size(); ++i) {
            articles[i].id = u32(i + 1);
            catalogue.aggiungi(3, int(i) % 2, articles[i]);
        }
    }
    static Ids shown(const ItemShopArticles& articles) {
        Ids ids;
        for (const auto& article : in_shown_order(articles)) ids.push_back(article->id);
        return ids;
    }
    ItemShopCatalogue catalogue;

private:
    int _time = 0;
};

TEST_F(ItemShopArticlesTest, WhatIsHotComesFirstThenWhatEndsSoon) {
    sell({
        {.top = 11},                // 1: no place at all
        {.top = 7},                 // 2
        {.top = 3, .discount = 5},  // 3
        {.time = NOW + 2 * DAY},    // 4
        {.time = NOW - DAY},        // 5: over, but still told
        {.time = NOW + 181 * DAY},  // 6: too far away to be told
        {.discount = 20},           // 7
        {.discount = 30},           // 8
        {.added = NOW - DAY},       // 9
        {.added = NOW - 2 * DAY},   // 10
        {.added = NOW - 40 * DAY},  // 11
    });
    // First come the places 3 and 7, then what ends, the earliest first, then discounts from the
    // largest, then what is new from the newest. The rest follows with the highest number first. A
    // place of 11 counts as none.
    EXPECT_EQ(shown(catalogue.all()), Ids({3, 2, 5, 4, 8, 7, 9, 10, 11, 6, 1}));
    EXPECT_EQ(shown(catalogue.popolari()), Ids({3, 2}));
    EXPECT_EQ(shown(catalogue.offerte()), Ids({3, 5, 4, 8, 7}));
    // The front window leaves out 11, 6 and 1: added too long ago, ending too far away, and
    // without a valid place.
    EXPECT_EQ(shown(catalogue.vetrina()), Ids({3, 2, 5, 4, 8, 7, 9, 10}));
    EXPECT_EQ(shown(catalogue.all_of(3, 1)), Ids({2, 4, 8, 10, 6}));
    EXPECT_TRUE(catalogue.with_id(5)->expired());
    EXPECT_FALSE(catalogue.with_id(6)->expired());

    sell({{.price = 1}, {.price = 2}});  // nothing is special, so all of it is shown
    EXPECT_EQ(shown(catalogue.vetrina()), Ids({2, 1}));
}

TEST_F(ItemShopArticlesTest, TheSameCatalogueIsHeldOnce) {
    sell({{.price = 10}, {.price = 20}});
    // With the time it already has, the catalogue keeps its articles. Number 1 is then replaced,
    // not added, and 2 is still there.
    catalogue.svuota(catalogue.update_time);
    catalogue.aggiungi(3, 0, {.id = 1, .price = 15});  // the client has asked twice
    catalogue.aggiungi(3, 10, {.id = 9});              // there is no such place
    EXPECT_EQ(shown(catalogue.all()), Ids({2, 1}));
    EXPECT_EQ(catalogue.with_id(1)->price, 15);
}

TEST_F(ItemShopArticlesTest, SumsAreExactUpToTheLargest) {
    // The discount is in percent and the result is rounded down: 999 less 1 % is 989.01, which
    // costs 989. More than 100 % makes it free, not negative.
    const struct {
        i64 price;
        u8 discount;
        int count;
        i64 full, reduced;
    } cases[] = {
        {1500, 15, 2, 3000, 2550},
        {29, 0, 1, 29, 29},
        {999, 1, 1, 999, 989},
        {100, 250, 1, 100, 0},
        {MOST, 0, 1, MOST, MOST},
        {MOST, 0, 20, MOST, MOST},  // nobody could pay two of them
        {MOST, 50, 1, MOST, MOST / 2},
        {MOST / 20, 0, 20, MOST / 20 * 20, MOST / 20 * 20},
        {9'007'199'254'740'993, 0, 1, 9'007'199'254'740'993, 9'007'199'254'740'993},  // lost by real numbers
    };
    for (const auto& [price, discount, count, full, reduced] : cases) {
        const ItemShopArticle article = {.price = price, .discount = discount};
        EXPECT_EQ(article.full_price(count), full);
        EXPECT_EQ(article.price_of(count), reduced) << price;
    }
}

}  // namespace
