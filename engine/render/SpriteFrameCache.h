#pragma once

#include "engine/render/SpriteFrame.h"

#include <set>
#include <string>
#include <unordered_map>
#include <vector>

namespace engine {

/// Names of sheet files.
using SheetSet = std::set<std::string>;

/// The frames of all loaded sheets, by bare name. Of several frames with one name the latest is found.
class SpriteFrameCache {
public:
    /// What a look-up among certain sheets gives when none of them has the name.
    enum class Fallback { AnySheet, None };

    static SpriteFrameCache* getInstance();

    /// Loads a sheet and its picture (unless a texture is given). A sheet that is loaded or unreadable changes nothing.
    void addSpriteFramesWithFile(const std::string& sheetFile, Texture* texture = nullptr);
    bool isSpriteFramesWithFileLoaded(const std::string& sheetFile) const;
    void removeSpriteFramesFromFile(const std::string& sheetFile);
    void addSpriteFrame(SpriteFrame* frame, const std::string& name);

    /// Null when missing; never loads.
    SpriteFrame* getSpriteFrameByName(const std::string& name) const;
    SpriteFrame* getSpriteFrameByName(const std::string& name, const SheetSet& sheets,
                                      Fallback fallback = Fallback::AnySheet) const;

private:
    struct Entry {
        RefPtr<SpriteFrame> frame;
        /// The full path of its sheet; empty for a frame that was added alone.
        std::string sheetPath;
    };

    void removeSheet(std::string sheetPath);

    std::unordered_map<std::string, std::vector<Entry>> _frames;
    /// Full path of each loaded sheet, to the name it was added by.
    std::unordered_map<std::string, std::string> _sheets;
};

} // namespace engine
