/*
 * Loads gallery scenes through the reader, puts them on the stage and judges them by the pixels of
 * a screenshot. Time has to run before the shot, as the expected poses and particles depend on it,
 * and the shot has to precede the pixel checks.
 */
#include "engine/text/Label.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/engine/Screen.h"
#include "tests/support/engine/Stage.h"
#include "tests/support/nimbrel/Gallery.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace support;

namespace {

// Counts within a square of 48 by 48 pixels. Scene heights grow upwards and picture rows
// downwards, so in a picture 600 high a centre at y 100 falls on row 500. The centre must lie at
// least 24 pixels inside the picture, since no range is checked here.
int orangePixelsAround(const Image& picture, Vec2 centre) {
    constexpr int kReach = 24;
    int count = 0;
    for (int y = -kReach; y < kReach; ++y) {
        for (int x = -kReach; x < kReach; ++x) {
            const Color4B pixel =
                picture.at(static_cast<int>(centre.x) + x, picture.getHeight() - static_cast<int>(centre.y) + y);
            count += pixel.r > 200 && pixel.g > 100 && pixel.g < 200 && pixel.b < 50;
        }
    }
    return count;
}

struct Gallery : testing::Test {
    Gallery() { addGallery(files); }

    void show(const std::string& scene) {
        files.root = nimbrel::KIVReader(files.library).readNodeGraphFromFile(scene);
        ASSERT_TRUE(files.root);
        files.stage->addChild(files.root);
    }

    Screen screen;
    SceneFiles files;
    LogCapture log;
};

TEST_F(Gallery, EveryKindOfNodeShowsWhereItsFilePutsIt) {
    show("NodeKinds");
    tick(8);
    const Image& picture = screen.shoot();
    EXPECT_EQ(files.root->getChildrenCount(), 32);
    for (const Node* cell : files.root->getChildren()) {
        // The last child of a cell must be its Label, whose text names the cell in a failure
        // message.
        EXPECT_GT(orangePixelsAround(picture, cell->getPosition()), 100)
            << dynamic_cast<Label&>(*cell->getChildren().back()).getString();
    }
    files.player().runAnimations("act");
    runFor(1.1f);
    EXPECT_THAT(log.lines(), testing::IsEmpty());
}

TEST_F(Gallery, BothSkeletonRuntimesPlayWhatTheBuilderMade) {
    constexpr Vec2 kRaisedForearm{64, 50};
    constexpr Color3B kLimb{128, 144, 184}, kPlainBody{255, 160, 0}, kBlueBody{80, 200, 255};
    show("Skeletons");
    runFor(0.5f);
    screen.shoot();
    for (const int runtime : {0, 1}) {
        // Children lie in pairs, one for each runtime: column 3 with runtime 1 is child 7.
        const auto place = [&](int column) { return files.root->getChildren()[2 * column + runtime]->getPosition(); };
        EXPECT_TRUE(screen.shows(place(0) + kRaisedForearm, black));
        EXPECT_TRUE(screen.shows(place(1) + kRaisedForearm, kLimb));
        EXPECT_TRUE(screen.shows(place(1), kPlainBody));
        EXPECT_TRUE(screen.shows(place(3), kBlueBody));
    }
}

} // namespace
