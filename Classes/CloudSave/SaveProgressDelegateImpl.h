#pragma once

#include "Classes/CloudSave/SaveProgressDelegate.h"

/// The game's side of the cloud save.
class SaveProgressDelegateImpl : public SaveProgressDelegate {
public:
    int getMaxLevel() override;
    engine::Node* getTopNode() override;
    bool hasWonLastLevel() override;
    int getStars() override;
};
