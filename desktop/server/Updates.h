#pragma once

#include "desktop/server/Reply.h"

#include <mutex>

namespace standin {

/// What the stand-in server offers on its route "hot update"; nothing at first. Each app gets what it lacks, by what
/// its request says that it has. Any thread; with a `Socket`, publish after that was made.
///
///     Updates::getInstance()->publishPatch("ui", 1, {{"level1.txt", levels}, {"fonts/title.font", font}});
class Updates {
public:
    /// Contents by the names that the game asks for.
    using Files = std::map<std::string, std::string>;
    enum class Packing { Loose, Zipped };

    struct Value {
        std::string key;
        std::string type; ///< "int", "bool", "float" or "string".
        std::string value;
    };

    static Updates* getInstance();

    /// All the files of that version, which from now on is the one to have.
    void publishPatch(const std::string& name, int version, const Files& files, Packing packing = Packing::Loose);
    void withdrawPatch(const std::string& name) { publishPatch(name, 0, {}); }
    /// For the app's settings store. An app takes each id once.
    void publishValues(const std::string& id, const std::vector<Value>& values);
    /// In every reply from now on. The target is a package name, or empty for the app's own.
    void askForUpgrade(const std::string& target, bool isForced);

    /// The reply to a request's body.
    engine::Json instructionsFor(const engine::Json& client) const;

private:
    /// A file's MD5 is also its id.
    struct Version {
        std::map<std::string, std::string> idsByName;
        std::map<std::string, engine::Json> downloadsById;
        engine::Json::Array zips;
    };

    struct Patch {
        int current = 0;
        std::map<int, Version> versions;

        engine::Json stepFrom(int version, const std::string& name) const;
    };

    mutable std::mutex _mutex;
    std::map<std::string, Patch> _patches;
    engine::Json::Array _valueSets;
    engine::Json _upgrade;
};

} // namespace standin
