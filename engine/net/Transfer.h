#pragma once

#include "engine/net/Exchange.h"

namespace engine {

struct Url;

/// The side of `Exchange` that speaks to real sockets. Blocks; nobody else calls it.
HttpResponse transfer(const Exchange& terms, const HttpRequest& request, const Url& url);

} // namespace engine
