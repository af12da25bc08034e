#pragma once

#include "java/JavaValue.h"

namespace java {

/// What the Java stand-in's remote configuration answers for a key from now on, until the next `installStandIn`.
/// Numbers and flags read as each other; a key that was not set is "", 0 or false. Any thread.
void setRemoteValue(const std::string& key, JavaValue value);

} // namespace java
