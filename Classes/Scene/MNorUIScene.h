#pragma once

#include "Classes/Scene/MBaseScene.h"

/// The base of both scenes of the game: layout helpers for the fixed-width design.
class MNorUIScene : public MBaseScene {
public:
    static MNorUIScene* create();

    bool config() override { return true; }
    bool initConfig() override { return true; }
    virtual engine::Node* getHighestNode();

    // The helpers leave a node without a parent, and fractions outside 0..1, alone.
    static void adjustTopNodePosition(engine::Node* node, float offset);
    static void adjustCenterNodePosition(engine::Node* node, float fractionX, float fractionY);

    // For callers outside this repository.
    static void adjustBottomNodePosition(engine::Node* node, float y);
    void addChildToCenter(engine::Node* node, int z, float fractionX, float fractionY);
};
