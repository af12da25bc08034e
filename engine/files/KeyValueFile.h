#pragma once

#include <map>
#include <memory>
#include <string>

/// The XML form in which small stores keep their values, each as text of any content.
namespace engine::keyValueFile {

/// The texts are shared, so that a snapshot for writing costs little however long they are.
using Entries = std::map<std::string, std::shared_ptr<const std::string>>;

/// Of a damaged file, the entries before the damage.
Entries read(const std::string& path);
bool write(const std::string& path, const Entries& entries);

} // namespace engine::keyValueFile
