#pragma once

#include "Classes/Scene/MNorUIScene.h"

class MainLayer;
class MHomeLayer;

/// The scene of everything outside a level: loading screen, title screen and map home. It lives as long as the game.
class MMainUsedScene : public MNorUIScene {
public:
    static MMainUsedScene* create();

    bool init() override;
    /// Builds the map home, and the title screen over it.
    bool initConfig() override;
    /// Re-enters the map home after a level.
    bool config() override;
    /// Spares the screens, so that they come back unchanged after a level.
    void cleanup() override;

    /// From the map home back to the title screen.
    void returnLoadingLayer(const char* text = "");
    /// From the title screen into the map home.
    void openHomeLayerConfig();
    /// Shows the title screen unless it is there.
    void openLoadingLayer();
    /// Reads the level dialog's file ahead of its first use.
    void gameCache();

    MHomeLayer* getMHomeLayer() const;
    MainLayer* getMainLayer() const;
    LoadingLayer* getLoadingLayer() const;
    engine::Node* getHighestNode() override { return nullptr; }

    // For callers outside this repository.
    void openLevelDelay(float) {}
    void setIsland(int island) { _island = island; }
    void setLevel(int level) { _level = level; }

private:
    void closeTitle();

    engine::WeakPtr<MainLayer> _title;
    engine::WeakPtr<MHomeLayer> _home;
    int _island = 0;
    int _level = 0;
};
