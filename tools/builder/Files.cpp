/*
 * Turns each source under "files" into one output, after putting the package name into its text,
 * so that conversion and checks see the final text. The ending of the name picks the path:
 * .plist.json and .tri.json are converted and lose their .json, other JSON and XML is parsed only
 * to find faults, and the rest passes through unchanged. JSON faults leave as SourceError with a
 * place in the source.
 */
#include "tools/builder/Files.h"

#include "nimbrel/schema/triangle_info.pb.h"
#include "tools/builder/Plist.h"

#include <nlohmann/json.hpp>

namespace tools {

namespace {

Json parseJson(const SourceFile& file) {
    try {
        return Json::parse(file.text);
    } catch (const Json::parse_error& fault) {
        // The JSON library counts bytes from 1, so a fault at byte 1 becomes offset 0.
        throw SourceError(file.locate(fault.byte - 1), fault.what());
    } catch (const Json::exception& fault) {
        // Faults other than syntax, such as a number too large for a double, carry no byte
        // position.
        throw SourceError(Location::startOf(file.name), fault.what());
    }
}

std::string toTriangleFile(const SourceFile& file) {
    const Json source = parseJson(file);
    PrototTriangle::TriangleInfo shape;
    try {
        const auto points = source.at("points").get<std::vector<std::array<float, 2>>>();
        for (const auto& [x, y] : points) {
            // Coordinates lie flat: point i fills entries 2i and 2i + 1, while the indices below
            // count whole points.
            shape.add_vertexcoords(x);
            shape.add_vertexcoords(y);
        }
        for (const auto& triangle : source.at("triangles").get<std::vector<std::array<int, 3>>>()) {
            for (const int index : triangle) {
                // With 3 points, 0 to 2 pass and 3 is refused.
                if (index < 0 || index >= std::ssize(points))
                    throw SourceError(Location::startOf(file.name), "there is no point " + std::to_string(index));
                shape.add_vertexindex(index);
            }
        }
    } catch (const Json::exception& fault) {
        throw SourceError(Location::startOf(file.name), fault.what());
    }
    return shape.SerializeAsString();
}

} // namespace

void copyFiles(Build& build, const std::string& package) {
    build.forEach(build.sources.under("files"), [&](const Source* source) {
        SourceFile file{source->name, replaceAll(source->text, "@PACKAGE@", package)};
        Path name = source->path.lexically_relative("files");
        if (file.name.ends_with(".plist.json")) {
            file.text = toPlist(parseJson(file));
            // Only the last ending goes: a.plist.json becomes a.plist.
            name.replace_extension();
        } else if (file.name.ends_with(".tri.json")) {
            file.text = toTriangleFile(file);
            name.replace_extension();
        } else if (name.extension() == ".json" || name.extension() == ".skel") {
            parseJson(file);
        } else if (name.extension() == ".xml" || name.extension() == ".plist") {
            parseXml(file);
        }
        build.emit(name, std::move(file.text), Location::startOf(file.name));
    });
}

} // namespace tools
