#pragma once

#include "engine/base/Json.h"

#include <string>

/// The files of one house ad. Their names come from a server, so all ads keep to a folder of their own among the local
/// files, where no name can meet a save. Any thread.
class AdResources {
public:
    static constexpr const char* kLayerFile = "KivInterstitialAd.sbxi";
    /// The places of the array that `list` gives.
    enum Slot : std::size_t { kFolder, kSheets, kPhotos, kSounds, kPictures };

    /// From the URL of the ad's archive, or from the name of its folder.
    explicit AdResources(const std::string& resource);

    /// False for a name that would not stay a folder among the ads'. Nothing else may be called then.
    bool isValid() const;
    const std::string& name() const { return _name; }
    std::string archivePath() const;
    std::string iconSheetPath() const;
    std::string iconFilePath() const;

    bool exists() const;
    bool hasLayerFile() const;
    bool hasIcon() const;
    /// Whether the ad's layer is reading from the folder.
    bool isOpen() const;
    /// The folder, and the names of what is to be loaded before the layer file is read.
    engine::Json list() const;

    /// Takes the ad's folder out of the archive, whole or not at all, and deletes the archive.
    bool unpack() const;
    void remove() const;

private:
    std::string folder() const;

    std::string _archive;
    std::string _name;
};
