#pragma once

#include "engine/files/FileUtils.h"

#include <gtest/gtest.h>

namespace support {

/// A folder in front of the search paths while it lives: what is put there wins over the built assets.
class Overlay {
public:
    Overlay() { files().addSearchPath(_folder, true); }
    ~Overlay() { files().removeSearchPath(_folder); }

    void put(const std::string& name, std::string_view contents) const {
        const std::string path = _folder + name;
        files().createFolder(path.substr(0, path.rfind('/')));
        EXPECT_TRUE(files().writeFile(path, contents)) << path;
    }

    /// Ends in "/".
    const std::string& folder() const { return _folder; }

private:
    static engine::FileUtils& files() { return *engine::FileUtils::getInstance(); }

    std::string _folder = files().makeTemporaryFolder() + "/";
};

} // namespace support
