/*
 * Keeps the loaded bake files by name and gives out their animations, decoding a record when it is
 * first asked for. A file is either held whole in memory or, on demand, known by its index alone
 * and read range by range through Java. When a file or one of its records is unusable, a file that
 * it hides can take over. In the other direction, models handed in under the current bake name are
 * collected in the same map and saved as files.
 */
#include "bake/file/KivSpineBakeManage.h"

#include "engine/base/EngineConfig.h"
#include "engine/base/Log.h"
#include "engine/base/TaskPool.h"
#include "engine/files/FileUtils.h"
#include "java/Call.h"

#include <utility>

using namespace engine;
namespace io = spine::KivBakeSpineIO;

namespace {

constexpr const char* kJavaFiles = "org/vexel/lib/BinaryFileUtils";

KivSpineBakeManage* instance = nullptr;

/// The full path of the file, and then those that it hides.
std::vector<std::string> pathsOf(const std::string& bakeName, const std::string& folder) {
    return FileUtils::getInstance()->fullPaths(folder + bakeName + KivSpineBakeManage::kExtension);
}

/// Empty when it fails.
Bytes fetch(const std::string& path, BakeRange range) {
    if (!std::in_range<int32_t>(range.offset) || !std::in_range<int32_t>(range.length))
        return {};
    return java::callStatic(kJavaFiles, "loadData", "(Ljava/lang/String;II)[B", Bytes(), path, range.offset,
                            range.length);
}

std::optional<BakeIndex> fetchIndex(const std::string& path) {
    const auto trailer =
        java::callStatic(kJavaFiles, "getLastTwoIntegers", "(Ljava/lang/String;)[I", std::vector<int>(), path);
    if (trailer.size() < 2)
        return std::nullopt;
    log::debug("The index of %s lies at %d and is %d bytes long", path.c_str(), trailer[0], trailer[1]);
    return io::readIndex(fetch(path, {trailer[0], trailer[1]}));
}

} // namespace

KivSpineBakeManage* KivSpineBakeManage::getInstance() {
    if (!instance)
        instance = new KivSpineBakeManage;
    return instance;
}

void KivSpineBakeManage::destoryInstance() {
    // The pointer is cleared before the release, so that getInstance cannot return an object that
    // is being destroyed.
    if (instance)
        std::exchange(instance, nullptr)->release();
}

KivSpineBakeManage::File KivSpineBakeManage::_parseProtoData(const std::string& path, bool onDemand) {
    File file{path};
    // Without this read the bytes stay empty, which later tells readRecord and giveWay that the
    // file is used on demand.
    if (!onDemand || EngineConfig::isCharacterRbCache())
        file.bytes = FileUtils::getInstance()->readBytes(path);
    file.index = (onDemand ? fetchIndex(path) : io::findIndex(file.bytes)).value_or(BakeIndex());
    if (file.index.empty())
        log::error("The bake file %s has no readable index", path.c_str());
    return file;
}

KivSpineBakeManage::File KivSpineBakeManage::readFirstWhole(std::span<const std::string> paths, bool onDemand) {
    for (const std::string& path : paths) {
        if (File file = _parseProtoData(path, onDemand); !file.index.empty())
            return file;
    }
    return {};
}

void KivSpineBakeManage::loadAnimationFile(const std::string& bakeName, const std::string& folder, bool onDemand) {
    if (_bakes.contains(bakeName))
        return;
    // The entry is made even when no file was readable, so a repeated call does not search again.
    _bakes[bakeName].file = readFirstWhole(pathsOf(bakeName, folder), onDemand);
}

void KivSpineBakeManage::loadAnimationFileAsync(const std::string& bakeName, const std::string& folder, bool onDemand) {
    const std::vector<std::string> paths = pathsOf(bakeName, folder);
    if (_bakes.contains(bakeName) || paths.empty())
        return;
    const auto file = std::make_shared<File>();
    const auto adopt = [this, bakeName, file] {
        // A load in the meantime stays, unless it found no file.
        if (File& kept = _bakes[bakeName].file; kept.path.empty())
            kept = std::move(*file);
    };
    TaskPool::getInstance()->enqueue(
        TaskPool::Kind::Other, [=] { *file = readFirstWhole(paths, onDemand); }, whileAlive(this, adopt));
}

RefPtr<KivAnimationBakeModel> KivSpineBakeManage::readRecord(const File& file, BakeRange range) {
    if (!file.bytes.empty()) {
        const auto record = range.within(file.bytes);
        return record ? io::readAnimationBakeModel(*record) : nullptr;
    }
    // In cache mode the whole file was to be read into memory, so empty bytes are taken as a
    // failed read and nothing is fetched.
    const Bytes record = EngineConfig::isCharacterRbCache() ? Bytes() : fetch(file.path, range);
    return record.empty() ? nullptr : io::readAnimationBakeModel(record);
}

KivAnimationBakeModel* KivSpineBakeManage::getAnimateByName(const std::string& bakeName,
                                                            const std::string& animationName) {
    const auto bake = _bakes.find(bakeName);
    if (bake == _bakes.end())
        return nullptr;
    auto& [file, models] = bake->second;
    if (const auto decoded = models.find(animationName); decoded != models.end())
        return decoded->second;
    // A faulty record makes the file give way, and the name is then looked up in the new index.
    // With two files A and B, a fault in A leads to B, and a fault in B ends the loop because
    // nothing is left. A name that the index lacks ends the search without trying further files.
    do {
        const auto place = file.index.find(animationName);
        if (place == file.index.end())
            return nullptr;
        const RefPtr<KivAnimationBakeModel> model = readRecord(file, place->second);
        const char* fault = model ? model->findFault() : "its record cannot be read";
        // Only models without a fault are stored, so a broken animation is tried again at the next
        // call. The map holds the reference that the returned raw pointer relies on.
        if (!fault)
            return models[animationName] = model;
        log::error("Cannot play \"%s\" of %s: %s", animationName.c_str(), file.path.c_str(), fault);
    } while (giveWay(file));
    return nullptr;
}

bool KivSpineBakeManage::giveWay(File& file) {
    const std::vector<std::string> paths = FileUtils::getInstance()->fullPaths(file.path);
    // The first path is the file in use and is skipped; min keeps subspan valid for an empty list.
    // The replacement is read whole if the current file is held in memory, and on demand
    // otherwise.
    File hidden = readFirstWhole(std::span(paths).subspan(std::min<size_t>(paths.size(), 1)), file.bytes.empty());
    if (hidden.index.empty())
        return false;
    // Models already decoded from the previous file stay in the bake.
    file = std::move(hidden);
    return true;
}

void KivSpineBakeManage::fetchAnimations(const std::string& bakeName, std::vector<std::string>& names) const {
    if (const auto bake = _bakes.find(bakeName); bake != _bakes.end()) {
        for (const auto& [name, range] : bake->second.file.index)
            names.push_back(name);
    }
}

void KivSpineBakeManage::setCurrentAnimationBakeModel(const std::string& animationName, KivAnimationBakeModel* model) {
    // try_emplace keeps the first model for a name and ignores later ones.
    if (model)
        _bakes[_currentBakeName].models.try_emplace(animationName, model);
}

void KivSpineBakeManage::endBakeSaveToFile(const std::string& folder) const {
    for (const auto& [name, bake] : _bakes) {
        // Models handed in under an empty bake name are not saved.
        if (!name.empty())
            io::write(folder + "/" + name + kExtension, bake.models);
    }
}
