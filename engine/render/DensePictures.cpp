#include "engine/render/DensePictures.h"

#include "engine/base/TaskPool.h"
#include "engine/files/FileUtils.h"
#include "engine/render/Texture.h"

#include <utility>

namespace engine::densePictures {
namespace {

/// A slight stretch is not worth four times the memory.
constexpr float kFewestPixelsPerPoint = 1.2f;

bool areWanted = false;

std::vector<WeakPtr<Texture>>& waiting() {
    static auto* textures = new std::vector<WeakPtr<Texture>>;
    return *textures;
}

void loadTwin(const WeakPtr<Texture>& texture) {
    const std::string path = withExtension(texture->getPath(), "@2x.png");
    if (!FileUtils::getInstance()->fileExists(path))
        return;
    const auto twin = std::make_shared<Image>();
    const auto swapIn = [texture, twin, path] {
        if (!texture || twin->getFile() != path) // A damaged twin gave way to that of another picture.
            return;
        const int width = texture->getPixelsWide();
        const int height = texture->getPixelsHigh();
        if (twin->getWidth() == 2 * width && twin->getHeight() == 2 * height)
            texture->init(width, height, [twin] { return std::move(*twin); });
    };
    TaskPool::getInstance()->enqueue(
        TaskPool::Kind::Refinements, [twin, path] { twin->initWithFile(path); }, swapIn);
}

} // namespace

void setPixelsPerPoint(float pixels) {
    areWanted = pixels >= kFewestPixelsPerPoint;
    if (areWanted)
        for (const WeakPtr<Texture>& texture : std::exchange(waiting(), {}))
            if (texture)
                loadTwin(texture);
}

void consider(Texture* texture) {
    if (areWanted)
        return loadTwin(texture);
    std::erase_if(waiting(), [](const WeakPtr<Texture>& other) { return !other; });
    waiting().emplace_back(texture);
}

} // namespace engine::densePictures
