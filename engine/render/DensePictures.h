#pragma once

namespace engine {

class Texture;

/// A picture "name.png" may have a twin of twice its width and height, "name@2x.png", in the same folder. Where the
/// display shows the difference, the twin is loaded in the background and takes the picture's place, until the display
/// gets small again. The texture keeps its size in points, so nothing that draws with it knows.
namespace densePictures {

/// The renderer says in every frame how many pixels a point covers.
void setPixelsPerPoint(float pixels);
/// For each texture that has been read from a file.
void consider(Texture* texture);

} // namespace densePictures
} // namespace engine
