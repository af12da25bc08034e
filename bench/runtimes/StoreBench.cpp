#include "engine/files/FileUtils.h"
#include "runtimes/store/MMKV.h"

#include <benchmark/benchmark.h>

namespace {

/// 32 bytes under each of 1,000 keys in turn, with all the compactions that this brings.
void storeSet(benchmark::State& state) {
    MMKV* store = MMKV::mmkvWithID("bench", engine::FileUtils::getInstance()->makeTemporaryFolder());
    std::vector<std::string> keys;
    for (int key = 0; key < 1000; ++key)
        keys.push_back("key_" + std::to_string(key));
    std::string value(32, 'v');
    std::size_t count = 0;
    for (auto _ : state) {
        ++value[0];
        if (!store->set(keys[count++ % keys.size()], value))
            state.SkipWithError("a set failed");
    }
    store->close();
}

BENCHMARK(storeSet);

} // namespace
