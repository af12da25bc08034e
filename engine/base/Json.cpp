/*
 * Parses, writes and reads JSON values. The parser reports the parts of a text to a builder, which
 * keeps the containers still open on a stack and hands each finished one to its parent. Strings,
 * arrays and objects sit behind shared pointers to constant data, so copies share them. Reads go
 * through accessors that answer with a shared empty or null value when the type does not fit,
 * which lets lookups be chained without checks.
 */
#include "engine/base/Json.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

namespace engine {
namespace {

/// Writing and destroying recurse, so outside text must not choose the depth.
constexpr std::size_t kMaxDepth = 200;
// Enough significant digits for any double to be read back as the same value.
constexpr int kDoubleDigits = 17;

// Lookups return references to this value, so it is created once and not destroyed, even at exit.
const Json& null() {
    static const auto* value = new Json;
    return *value;
}

/// Takes the text's parts as the parser finds them. Answering false stops the parser.
class Builder {
public:
    Json result;
    std::string error;

    bool null() { return add({}); }
    bool boolean(bool value) { return add(value); }
    bool number_integer(std::int64_t value) { return add(value); }
    bool number_unsigned(std::uint64_t value) {
        // Whole numbers are stored signed. One above the signed range, such as
        // 9223372036854775808, is kept as a double and may lose its last digits.
        return add(std::in_range<std::int64_t>(value) ? Json(value) : Json(static_cast<double>(value)));
    }
    bool number_float(double value, const std::string&) { return add(value); }
    bool string(std::string& text) { return add(std::move(text)); }
    // JSON text has no binary values.
    bool binary(nlohmann::json::binary_t&) { return false; }

    bool start_array(std::size_t) { return open(Json::Array()); }
    bool start_object(std::size_t) { return open(Json::Object()); }
    bool key(std::string& name) {
        _open.back().key = std::move(name);
        return true;
    }
    bool end_array() { return close(); }
    bool end_object() { return close(); }

    bool parse_error(std::size_t, const std::string&, const std::exception& failure) {
        error = failure.what();
        return false;
    }

private:
    struct Container {
        std::variant<Json::Array, Json::Object> members;
        std::string key; ///< Of the member that comes next.
    };

    bool add(Json value) {
        // With no container open, the value is the whole document. In an object it goes under the
        // key that was reported just before it, and a repeated key replaces the earlier member.
        if (_open.empty())
            result = std::move(value);
        else if (auto& [members, key] = _open.back(); auto* items = std::get_if<Json::Array>(&members))
            items->push_back(std::move(value));
        else
            std::get<Json::Object>(members).insert_or_assign(std::move(key), std::move(value));
        return true;
    }

    bool open(std::variant<Json::Array, Json::Object> members) {
        // The 201st nested container is refused, and the false result stops the parser.
        if (_open.size() == kMaxDepth)
            error = "nested too deeply";
        else
            _open.push_back({std::move(members), {}});
        return error.empty();
    }

    bool close() {
        // The container must leave the stack before it is added, or `add` would put it into itself
        // instead of its parent.
        auto members = std::move(_open.back().members);
        _open.pop_back();
        return std::visit([this](auto& whole) { return add(std::move(whole)); }, members);
    }

    std::vector<Container> _open;
};

void writeDouble(std::string& out, double value) {
    // JSON has no form for infinity or NaN.
    if (!std::isfinite(value)) {
        out += "null";
        return;
    }
    // The longest result takes 24 characters: sign, 17 digits, point and an exponent such as
    // "e-308".
    char digits[32];
    out.append(digits, std::to_chars(digits, std::end(digits), value, std::chars_format::general, kDoubleDigits).ptr);
}

/// Bytes that are no UTF-8 become U+FFFD: one cut character would make the whole text unreadable.
void writeString(std::string& out, const std::string& text) {
    constexpr int kOneLine = -1;
    // Nearly every key and text needs no escape, and the library takes many times as long to find that out.
    if (std::ranges::all_of(text, [](char c) { return c >= ' ' && c <= '~' && c != '"' && c != '\\'; }))
        out.append(1, '"').append(text).append(1, '"');
    else
        out += nlohmann::json(text).dump(kOneLine, ' ', false, nlohmann::json::error_handler_t::replace);
}

} // namespace

Json::Json(std::string text) : _value(std::make_shared<const std::string>(std::move(text))) {}
Json::Json(Array items) : _value(std::make_shared<const Array>(std::move(items))) {}
Json::Json(Object members) : _value(std::make_shared<const Object>(std::move(members))) {}

Json Json::parse(std::string_view text, std::string* error) {
    Builder builder;
    const bool isWhole = nlohmann::json::sax_parse(text, &builder);
    if (error)
        *error = builder.error;
    // After a failure the builder may hold a part of the document, which is not handed out.
    return isWhole ? builder.result : Json();
}

std::string Json::dump(Layout layout) const {
    std::string out;
    write(out, layout);
    return out;
}

void Json::write(std::string& out, Layout layout) const {
    const char* comma = layout == Layout::Spaced ? ", " : ",";
    const char* colon = layout == Layout::Spaced ? ": " : ":";
    // Empty for the first member, then the comma: `exchange` returns the old text and stores the
    // new one, so no comma leads or trails.
    const char* separator = "";
    switch (type()) {
    case Type::Null: out += "null"; break;
    case Type::Bool: out += asBool() ? "true" : "false"; break;
    case Type::String: writeString(out, asString()); break;
    case Type::Number:
        // Integers are written from their own type, since a double would round those beyond 2^53.
        // A double without a fraction is written without a point: 5.0 gives "5" and parses back as
        // an integer.
        if (std::holds_alternative<double>(_value))
            writeDouble(out, asDouble());
        else
            out += std::to_string(asInt64());
        break;
    case Type::Array:
        out += '[';
        for (const auto& item : asArray()) {
            out += std::exchange(separator, comma);
            item.write(out, layout);
        }
        out += ']';
        break;
    case Type::Object:
        out += '{';
        for (const auto& [key, member] : asObject()) {
            out += std::exchange(separator, comma);
            writeString(out, key);
            out += colon;
            member.write(out, layout);
        }
        out += '}';
        break;
    }
}

Json::Type Json::type() const {
    // The order must follow the alternatives of `_value`; the integer and the double are both
    // numbers.
    constexpr Type kByAlternative[] = {Type::Null,   Type::Bool,  Type::Number, Type::Number,
                                       Type::String, Type::Array, Type::Object};
    return kByAlternative[_value.index()];
}

bool Json::asBool() const {
    return isBool() && std::get<bool>(_value);
}

int Json::asInt() const {
    using Limits = std::numeric_limits<int>;
    // Clamped before the cast, so 3000000000 gives 2147483647 instead of wrapping.
    return static_cast<int>(std::clamp<std::int64_t>(asInt64(), Limits::min(), Limits::max()));
}

std::int64_t Json::asInt64() const {
    using Limits = std::numeric_limits<std::int64_t>;
    if (const auto* whole = std::get_if<std::int64_t>(&_value))
        return *whole;
    const double real = asDouble();
    if (std::isnan(real))
        return 0;
    // As a double the upper limit rounds up to 2^63, which no longer fits. Casting such a value
    // would be undefined, so it is replaced by the nearest limit.
    if (std::abs(real) >= static_cast<double>(Limits::max()))
        return real < 0 ? Limits::min() : Limits::max();
    return static_cast<std::int64_t>(real);
}

double Json::asDouble() const {
    if (const auto* whole = std::get_if<std::int64_t>(&_value))
        return static_cast<double>(*whole);
    return isNumber() ? std::get<double>(_value) : 0;
}

template <class T>
const T& Json::sharedOrEmpty() const {
    static const auto* empty = new T;
    const auto* shared = std::get_if<Shared<T>>(&_value);
    // The pointer itself is tested too, because a moved-from value keeps its alternative but holds
    // a null pointer.
    return shared && *shared ? **shared : *empty;
}

const std::string& Json::asString() const {
    return sharedOrEmpty<std::string>();
}
const Json::Array& Json::asArray() const {
    return sharedOrEmpty<Array>();
}
const Json::Object& Json::asObject() const {
    return sharedOrEmpty<Object>();
}

const Json& Json::operator[](const std::string& key) const {
    const auto found = asObject().find(key);
    return found == asObject().end() ? null() : found->second;
}

const Json& Json::operator[](std::size_t index) const {
    // Other types read as an empty array, so every index on them gives null.
    return index < asArray().size() ? asArray()[index] : null();
}

bool Json::operator==(const Json& other) const {
    if (type() != other.type())
        return false;
    switch (type()) {
    // Both views are needed. 5 and 5.5 agree as integers, while 9007199254740992 and
    // 9007199254740993 agree as doubles.
    case Type::Number: return asDouble() == other.asDouble() && asInt64() == other.asInt64();
    case Type::String: return asString() == other.asString();
    case Type::Array: return asArray() == other.asArray();
    case Type::Object: return asObject() == other.asObject();
    // Null and bool are left. The shared types need their own cases above, as comparing `_value`
    // would compare addresses and not contents.
    default: return _value == other._value;
    }
}

} // namespace engine
