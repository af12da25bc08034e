#pragma once

#include "engine/net/HttpClient.h"

namespace ad {

/// One GET whose failure nobody hears of. Nothing is sent while the service's address is not set.
inline void fetch(const std::string& service, const std::string& target,
                  std::function<void(const std::string& body)> onReply) {
    if (service.empty())
        return;
    const auto judge = [onReply = std::move(onReply)](const engine::HttpResponse& response) {
        if (response.isOk())
            onReply(response.body);
    };
    engine::HttpClient::getInstance()->send({.url = service + target, .callback = judge});
}

} // namespace ad
