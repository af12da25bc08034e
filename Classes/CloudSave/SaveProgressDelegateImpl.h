#pragma once

#include "gorvan_sdk/GorVanClass/CloudSave/SaveProgressModule.h"

/// The game's side of the cloud save.
class SaveProgressDelegateImpl : public SaveProgressDelegate {
public:
    int getMaxLevel() override;
    engine::Node* getTopNode() override;
};
