#pragma once

#include <map>
#include <string>

namespace nimbrel {

using BoolParameters = std::map<std::string, bool>;
using StringParameters = std::map<std::string, std::string>;

/// What a tree is started with.
struct TreeParameters {
    BoolParameters bools;
    StringParameters strings;
};

} // namespace nimbrel
