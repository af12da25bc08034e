#pragma once

#include "runtimes/skeleton/SkeletonNode.h"

#include <algorithm>

namespace skeleton {

/// A skeleton node of the runtime `Base` that shows a pose by its time and stands still unless it is told to play.
template <class Base>
class PreviewNode : public Base {
public:
    static PreviewNode* createWithData(std::shared_ptr<const SkeletonData> data) {
        return engine::create<PreviewNode>(std::move(data));
    }
    static PreviewNode* createWithJsonFile(const std::string& dataFile, const std::string& atlasFile, float scale = 1) {
        return engine::create<PreviewNode>(dataFile, atlasFile, scale);
    }

    // Here the files are only noted; `setAnimationScale` builds the skeleton.
    void setDataFile(const std::string& file) override { this->_dataFile = file; }
    void setAtlasFile(const std::string& file) override { this->_atlasFile = file; }

    const std::vector<std::string>& getAnimationNames() const { return _animationNames; }
    const std::vector<std::string>& getSkinNames() const { return _skinNames; }
    /// 0 for an unknown name.
    float getDuration(const std::string& name) const {
        const Animation* animation = this->findAnimation(name);
        return animation ? animation->duration : 0;
    }

    /// An unknown name shows the setup pose; a time past the end of an animation that does not loop, its last one.
    void setFrame(const SkeletonFrame& frame) {
        _frame = frame;
        const Animation* animation = this->findAnimation(frame.name);
        if (!animation)
            return this->showSetupPose();
        this->setAnimation(0, frame.name, frame.loop);
        step(std::max(0.0f, frame.loop ? frame.time : std::min(frame.time, animation->duration)));
    }

    void setAutoPlay(bool on) {
        _autoPlay = on;
        this->clearTracks();
        this->setToSetupPose();
        if (on)
            this->scheduleUpdate();
        else
            this->unscheduleUpdate();
        setFrame(_frame);
    }

    void step(float dt) { this->update(dt); }

    void onEnter() override {
        Base::onEnter();
        if (!_autoPlay)
            this->unscheduleUpdate();
    }

    // For callers outside this repository.
    static PreviewNode* createWithBinaryFile(const std::string& dataFile, const std::string& atlasFile,
                                             float scale = 1) {
        return createWithJsonFile(dataFile, atlasFile, scale);
    }
    void setAnimationScale(float scale) { this->changeSkeleton(this->_dataFile, this->_atlasFile, scale); }

protected:
    void initialize() override {
        Base::initialize();
        _autoPlay = false;
        _animationNames.clear();
        _skinNames.clear();
        if (const Skeleton* skeleton = this->getSkeleton()) {
            for (const Animation& animation : skeleton->getData().animations)
                _animationNames.push_back(animation.name);
            for (const Skin& skin : skeleton->getData().skins)
                _skinNames.push_back(skin.name);
        }
    }

private:
    SkeletonFrame _frame;
    bool _autoPlay = false;
    std::vector<std::string> _animationNames;
    std::vector<std::string> _skinNames;
};

} // namespace skeleton
