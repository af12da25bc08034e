#pragma once

#include "Classes/Game/Home/LifeCounter.h"

/// The lives counter of the map's top bar. Its "+" opens the heart-video dialog.
class LifeValueNode : public LifeCounter {
public:
    LifeValueNode();

    static LifeValueNode* Layer();

    /// The heart icon, at which flying hearts aim.
    engine::Node* getCurNut() const { return _heart; }

    void updateInfoManual() override;
    void onLifeAddClick() override;

    // For callers outside this repository.
    /// Raises the count on screen only; answers it.
    int addNut(int count) { return addShownCount(count); }
    void resetNut() { resetShownCount(); }

private:
    void showRefill(bool shown) override;

    engine::WeakPtr<engine::Node> _heart;
};

using LifeValueNodeLoader = LoaderOf<LifeValueNode>;
