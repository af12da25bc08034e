#pragma once

#include "nimbrel/schema/Codes.h"

#include <map>
#include <string>
#include <vector>

namespace tools {

/// A property that the loader of a node class understands.
struct PropertySpec {
    enum Flags {
        Animated = 1,
        TrackOnly = 2 | Animated,
        Required = 4,
        Stretched = 8, ///< Its frames must keep their clear borders.
    };

    std::string name;
    nimbrel::PropertyType type;
    std::string shortName;
    int flags = 0;
    std::string choices; ///< The words for the values 0, 1, ... of an integer.

    bool is(Flags flag) const { return (flags & flag) == flag; }
};

/// By class key.
const std::map<std::string, std::vector<PropertySpec>>& nodeClasses();

/// The properties of a class key in the order in which they must be applied; null for an unknown key.
const std::vector<PropertySpec>* propertiesOfClass(const std::string& key);

/// The first property with this name or short name, or null.
const PropertySpec* findProperty(const std::vector<PropertySpec>& properties, std::string_view name);

/// A property type by its name or code.
nimbrel::PropertyType toPropertyType(const std::string& text);

} // namespace tools
