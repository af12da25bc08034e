#pragma once

#include "engine/input/EventListener.h"
#include "engine/scene/Node.h"

namespace desktop {

/// Draws what a phone's Java side would lay over the game: the consent dialog, a full-screen ad, the banner. It takes
/// their touches and the back key before the game. Play scripts find its parts by their names.
class SampleAdScreen {
public:
    SampleAdScreen();
    ~SampleAdScreen();

    /// Before each frame.
    void update(float dt);

private:
    /// What can be touched.
    struct Part {
        engine::Node* node;
        std::function<void()> onTap;
    };

    void rebuild();
    void addConsentDialog();
    void addFullScreenAd(const std::string& id, bool isVideo);
    void addBanner(const std::string& id);
    engine::Node* addPart(const std::string& name, engine::Rect place, engine::Color4B color,
                          std::function<void()> onTap);
    void addButton(const std::string& name, const std::string& text, engine::Rect place, std::function<void()> onTap);
    const Part* partAt(engine::Vec2 point) const;
    void runVideo(float dt);

    engine::RefPtr<engine::Node> _layer;
    /// Says what is on the layer, so that it is built only when that changes.
    std::string _shown;
    std::vector<Part> _parts;
    engine::Node* _videoBar = nullptr;
    float _videoSeconds = 0;
    engine::RefPtr<engine::TouchListener> _touches;
    engine::RefPtr<engine::KeyListener> _keys;
};

} // namespace desktop
