#pragma once

#include <string>

namespace engine {

class SpriteFrame;

/// What the name of a widget's picture is.
enum class TextureSource { File = 0, SpriteFrame = 1 };

/// The picture as a frame, or null. A file name is first tried as a frame name: scene files do not tell them apart.
SpriteFrame* findPicture(const std::string& name, TextureSource source);

} // namespace engine
