#include "java/JavaValue.h"

#include "engine/base/Json.h"

namespace java {

std::string JavaValue::describe() const {
    return std::visit(
        []<class Held>(const Held& held) -> std::string {
            if constexpr (std::is_same_v<Held, std::monostate>)
                return "null";
            else if constexpr (std::is_same_v<Held, engine::Bytes>)
                return "byte[" + std::to_string(held.size()) + "]";
            else
                return engine::Json(held).dump(engine::Json::Layout::Spaced);
        },
        _value);
}

} // namespace java
