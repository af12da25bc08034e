#pragma once

#include "engine/net/Exchange.h"

namespace ad {

/// One GET whose failure nobody hears of. Nothing is sent while the service's address is not set. The replies are
/// small, and have to be: prices are stored, and travel with the player's saves.
inline void fetch(const std::string& service, const std::string& target,
                  std::function<void(const std::string& body)> onReply) {
    if (service.empty())
        return;
    const auto judge = [onReply = std::move(onReply)](const engine::HttpResponse& response) {
        if (response.isOk())
            onReply(response.body);
    };
    engine::Exchange{.totalTimeout = 60, .sizeLimit = 256 << 10}.start({.url = service + target, .callback = judge});
}

} // namespace ad
