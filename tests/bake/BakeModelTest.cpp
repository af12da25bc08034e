/*
 * Bakes slots and animations in memory and plays them back without a file or a node. A bake goes
 * frame by frame: the frame is started, a slot is captured or skipped, and finishing leaves
 * channels with one change mask per frame. Playback counts frames from 1 and uses a state object
 * or cursor that the caller keeps.
 */
#include "bake/file/KivSpineBakeManage.h"
#include "runtimes/skeleton/Skeleton.h"

#include <gmock/gmock.h>

using namespace engine;
using testing::ElementsAre;

namespace {

/// Captures a frame whose vertices all lie at x, with u = `u`.
void capture(KivSlotBakeModel& slot, const char* attachment, float x, Color4B color = {}, size_t count = 3,
             float u = 0) {
    const std::vector<Vertex> vertices(count, {.x = x, .color = color, .u = u});
    // The last index follows `count`, so a capture with another number of vertices changes the
    // indices too.
    const IndexSet indices{0, 1, uint16_t(count - 1)};
    slot.bakeFrameInfo(attachment, "page", Texture::white(), {}, {vertices, indices});
}

TEST(SlotBake, StoresEachValueOnceAChangeAndPlaysItBack) {
    constexpr Color4B kFirst{1, 2, 3, 4}, kSecond{9, 2, 3, 4}, kFaded{1, 2, 3, 0};
    KivSlotBakeModel slot("arm", 0);
    const std::function<void()> frames[] = {
        [&] { capture(slot, "a", 10.9f, kFirst); },
        [&] { capture(slot, "a", 30, kSecond, 3, 0.5f); },
        [&] { slot.bakeFrameSkip(); },
        [&] { capture(slot, "b", -7.9f, kFaded, 6, 1); },
    };
    for (const auto& frame : frames) {
        slot.startBakeOneFrame();
        frame();
    }
    slot.finishBake();
    ASSERT_TRUE(slot.isPlayable());
    // Frame 2 changes position and colour, two bits; its new u is not stored because the
    // attachment is still "a". The skipped frame has only the hidden bit. Frame 4 brings "b" and
    // changes position, colour, alpha, coordinates and indices, five bits.
    EXPECT_THAT(slot.getChannels().frameChangeArr, ElementsAre(0x00, 0x88, 0x01, 0xf8));
    EXPECT_EQ(slot.getChannels().bounds.getLeftBottom(), Vec2(-7, 0));
    EXPECT_TRUE(slot.isUVChange(4) && !slot.isUVChange(2));

    struct Case {
        int frame;
        float t;
        float x;
        Color4B color;
        float u;
    };
    BKAE_FRAME_PLAY play;
    slot.initBKAE_FRAME_PLAY(play);
    // At t = 0.25 frame 2 lies a quarter of the way from 10 to 30, at 15, while t = 0 gives its
    // own 30. Frame 1 has no frame before it and frame 4 follows a hidden one, so both show their
    // own x. Colour and u are not eased.
    for (const Case& c :
         {Case{1, 0.5f, 10, kFirst, 0}, {2, 0.25f, 15, kSecond, 0}, {2, 0, 30, kSecond, 0}, {4, 0.5f, -7, kFaded, 1}}) {
        slot.getTriangles(c.frame, play, {100, 0}, c.t);
        const Vertex& last = play.vertices.back();
        EXPECT_EQ(std::tuple(last.x - 100, last.color, last.u), std::tuple(c.x, c.color, c.u)) << c.frame << " " << c.t;
        EXPECT_EQ(play.indices.back(), play.vertices.size() - 1);
    }
}

TEST(SlotBake, ASlotMayLackColoursAlphasAndIndicesButNotTheFrameThatIsSkipped) {
    KivSlotBakeModel slot("arm", 0);
    BKAE_FRAME_PLAY play;
    slot.initBKAE_FRAME_PLAY(play);
    EXPECT_EQ(play.color, (Color4B{255, 255, 255, 255}));
    slot.addColorToArray({1, 2, 3});
    slot.initBKAE_FRAME_PLAY(play);
    EXPECT_EQ(play.color, (Color4B{1, 2, 3, 255}));

    slot.addFrameChangeToArr(SlotChannels::kHidden);
    slot.setFrameSkip(1, play);
    EXPECT_THROW(slot.setFrameSkip(2, play), std::out_of_range);
}

TEST(SlotBake, ASkinGivesAQuadItsCornersAndScalesAMesh) {
    // The first two pairs are opposite corners and replace a quad's own coordinates. A mesh is
    // shifted by the first pair and scaled by the third over the fourth: 0.5 + 0.25 * 1 / 2 =
    // 0.625.
    const KivSkinInfo skin{{0.5f, 0.5f}, {0.75f, 1}, {1, 1}, {2, 2}, "hat"};
    EXPECT_THAT(calUV({UVSet(4)}, skin).at(0),
                ElementsAre(Vec2(0.75f, 1), Vec2(0.5f, 1), Vec2(0.5f, 0.5f), Vec2(0.75f, 0.5f)));
    EXPECT_EQ(calUV({UVSet(6, Vec2(0.25f, 0.5f))}, skin).at(0).at(5), Vec2(0.625f, 0.75f));
}

TEST(SlotBake, PositionsKeepTheLowBitsOfTheirWholePart) {
    EXPECT_EQ(BAKE_POS_INT::of(1.9f, -1.9f), (BAKE_POS_INT{1, -1}));
    // 40000 does not fit 16 signed bits and becomes 40000 - 65536 = -25536. NaN becomes 0.
    EXPECT_EQ(BAKE_POS_INT::of(40000, NAN), (BAKE_POS_INT{-25536, 0}));
}

TEST(AnimationBake, RecordsEveryReturnOfADrawOrderAndDropsSlotsThatNeverShow) {
    const skeleton::SlotData data[] = {{"a", 0}, {"unseen", 1}, {"b", 2}};
    const std::vector<skeleton::Slot> forwards{{&data[0]}, {&data[1]}, {&data[2]}};
    const std::vector<skeleton::Slot> backwards(forwards.rbegin(), forwards.rend());
    const RefPtr<KivAnimationBakeModel> captured = makeRef<KivAnimationBakeModel>("file", "dance");
    KivAnimationBakeModel& model = *captured;
    KivSpineBakeManage::getInstance()->startBake("file");
    KivSlotBakeModel& a = model.addSlotByName({"a", 0});
    model.addSlotByName({"unseen", 1});
    KivSlotBakeModel& b = model.addSlotByName({"b", 2});
    for (const auto* order : {&forwards, &backwards, &forwards, &forwards, &backwards, &backwards}) {
        model.drawOneFrame();
        model.updateDrawOrder(*order);
        capture(a, "a", 5);
        capture(b, "b", -3);
    }
    model.addEventData("step");
    model.addEventData("dust");
    EXPECT_FALSE(model.isBakeFinish() || a.isBakeFinish());
    model.setBakeFinish(1);
    EXPECT_TRUE(model.isBakeFinish() && a.isBakeFinish());
    EXPECT_EQ(KivSpineBakeManage::getInstance()->getAnimateByName("file", "dance"), captured);
    EXPECT_THAT(model.getAllSlotKey(), ElementsAre(0, 2));

    const AnimationChannels& baked = model.getChannels();
    EXPECT_EQ(model.findFault(), nullptr);
    EXPECT_THAT(baked.drawOrderArr, ElementsAre(DrawOrder{0, 2}, DrawOrder{2, 0}));
    // Frame 4 repeats the order of frame 3 and still gets an entry, while frame 6 repeats frame 5
    // and gets none.
    EXPECT_EQ(baked.drawOrderArrIndex, (std::vector<DrawOrderMD>{{1, 0}, {2, 1}, {3, 0}, {4, 0}, {5, 1}}));
    EXPECT_THAT(baked.eventArr, ElementsAre(EventMD{6, {"step", "dust"}}));
    EXPECT_EQ(
        std::tuple(model.getMinXPos(), model.getMaxXPos(), model.getLeftBottom(), model.getLeftBottomSubSizePos()),
        std::tuple(-3, 5, Vec2(-3, 0), Vec2(5, 0)));

    std::string hindmost;
    for (int frame = 1; frame <= 6; ++frame) {
        // A new cursor for each frame makes every search start at the first entry.
        int cursor = 0;
        hindmost += model.getSlotByDrawOrder(0, frame, cursor).getSlotName();
    }
    EXPECT_EQ(hindmost, "aabaab") << "a change counts from the frame after its own";
}

} // namespace
