#pragma once

#include "Classes/Scene/AsyncProcessProtocol.h"
#include "engine/scene/Scene.h"

namespace engine {
class ProgressTimer;
}

class LaunchProcess;
class LoadingLayer;

/// A scene that records the sheets and sounds it needs and preloads them behind the loading screen.
class MBaseScene : public engine::Scene, public AsyncProcessProtocol {
public:
    MBaseScene();
    ~MBaseScene() override;

    /// Builds or refreshes the content when the scene is shown.
    virtual bool config() = 0;
    /// Runs when everything recorded has been loaded.
    virtual bool initConfig() = 0;

    void recordBackgroundMusic(const std::string& file);
    void recordEffect(const std::string& file);
    /// The sheet's name without an extension.
    void recordPlist(const std::string& sheet);

    void startLoading();

    void updateTimerProcess(const char* text, float percent) override;
    void onProcessFinished(ResourceRecord*) override {}
    void onComplete() override;
    void onExit() override;

    // For callers outside this repository.
    void recordTexture(const std::string& file);
    /// Drops the recorded pictures from the engine's caches and empties the record.
    void removeAllTexture();

protected:
    engine::WeakPtr<LoadingLayer> _loadingLayer;

private:
    void showLoadingScreen();

    ResourceRecord _record;
    engine::RefPtr<LaunchProcess> _preloader;
    engine::WeakPtr<engine::ProgressTimer> _progressBar;
};
