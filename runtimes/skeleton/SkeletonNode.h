#pragma once

#include "engine/scene/Node.h"
#include "runtimes/skeleton/AnimationState.h"
#include "runtimes/skeleton/Skeleton.h"

#include <optional>

namespace skeleton {

/// A moment of a named animation.
struct SkeletonFrame {
    std::string name;
    float time = 0;
    bool loop = true;
};

/// Shows and plays a skeleton, whose root lies at the node's origin. It may be empty, and may get another skeleton at
/// any time. Unknown names of animations and skins change nothing.
class SkeletonNode : public engine::Node {
public:
    bool init() override { return true; }
    /// False when a file cannot be read.
    bool init(const std::string& dataFile, const std::string& atlasFile, float scale = 1);
    bool init(std::shared_ptr<const SkeletonData> data);

    // The skeleton is built as soon as both files are known.
    virtual void setDataFile(const std::string& file);
    virtual void setAtlasFile(const std::string& file);
    /// Does nothing while a name is empty. Files that cannot be read leave the node empty.
    void changeSkeleton(const std::string& dataFile, const std::string& atlasFile, float scale);

    /// Null for an empty node.
    Skeleton* getSkeleton() { return _skeleton ? &*_skeleton : nullptr; }
    const Animation* findAnimation(const std::string& name) const;

    /// Replaces what the track plays; "" and "Null" empty it. Null when nothing was set.
    TrackEntry* setAnimation(int track, const std::string& name, bool loop);
    void setEmptyAnimation(int track, float mixDuration) { _state.setEmptyAnimation(track, mixDuration); }
    void setEmptyAnimations(float mixDuration) { _state.setEmptyAnimations(mixDuration); }
    void clearTrack(int track) { _state.clearTrack(track); }
    void clearTracks() { _state.clearTracks(); }
    TrackEntry* getCurrent(int track) { return _state.getCurrent(track); }

    void setSkin(const std::string& name);
    void setToSetupPose();
    void setSlotsToSetupPose();
    /// Empties all tracks and shows the result at once.
    void showSetupPose();
    /// Plays an animation alone from its start; "" and "Null" show the setup pose.
    void play(const SkeletonFrame& frame);

    void onEnter() override;
    void onExit() override;
    /// With 0 it shows the current pose at once.
    void update(float dt) override;
    void draw(engine::Renderer& renderer, const engine::Mat4& transform, uint32_t flags) override;

protected:
    /// Follows every change of the skeleton.
    virtual void initialize() { _state = {}; }

    std::string _dataFile;
    std::string _atlasFile;

private:
    std::optional<Skeleton> _skeleton;
    AnimationState _state;
};

} // namespace skeleton
