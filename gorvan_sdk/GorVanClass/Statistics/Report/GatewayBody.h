#pragma once

#include "engine/base/UrlEncodeHelper.h"

namespace gorvan {

/// The body of a report that is posted.
inline std::string gatewayBody(int act, const std::string& json) {
    return "act=" + std::to_string(act) + "&data=[" + engine::UrlEncodeHelper::url_encode(json) + "]&test=1";
}

} // namespace gorvan
