/*
 * The catalogue holds articles by category and shelf, and its lists share them instead of copying.
 * So what change() or aggiungi() alters in place also shows in lists handed out before. The
 * featured views and the searches by number go through chosen(), which filters all() and drops
 * equal articles; in_shown_order() can then sort the result. Newness and deadlines are measured
 * against the present time at each call, so a view may change though no article did.
 */
#include "src/Rules/item_shop_articles.h"

#include <algorithm>
#include <limits>
#include <tuple>

#include "engine/platform/platform.h"

namespace {

constexpr i64 DAY = 24 * 60 * 60;

i64 unix_now() { return i64(platform.unix_time()); }

}  // namespace

// ---- One article ----

bool ItemShopArticle::has_deadline() const { return time > 0 && time <= unix_now() + 180 * DAY; }
bool ItemShopArticle::is_new() const { return added > unix_now() - 3 * DAY; }
bool ItemShopArticle::expired() const { return time != 0 && time < unix_now(); }

int ItemShopArticle::most_at_once() const {
    constexpr i64 MOST = 20;
    // Keeps price times count within an i64: at a price of 10^18 the division gives 9, so at most
    // 9 go at once. Above half the largest i64 it is 1.
    return price <= 0 ? MOST : int(std::clamp<i64>(std::numeric_limits<i64>::max() / price, 1, MOST));
}

i64 ItemShopArticle::full_price(int count) const {
    // The clamp makes the product fit. A count of 0 is taken as 1, and a negative price as 0.
    return std::max<i64>(0, price) * std::clamp(count, 1, most_at_once());
}

i64 ItemShopArticle::price_of(int count) const {
    const i64 full = full_price(count), part = 100 - std::min<i64>(discount, 100);
    // For 250 at 15 percent off, part is 85: 2 * 85 = 170, and 50 * 85 / 100 = 42, together 212,
    // the same as 212.5 rounded down. A discount above 100 counts as 100.
    return full / 100 * part + full % 100 * part / 100;  // the product of both may be too large
}

ItemShopArticles in_shown_order(ItemShopArticles articles) {
    const auto place = [](const std::shared_ptr<const ItemShopArticle>& article) {
        constexpr i64 LAST = std::numeric_limits<i64>::max();
        // Compared from the top, the smaller first: ranked ones by place, then the nearest
        // deadline, the larger discount, the newest arrival and the higher id. LAST puts those
        // without rank or deadline behind those that have one.
        return std::tuple(
            article->ranked() ? article->top : LAST,
            article->has_deadline() ? article->time : LAST,
            -int(article->discount),
            article->is_new() ? -article->added : 0,
            -i64(article->id)
        );
    };
    std::ranges::stable_sort(articles, {}, place);
    return articles;
}

// ---- The catalogue ----

void ItemShopCatalogue::svuota(int time) {
    // With the same version the articles stay, and aggiungi() updates them one by one.
    if (time != update_time) _categories.clear();
    update_time = time;
}

// One that lies there already is told anew: the client may have asked twice.
void ItemShopCatalogue::aggiungi(int category, int subcategory, const ItemShopArticle& article) {
    auto place = std::ranges::find(_categories, category, &Category::number);
    // Done before the subcategory is checked, so categories() also names a category whose article
    // was turned away.
    if (place == _categories.end()) place = _categories.insert(place, {category, {}});
    if (subcategory < 0 || subcategory >= SUBCATEGORIES) return;
    Shelf& shelf = place->shelves[size_t(subcategory)];
    const auto known = std::ranges::find(shelf, article.id, [](const auto& held) { return held->id; });
    if (known == shelf.end()) shelf.push_back(std::make_shared<ItemShopArticle>(article));
    else **known = article;
}

bool ItemShopCatalogue::change(u32 id, const std::function<void(ItemShopArticle& article)>& change_it) {
    bool found = false;
    for (Category& category : _categories)
        for (Shelf& shelf : category.shelves)
            for (const auto& article : shelf) {
                // Goes on after a match, because each shelf holds an object of its own for the
                // same id.
                if (article->id != id) continue;
                change_it(*article);
                found = true;
            }
    return found;
}

ItemShopArticles ItemShopCatalogue::all() const {
    ItemShopArticles found;
    for (const Category& category : _categories) std::ranges::copy(all_of(category.number), std::back_inserter(found));
    return found;
}

ItemShopArticles ItemShopCatalogue::all_of(int category, int subcategory) const {
    ItemShopArticles found;
    const auto known = std::ranges::find(_categories, category, &Category::number);
    if (known == _categories.end()) return found;
    for (int shelf = 0; shelf < SUBCATEGORIES; ++shelf)
        if (subcategory < 0 || subcategory == shelf)
            std::ranges::copy(known->shelves[size_t(shelf)], std::back_inserter(found));
    return found;
}

std::shared_ptr<const ItemShopArticle> ItemShopCatalogue::with_id(u32 id) const {
    const ItemShopArticles found = chosen([id](const ItemShopArticle& article) { return article.id == id; });
    return found.empty() ? nullptr : found.front();
}
std::shared_ptr<const ItemShopArticle> ItemShopCatalogue::with_vnum(int vnum) const {
    const ItemShopArticles found = chosen([&](const ItemShopArticle& article) { return int(article.vnum) == vnum; });
    return found.empty() ? nullptr : found.front();
}

std::vector<int> ItemShopCatalogue::categories() const {
    std::vector<int> numbers;
    for (const Category& category : _categories) numbers.push_back(category.number);
    return numbers;
}

// ---- Views ----

// What lies in two categories is shown once.
ItemShopArticles ItemShopCatalogue::chosen(const std::function<bool(const ItemShopArticle&)>& fits) const {
    ItemShopArticles found;
    for (const auto& article : all()) {
        // Compares all fields, not just the id: one id at two prices is shown twice.
        const auto is_same = [&](const auto& earlier) { return *earlier == *article; };
        if (fits(*article) && std::ranges::none_of(found, is_same)) found.push_back(article);
    }
    return found;
}

ItemShopArticles ItemShopCatalogue::vetrina() const {
    ItemShopArticles found = chosen([](const ItemShopArticle& article) {
        return article.ranked() || article.is_offer() || article.is_new();
    });
    return found.empty() ? chosen([](const ItemShopArticle&) { return true; }) : found;
}
ItemShopArticles ItemShopCatalogue::popolari() const { return chosen(&ItemShopArticle::ranked); }
ItemShopArticles ItemShopCatalogue::offerte() const { return chosen(&ItemShopArticle::is_offer); }
