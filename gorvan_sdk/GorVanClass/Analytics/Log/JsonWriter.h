#pragma once

#include "engine/base/Json.h"

#include <rapidjson/document.h>
#include <rapidjson/writer.h>

#include <algorithm>

namespace kivlog {

/// Writes compact JSON with the members in the order given, which `engine::Json` does not keep.
class JsonWriter : public rapidjson::Writer<rapidjson::StringBuffer> {
public:
    JsonWriter() { Reset(_buffer); }

    void member(const std::string& name, const std::string& text) {
        write(name);
        write(text);
    }
    std::string text() const { return {_buffer.GetString(), _buffer.GetSize()}; }

private:
    /// Broken UTF-8 is replaced: one such byte would make the service refuse a whole batch.
    void write(const std::string& text) {
        if (std::ranges::all_of(text, [](unsigned char byte) { return byte < 0x80; })) {
            String(text.data(), text.size());
        } else {
            const std::string quoted = engine::Json(text).dump();
            RawValue(quoted.data(), quoted.size(), rapidjson::kStringType);
        }
    }

    rapidjson::StringBuffer _buffer;
};

} // namespace kivlog
