#include "engine/render/DensePictures.h"

#include "engine/base/TaskPool.h"
#include "engine/files/FileUtils.h"
#include "engine/render/Texture.h"

#include <utility>

namespace engine::densePictures {
namespace {

/// A slight stretch is not worth four times the memory.
constexpr float kFewestPixelsPerPoint = 1.2f;
/// Below it a twin's pixels would be left out, which makes edges jagged.
constexpr float kFewestPixelsForTwins = 1;

bool areWanted = false;

/// Every picture that may have a twin.
std::vector<WeakPtr<Texture>>& pictures() {
    static auto* textures = new std::vector<WeakPtr<Texture>>;
    return *textures;
}

void loadWanted(const WeakPtr<Texture>& texture) {
    const std::string twin = withExtension(texture->getPath(), "@2x.png");
    if (!FileUtils::getInstance()->fileExists(twin))
        return;
    if (!areWanted)
        return texture->refine({});
    const auto image = std::make_shared<Image>();
    const auto swapIn = [texture, image, twin] {
        // A damaged file gave way to that of another picture, or the display has changed again.
        if (texture && image->getFile() == twin && areWanted && image->getWidth() == 2 * texture->getPixelsWide() &&
            image->getHeight() == 2 * texture->getPixelsHigh())
            texture->refine(std::move(*image));
    };
    TaskPool::getInstance()->enqueue(
        TaskPool::Kind::Refinements, [image, twin] { image->initWithFile(twin); }, swapIn);
}

} // namespace

void setPixelsPerPoint(float pixels) {
    const bool wanted = pixels >= (areWanted ? kFewestPixelsForTwins : kFewestPixelsPerPoint);
    if (std::exchange(areWanted, wanted) == wanted)
        return;
    for (const WeakPtr<Texture>& texture : pictures())
        if (texture)
            loadWanted(texture);
}

void consider(Texture* texture) {
    std::erase_if(pictures(), [texture](const auto& other) { return !other || other.get() == texture; });
    const WeakPtr<Texture>& picture = pictures().emplace_back(texture);
    if (areWanted)
        loadWanted(picture);
}

} // namespace engine::densePictures
