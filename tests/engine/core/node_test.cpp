// Nodes and signals: the cases that break cores, things that end while they are being used.
#include <stdexcept>

#include "engine/net/packet.h"
#include "engine/text/fill.h"
#include "tests/kit/game_test.h"

namespace {

using NodeTest = GameTest;

class Probe : public Node, public EveryFrame {
public:
    explicit Probe(std::string probe_name = "probe") : Node(std::move(probe_name)) {}
    ~Probe() override { ++destroyed; }
    static inline int destroyed = 0;

    Signal<> rang;
    int updates = 0;
    int calls = 0;
    std::function<void()> on_update;

    void update(double) override {
        ++updates;
        if (on_update) on_update();
    }
    void call() { ++calls; }
    void free_self() {
        free();
        ++calls;  // the memory is still there
    }
};

TEST_F(NodeTest, RefReadsAbsentOnceFreedAndNamesWhatIsGone) {
    Ref<Probe> probe = root.add<Probe>();
    EXPECT_TRUE(probe);
    probe->free();
    EXPECT_FALSE(probe);
    Probe& other = root.add<Probe>();
    other.rang.connect(&other, [&] { probe->call(); });
    other.rang.emit();
    EXPECT_TRUE(logged("SCRIPT ERROR: used a Probe that is gone"));
}

TEST_F(NodeTest, HandlerFreesTheNodeOfItsOwnSignal) {
    Probe& probe = root.add<Probe>();
    Probe& other = root.add<Probe>();
    probe.rang.connect(&probe, &Probe::free_self);
    probe.rang.connect(&probe, &Probe::call);  // its node is gone by then
    probe.rang.connect(&other, &Probe::call);  // this one still hears it
    probe.rang.emit();
    EXPECT_EQ(probe.calls, 1);
    EXPECT_EQ(other.calls, 1);

    const int before = Probe::destroyed;
    frame();
    EXPECT_EQ(Probe::destroyed, before + 1);
}

TEST_F(NodeTest, SignalDiesWhileItIsEmitted) {
    auto owner = std::make_unique<Probe>();
    Probe& other = root.add<Probe>();
    Signal<>& rang = owner->rang;
    rang.connect(&other, [&] { owner.reset(); });
    rang.connect(&other, &Probe::call);
    rang.emit();
    EXPECT_EQ(other.calls, 1);
}

TEST_F(NodeTest, HandlerConnectedDuringEmitWaitsForTheNext) {
    Probe& probe = root.add<Probe>();
    probe.rang.connect(&probe, [&] { probe.rang.connect(&probe, &Probe::call); });
    probe.rang.emit();
    EXPECT_EQ(probe.calls, 0);
    probe.rang.emit();
    EXPECT_EQ(probe.calls, 1);
}

TEST_F(NodeTest, ExceptionEndsTheHandlerNotTheGame) {
    Probe& probe = root.add<Probe>();
    probe.rang.connect(&probe, [] { throw std::runtime_error("broken"); });
    probe.rang.connect(&probe, &Probe::call);
    probe.rang.emit();
    EXPECT_TRUE(logged("SCRIPT ERROR: broken"));
    EXPECT_EQ(probe.calls, 1);
}

TEST_F(NodeTest, SiblingsFreedDuringTheWalk) {
    Probe& first = root.add<Probe>("first");
    Probe& second = root.add<Probe>("second");
    Probe& third = root.add<Probe>("third");
    first.on_update = [&] { second.free(); };
    third.on_update = [&] { third.free(); };
    frame();
    EXPECT_EQ(root.children(), std::vector<Node*>{&first});
    for (Node* child : root.children()) child->free();
    EXPECT_TRUE(root.children().empty());
}

TEST_F(NodeTest, MovedInACallback) {
    Probe& left = root.add<Probe>("left");
    Probe& right = root.add<Probe>("right");
    Probe& child = left.add<Probe>("child");
    child.on_update = [&] { child.move_to(right); };
    pass(1);
    EXPECT_EQ(child.parent(), &right);
    EXPECT_EQ(child.updates, 4);
    EXPECT_THROW(right.move_to(child), std::logic_error);
}

TEST_F(NodeTest, ParentsUpdateFirstThenByOrder) {
    std::string order;
    Probe& a = root.add<Probe>("a");
    Probe& b = root.add<Probe>("b");
    Probe& a1 = a.add<Probe>("a1");
    for (Probe* probe : {&a, &b, &a1}) probe->on_update = [&order, probe] { order += probe->name + " "; };
    frame();
    a.move_to_end();
    frame();
    EXPECT_EQ(order, "a a1 b b a a1 ");
}

TEST_F(NodeTest, PauseStopsAllButThoseWhoGoOn) {
    class Menu : public Node, public WhilePaused {};
    Probe& game = root.add<Probe>();
    Probe& in_menu = root.add<Menu>().add<Probe>();
    the_tree.paused = true;
    frame();
    EXPECT_EQ(game.updates, 0);
    EXPECT_EQ(in_menu.updates, 1);
}

TEST_F(NodeTest, WorkLeftForTheFramesEndDiesWithItsNode) {
    Probe& probe = root.add<Probe>();
    probe.at_frame_end([&] { probe.call(); });
    frame();
    EXPECT_EQ(probe.calls, 1);
    probe.at_frame_end([&] { probe.call(); });
    probe.free();
    EXPECT_EQ(probe.calls, 1);
    frame();
}

TEST(Text, FillsOnlyWhatFits) {
    EXPECT_EQ(fill_text("%02d:%02d", 2, 57), "02:57");
    EXPECT_EQ(fill_text("%03d|%4s|%d", -5, "ab", 7.9), "-05|  ab|7");
    EXPECT_EQ(fill_text("%.1f %s %%", 4.26, "a"), "4.3 a %");
    for (const char* pattern : {"%d items", "%s %s", "none", "%", "%5", "%9999999d", "%n"})
        EXPECT_EQ(fill_text(pattern, "many"), pattern);
}

TEST(Packet, FieldsPastTheEndAreZero) {
    struct Sample : Packet<2> {
        u16 whole = at(1);
        u8 late = at(3);
        u8 only_in_long_ones = at(1).from_length(4);
        std::string name = text(1, 20);
    };
    const u8 bytes[] = {7, 'a', 'b'};
    const Sample sample = {{bytes}};
    EXPECT_EQ(sample.whole, 'a' + 256 * 'b');
    EXPECT_EQ(sample.late, 0);
    EXPECT_EQ(sample.only_in_long_ones, 0);
    EXPECT_EQ(sample.name, "ab");
}

}  // namespace
