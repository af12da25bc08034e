#pragma once

#include <cstddef>
#include <map>
#include <string>
#include <utility>

namespace behaviac {

/// A text that trees keep, or the name under which they keep something. All of them are counted together, wherever they
/// are held, since a tree in an endless loop would fill the memory. Main thread only.
class KeptText : public std::string {
public:
    /// Until some are let go, trees may keep nothing more.
    static bool areTooMany() { return _total > kMostBytes; }
    /// Past this, no tree starts: each one copies the arguments of its caller, whatever is kept already.
    static bool areFarTooMany() { return _total > 2 * kMostBytes; }

    KeptText(std::string text = {}) : std::string(std::move(text)), _bytes(size() + kOverhead) { _total += _bytes; }
    KeptText(const char* text) : KeptText(std::string(text)) {}
    KeptText(const KeptText& other) : KeptText(static_cast<const std::string&>(other)) {}
    KeptText& operator=(const KeptText& other) {
        std::string::operator=(other);
        _total += other._bytes - _bytes;
        _bytes = other._bytes;
        return *this;
    }
    ~KeptText() { _total -= _bytes; }

private:
    static constexpr std::size_t kMostBytes = 16 << 20;
    /// Of the containers round it.
    static constexpr std::size_t kOverhead = 128;

    inline static std::size_t _total = 0;
    std::size_t _bytes;
};

template <class T>
using KeptMap = std::map<KeptText, T, std::less<>>;

} // namespace behaviac
