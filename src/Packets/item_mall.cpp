// What the item mall sells, what the account has bought there, and its coins.
#include "engine/data/byte_reader.h"
#include "src/Client/made_windows.h"
#include "src/Client/server_commands.h"
#include "src/Client/window_ids.h"
#include "src/Network/network_manager.h"
#include "src/Packets/subjects.h"
#include "src/Player/item_count.h"
#include "src/UI/Display/game_hud.h"
#include "src/UI/Trade/fortune_wheel.h"
#include "src/UI/Trade/item_shop_ui.h"

namespace {

// Opens and closes the item mall, sends its orders to the server as chat commands, and fills its
// window from what comes back. On opening, toggle() asks for the catalogue and tells the time of
// the one the window holds. MALL_NEWS then picks a handler by the byte at 5 for the catalogue, the
// list of purchases, the balance or a changed article. Coins are set only from what the server
// tells, not reckoned when something is bought.
void toggle(GameClient& gc) {
    ItemShopUI& mall = window(gc, gc.item_shop_ui);
    if (is_shown(&mall)) return mall.hide_window();
    mall.apri();
    // std::exchange returns the former value while setting the new one, so the loading sign is
    // switched on at the first opening and off at later ones.
    mall.mostra_caricamento(!std::exchange(mall.richiesta_fatta, true));
    gc.network_manager.send_chat(fill_text("/ishop data %d", mall.dati.update_time));
}

const WindowId ITEM_MALL = {"itemshop", Key::none, toggle};

}  // namespace

void ItemShopUI::wire(GameClient& gc) {
    NetworkManager& session = gc.network_manager;
    // The window gets functions and not numbers, so that it finds the inventory and the race as
    // they are when it asks.
    conta_in_inventario = [&gc](int vnum) { return count_of(gc.items, ItemPlace::bag, vnum); };
    // A negative race becomes 0 for the window.
    mia_razza = [&gc] { return std::max(0, gc._player_race); };
    comando_chat.connect(this, [&session](const std::string& command) { session.send_chat(command); });
    acquisto_confermato.connect(this, [&session](u32 id, int count) {
        // The command names the article and how many, but not the price that the window showed.
        session.send_chat(fill_text("/ishop buy %d %d", id, count));
    });
    messaggio_chat.connect(this, [&gc](const std::string& message) {
        constexpr int COMMAND = 5;  // written in grey
        if (gc.game_hud) gc.game_hud->add_chat_message("", message, COMMAND);
    });
    // A spin that a gate has interrupted is over on the other side, and one that he leaves with the game before that.
    session.phase_changed.connect(this, [this](int phase) {
        if (phase == PHASE_GAME) ruota->chiudi();
    });
    session.uscita_volontaria.connect(this, [this](const std::string&) { ruota->chiudi(); });
}

namespace {

// ---- The catalogue ----

struct Article : Packet<50> {
    u32 id = at(0);
    u32 vnum = at(4);
    i64 price = at(8);
    i32 top = at(16);
    u8 discount = at(20);
    i32 time = at(21);
    i32 added = at(25);
    // The 16 bytes from 29 to 44, between this and the field before it, aren't read.
    i32 max = at(45);
    u8 currency = at(49);

    ItemShopArticle article() const {
        return {
            .id = id,
            .vnum = vnum,
            .price = price,
            .top = top,
            .discount = discount,
            .time = time,
            .added = added,
            .max = max,
            .currency = currency,
        };
    }
};

// In each category its subcategories, and in each of these its articles.
void read_articles(BytesView packet, int categories, ItemShopUI& mall) {
    // One allowance for the whole packet, not for each category. Once it is used up, no more
    // articles are added, wherever the loops stand.
    int room = 5000;  // for what a packet may bring: nobody looks through more
    ByteReader in(packet);
    // A count far beyond the real contents does no harm to the loop: it ends as soon as a read
    // fails. A negative one skips it altogether.
    for (int i = 0; i < categories && !in.failed(); ++i) {
        // The two bytes are read in the order in which the variables are declared, so they mustn't
        // change places.
        const u8 category = in.u8(), subcategories = in.u8();
        for (int j = 0; j < subcategories && !in.failed(); ++j) {
            const u8 subcategory = in.u8();
            // The stated number is only an upper limit. If 300 are announced and 120 bytes are
            // left, two articles of 50 bytes are read, and the remaining 20 bytes end the loop.
            for (int left = in.u16(); left > 0 && in.left() >= Article::LEAST_LENGTH && room > 0; --left, --room)
                mall.aggiungi(category, subcategory, Article{{in.bytes(Article::LEAST_LENGTH)}}.article());
        }
    }
}

struct Catalogue : Packet<22> {
    // Stands where the number of categories would be, so it has to be checked before that number
    // is used for reading.
    static constexpr int UNCHANGED = 9999;
    i64 balance = at(6);
    i32 time = at(14);
    i32 categories = at(18);
    BytesView articles = bytes(22, length());
};
void catalogue(GameClient& gc, const Catalogue& p) {
    ItemShopUI& mall = window(gc, gc.item_shop_ui);
    mall.imposta_monete(p.balance);
    // This has to come before reading, because read_articles only adds to what is there. The main
    // page comes last, when the articles are in.
    mall.svuota(p.time);
    if (p.categories != Catalogue::UNCHANGED) read_articles(p.articles, p.categories, mall);
    mall.pagina_principale();
}

struct ArticleUpdate : Packet<56> {
    // The same 50 bytes as in the catalogue, behind a head of 6.
    Article article = {{bytes(6, Article::LEAST_LENGTH)}};
};
void article_changed(GameClient& gc, const ArticleUpdate& p) {
    window(gc, gc.item_shop_ui).aggiorna_articolo(p.article.id, [&p](ItemShopArticle& known) {
        // It is sent to tell how many are left. One that is filled in may bring another price, too.
        const ItemShopArticle told = p.article.article();
        // Only an update with the same vnum and a price above 0 replaces the whole article. With a
        // price of 0 just the new max is taken, and the rest stays as it was.
        if (told.vnum == known.vnum && told.price > 0) known = told;
        known.max = told.max;
    });
}

// ---- Purchases and coins ----

struct LogRow : Packet<91> {
    std::string account = text(4, 25);
    std::string date = text(29, 21);
    i32 time = at(50);
    std::string address = text(54, 16);
    u32 vnum = at(74);
    i32 count = at(78);
    i64 price = at(82);
    u8 currency = at(90);

    // Filled by position: date, account and address are all strings, so a change of order here or
    // in ItemShopLogRow would go unnoticed by the compiler.
    ItemShopLogRow row() const { return {date, time, account, address, int(vnum), count, price, currency}; }
};

struct Purchases : Packet<10> {
    static constexpr int MOST = 1000;  // each becomes a line of the list
    i32 count = at(6);
    // The count is brought between 0 and 1000 before the cast, since a negative number would
    // become a huge size_t.
    std::vector<LogRow> rows = pieces<LogRow>(10, size_t(std::clamp(count, 0, MOST)));
};
void purchases(GameClient& gc, const Purchases& p) {
    std::vector<ItemShopLogRow> rows;
    for (const LogRow& row : p.rows) rows.push_back(row.row());
    window(gc, gc.item_shop_ui).imposta_registro(std::move(rows));
}

struct Balance : Packet<14> {
    i64 balance = at(6);
    // Lies behind the 14 bytes that the packet must have. If it isn't 0, one purchase follows at
    // 15.
    u8 bought = at(14);
    std::vector<LogRow> rows = pieces<LogRow>(15, bought ? 1 : 0);
};
void balance(GameClient& gc, const Balance& p) {
    ItemShopUI& mall = window(gc, gc.item_shop_ui);
    // A purchase is added to the list that is already shown, while purchases() replaces the whole
    // list.
    for (const LogRow& row : p.rows) mall.registro_aggiungi(row.row());
    mall.imposta_monete(p.balance);
}

const PacketTable<GameClient> MALL_NEWS = {
    {.kind_at = 5},
    {{0, catalogue}, {1, purchases}, {3, balance}, {6, article_changed}},
};
const PacketSubject MALL = {{GC_ITEMSHOP, MALL_NEWS}};

using Words = ServerCommand::Words;

// The same news of a purchase as a text command. The date is spread over two words, which are
// joined again with a space; no currency is told, so that field keeps its default.
const ServerCommand BOUGHT = {"ItemShopAppendLog", 8, [](GameClient& gc, const Words& words) {
                                  window(gc, gc.item_shop_ui)
                                      .registro_aggiungi({
                                          .date = words[1] + " " + words[2],
                                          .time = words.amount(3),
                                          .account = words[4],
                                          .address = words[5],
                                          .vnum = words.number(6),
                                          .count = words.number(7),
                                          .price = words.amount(8),
                                      });
                              }};

}  // namespace
