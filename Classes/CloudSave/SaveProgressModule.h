#pragma once

#include "Classes/CloudSave/SaveProgressDelegate.h"
#include "engine/scene/Node.h"
#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/Platform/PlatformResults.h"

/// The game's front for the cloud save: it signs the player in and, when the cloud is ahead of this device, lets them
/// choose between the two saves.
class SaveProgressModule : public gorvan::Singleton<SaveProgressModule> {
public:
    /// A cloud save that the last run has downloaded takes effect here, so nothing may have read a save yet.
    void init(std::unique_ptr<SaveProgressDelegate> delegate);

    void checkLoginStatus();
    /// Signs in, and uploads.
    void loginGoogle();
    /// As last heard.
    bool isLoginGoogle() const { return _loggedIn; }
    void openLoginPanel(const std::function<void(bool)>& callback);

    /// Notes the conflict for `checkConflict`, unless this device has come as far as the cloud.
    void onProgressDataConflict(const GorvanSDK::SaveSnapshotResult& result);
    /// Opens the choice between the saves; when there is nothing to choose, runs `next`, which may be empty.
    void checkConflict(const std::function<void()>& next);
    void closeDownloadingPanel();
    void openRestartPanel();

private:
    struct ConflictData {
        std::string uploadDate;
        std::string cloudMaxLevel;
    };

    void takeCloudSave();
    void keepLocalSave(const std::string& localMaxLevel);

    std::unique_ptr<SaveProgressDelegate> _delegate;
    bool _loggedIn = false;
    std::vector<ConflictData> _conflicts;
    engine::WeakPtr<engine::Node> _choicePanel;
    engine::WeakPtr<engine::Node> _downloadingPanel;
};
