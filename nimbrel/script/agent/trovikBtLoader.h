#pragma once

namespace behaviac {

/// Makes the scripts' agent type, with all of Catalogue.def, known to the tree runtime.
class trovikBtLoader {
public:
    /// Once, before the first tree runs.
    static void addMetaToKivLader();

private:
    static void createMeta();
    static void registerMeta();
    static void unRegisterMeta();
};

} // namespace behaviac
