#pragma once

#include "engine/base/Random.h"

#include <string>

namespace support {

/// A good file with a few bytes changed, and now and then cut short.
std::string damaged(std::string file, engine::Random& random);

/// A good text with some of its numbers replaced by extreme ones, so that it mostly still parses.
std::string withWildNumbers(std::string text, engine::Random& random);

} // namespace support
