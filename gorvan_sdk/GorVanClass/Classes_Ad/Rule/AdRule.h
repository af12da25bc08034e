#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdType.h"

#include <map>
#include <memory>
#include <vector>

namespace engine {
class Json;
}

namespace ad {

class AdBiddingPool;
class AdRuleGroup;
struct AdSetPieceResult;
struct CombinationStrategyConfig;
struct UserGroupConfig;

/// The setting that holds the active groups as they were last reported.
inline constexpr char kAdRuleSaveKey[] = "ad_rule_group";

/// The rules of "ad_rule.json". In each namespace the group of the highest priority whose condition holds is active,
/// and the actions of its rule sets answer the questions below. Without that file nothing is ever ruled.
class AdRule : public gorvan::Singleton<AdRule> {
public:
    AdRule();
    ~AdRule();

    /// Reads the file anew, which ends the life of the configurations handed out before.
    void init();
    /// Chooses the active groups again, and reports a change.
    void updateGroup();

    /// The least price that a unit must reach; 0 for none.
    float getBoundPrice(AdShowType format, AdType kind, const std::string& adId) const;
    /// Without a kind and an id, whether the whole format is stopped.
    bool stopPreload(AdShowType format, AdType kind = AdType_Unknown, const std::string& adId = {}) const;
    bool adShowTypeStopShow(AdShowType format) const;
    bool isShowPausePage(AdShowType format, const std::string& page) const;

    // Of the first namespace that has such an action.
    AdSetPieceResult getSetPieceResult(AdShowType format) const;
    const UserGroupConfig* getUserGroupResult(AdShowType format) const;
    std::vector<std::string> getUserGroupAdIdList(AdShowType format) const;
    /// That namespace is asked before the others.
    const CombinationStrategyConfig* getCombinationStrategyConfig(AdShowType format,
                                                                  const std::string& namespaceName) const;

    // Of the first active group.
    const std::string& getVersion() const { return _version; }

    // For callers outside this repository.
    std::map<std::string, std::string> getActiveGroupsByNamespace() const;
    std::string getBiddingPoolAdId(AdType kind, float price) const;
    std::string getGroupName() const;
    std::string getRuleSetNameStr() const;
    std::vector<std::string> getSetPieceAdIdList(AdShowType format) const;

private:
    struct Actions;
    struct Namespace;

    void _init() override;
    void _addConfigUpdateListener();
    void _reset();
    void readGroups(const engine::Json& groups);
    void _parseRuleSet(const engine::Json& file);
    void _setupActionsForGroup(Namespace& space) const;
    void _logActiveGroupChanges() const;
    const AdRuleGroup* firstActiveGroup() const;
    /// The answer of the first active action of that kind; an empty one without any.
    template <class Action, class Answer>
    Answer askFirst(std::shared_ptr<Action> Actions::*kind, Answer (Action::*question)(AdShowType) const,
                    AdShowType format) const;

    std::string _version;
    std::unique_ptr<AdBiddingPool> _biddingPool;
    std::map<std::string, std::unique_ptr<Actions>> _ruleSets;
    /// In the order of their names.
    std::vector<Namespace> _namespaces;
};

} // namespace ad
