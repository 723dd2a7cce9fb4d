// Players: what is heard of a clip, and where it puts the bones.
#include "engine/scene/animation.h"

#include <glm/geometric.hpp>
#include <glm/matrix.hpp>

#include "tests/kit/game_test.h"

namespace {

// Lifts a bone, or a node, from 0 to `height` in one second.
std::shared_ptr<AnimationClip> lift(const std::string& target, float height) {
    auto clip = std::make_shared<AnimationClip>();
    clip->length = 1;
    // One list of key times, 0 and 1 second, for the two values below. Between them the height
    // grows evenly: a lift of 4 is at 2 after half a second.
    clip->times = {{0, 1}};
    clip->tracks = {{.target = target, .values = {Vec4(0), Vec4(0, height, 0, 0)}}};
    return clip;
}

class AnimationTest : public GameTest {
protected:
    AnimationTest() {
        player.clips->add("rise", lift("hip", 4));
        player.clips->add("jump", lift("hip", 8));
        player.clips->add("wave", lift("hand", 2));
        player.finished.connect(&root, [this](const std::string& clip) { finished.push_back(clip); });
    }
    // The height is relative to the parent bone: during the fade below, the hand is at 0.5 while
    // the hip that carries it is at 1.
    float height(std::string_view bone) const { return body.pose(body.bone(bone)).position.y; }

    // Declared before the skeleton that takes it, since members are made in this order.
    std::shared_ptr<const Bones> bones = std::make_shared<Bones>(std::vector<Bone>{
        {.name = "hip"},
        {.name = "hand", .parent = 0, .rest = {.position = {1, 0.5f, 0}}},
    });
    Node3D& figure = root.add(node3d{});
    Skeleton& body = figure.add(skeleton{.bones = bones});
    AnimationPlayer& player = figure.add<AnimationPlayer>();
    std::vector<std::string> finished;
};

TEST_F(AnimationTest, EndsOnceAndStaysThere) {
    EXPECT_FALSE(player.play("swim"));
    EXPECT_TRUE(player.play("rise"));
    pass(0.5);
    EXPECT_EQ(player.current(), "rise");
    EXPECT_FLOAT_EQ(height("hip"), 2);
    EXPECT_TRUE(player.play("rise"));  // it goes on rather than starting again
    // Together with the first half this makes the full second. Had play() started again, the clip
    // would be only half done.
    pass(0.5);
    EXPECT_FALSE(player.playing());
    EXPECT_EQ(player.current(), "");
    EXPECT_FLOAT_EQ(height("hip"), 4);
    // One more second, to show that the end isn't reported again.
    pass(1);
    EXPECT_EQ(finished, std::vector<std::string>{"rise"});
}

TEST_F(AnimationTest, LoopsSeeksAndKeepsItsSpeed) {
    player.clips->find("rise")->loops = true;
    player.play("rise", {.speed = 0.5});
    // 2.5 seconds at half speed are 1.25 of the clip, which wraps to 0.25 and a height of 1.
    pass(2.5);
    EXPECT_FLOAT_EQ(height("hip"), 1);
    EXPECT_TRUE(finished.empty());
    player.seek(0.75);  // shown at once
    EXPECT_FLOAT_EQ(height("hip"), 3);
    // Two seconds back from 0.75 is -1.25, which wraps to 0.75 again, so the height is the same 3.
    player.speed = -1;
    pass(2);
    EXPECT_FLOAT_EQ(height("hip"), 3);
}

TEST_F(AnimationTest, FadesFromWhereItIs) {
    player.play("rise");
    pass(0.5);
    player.play("wave", {.fade = 0.5});
    // Half of the fade: the hip was caught at 2 and is halfway to its rest at 0. The hand rests at
    // 0.5, which is also where "wave" is after a quarter of a second.
    pass(0.25);
    EXPECT_FLOAT_EQ(height("hip"), 1);  // on its way back to rest, since "wave" leaves it alone
    EXPECT_FLOAT_EQ(height("hand"), 0.5f);
    pass(0.25);
    EXPECT_FLOAT_EQ(height("hip"), 0);
    EXPECT_FLOAT_EQ(height("hand"), 1);
}

TEST_F(AnimationTest, MovesByHandAndWithSharedClips) {
    Node3D& other = root.add(node3d{});
    Node3D& box = other.add(node3d{.name = "hip"});
    AnimationPlayer& second = other.add<AnimationPlayer>(player.clips);
    // Frames leave this player alone, so only advance() moves it.
    second.updating = false;
    second.play("jump");
    pass(0.5);
    EXPECT_FLOAT_EQ(box.position.y, 0);
    second.advance(0.5);
    // Half of the 8 that "jump" lifts in a second.
    EXPECT_FLOAT_EQ(box.position.y, 4);  // a node of that name, since there is no bone
}

TEST_F(AnimationTest, AttachmentsFollowTheirBone) {
    Node3D& sword = body.add(bone_attachment{.bone = "hand"}(node3d{.position = {0, 0, 1}}));
    Node3D& lost = body.add(bone_attachment{.position = {0, 7, 0}, .bone = "tail"});
    player.play("rise");
    pass(0.5);
    // The hip is lifted by 2 and the hand rests at (1, 0.5, 0) from it, which makes (1, 2.5, 0);
    // the node adds its own 1 in z.
    EXPECT_EQ(sword.child<Node3D>()->world_position(), Vec3(1, 2.5f, 1));
    // There is no such bone, so the attachment stays at its own position.
    EXPECT_EQ(lost.world_position(), Vec3(0, 7, 0));
}

}  // namespace
