#pragma once

namespace behaviac {

/// Makes the scripts' agent type known to the behaviour-tree runtime. Switched off: there is none.
class trovikBtLoader {
public:
    static void addMetaToKivLader() {}
};

} // namespace behaviac
