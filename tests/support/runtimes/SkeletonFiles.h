#pragma once

#include "tests/support/engine/AssetFolder.h"

namespace support {

/// Writes "robot.skel" and "robot.atlas" with their page into the folder. The bone "arm" lies 10 to the right of the
/// root and carries a 40 x 20 picture; in "wave" (1 s) it rises by 100, turns by 90 degrees and fades out. The skin
/// "gold" gives it a 20 x 20 picture.
void writeRobot(const AssetFolder& folder);

} // namespace support
