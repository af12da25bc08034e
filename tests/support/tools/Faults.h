#pragma once

#include "tools/source/SourceError.h"

#include <gmock/gmock.h>

#include <span>

namespace support {

/// A faulty source, the line that its error must name, and a part of the message.
struct Fault {
    std::string source;
    int line;
    std::string message;
};

template <typename Compile>
void expectRefused(std::span<const Fault> faults, Compile compile) {
    using testing::HasSubstr;
    for (const Fault& fault : faults) {
        const auto naming =
            testing::AllOf(HasSubstr(":" + std::to_string(fault.line) + ": "), HasSubstr(fault.message));
        EXPECT_THAT([&] { compile(fault.source); }, testing::ThrowsMessage<tools::SourceError>(naming)) << fault.source;
    }
}

} // namespace support
