#include "gorvan_sdk/GorVanClass/Net/Query.h"

#include "engine/base/Json.h"
#include "engine/base/UrlEncodeHelper.h"

namespace gorvan {

Query& Query::add(const std::string& name, const std::string& value) {
    _text += (_text.empty() ? "" : "&") + name + '=' + engine::UrlEncodeHelper::url_encode(value);
    return *this;
}

bool isAcknowledged(const std::string& reply) {
    return engine::Json::parse(reply)["status"].asInt() == 1;
}

} // namespace gorvan
