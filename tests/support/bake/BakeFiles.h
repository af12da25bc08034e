#pragma once

#include "bake/file/KivBakeSpineIO.h"
#include "bake/node/KivBakeNode.h"
#include "tests/support/nimbrel/SceneFiles.h"

namespace support {

/// An animation at 15 frames a second. Each slot, named "slot" and its index, is a triangle with u = index; in frame n
/// its first corner lies at (10 n, y), and the attachment point "hand" at (0, n).
AnimationChannels slidingTriangles(const std::string& name, int frames, const DrawOrder& slots = {0}, int y = 0);

/// Scene files, and bakes among them.
class BakeFiles : public SceneFiles {
public:
    BakeFiles();

    /// Writes "NAME.rb" and returns its bytes.
    std::string addBake(const std::string& name, const std::vector<AnimationChannels>& animations);
    /// A node on stage with the bake and a texture.
    KivBakeNode* addNode(const std::string& bakeName);
};

/// The vertices of the last frame: three a triangle, in world points.
std::span<const engine::Vertex> drawnVertices();

} // namespace support
