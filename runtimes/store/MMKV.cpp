/*
 * Keeps typed values under string keys, one file per store, with values optionally enciphered.
 * `storeOf` finds or makes the single object for a path in a process-wide table, and `mmkvWithID`
 * opens its file. Typed access goes through `read` and `write`, which lock the store, handle the
 * type and apply the cipher. The table's mutex guards the table and the root folder, and each
 * store's own mutex guards its file and crypt key. After `close`, `read` finds nothing and `write`
 * refuses until `mmkvWithID` opens the store again.
 */
#include "runtimes/store/MMKV.h"

#include "engine/base/Codecs.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <cstring>
#include <filesystem>
#include <fstream>
#include <map>

using engine::FileUtils;

namespace {

// AES works on blocks of 16 bytes, and its counter mode takes an initial block of that size.
constexpr std::size_t kNonceSize = 16;
using ItemSize = std::uint32_t;

struct Stores {
    std::mutex mutex;
    std::string rootFolder;
    // Keyed by normalised path. Entries are not removed, so a pointer handed out stays valid after
    // `close`.
    std::map<std::string, MMKV*> byPath;
};

Stores& stores() {
    // Not deleted, so stores can still be used while static objects are destroyed at exit.
    static auto* instance = new Stores;
    return *instance;
}

unsigned char* bytesOf(std::string& text) {
    return reinterpret_cast<unsigned char*>(text.data());
}

/// Enciphers or deciphers what follows the nonce.
void applyCipher(std::string& value, const std::string& cryptKey) {
    // The value must hold at least the nonce, or the size below would wrap around. Both callers
    // see to that.
    unsigned char* body = bytesOf(value) + kNonceSize;
    int size = static_cast<int>(value.size() - kNonceSize);
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(),
                                                                                 EVP_CIPHER_CTX_free);
    // Counter mode combines the data with a key stream, so the same call enciphers and deciphers
    // and the length stays the same. MD5 turns a key of any length into the 16 bytes that AES-128
    // takes.
    EVP_EncryptInit_ex(cipher.get(), EVP_aes_128_ctr(), nullptr, engine::md5(cryptKey).data(), bytesOf(value));
    EVP_EncryptUpdate(cipher.get(), body, &size, body, size);
}

std::string enciphered(std::string_view plain, const std::string& cryptKey) {
    std::string value(kNonceSize, '\0');
    // Each value gets a new nonce, because the same nonce under the same key would repeat the key
    // stream. A text of 5 bytes is stored as 21.
    RAND_bytes(bytesOf(value), kNonceSize);
    applyCipher(value.append(plain), cryptKey);
    return value;
}

std::optional<std::string> deciphered(std::string value, const std::string& cryptKey) {
    // Exactly 16 bytes are valid and mean an empty value.
    if (value.size() < kNonceSize)
        return std::nullopt;
    applyCipher(value, cryptKey);
    return value.substr(kNonceSize);
}

} // namespace

void MMKV::initializeMMKV(const std::string& rootFolder) {
    const std::lock_guard lock(stores().mutex);
    stores().rootFolder = rootFolder;
}

MMKV* MMKV::storeOf(const std::string& id, const std::string& folder) {
    const std::lock_guard lock(stores().mutex);
    const std::filesystem::path place = folder.empty() ? stores().rootFolder : folder;
    // The name becomes a file directly inside the folder, so it must not contain a path of its
    // own.
    if (place.empty() || id.empty() || id == "." || id == ".." || id.find('/') != id.npos) {
        engine::log::error("A store needs a folder and a plain name, not \"%s\" in \"%s\"", id.c_str(), place.c_str());
        return nullptr;
    }
    // "/a/./b" and "/a/b" must lead to the same object; two objects for one file would not share a
    // mutex.
    const auto path = (place / id).lexically_normal();
    // The first lookup inserts null, and the reference lets the new store replace it in place.
    MMKV*& store = stores().byPath[path];
    if (!store)
        store = new MMKV(id, path.parent_path());
    return store;
}

MMKV* MMKV::mmkvWithID(const std::string& id, const std::string& folder, const std::string& cryptKey) {
    MMKV* store = storeOf(id, folder);
    if (!store)
        return nullptr;
    const std::lock_guard lock(store->_mutex);
    // Whoever opens the store decides its crypt key. While it is open, a later call gets the same
    // store and its `cryptKey` is ignored.
    if (!store->_file) {
        FileUtils::getInstance()->createFolder(store->_folder);
        store->_cryptKey = cryptKey;
        store->_file = std::make_unique<store::RecordFile>(store->_folder, id);
    }
    return store;
}

bool MMKV::backupOneToDirectory(const std::string& id, const std::string& targetFolder,
                                const std::string& sourceFolder) {
    return copy(id, sourceFolder, targetFolder);
}

bool MMKV::restoreOneFromDirectory(const std::string& id, const std::string& sourceFolder,
                                   const std::string& targetFolder) {
    return copy(id, sourceFolder, targetFolder);
}

bool MMKV::copy(const std::string& id, const std::string& sourceFolder, const std::string& targetFolder) {
    const MMKV* source = storeOf(id, sourceFolder);
    MMKV* target = storeOf(id, targetFolder);
    // `snapshot` releases the source's mutex before `replaceWith` takes the target's. No two are
    // held at once, so opposite copies cannot deadlock and a store can be copied onto itself.
    // Values travel as stored, so an enciphered copy needs the same crypt key.
    const auto contents = source && target ? source->snapshot() : std::nullopt;
    return contents && target->replaceWith(*contents);
}

std::optional<std::string> MMKV::snapshot() const {
    const std::lock_guard lock(_mutex);
    // An open store answers from its `RecordFile`; a closed one is read from disk and stays
    // closed.
    if (_file)
        return std::string(_file->contents());
    std::ifstream file(_folder + '/' + _id, std::ios::binary);
    if (!file)
        return std::nullopt;
    return std::string(std::istreambuf_iterator<char>(file), {});
}

bool MMKV::replaceWith(std::string_view contents) {
    const std::lock_guard lock(_mutex);
    const auto* files = FileUtils::getInstance();
    if (!files->createFolder(_folder) || !files->writeFile(_folder + '/' + _id, contents))
        return false;
    // The old `RecordFile` was built from the former contents, so an open store needs a new one.
    if (_file)
        _file = std::make_unique<store::RecordFile>(_folder, _id);
    return true;
}

std::optional<std::string> MMKV::read(std::string_view key, Type type) const {
    const std::lock_guard lock(_mutex);
    const auto value = _file ? _file->find(key) : store::RecordFile::Value();
    // A key stored under another type counts as absent.
    if (value.type != type)
        return std::nullopt;
    // The bytes are copied while the lock is held, because another thread may change the file
    // afterwards.
    return _cryptKey.empty() ? std::string(value.bytes) : deciphered(std::string(value.bytes), _cryptKey);
}

bool MMKV::write(std::string_view key, Type type, std::string_view bytes) {
    const std::lock_guard lock(_mutex);
    if (!_file)
        return false;
    // Only the value is enciphered; the key is passed as it is, so that `find` can look it up.
    return _cryptKey.empty() ? _file->put(key, {type, bytes}) : _file->put(key, {type, enciphered(bytes, _cryptKey)});
}

template <class Number>
Number MMKV::getNumber(std::string_view key, Type type, Number fallback, bool* present) const {
    const auto bytes = read(key, type);
    // A value of any other size is not this kind of number, so the fallback is returned and
    // `present` becomes false.
    const bool found = bytes && bytes->size() == sizeof(Number);
    if (present)
        *present = found;
    Number value = fallback;
    if (found)
        std::memcpy(&value, bytes->data(), sizeof value);
    return value;
}

bool MMKV::getBool(std::string_view key, bool fallback, bool* present) const {
    // Booleans share the integer type, so any stored integer but 0 reads as true.
    return getInt64(key, fallback, present) != 0;
}

std::int32_t MMKV::getInt32(std::string_view key, std::int32_t fallback, bool* present) const {
    // Keeps the low 32 bits: a stored 4294967297 reads as 1.
    return static_cast<std::int32_t>(getInt64(key, fallback, present));
}

std::uint32_t MMKV::getUInt32(std::string_view key, std::uint32_t fallback, bool* present) const {
    return static_cast<std::uint32_t>(getInt64(key, fallback, present));
}

std::int64_t MMKV::getInt64(std::string_view key, std::int64_t fallback, bool* present) const {
    return getNumber(key, Type::Integer, fallback, present);
}

float MMKV::getFloat(std::string_view key, float fallback, bool* present) const {
    return static_cast<float>(getDouble(key, fallback, present));
}

double MMKV::getDouble(std::string_view key, double fallback, bool* present) const {
    return getNumber(key, Type::Real, fallback, present);
}

bool MMKV::getString(std::string_view key, std::string& result) const {
    auto text = read(key, Type::Text);
    if (text)
        result = std::move(*text);
    return text.has_value();
}

bool MMKV::getVector(std::string_view key, std::vector<std::string>& result) const {
    const auto bytes = read(key, Type::List);
    if (!bytes)
        return false;
    // Collected apart, so bytes that break off halfway leave the caller's list unchanged.
    std::vector<std::string> texts;
    for (std::string_view rest = *bytes; !rest.empty();) {
        ItemSize size = 0;
        // The first test proves that the size field is whole, so the subtraction in the second
        // cannot wrap. "ab" and "" take 6 and 4 bytes: the first round leaves 4 and the second
        // none.
        if (rest.copy(reinterpret_cast<char*>(&size), sizeof size) < sizeof size || size > rest.size() - sizeof size)
            return false;
        texts.emplace_back(rest.substr(sizeof size, size));
        rest.remove_prefix(sizeof size + size);
    }
    result = std::move(texts);
    return true;
}

// The size before each text lets texts hold any bytes. An empty list gives no bytes, which
// `getVector` reads back as an empty list.
bool MMKV::set(std::string_view key, const std::vector<std::string>& texts) {
    std::string bytes;
    for (const auto& text : texts) {
        const auto size = static_cast<ItemSize>(text.size());
        bytes.append(reinterpret_cast<const char*>(&size), sizeof size).append(text);
    }
    return write(key, Type::List, bytes);
}

bool MMKV::containsKey(std::string_view key) const {
    const std::lock_guard lock(_mutex);
    return _file && _file->find(key).type != Type::Removed;
}

bool MMKV::removeValueForKey(std::string_view key) {
    // An absent key already counts as removed, so nothing is written for it. Otherwise a `Removed`
    // entry takes the value's place.
    return !containsKey(key) || write(key, Type::Removed, {});
}

bool MMKV::sync(Sync mode) {
    const std::lock_guard lock(_mutex);
    return _file && _file->sync(mode == Sync::Synchronous);
}

// The object stays in the table, so `mmkvWithID` can open it again, then with another crypt key if
// wanted.
void MMKV::close() {
    const std::lock_guard lock(_mutex);
    _file.reset();
}
