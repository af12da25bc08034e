#pragma once

#include <jni.h>

#include <cstddef>

namespace java {

/// A virtual machine that is none: the standard JNI interface, answered by the MethodTable. It has strings, arrays,
/// local references and exceptions; any other JNI function ends the program with a log line.
JavaVM* tableMachine();

/// How many local references the calling thread holds in it.
std::size_t localReferenceCount();

} // namespace java
