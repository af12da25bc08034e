#pragma once

#include "Classes/Tool/QCoreLayer.h"

/// The red frame round the screen while a buddy is in danger.
class AlertEffect : public QCoreLayer {
public:
    static AlertEffect* create() { return engine::create<AlertEffect>(); }
    /// Null when the scene file cannot be read.
    static AlertEffect* LoadFromSBXI(const std::string& name);

    /// Stretches the four edges between the corners of the window.
    void setContent();
};
