#pragma once

#include "kparticle/math/Colors.h"

#include <array>
#include <string>
#include <vector>

namespace KKP {

/// The base of the four readers and writers of particle settings. A stored type lists its members once, in a `Transfer`
/// that serves them all; this takes each member apart into numbers and flags, which a kind reads or writes in its
/// `TransferBasicData`. A kind with names and brackets replaces the hooks that it needs.
template <class Kind>
class TransferKind {
public:
    static constexpr bool kReads = false;
    static constexpr bool kMembersMayBeMissing = false;

    template <class T>
    void Transfer(T& value, const std::string& name) {
        kind().beginMember(name);
        transferValue(value);
        kind().endMember();
    }

    /// For a value that is stored as another type.
    template <class Stored, class T>
    void TransferAs(T& value, const std::string& name) {
        auto stored = static_cast<Stored>(value);
        Transfer(stored, name);
        value = static_cast<T>(stored);
    }

    /// As the members "name0", "name1" and so on.
    template <class T, size_t count>
    void TransferNumbered(std::array<T, count>& values, const std::string& name) {
        for (size_t i = 0; i < count; ++i)
            Transfer(values[i], name + std::to_string(i));
    }

protected:
    void beginMember(const std::string&) {}
    void endMember() {}
    void beginObject() {}
    void endObject() {}
    void endArray() {}
    void beginElement(size_t) {}
    void endElement() {}

private:
    Kind& kind() { return static_cast<Kind&>(*this); }

    template <class T>
    void transferValue(T& value) {
        if constexpr (std::is_enum_v<T>) {
            auto code = static_cast<std::underlying_type_t<T>>(value);
            kind().TransferBasicData(code);
            value = T{code};
        } else if constexpr (std::is_arithmetic_v<T>) {
            kind().TransferBasicData(value);
        } else if constexpr (std::ranges::range<T>) {
            TransferSTLStyleArray(value);
        } else {
            TransferDeepData(value);
        }
    }

    void TransferDeepData(auto& value) {
        kind().beginObject();
        transferMembers(value);
        kind().endObject();
    }

    template <class T>
    void TransferSTLStyleArray(std::vector<T>& elements) {
        const size_t count = kind().beginArray(elements.size(), T::kStreamedSize);
        if (Kind::kReads)
            elements.assign(count, {});
        for (size_t i = 0; i < count; ++i) {
            kind().beginElement(i);
            Transfer(elements[i], "data");
            kind().endElement();
        }
        kind().endArray();
    }

    void transferMembers(auto& value) { value.Transfer(kind()); }
    void transferMembers(Vec2& vector) {
        Transfer(vector.x, "x");
        Transfer(vector.y, "y");
    }
    void transferMembers(Color4B& color) {
        Transfer(color.r, "r");
        Transfer(color.g, "g");
        Transfer(color.b, "b");
        Transfer(color.a, "a");
    }
};

} // namespace KKP
