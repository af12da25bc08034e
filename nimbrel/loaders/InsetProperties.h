#pragma once

#include <string>

namespace nimbrel {

/// Sets the nine-slice inset of that name; false for any other name.
template <class Sliced>
bool applyInset(Sliced& node, const std::string& name, float points) {
    if (name == "insetLeft")
        node.setInsetLeft(points);
    else if (name == "insetTop")
        node.setInsetTop(points);
    else if (name == "insetRight")
        node.setInsetRight(points);
    else if (name == "insetBottom")
        node.setInsetBottom(points);
    else
        return false;
    return true;
}

} // namespace nimbrel
