#pragma once

#include "nimbrel/reader/NodeLoader.h"

namespace nimbrel {

/// What all items of a menu have: a callback and a switch.
class MenuItemLoader : public NodeLoader {
protected:
    void onHandlePropTypeBlock(const Property& property, const std::optional<BlockData>& block) override;
    void onHandlePropTypeCheck(const Property& property, bool value) override;
};

} // namespace nimbrel
