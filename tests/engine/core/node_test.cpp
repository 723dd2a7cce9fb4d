// Nodes and signals: the cases that break cores, things that end while they are being used.
#include <stdexcept>

#include "engine/core/changes.h"
#include "tests/kit/game_test.h"

namespace {

using NodeTest = GameTest;

// A node that counts what happens to it, so that a test can act in the middle of a walk or an emit
// and read the numbers afterwards. Through on_update a test gets its own code run inside update(),
// where freeing or moving nodes is hardest on the tree.
class Probe : public Node, public EveryFrame {
public:
    explicit Probe(std::string probe_name = "probe") : Node(std::move(probe_name)) {}
    ~Probe() override { ++destroyed; }
    // Shared by every Probe in the process and not reset between tests, so a test compares it with
    // the value it read before.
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
    // A named member rather than a lambda, because a test looks for this function's name in the
    // log entry.
    void fall_over() { throw std::runtime_error("fell over after " + std::to_string(calls)); }
    void free_self() {
        free();
        ++calls;  // the memory is still there
    }
};

// The Ref turns false at free() itself, before any frame has run. Using it later inside a handler
// gives a log line with the type's name, and emit() still returns to its caller.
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

// probe.calls is 1 because free_self() counts once after freeing. The second handler belongs to
// the freed node and is skipped, or the count would be 2. The third belongs to another node, so
// the rest of the emit must go on.
TEST_F(NodeTest, HandlerFreesTheNodeOfItsOwnSignal) {
    Probe& probe = root.add<Probe>();
    Probe& other = root.add<Probe>();
    probe.rang.connect(&probe, &Probe::free_self);
    probe.rang.connect(&probe, &Probe::call);  // its node is gone by then
    probe.rang.connect(&other, &Probe::call);  // this one still hears it
    probe.rang.emit();
    EXPECT_EQ(probe.calls, 1);
    EXPECT_EQ(other.calls, 1);

    // free() leaves the object in memory, which is what lets free_self() go on; the destructor
    // runs in the next frame.
    const int before = Probe::destroyed;
    frame();
    EXPECT_EQ(Probe::destroyed, before + 1);
}

// Unlike a Signal, Changes gathers: 3000 emits before a frame make one call in that frame, and
// none before it.
TEST_F(NodeTest, ManyChangesAreHeardOfOnce) {
    Probe& window = root.add<Probe>();
    auto table = std::make_unique<Changes>();
    table->connect(&window, &Probe::call);
    for (int i = 0; i < 3000; ++i) table->emit();
    EXPECT_EQ(window.calls, 0);
    frame();
    EXPECT_EQ(window.calls, 1);
    table->emit();
    frame();
    EXPECT_EQ(window.calls, 2);
    // An emit that still waits for its frame is dropped when the Changes it came from is
    // destroyed, so the count stays at 2.
    table->emit();
    table.reset();
    frame();
    EXPECT_EQ(window.calls, 2);
}

// The owner was not added to the tree, so reset() deletes it on the spot, together with the signal
// that is running. The second handler must still be called, and the reference rang must not be
// used after the emit.
TEST_F(NodeTest, SignalDiesWhileItIsEmitted) {
    auto owner = std::make_unique<Probe>();
    Probe& other = root.add<Probe>();
    Signal<>& rang = owner->rang;
    rang.connect(&other, [&] { owner.reset(); });
    rang.connect(&other, &Probe::call);
    rang.emit();
    EXPECT_EQ(other.calls, 1);
}

// The first emit connects call() but doesn't run it. The second runs that one and connects
// another, which waits in turn, so the count is 1 and not 2.
TEST_F(NodeTest, HandlerConnectedDuringEmitWaitsForTheNext) {
    Probe& probe = root.add<Probe>();
    probe.rang.connect(&probe, [&] { probe.rang.connect(&probe, &Probe::call); });
    probe.rang.emit();
    EXPECT_EQ(probe.calls, 0);
    probe.rang.emit();
    EXPECT_EQ(probe.calls, 1);
}

// Each handler is guarded by itself: what the first throws ends up in the log, and the second
// still runs.
TEST_F(NodeTest, ExceptionEndsTheHandlerNotTheGame) {
    Probe& probe = root.add<Probe>();
    probe.rang.connect(&probe, [] { throw std::runtime_error("broken"); });
    probe.rang.connect(&probe, &Probe::call);
    probe.rang.emit();
    EXPECT_TRUE(logged("SCRIPT ERROR: broken"));
    EXPECT_EQ(probe.calls, 1);
}

// Covers a sibling freed before its turn and a node that frees itself during its own update.
TEST_F(NodeTest, SiblingsFreedDuringTheWalk) {
    Probe& first = root.add<Probe>("first");
    Probe& second = root.add<Probe>("second");
    Probe& third = root.add<Probe>("third");
    first.on_update = [&] { second.free(); };
    third.on_update = [&] { third.free(); };
    frame();
    EXPECT_EQ(root.children(), std::vector<Node*>{&first});
    // Freeing in a loop over children() has to work, and the list must be empty straight away,
    // with no frame in between.
    for (Node* child : root.children()) child->free();
    EXPECT_TRUE(root.children().empty());
}

// right comes after left, so a walk that simply went on would meet the moved child again in the
// same frame. pass(1) makes four frames, and four updates mean one for each. At the end, moving
// right under its own child would close a circle and must throw.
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

// A parent comes before its children, and a whole branch before the next sibling: "a a1 b". After
// a.move_to_end() the branch of a goes last: "b a a1".
TEST_F(NodeTest, ParentsUpdateFirstThenByOrder) {
    std::string order;
    Probe& a = root.add<Probe>("a");
    Probe& b = root.add<Probe>("b");
    Probe& a1 = a.add<Probe>("a1");
    // probe is captured by value, because the loop variable is gone when the handlers run; order
    // is captured by reference, to gather all the names.
    for (Probe* probe : {&a, &b, &a1}) probe->on_update = [&order, probe] { order += probe->name + " "; };
    frame();
    a.move_to_end();
    frame();
    EXPECT_EQ(order, "a a1 b b a a1 ");
}

// WhilePaused on a node holds for what is below it too: the Probe inside the menu has no such
// mark, yet it updates.
TEST_F(NodeTest, PauseStopsAllButThoseWhoGoOn) {
    class Menu : public Node, public WhilePaused {};
    Probe& game = root.add<Probe>();
    Probe& in_menu = root.add<Menu>().add<Probe>();
    the_tree.paused = true;
    frame();
    EXPECT_EQ(game.updates, 0);
    EXPECT_EQ(in_menu.updates, 1);
}

// The first frame runs the work once. The second piece is dropped with its node; the last frame()
// has no check after it, because probe is deleted by then and the lambda would touch dead memory.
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

// A path must name every step, and a node of another kind counts as not found. The searches up and
// down leave out the node they start from: world is a Probe itself, yet its descendant<Probe>() is
// eye.
TEST_F(NodeTest, IsFoundByNameKindAndPath) {
    Probe& world = root.add<Probe>("world");
    Node& camera = world.add<Node>("camera");
    Probe& eye = camera.add<Probe>("eye");
    EXPECT_EQ(root.at("world/camera/eye"), &eye);
    EXPECT_EQ(root.at("world/eye"), nullptr);
    EXPECT_EQ(root.at<Probe>("world/camera"), nullptr);
    EXPECT_EQ(root.descendant("eye"), &eye);
    EXPECT_EQ(world.descendant<Probe>(), &eye);
    EXPECT_EQ(eye.ancestor<Probe>(), &world);
    EXPECT_EQ(root.child<Probe>("camera"), nullptr);
}

// Both services are children of the root before entered() is called on the first, so each counts
// two. The string is static because a local class can't use the test's ordinary variables.
TEST_F(NodeTest, ServicesAreAllThereWhenTheFirstOneEnters) {
    static std::string seen;
    struct Service : Node {
        void entered() override { seen += kind() + " of " + std::to_string(tree().root().children().size()) + ", "; }
    };
    struct First : Service {};
    struct Last : Service {};
    the_tree.add_services<First, Last>();
    EXPECT_EQ(seen, "First of 2, Last of 2, ");

    EXPECT_EQ(service<Last>(), root.children().back());
    EXPECT_EQ(service<Probe>(), nullptr);
    // A freed service is no longer found, even before the next frame.
    service<Last>()->free();
    EXPECT_EQ(service<Last>(), nullptr);
}

// disconnect() takes away the handlers of the given node and leaves those of others on the same
// signal.
TEST_F(NodeTest, DisconnectedHandlersAreSilent) {
    Probe& probe = root.add<Probe>();
    Probe& other = root.add<Probe>();
    probe.rang.connect(&other, &Probe::call);
    probe.rang.connect(&probe, &Probe::call);
    probe.rang.disconnect(&other);
    EXPECT_FALSE(probe.rang.is_heard_by(&other));
    EXPECT_TRUE(probe.rang.is_heard_by(&probe));
    probe.rang.emit();
    EXPECT_EQ(other.calls, 0);
    EXPECT_EQ(probe.calls, 1);
}

// Unlike free(), this leaves freed() false until the frame's end; after that frame the root has no
// children.
TEST_F(NodeTest, FreedAtTheFramesEndItStillUpdates) {
    Probe& probe = root.add<Probe>();
    frame();
    probe.free_at_frame_end();
    EXPECT_FALSE(probe.freed());
    frame();
    EXPECT_TRUE(root.children().empty());
}

// The entry must name the function that threw, not the one that caught and logged it. The string
// is declared before the watch, so it outlives the handler that writes to it.
TEST_F(NodeTest, LogNamesThePlaceThatThrew) {
    std::string function;
    const LogWatch watch = watch_log([&](const LogEntry& entry) { function = entry.function; });
    Probe& probe = root.add<Probe>();
    probe.rang.connect(&probe, &Probe::fall_over);
    probe.rang.emit();
    EXPECT_NE(function.find("Probe::fall_over"), function.npos) << function;
}

}  // namespace
