#pragma once

#include "Classes/CloudSave/SaveProgressDelegate.h"
#include "engine/scene/Node.h"
#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/Platform/PlatformResults.h"

class JhTrovikLayer;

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

    /// The cloud has refused an upload. Where it is ahead of this device, `checkConflict` asks the player; where it is
    /// behind, or holds what this device once sent, the local save replaces it.
    void onProgressDataConflict(const GorvanSDK::SaveSnapshotResult& result);
    /// Opens the choice between the saves; when there is nothing to choose, runs `next`, which may be empty.
    void checkConflict(const std::function<void()>& next);
    void openRestartPanel();

    // Of the syncs that others have started, too.
    void onUploadEnd(const GorvanSDK::SaveSnapshotResult& result);
    void onDownloadEnd(const GorvanSDK::LoadSnapshotResult& result);

    // For callers outside this repository.
    void openLoginPanel(const std::function<void(bool)>& callback);

private:
    struct ConflictData {
        std::string uploadDate;
        std::string cloudMaxLevel;
    };

    void upload();
    void noteConflict(const GorvanSDK::SaveSnapshotResult& result);
    void openChoice();
    void takeCloudSave();
    void keepLocalSave(const std::string& localMaxLevel);
    void forceUpload(const std::string& maxLevel);
    void putChoiceOff();
    void forgetCloudSave();
    void sayDownloadFailed(const char* reasonFunction);
    void closeDownloadingPanel();
    void doWhenIdle(std::function<void()> choice);
    void doChoiceIfIdle();

    std::unique_ptr<SaveProgressDelegate> _delegate;
    bool _loggedIn = false;
    std::vector<ConflictData> _conflicts;
    bool _asksNoMore = false;      ///< In this run: the player has put the choice off.
    bool _isForcing = false;       ///< The running upload is forced. If even that is refused, it is not forced again.
    std::function<void()> _choice; ///< What the player has chosen, while another sync runs.
    engine::WeakPtr<JhTrovikLayer> _choicePanel;
    engine::RefPtr<engine::Node> _downloadingPanel; ///< Until the download has ended, even if its scene is gone.
    engine::WeakPtr<JhTrovikLayer> _restartPanel;
};
