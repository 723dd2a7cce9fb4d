// One deal, made by the same taps and clicks as a player's, and whether the server has carried it out. The first of
// these options counts:
//
//     --live-test-vendi=CELL:NPC               sells that merchant what lies there; "v401": the first cell with 401
//     --live-test-raffina=CELL:NPC             has that smith improve it
//     --live-test-compra=VNUM:NPC:TIMES        buys one of it, so many times
//     --live-test-magazzino-deposita=CELL      takes it into the storage
//     --live-test-magazzino-ritira=POSITION    and back
//     --live-test-itemshop=ARTICLE             buys one in the item mall; without an article it only looks around
//     --live-test-itemshop-registro            looks at what the account has bought there
//     --live-test-itemshop-anteprima=ARTICLE   tries it on
//     --live-test-itemshop-ruota               looks at the fortune wheel
//     --live-test-scrigno=VNUM                 looks what may be in that chest
#pragma once

#include "engine/text/numbers.h"
#include "src/LiveTest/scenario.h"
#include "src/Services/item_cell.h"

class ItemShopUI;
class Question;
struct ItemShopArticle;

class LiveTestCommercio : public Scenario {
public:
    explicit LiveTestCommercio(GameClient& game_client) : Scenario(game_client, "COMMERCIO") {}

private:
    struct Stack {
        int vnum = 0, count = 0;
        friend bool operator==(const Stack&, const Stack&) = default;
    };

    void entered() override;
    void hear(int opcode, BytesView data);  // what the server says about it
    void verdict(bool passed, const std::string& message);
    void fail(const std::string& message) { verdict(false, message); }

    // ---- What he has ----
    std::string part(size_t which, const char* otherwise = "") const;  // of what the option says
    int cell() const;                                                  // that it names; -1: there is none
    Stack at(ItemPlace place, int cell) const;
    Stack in_bag(int cell) const { return at(ItemPlace::bag, cell); }
    int count_of(int vnum) const;
    i64 money() const;
    std::string stored() const;

    // ---- What he does ----
    void touch_bag(int cell);
    static void press(const Node& window, const std::string& name_or_text);
    Question* question() const;
    void say_yes();

    // ---- With people of the village, and in his storage ----
    Task go_to(int vnum, double longest);
    std::string seen() const;
    Task enter_shop(int vnum, double longest);
    Task sell();
    Task buy();
    Task refine();
    Task open_storage();
    Task keep() { return carry({ItemPlace::bag, number(_value)}, ItemPlace::storage); }
    Task fetch() { return carry({ItemPlace::storage, number(_value)}, ItemPlace::bag); }
    Task carry(ItemCell from, ItemPlace to);

    // ---- In the item mall, and before he opens a chest: commerce_mall.cpp ----
    ItemShopUI& mall() const;
    Task open_mall();
    bool has_goods() const;
    std::shared_ptr<const ItemShopArticle> article();
    Task buy_in_mall();
    Task open_view(std::string button);
    Task look_at_purchases();
    Task look_at_wheel();
    Task try_on();
    Task look_into_chest();

    static int number(std::string_view text) { return read_number<int>(text).value_or(-1); }  // -1: it is none

    std::string _mode, _value;
    std::vector<std::string> _parts;
    Ref<Entity> _npc;
    std::string _last_event;
};
