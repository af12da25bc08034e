#pragma once

/// The music and effect switches as the settings dialogs see them. `Sound` applies and stores them.
class MSettingModel {
public:
    /// Music that was switched off behind the model's back is switched on again.
    bool getMusicEnable();
    void setMusicEnable(bool on);
    bool getEffectEnable() const;
    void setEffectEnable(bool on);
};
