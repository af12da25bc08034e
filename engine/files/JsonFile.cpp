/*
 * Parses JSON inside the callback of `FileUtils::load`; a parse error is thrown out of it, so that
 * `load` turns to the next file of that name.
 */
#include "engine/files/JsonFile.h"

#include "engine/files/FileUtils.h"

#include <stdexcept>

namespace engine {

std::optional<Json> readJson(const std::string& name) {
    Json json;
    const bool isWhole = FileUtils::getInstance()->load(name, [&](const std::string&, const Bytes& contents) {
        std::string error;
        json = Json::parse(asText(contents), &error);
        if (!error.empty())
            throw std::invalid_argument(error);
    });
    return isWhole ? std::optional(json) : std::nullopt;
}

} // namespace engine
