#pragma once

#include "Classes/Game/GamePower/GamePowerType.h"
#include "engine/base/Ref.h"
#include "engine/base/Value.h"

#include <map>
#include <string>

/// The item store: how many of each `power::Type` the player holds, in memory only, and which one is armed.
class GamePowerController : public engine::Ref {
public:
    static GamePowerController* getInstance();

    int getPowerNumForType(int type) { return _counts[type]; }
    void setPowerNumForType(int type, int count) { _counts[type] = count; }
    void addPowerNumForType(int type, int delta) { _counts[type] += delta; }

    /// The armed item, or `power::kNone`.
    int getIsUsingPower() const { return _armed; }
    void setIsUsingPower(int type) { _armed = type; }

    /// The name of the sprite frame that shows the item.
    static std::string getIconName(int type);
    bool isPowerBubble(int id) const { return id == power::bubbleIdOf(power::kFire); }

    // For callers outside this repository.
    bool isNoNumPower(int type) const { return type == power::kExtraShots || type == power::kDouble; }
    void savePowerData();
    engine::ValueVector getInPowerArray() const;
    engine::ValueVector getOutPowerArray() const;
    float getUnitPriceForType(int type) const;
    int getOutPowerCoin(int index) const;
    /// The icon's name under "icon".
    engine::ValueMap getGamePowerDataDic(int type) const;

private:
    GamePowerController() = default;

    std::map<int, int> _counts;
    int _armed = power::kNone;
};
