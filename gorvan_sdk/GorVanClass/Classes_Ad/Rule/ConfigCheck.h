#pragma once

#include "engine/base/Json.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdShowType.h"

#include <set>

namespace ad {

/// Reads the values of one part of the rule file, and reports what is wrong with them under that part's name. A value
/// of the wrong type is read all the same, as 0 or empty.
class ConfigCheck {
public:
    explicit ConfigCheck(std::string_view owner) : _owner(owner) {}

    /// Returns `holds`.
    bool require(bool holds, const std::string& fault) const;

    // The member of that key; a report calls it `label` where one is given.
    const engine::Json& number(const engine::Json& object, const std::string& key, const char* label = nullptr) const;
    const std::string& text(const engine::Json& object, const std::string& key, const char* label = nullptr) const;
    const engine::Json::Array& list(const engine::Json& object, const std::string& key,
                                    const char* label = nullptr) const;

    /// The value, if a name table had one.
    template <class Value>
    std::optional<Value> known(std::optional<Value> value, const std::string& what) const {
        require(value.has_value(), "invalid " + what);
        return value;
    }
    /// Unknown names are left out.
    std::set<AdShowType> formats(const engine::Json::Array& names, const std::string& what) const;

private:
    const engine::Json& member(const engine::Json& object, const std::string& key, const char* label,
                               engine::Json::Type type, const char* typeName) const;

    std::string_view _owner;
};

/// Texts as they are and numbers as whole ones; anything else is left out.
std::vector<std::string> readAdIds(const engine::Json::Array& values);

} // namespace ad
