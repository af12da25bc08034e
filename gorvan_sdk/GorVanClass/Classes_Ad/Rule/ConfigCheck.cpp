/*
 * Reads typed values out of the rule config and reports those that do not fit. The typed readers
 * share `member`, which reports a wrong type through `require` and then hands out the value
 * regardless. What they return refers into the given object, which must outlive its use.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/ConfigCheck.h"

#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"

using engine::Json;

namespace ad {

bool ConfigCheck::require(bool holds, const std::string& fault) const {
    // A full report reads, for example, "ConditionTimeLimit config error, value is not number".
    QZASSERT(holds, std::string(_owner) + " config error, " + fault);
    return holds;
}

const Json& ConfigCheck::member(const Json& object, const std::string& key, const char* label, Json::Type type,
                                const char* typeName) const {
    require(object[key].type() == type, (label ? label : key) + " is not " + typeName);
    return object[key];
}

const Json& ConfigCheck::number(const Json& object, const std::string& key, const char* label) const {
    return member(object, key, label, Json::Type::Number, "number");
}

const std::string& ConfigCheck::text(const Json& object, const std::string& key, const char* label) const {
    return member(object, key, label, Json::Type::String, "string").asString();
}

const Json::Array& ConfigCheck::list(const Json& object, const std::string& key, const char* label) const {
    return member(object, key, label, Json::Type::Array, "array").asArray();
}

// The result is a set, so a format listed twice counts once.
std::set<AdShowType> ConfigCheck::formats(const Json::Array& names, const std::string& what) const {
    std::set<AdShowType> formats;
    for (const Json& name : names)
        if (const auto format = known(kAdShowTypeNames.find(name.asString()), what))
            formats.insert(*format);
    return formats;
}

std::vector<std::string> readAdIds(const Json::Array& values) {
    std::vector<std::string> ids;
    // Leaving an entry out moves the later ones forward, so a position in the result can differ
    // from that in the config.
    for (const Json& value : values) {
        if (value.isString())
            ids.push_back(value.asString());
        else if (value.isNumber())
            ids.push_back(std::to_string(value.asInt()));
    }
    return ids;
}

} // namespace ad
