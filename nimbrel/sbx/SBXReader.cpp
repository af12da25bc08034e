/*
 * Adapts the scene reader to layer files by overriding the points where they differ: file names,
 * cascading, the timeline player and the reader for embedded files. Since newSubFileReader makes
 * another SBXReader, the same rules hold for embedded files.
 */
#include "nimbrel/sbx/SBXReader.h"

#include "engine/base/EngineConfig.h"
#include "engine/draw/ProgressTimer.h"
#include "engine/files/FileUtils.h"
#include "nimbrel/loaders/ControlLoader.h"
#include "nimbrel/loaders/ProgressTimerLoader.h"
#include "nimbrel/nodes/EXControlButton.h"
#include "nimbrel/sbx/SBXParticleLoader.h"

using namespace engine;

namespace nimbrel {
namespace {

constexpr const char* kExtension = ".sbxi";

} // namespace

NodeLoaderLibrary* SBXReader::newDefaultNodeLoaderLibrary() {
    using BareProgressTimerLoader = LoaderOf<ProgressTimer, ProgressTimerLoader>;
    auto* library = autoreleased<NodeLoaderLibrary>();
    // Before the defaults, since the first registration of a name wins.
    library->registerNodeLoader<SBXParticleLoader>("ParticleSystemQuad");
    library->registerNodeLoader<LoaderOf<EXControlButton, ControlLoader>>("EXControlButton");
    library->registerNodeLoader<BareProgressTimerLoader>("ProgressTimer");
    library->registerNodeLoader<BareProgressTimerLoader>("SBXProgressTimer");
    library->registerDefaultNodeLoaders();
    return library;
}

SBXReader::SBXReader(NodeLoaderLibrary* library, KIVMemberVariableAssigner* assigner, KIVSelectorResolver* resolver,
                     NodeLoaderListener* listener)
    : KIVReader(library, assigner, resolver, listener) {
    // The class's own getAnimationManager casts to this type and would answer null for another
    // kind of player.
    setAnimationManager(makeRef<SBXAnimationManager>());
}

Node* SBXReader::readSubFile(const std::string& name, Node* parent) {
    Node* root = KIVReader::readSubFile(name, parent);
    // Relies on the base read having entered the new root among the players.
    if (root)
        getAnimationManagers()->at(root)->setKIVFileName(getKIVRootPath() + name);
    return root;
}

RefPtr<KIVReader> SBXReader::newSubFileReader() const {
    // Only the library is passed on; assigner, resolver and listener stay at their null defaults.
    return makeRef<SBXReader>(getLibrary());
}

std::string SBXReader::fileNameOf(const std::string& name) const {
    // "ad" becomes "ad.sbxi", "ad.sbxi" stays, and "ad.old" becomes "ad.old.sbxi".
    return name.ends_with(kExtension) ? name : name + kExtension;
}

std::string SBXReader::subFileNameOf(const std::string& name) const {
    return withExtension(name, kExtension);
}

void SBXReader::enableCascading(Node* node) const {
    // Cascading is only ever turned on here; with a switch off, the node keeps what it has.
    if (EngineConfig::getOpacitySBXEnable())
        node->setCascadeOpacityEnabled(true);
    if (EngineConfig::getColorSBXEnable())
        node->setCascadeColorEnabled(true);
}

} // namespace nimbrel
