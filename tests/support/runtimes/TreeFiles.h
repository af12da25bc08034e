#pragma once

#include "runtimes/tree/CFileManager.h"

#include <cstring>
#include <map>

namespace support {

/// While it lives, the tree runtime reads its files from here.
struct TreeFiles : behaviac::CFileManager {
    struct File : behaviac::IFile {
        explicit File(std::string text) : text(std::move(text)) {}
        bool Read(void* buffer, uint32_t length) override { return std::memcpy(buffer, text.data(), length); }
        uint32_t GetSize() const override { return static_cast<uint32_t>(text.size()); }

        std::string text;
    };

    std::unique_ptr<behaviac::IFile> FileOpen(const std::string& path) override {
        return texts.contains(path) ? std::make_unique<File>(texts[path]) : nullptr;
    }

    /// By "/NAME.xml".
    std::map<std::string, std::string> texts;
};

} // namespace support
