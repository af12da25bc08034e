#pragma once

#include <map>
#include <set>
#include <string>

namespace nimbrel {

class KIVBatchNodeListener {
public:
    virtual ~KIVBatchNodeListener() = default;

    /// The sheets behind the scene file were replaced.
    virtual void onListener() = 0;
};

/// Finds the loaded trees of a batch scene file by the file's name. It does not own its listeners.
class KIVBatchNodeManager {
public:
    static KIVBatchNodeManager* getInstance();

    void addListener(const std::string& fileName, KIVBatchNodeListener* listener);
    void removeListener(const std::string& fileName, KIVBatchNodeListener* listener);
    void removeListener(KIVBatchNodeListener* listener);
    void dispatchEvent(const std::string& fileName);

private:
    std::map<std::string, std::set<KIVBatchNodeListener*>> _listeners;
};

} // namespace nimbrel
