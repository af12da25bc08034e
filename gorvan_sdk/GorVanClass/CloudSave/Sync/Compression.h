#pragma once

#include <string>

/// A cloud snapshot is one zlib stream. A failure leaves the data as they were.
namespace QZUtils {

bool compressStringInplace(std::string& data);
/// No data at all stay none. Fails also for a stream that is cut short, or swells beyond what any save could be.
bool decompressStringInplace(std::string& data);

} // namespace QZUtils
