#include "tests/support/engine/LogCapture.h"
#include "tests/support/engine/Screen.h"
#include "tests/support/engine/Stage.h"
#include "tests/support/nimbrel/EveryKind.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace support;

namespace {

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

TEST(Picture, EveryKindOfNodeShowsWhereItsFilePutsIt) {
    Screen screen;
    SceneFiles files;
    const LogCapture log;
    files.show(prepareEveryKind(files));
    tick(8);
    const Image& picture = screen.shoot();
    picture.savePng("every-node-kind.png");

    int cells = 0;
    for (const Node* cell : files.root->getChildren()) {
        if (cell->getName() != "Node")
            continue;
        ++cells;
        EXPECT_GT(orangePixelsAround(picture, cell->getPosition()), 100) << cell->getChildren()[0]->getName();
    }
    EXPECT_EQ(cells, 24);
    EXPECT_THAT(log.lines(), testing::IsEmpty());
}

} // namespace
