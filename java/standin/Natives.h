#pragma once

#include "java/Signature.h"

/// Calls from the Java side into the library. Entries are found as a virtual machine finds them: by exported name.
namespace java {

/// The types of a native entry, by its Java name ("nativeDialogCallBack"); null when the Java side declares none such.
const Signature* nativeSignature(const std::string& name);

/// Calls it on this thread. Nothing, after a log line, when the library lacks it or the arguments do not fit.
std::optional<JavaValue> callNative(const std::string& name, const Arguments& arguments = {});

/// Calls it in the next frame, on a thread of its own and in the order asked: how Java answers a request.
void callNativeLater(const std::string& name, const Arguments& arguments = {});

} // namespace java
