/*
 * Wraps one key-value store and one document folder under a common space name. Values go straight
 * to the store, while documents are plain files whose names are also kept in a set for listing.
 * The constructor opens the store and then scans the folder; the overloads with a callback do
 * their file work on the task pool.
 */
#include "gorvan_sdk/GorVanClass/CloudSave/Space/DataSaveSpace.h"

#include "engine/base/Codecs.h"
#include "engine/base/TaskPool.h"
#include "engine/files/FileUtils.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Space/Utils.h"

#include <filesystem>
#include <fstream>

using namespace engine;

namespace {

// Lies below the store's own folder. Backup and restore must agree on it, or earlier copies are no
// longer found.
constexpr const char* kBackupFolder = "/backup";

void tell(bool* hasValue, bool present) {
    if (hasValue)
        *hasValue = present;
}

} // namespace

DataSaveSpace::DataSaveSpace(const std::string& name, const std::string& cryptKey, bool sync)
    : _spaceName(generateFinalSpaceName(name, sync)), _cryptKey(cryptKey), _mmkvPath(generateMMKVFilePath(sync, name)),
      _documentPath(generateDocumentFilePath(sync, name)) {
    // Comes first because it throws for an impossible name, and then no document folder has been
    // made for it.
    openStore();
    _initFileFolder();
}

void DataSaveSpace::openStore() {
    // Uses the same name, path and key each time, so a space that a failed commit had closed gets
    // its old store back.
    _mmkv = MMKV::mmkvWithID(_spaceName, _mmkvPath, _cryptKey);
    if (!_mmkv)
        throw std::invalid_argument("no save space can be named " + _spaceName);
}

void DataSaveSpace::_initFileFolder() {
    const auto* files = FileUtils::getInstance();
    files->createFolder(_documentPath);
    for (const std::string& path : files->listFolder(_documentPath))
        if (files->fileExists(path))
            _fileNames.insert(std::filesystem::path(path).filename());
}

bool DataSaveSpace::getBoolForKey(Key key, bool fallback, bool* hasValue) const {
    return _mmkv->getBool(key, fallback, hasValue);
}

std::int32_t DataSaveSpace::getIntegerForKey(Key key, std::int32_t fallback, bool* hasValue) const {
    return _mmkv->getInt32(key, fallback, hasValue);
}

std::int64_t DataSaveSpace::getInt64ForKey(Key key, std::int64_t fallback, bool* hasValue) const {
    return _mmkv->getInt64(key, fallback, hasValue);
}

float DataSaveSpace::getFloatForKey(Key key, float fallback, bool* hasValue) const {
    return _mmkv->getFloat(key, fallback, hasValue);
}

double DataSaveSpace::getDoubleForKey(Key key, double fallback, bool* hasValue) const {
    return _mmkv->getDouble(key, fallback, hasValue);
}

std::string DataSaveSpace::getStringForKey(Key key, std::string fallback, bool* hasValue) const {
    // `fallback` is also the output: a present key overwrites this copy, and for an absent one it
    // goes back to the caller as it came.
    tell(hasValue, _mmkv->getString(key, fallback));
    return fallback;
}

DataSaveSpace::Texts DataSaveSpace::getVectorForKey(Key key, Texts fallback, bool* hasValue) const {
    tell(hasValue, _mmkv->getVector(key, fallback));
    return fallback;
}

std::string DataSaveSpace::getDataForKey(Key key, std::string fallback, bool* hasValue) const {
    // A fallback takes the same way through the decoder, so one that is not base64 throws as well.
    const std::string encoded = getStringForKey(key, std::move(fallback), hasValue);
    std::string data(asText(base64Decode(encoded)));
    // The decoder skips blanks and gives nothing for a broken text; either shows in the length.
    if ((data.size() + 2) / 3 * 4 != encoded.size())
        throw std::invalid_argument("the value of " + key + " is not base64");
    return data;
}

bool DataSaveSpace::setDataForKey(Key key, const char* text) {
    return setStringForKey(key, base64Encode(text));
}

bool DataSaveSpace::backupMMKV() const {
    return MMKV::backupOneToDirectory(_spaceName, _mmkvPath + kBackupFolder, _mmkvPath);
}

bool DataSaveSpace::restoreMMKV() {
    return MMKV::restoreOneFromDirectory(_spaceName, _mmkvPath + kBackupFolder, _mmkvPath);
}

std::string DataSaveSpace::getFilesFolder() const {
    return _documentPath + '/';
}

void DataSaveSpace::addSearchPath(bool front) const {
    // Removing it first also lets `front` decide its place anew.
    FileUtils::getInstance()->removeSearchPath(_documentPath); // The space may have been opened before.
    FileUtils::getInstance()->addSearchPath(_documentPath, front);
}

bool DataSaveSpace::persistFile(const std::string& name, const std::string& content) {
    if (!FileUtils::getInstance()->writeFile(getFilesFolder() + name, content))
        return false;
    // Listed only once the file is written, so a failure leaves the list as it was.
    _fileNames.insert(name);
    return true;
}

bool DataSaveSpace::persistFile(const std::string& name, const std::string& content,
                                std::function<void(bool)> callback) {
    // Listed here on the caller's thread, since `_fileNames` has no lock. The name therefore shows
    // up before the write is done, and whatever its outcome.
    _fileNames.insert(name);
    // The task owns copies of the path, content and callback and never touches the space, which a
    // commit may destroy in the meantime.
    TaskPool::getInstance()->enqueue(TaskPool::Kind::Other, [path = getFilesFolder() + name, content, callback] {
        const bool written = FileUtils::getInstance()->writeFile(path, content);
        if (callback)
            callback(written);
    });
    return true;
}

bool DataSaveSpace::readFile(const std::string& name, std::string& content) const {
    const auto bytes = FileUtils::getInstance()->tryRead(getFilesFolder() + name);
    // When the read fails, the caller's `content` stays untouched.
    if (bytes)
        content = asText(*bytes);
    return bytes.has_value();
}

bool DataSaveSpace::readFile(const std::string& name, std::function<void(const std::string&)> callback) const {
    TaskPool::getInstance()->enqueue(TaskPool::Kind::Other, [path = getFilesFolder() + name, callback] {
        if (callback)
            callback(FileUtils::getInstance()->readText(path));
    });
    return true;
}

bool DataSaveSpace::readPartialFile(const std::string& name, std::string& content, std::size_t position,
                                    std::size_t length) const {
    std::ifstream file(getFilesFolder() + name, std::ios::binary);
    if (!file)
        return false;
    content.resize(length);
    // A short read sets the stream's fail bit. In a file of 10 bytes, position 8 with length 2
    // succeeds, but length 4 gives false, and `content` has been resized to 4 by then.
    return file.seekg(static_cast<std::streamoff>(position)).read(content.data(), std::ssize(content)).good();
}

bool DataSaveSpace::removeFile(const std::string& name) {
    // `remove` gives false for a missing file and throws for other errors, so the name leaves the
    // list only after the file is really gone.
    if (!std::filesystem::remove(getFilesFolder() + name))
        return false;
    _fileNames.erase(name);
    return true;
}
