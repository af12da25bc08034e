#pragma once

#include "nimbrel/reader/NodeLoader.h"

namespace nimbrel {

/// The base of the loaders of both skeleton generations. Poses are left to the timelines.
class SkeletonLoader : public NodeLoader {
protected:
    void onHandlePropTypeSpineSkel(const Property& property, const std::string& file) override;
    void onHandlePropTypeSpineAtlas(const Property& property, const std::string& file) override;
    void onHandlePropTypeSpineSkin(const Property& property, const std::string& skin) override;
    void onHandlePropTypeSkelFrame(const Property& property, const AnimationPose& pose) override;
    void onHandlePropTypeCheck(const Property& property, bool value) override;
};

} // namespace nimbrel
