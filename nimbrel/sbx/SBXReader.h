#pragma once

#include "nimbrel/reader/KIVReader.h"
#include "nimbrel/sbx/SBXAnimationManager.h"

namespace nimbrel {

/// Reads the older layer files (".sbxi") that house ads bring. They have the form, the tracks and the owner interfaces
/// of scene files; they differ in their extension, their sounds, a few node kinds, and in that nothing cascades unless
/// the engine's switches say so.
class SBXReader : public KIVReader {
public:
    /// A new autoreleased library with the node kinds of layer files.
    static NodeLoaderLibrary* newDefaultNodeLoaderLibrary();

    explicit SBXReader(NodeLoaderLibrary* library, KIVMemberVariableAssigner* assigner = nullptr,
                       KIVSelectorResolver* resolver = nullptr, NodeLoaderListener* listener = nullptr);

    SBXAnimationManager* getAnimationManager() const {
        return dynamic_cast<SBXAnimationManager*>(KIVReader::getAnimationManager());
    }

    /// The embedded file's player is named as the embedding file names it, with or without the extension.
    engine::Node* readSubFile(const std::string& name, engine::Node* parent) override;

protected:
    engine::RefPtr<KIVReader> newSubFileReader() const override;
    std::string fileNameOf(const std::string& name) const override;
    std::string subFileNameOf(const std::string& name) const override;
    void enableCascading(engine::Node* node) const override;
};

} // namespace nimbrel
