#pragma once

#include "desktop/server/Server.h"
#include "desktop/server/Updates.h"
#include "engine/files/FileUtils.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Sync/ProgressSyncManager.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/HotUpdateController.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/schema/hot_update.pb.h"
#include "tests/support/gorvan_sdk/Installation.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <utility>

namespace support {

inline standin::Server& server() {
    return *standin::Server::getInstance();
}

inline standin::Updates& updates() {
    return *standin::Updates::getInstance();
}

/// As the game would get it.
inline std::string contentOf(const std::string& name) {
    return engine::FileUtils::getInstance()->readText(name);
}

/// The names of all files below a folder.
inline std::set<std::string> filesBelow(const std::string& folder) {
    std::set<std::string> names;
    std::error_code missing;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder, missing)) {
        if (entry.is_regular_file())
            names.insert(entry.path().lexically_relative(folder));
    }
    return names;
}

/// The SDK, started with the stand-in server as its update host. Its first run is under way, and waits for the reply.
struct UpdatingApp {
    explicit UpdatingApp(Phone& phone) {
        server().takeOverNetwork();
        Phone::configure("hot_update", "host", server().address());
        // As in the game: this moves the writable path into the save spaces, and commits a snapshot that waits.
        GorvanSDK::ProgressSyncManager::getInstance()->setEnable(true);
        phone.startSdk();
        engine::Worker::waitUntilAllIdle();
        controller = QZHotUpdate::HotUpdateController::getInstance();
        controller->stateObservers.append([this](const QZHotUpdate::DownloadState& changed) { state = changed; });
        controller->hotUpdateEndObservers.append([this](const auto& summary) { _summary = summary; });
    }

    /// Until the run that is under way has ended and the game has heard of it.
    QZHotUpdate::DownloadSummary finishRun() {
        engine::Worker::waitUntilAllIdle();
        for (int frame = 0; frame < 1000 && !_summary; ++frame) {
            step(0.125f);
            engine::Worker::waitUntilAllIdle();
        }
        tick();
        EXPECT_TRUE(_summary) << "the run does not end";
        return std::exchange(_summary, {}).value_or(QZHotUpdate::DownloadSummary());
    }

    QZHotUpdate::DownloadSummary run() {
        controller->forceUpdate();
        return finishRun();
    }

    /// A run that gets this reply.
    QZHotUpdate::DownloadSummary run(const engine::Json& reply) {
        server().answerWith("hot update", standin::Reply{.body = reply.dump(), .delay = 0.1}, 1);
        return run();
    }

    static std::string folder() { return engine::FileUtils::getInstance()->getWritablePath() + "qz_hot_update/"; }

    QZHotUpdate::HotUpdateController* controller;
    QZHotUpdate::DownloadState state;

private:
    std::optional<QZHotUpdate::DownloadSummary> _summary;
};

} // namespace support
