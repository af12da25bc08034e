#include "gorvan_sdk/GorVanClass/Tool/ThreadPool.h"

GorvanSDK::ThreadPool& GorvanSDK::ThreadPool::shared() {
    constexpr int kWorkers = 2;
    static ThreadPool pool(kWorkers); // Destroyed at exit, so that a queued upload is not cut off.
    return pool;
}
