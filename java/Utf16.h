#pragma once

#include <string>
#include <string_view>

/// Texts cross as UTF-16, because the "UTF" of JNI is not UTF-8: it has other forms for NUL and for emoji, and a
/// virtual machine may abort on a bad sequence. Here what is malformed becomes U+FFFD.
namespace java {

std::u16string toUtf16(std::string_view text);
std::string toUtf8(std::u16string_view text);

} // namespace java
