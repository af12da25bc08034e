#include "gorvan_sdk/GorVanClass/Net/Query.h"

#include "engine/base/Strings.h"
#include "engine/base/UrlEncodeHelper.h"

namespace gorvan {

Query& Query::add(const std::string& name, const std::string& value) {
    _text += (_text.empty() ? "" : "&") + name + '=' + engine::UrlEncodeHelper::url_encode(value);
    return *this;
}

std::string bracketedData(const engine::Json& record) {
    constexpr std::string_view kMeaningful = "%&#+";
    std::string encoded;
    for (const char c : record.dump())
        encoded += kMeaningful.find(c) == kMeaningful.npos ? std::string(1, c) : engine::format("%%%02X", c);
    return "&data=[" + encoded + "]&test=1";
}

bool isAcknowledged(const std::string& reply) {
    return engine::Json::parse(reply)["status"] == 1;
}

} // namespace gorvan
