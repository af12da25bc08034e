#pragma once

#include "engine/net/HttpClient.h"

namespace ad {

/// One GET. Nothing is sent while the service's address is not set.
inline void fetch(const std::string& service, const std::string& target,
                  std::function<void(const std::string& body)> onReply, std::function<void()> onFailure = {}) {
    if (service.empty())
        return;
    const auto judge = [onReply = std::move(onReply),
                        onFailure = std::move(onFailure)](const engine::HttpResponse& response) {
        if (response.isOk())
            onReply(response.body);
        else if (onFailure)
            onFailure();
    };
    engine::HttpClient::getInstance()->send({.url = service + target, .callback = judge});
}

} // namespace ad
