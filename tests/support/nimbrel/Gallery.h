#pragma once

#include "tests/support/nimbrel/SceneFiles.h"

namespace support {

/// Makes the files that the asset builder has made of tests/gallery readable, and loads their sheet.
void addGallery(SceneFiles& files);

} // namespace support
