#pragma once

#include "nimbrel/reader/NodeLoader.h"

namespace nimbrel {

/// The base of the loaders of all buttons: their switches, size and zoom, and the binding of their handlers.
class ControlLoader : public NodeLoader {
protected:
    void onHandlePropTypeCheck(const Property& property, bool value) override;
    void onHandlePropTypeSize(const Property& property, engine::Size value) override;
    void onHandlePropTypeFloat(const Property& property, float value) override;
    void onHandlePropTypeBlockControl(const Property& property, const BlockControlData& block) override;
};

} // namespace nimbrel
