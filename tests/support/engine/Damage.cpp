/*
 * Spoils good input for tests of parsers and loaders. Each choice comes from the caller's random
 * source, so the same state of it gives the same damage again.
 */
#include "tests/support/engine/Damage.h"

namespace support {
namespace {

size_t somewhereIn(const std::string& file, engine::Random& random) {
    return random.below(static_cast<int>(file.size()));
}

} // namespace

std::string damaged(std::string file, engine::Random& random) {
    for (int hits = random.between(1, 3); hits > 0; --hits)
        file[somewhereIn(file, random)] = static_cast<char>(random.next());
    if (random.below(4) == 0)
        file.resize(somewhereIn(file, random));
    return file;
}

std::string withWildNumbers(std::string text, engine::Random& random) {
    constexpr const char* kDigits = "0123456789";
    constexpr const char* kWild[] = {"0",           "-1",   "1e-40", "99999", "2147483647",
                                     "-2147483648", "1e38", "1e300", "nan",   ""};
    for (int hits = random.between(1, 3); hits > 0; --hits) {
        // A hit inside a number replaces only the digits from there on: "120" hit at index 1 can
        // become "1-1". Signs and decimal points stay, and a hit with no digit after it changes
        // nothing.
        if (const size_t begin = text.find_first_of(kDigits, somewhereIn(text, random)); begin != text.npos)
            text.replace(begin, text.find_first_not_of(kDigits, begin) - begin, kWild[random.below(std::size(kWild))]);
    }
    return text;
}

} // namespace support
