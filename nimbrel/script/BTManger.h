#pragma once

/// Drives the behaviour trees of scene scripts from frame to frame. Switched off: no tree runs.
class BTManger {
public:
    static BTManger* getInstance() {
        static auto* driver = new BTManger;
        return driver;
    }

    void startGame() {}
};
