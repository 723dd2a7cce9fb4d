// The item mall, as the server fills it.
#include "src/UI/Trade/item_shop_ui.h"

#include "src/UI/Trade/fortune_wheel.h"
#include "src/UI/Trade/item_shop_card.h"
#include "src/UI/Trade/item_shop_preview.h"
#include "tests/kit/told_client_test.h"

namespace {

struct Offer {
    u8 category, subcategory;
    ItemShopArticle article;
};

Bytes written(const ItemShopArticle& a) {
    return packet_of(
        a.id, a.vnum, a.price, u32(a.top), a.discount, u32(a.time), u32(a.added), zeros<16>, u32(a.max), a.currency
    );
}

class ItemShopTest : public ToldClientTest {
protected:
    ItemShopTest() {
        platform.unix_time = [] { return NOW; };
        screen.size = {1366, 768};
    }

    void tell_mall(u8 what, const Bytes& content) { tell(93, u32(6 + content.size()), what, content); }
    void sell(const std::vector<Offer>& offers, int time = 1, i64 balance = 6000) {
        Bytes goods = packet_of(balance, u32(time), u32(offers.size()));
        for (const auto& [category, subcategory, article] : offers)
            append(goods, packet_of(category, u8(1), subcategory, u16(1), written(article)));
        tell_mall(0, goods);
    }

    static constexpr double NOW = 1'800'000'000;
    ItemShopUI& mall = window(gc, gc.item_shop_ui);
};

TEST_F(ItemShopTest, Looks) {
    const u32 vnums[] = {403, 41001, 41002, 41003, 41004, 85004, 45001, 40, 80, 60, 80051, 510, 512, 602};
    std::vector<Offer> offers;
    for (u32 vnum : vnums) {
        const u32 id = u32(offers.size() + 1);
        offers.push_back({2, u8(id % 4), {.id = id, .vnum = vnum, .price = 100 * id, .top = int(id), .discount = u8(id % 3 ? 0 : 15), .max = int(id % 5), .currency = u8(id % 4 == 0)}});
    }
    sell(offers);
    look("mall");
    mall.scegli_categoria(2, 1);
    for (u32 vnum : {41002, 85004, 45001, 40, 80, 60, 80051, 510}) {
        mall.prova_articolo(mall.dati.with_vnum(int(vnum)));
        look(fill_text("mall_%d", vnum));
        printf("%s\n", mall.anteprima->descrizione().c_str());
    }
    mall.apri_registro();
    look("mall_log");
    mall.apri_ruota();
    tell(4, u16(0), u8(5), u32(0), u8(0), as_bytes("SetWheelPreviewData 1 401|20#402|20#505|10#511|2#72016|1#72018|1"), u8(0));
    tell(4, u16(0), u8(5), u32(0), u8(0), as_bytes("SetWheelHistory Ada|401|5|1#Arvid|85004|1|3"), u8(0));
    look("wheel");
    tell(4, u16(0), u8(5), u32(0), u8(0), as_bytes("GetWheelGiftData 72018 1"), u8(0));
    look("wheel_prize");
    mall.ruota->chiudi();
    mall.ruota->apri_limiti();
    look("wheel_limits");
}

}  // namespace
