#pragma once

#include "engine/base/Json.h"
#include "kparticle/files/TransferKind.h"

namespace KKP {

/// Reads settings from a JSON object. What is missing or of another type is 0, false or empty, never the default, and
/// numbers are held within the range of their member.
class JsonRead : public TransferKind<JsonRead> {
public:
    static constexpr bool kReads = true;
    static constexpr bool kMembersMayBeMissing = true;

    explicit JsonRead(engine::Json object) { _path.push_back(std::move(object)); }

private:
    friend TransferKind;

    void TransferBasicData(bool& value) const { value = current().asBool(); }
    void TransferBasicData(float& value) const { value = current().asFloat(); }
    template <std::integral T>
    void TransferBasicData(T& value) const {
        using Limits = std::numeric_limits<T>;
        value = static_cast<T>(std::clamp<int64_t>(current().asInt64(), Limits::min(), Limits::max()));
    }

    void beginMember(const std::string& name) { _path.push_back(current()[name]); }
    void endMember() { _path.pop_back(); }
    size_t beginArray(size_t, size_t) const { return current().asArray().size(); }
    void beginElement(size_t index) { _path.push_back(current()[index]); }
    void endElement() { _path.pop_back(); }
    const engine::Json& current() const { return _path.back(); }

    /// From the whole object down to the value being read.
    std::vector<engine::Json> _path;
};

} // namespace KKP
