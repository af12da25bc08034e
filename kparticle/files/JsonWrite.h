#pragma once

#include "kparticle/files/TransferKind.h"

#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

namespace KKP {

/// Writes settings as one compact JSON object, with its members in the order of their transfer.
class JsonWrite : public TransferKind<JsonWrite> {
public:
    JsonWrite() { _writer.StartObject(); }

    /// What was written so far, as a whole object.
    std::string text() const { return std::string(_buffer.GetString()) + '}'; }

private:
    friend TransferKind;

    void TransferBasicData(bool value) { _writer.Bool(value); }
    void TransferBasicData(std::integral auto value) { _writer.Int64(value); }
    void TransferBasicData(float value) {
        // JSON has no infinity, which is the slope of a step. This number reads back as that.
        constexpr double kBeyondFloats = 1e39;
        _writer.Double(std::isnan(value) ? 0 : std::clamp<double>(value, -kBeyondFloats, kBeyondFloats));
    }

    void beginMember(const std::string& name) { _writer.Key(name.c_str()); }
    void beginObject() { _writer.StartObject(); }
    void endObject() { _writer.EndObject(); }
    size_t beginArray(size_t count, size_t) {
        _writer.StartArray();
        return count;
    }
    void endArray() { _writer.EndArray(); }
    void beginElement(size_t) { beginObject(); }
    void endElement() { endObject(); }

    rapidjson::StringBuffer _buffer;
    rapidjson::Writer<rapidjson::StringBuffer> _writer{_buffer};
};

} // namespace KKP
