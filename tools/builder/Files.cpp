#include "tools/builder/Files.h"

#include "tools/builder/Plist.h"

#include <nlohmann/json.hpp>

namespace tools {

namespace {

Json parseJson(const SourceFile& file) {
    try {
        return Json::parse(file.text);
    } catch (const Json::parse_error& fault) {
        throw SourceError(file.locate(fault.byte - 1), fault.what());
    } catch (const Json::exception& fault) {
        throw SourceError(Location::startOf(file.name), fault.what());
    }
}

} // namespace

void copyFiles(Build& build, const std::string& package) {
    build.forEach(build.sources.under("files"), [&](const Source* source) {
        SourceFile file{source->name, replaceAll(source->text, "@PACKAGE@", package)};
        Path name = source->path.lexically_relative("files");
        if (file.name.ends_with(".plist.json")) {
            file.text = toPlist(parseJson(file));
            name.replace_extension();
        } else if (name.extension() == ".json") {
            parseJson(file);
        } else if (name.extension() == ".xml" || name.extension() == ".plist") {
            parseXml(file);
        }
        build.emit(name, std::move(file.text), Location::startOf(file.name));
    });
}

} // namespace tools
