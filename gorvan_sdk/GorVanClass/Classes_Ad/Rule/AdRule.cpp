/*
 * Turns the rule file into groups and actions and answers questions about ads from whichever
 * groups are active. init() clears the old state, then reads the groups, the bidding pool and the
 * rule sets, and updateGroup() picks one group per namespace and lays the actions of its rule sets
 * over each other. The questions then read those prepared actions without evaluating a condition
 * again. Nothing here takes a lock, so reading anew and asking must not overlap.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdRule.h"

#include "engine/base/MainThread.h"
#include "engine/files/FileUtils.h"
#include "gorvan_sdk/GorVanClass/Analytics/KivGoogleAnalytics.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdBiddingPoolAction.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdBoundPriceAction.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdCombinationStrategyAction.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdPauseShowAction.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdRuleGroup.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdSetPieceAction.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdStopPreloadAction.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdUserGroupAction.h"
#include "gorvan_sdk/GorVanClass/Config/ConfigFile.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/HotUpdateController.h"
#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"

using engine::Json;

namespace ad {
namespace {

constexpr char kRuleFile[] = "ad_rule.json";
const gorvan::Setting<std::string> kReportedGroups{kAdRuleSaveKey};

// Null when the rule set lacks the key, which later reads as "no such action". Further arguments
// go on to the action's constructor.
template <class Action, class... Further>
std::shared_ptr<Action> actionOf(const Json& ruleSet, const std::string& key, const Further&... further) {
    return ruleSet.contains(key) ? std::make_shared<Action>(ruleSet[key], further...) : nullptr;
}

template <class Action>
void replaceIfGiven(std::shared_ptr<Action>& held, const std::shared_ptr<Action>& later) {
    if (later)
        held = later;
}

} // namespace

/// At most one action of each kind.
struct AdRule::Actions {
    // The order of these fields is also the order of the initialisers in of(); a new kind needs
    // its place in both, and a line in overlay().
    std::shared_ptr<AdStopPreloadAction> stopPreload;
    std::shared_ptr<AdBoundPriceAction> boundPrice;
    std::shared_ptr<AdBiddingPoolAction> biddingPool;
    std::shared_ptr<AdPauseShowAction> pauseShow;
    std::shared_ptr<AdSetPieceAction> setPiece;
    std::shared_ptr<AdUserGroupAction> userGroup;
    std::shared_ptr<AdCombinationStrategyAction> combination;

    // The user group action gets the whole rule set, not one value, because it can stand under
    // several keys.
    static Actions of(const Json& ruleSet, const AdBiddingPool& pool) {
        return {
            actionOf<AdStopPreloadAction>(ruleSet, "StopPreload"),
            actionOf<AdBoundPriceAction>(ruleSet, "BoundPrice"),
            actionOf<AdBiddingPoolAction>(ruleSet, "BiddingPool", pool),
            actionOf<AdPauseShowAction>(ruleSet, "PauseShow"),
            actionOf<AdSetPieceAction>(ruleSet, "SetPiece"),
            AdUserGroupAction::isIn(ruleSet) ? std::make_shared<AdUserGroupAction>(ruleSet) : nullptr,
            actionOf<AdCombinationStrategyAction>(ruleSet, "CombinationStrategy"),
        };
    }

    // Replaces whole actions and never merges two of a kind. If the first set has StopPreload and
    // BoundPrice and the later one has BoundPrice, the result is the first StopPreload with the
    // later BoundPrice.
    void overlay(const Actions& later) {
        replaceIfGiven(stopPreload, later.stopPreload);
        replaceIfGiven(boundPrice, later.boundPrice);
        replaceIfGiven(biddingPool, later.biddingPool);
        replaceIfGiven(pauseShow, later.pauseShow);
        replaceIfGiven(setPiece, later.setPiece);
        replaceIfGiven(userGroup, later.userGroup);
        replaceIfGiven(combination, later.combination);
    }

    bool stops(AdShowType format, AdType kind, const std::string& adId) const {
        return stopPreload && stopPreload->isStopPreload(format, kind, adId);
    }
};

struct AdRule::Namespace {
    std::string name;
    /// Highest priority first.
    std::vector<AdRuleGroup> groups;
    // Points into groups, so that vector must not grow or be sorted once a group has been chosen.
    const AdRuleGroup* active = nullptr;
    /// Of the active group.
    Actions actions;
};

AdRule::AdRule() : _biddingPool(std::make_unique<AdBiddingPool>()) {}

// Defined here, where the types behind the smart pointers are complete; the class declaration
// knows them by name alone.
AdRule::~AdRule() = default;

// The listener is added here and not in init(), which runs again after each update of the file and
// would add another one every time.
void AdRule::_init() {
    if (!engine::FileUtils::getInstance()->fileExists(kRuleFile))
        return;
    init();
    _addConfigUpdateListener();
}

void AdRule::_addConfigUpdateListener() {
    QZHotUpdate::HotUpdateController::getInstance()->hotUpdateEndObservers.append(
        [this](const QZHotUpdate::DownloadSummary& summary) {
            // Posted rather than run within the notification, since init() empties containers that
            // the questions walk through without a lock.
            if (summary.hasChanged(kRuleFile))
                engine::postToMainThread([this] { init(); });
        });
}

// Runs before the file is read, so a failed reading leaves no rules rather than the old ones. The
// pool is assigned in place and keeps its address.
void AdRule::_reset() {
    _namespaces.clear();
    _ruleSets.clear();
    _version.clear();
    *_biddingPool = AdBiddingPool();
}

// The order matters: the rule sets are built with a reference to the pool, so the pool must be
// filled first, and their names are checked against the groups, which must be there by then.
void AdRule::init() {
    _reset();
    const std::optional<Json> config = gorvan::readConfigFile(kRuleFile);
    QZASSERT(config.has_value(), "【ADRule】配置文件解析出错，请检查配置文件");
    if (!config)
        return;

    const Json& file = *config;
    QZASSERT(file["version"].isString(), "【ADRule】配置文件缺少version字段");
    _version = file["version"].asString();
    QZASSERT(file["groups"].isArray(), "【ADRule】配置文件缺少groups字段");
    readGroups(file["groups"]);

    const Json& global = file["global_config"];
    QZASSERT(global.isObject(), "【ADRule】配置文件缺少global_config字段");
    // The pool may be missing, but where it is given it must be an array.
    QZASSERT(!global.contains("bidding_pool") || global["bidding_pool"].isArray(), kBiddingPoolFault);
    *_biddingPool = AdBiddingPool(global["bidding_pool"].asArray());
    _parseRuleSet(file);
}

// Collects the groups by namespace in a map, which yields the namespaces sorted by name; "first
// namespace" elsewhere means this order. Groups without a namespace join those that say "default".
void AdRule::readGroups(const Json& groups) {
    std::map<std::string, std::vector<AdRuleGroup>> byNamespace;
    for (const Json& config : groups.asArray()) {
        AdRuleGroup group(config);
        // A copy, because the group that owns the text is moved away on the next line.
        const std::string name = group.getNamespace().empty() ? "default" : group.getNamespace();
        byNamespace[name].push_back(std::move(group));
    }
    for (auto& [name, rivals] : byNamespace) {
        // Stable, so equal priorities keep the order of the file: 1, 5a, 5b becomes 5a, 5b, 1, and
        // 5a is tried before 5b.
        std::ranges::stable_sort(rivals, std::greater(), &AdRuleGroup::getPriority);
        _namespaces.push_back({name, std::move(rivals)});
    }
}

void AdRule::_parseRuleSet(const Json& file) {
    if (!file.contains("ruleSet"))
        return;
    QZASSERT(file["ruleSet"].isObject(), "【ADRule】配置文件缺少ruleSet字段");
    // Built once for each rule set. Namespaces that name the same set share its action objects,
    // along with any state in them.
    for (const auto& [name, ruleSet] : file["ruleSet"].asObject())
        _ruleSets[name] = std::make_unique<Actions>(Actions::of(ruleSet, *_biddingPool));
    // Reports names that no rule set has. Should execution go on, _setupActionsForGroup() skips
    // them.
    for (const Namespace& space : _namespaces)
        for (const AdRuleGroup& group : space.groups)
            for (const std::string& name : group.getRuleSets())
                QZASSERT(_ruleSets.contains(name), "【ADRule】配置文件中存在不存在的ruleSet");
    updateGroup();
}

// The groups are sorted by priority, so the first one whose condition holds is the right one.
// Where none holds, the namespace has no active group and loses its actions.
void AdRule::updateGroup() {
    for (Namespace& space : _namespaces) {
        const auto group = std::ranges::find_if(space.groups, &AdRuleGroup::evaluate);
        const AdRuleGroup* active = group == space.groups.end() ? nullptr : &*group;
        // Actions are put together again only when the choice differs. After init() the old choice
        // is null, so a first match counts as a change.
        if (active != space.active) {
            space.active = active;
            _setupActionsForGroup(space);
        }
        // Outside the test above: the pool action is brought up to date on every call, even when
        // the group stays the same.
        if (space.actions.biddingPool)
            space.actions.biddingPool->update();
    }
    _logActiveGroupChanges();
}

// Starts from nothing, so no action of the former group lingers. Rule sets are laid on in the
// order the group lists them, and the last one to give a kind of action wins.
void AdRule::_setupActionsForGroup(Namespace& space) const {
    space.actions = {};
    if (!space.active)
        return;
    for (const std::string& name : space.active->getRuleSets())
        if (const auto ruleSet = _ruleSets.find(name); ruleSet != _ruleSets.end())
            space.actions.overlay(*ruleSet->second);
}

// Builds a text such as "default:newcomers;shop:payers" and reports it when it differs from the
// stored one. A state without active groups is neither stored nor reported, so leaving a group and
// coming back to it sends nothing new.
void AdRule::_logActiveGroupChanges() const {
    std::string text;
    for (const Namespace& space : _namespaces)
        if (space.active)
            text.append(text.empty() ? "" : ";").append(space.name).append(":").append(space.active->getName());
    if (text.empty() || text == kReportedGroups.get())
        return;
    kReportedGroups.set(text);
    using Analytics = kivAnalytics::KivGoogleAnalytics;
    Analytics::getInstance()->_onKivANACustomEvent("UpdateAdRuleGroups",
                                                   Analytics::TextProperties{{"active_groups", text}});
}

// The strictest bound wins: 2.5 from a pool and 4 from a bound price give 4. Starting at 0 means
// that a negative bound has no effect.
float AdRule::getBoundPrice(AdShowType format, AdType kind, const std::string& adId) const {
    float bound = 0;
    for (const Namespace& space : _namespaces) {
        if (space.actions.biddingPool)
            bound = std::max(bound, space.actions.biddingPool->getBoundPrice(kind, adId));
        if (space.actions.boundPrice)
            bound = std::max(bound, space.actions.boundPrice->getBoundPrice(format, kind, adId));
    }
    return bound;
}

// One namespace is enough to stop a unit, either by its pool's ban on the id or by its StopPreload
// lists.
bool AdRule::stopPreload(AdShowType format, AdType kind, const std::string& adId) const {
    return std::ranges::any_of(_namespaces, [&](const Namespace& space) {
        const Actions& actions = space.actions;
        return (actions.biddingPool && actions.biddingPool->isBanAdId(kind, adId)) || actions.stops(format, kind, adId);
    });
}

// Asks about the format without a particular unit, and leaves out the pool's bans, which concern
// single ids. The empty page does no harm, since both pause methods ignore the page.
bool AdRule::adShowTypeStopShow(AdShowType format) const {
    const auto stopsFormat = [&](const Namespace& space) { return space.actions.stops(format, AdType_Unknown, {}); };
    return isShowPausePage(format, {}) || std::ranges::any_of(_namespaces, stopsFormat);
}

bool AdRule::isShowPausePage(AdShowType format, const std::string& page) const {
    return std::ranges::any_of(_namespaces, [&](const Namespace& space) {
        return space.actions.pauseShow && space.actions.pauseShow->isShowPaused(format, page);
    });
}

// Asks the common pool directly, whichever groups are active.
std::string AdRule::getBiddingPoolAdId(AdType kind, float price) const {
    return _biddingPool->getAdId(kind, price);
}

// The member pointers select the action's field and the method to call on it. The search ends at
// the first namespace that holds such an action, even if its answer is empty or null; later
// namespaces are not asked then.
template <class Action, class Answer>
Answer AdRule::askFirst(std::shared_ptr<Action> Actions::*kind, Answer (Action::*question)(AdShowType) const,
                        AdShowType format) const {
    for (const Namespace& space : _namespaces)
        if (const auto& action = space.actions.*kind)
            return std::invoke(question, action, format);
    return {};
}

AdSetPieceResult AdRule::getSetPieceResult(AdShowType format) const {
    return askFirst(&Actions::setPiece, &AdSetPieceAction::getSetPieceResult, format);
}

std::vector<std::string> AdRule::getSetPieceAdIdList(AdShowType format) const {
    return askFirst(&Actions::setPiece, &AdSetPieceAction::getAdIdList, format);
}

// The result points into an action that _ruleSets holds too, so it survives a change of the active
// group.
const UserGroupConfig* AdRule::getUserGroupResult(AdShowType format) const {
    return askFirst(&Actions::userGroup, &AdUserGroupAction::getUserGroupResult, format);
}

std::vector<std::string> AdRule::getUserGroupAdIdList(AdShowType format) const {
    return askFirst(&Actions::userGroup, &AdUserGroupAction::getAdIdList, format);
}

// Takes the first namespace with such an action, then lets the one with the given name replace it.
// If "a", "b" and "c" all have one, "b" yields that of "b" and an unknown name that of "a". Should
// the chosen action have nothing for the format, no other is tried.
const CombinationStrategyConfig* AdRule::getCombinationStrategyConfig(AdShowType format,
                                                                      const std::string& namespaceName) const {
    const AdCombinationStrategyAction* chosen = nullptr;
    for (const Namespace& space : _namespaces)
        if (space.actions.combination && (!chosen || space.name == namespaceName))
            chosen = space.actions.combination.get();
    return chosen ? chosen->getCombinationStrategyConfig(format) : nullptr;
}

std::map<std::string, std::string> AdRule::getActiveGroupsByNamespace() const {
    std::map<std::string, std::string> names;
    for (const Namespace& space : _namespaces)
        if (space.active)
            names[space.name] = space.active->getName();
    return names;
}

// First by namespace name; priorities are not compared across namespaces.
const AdRuleGroup* AdRule::firstActiveGroup() const {
    const auto space = std::ranges::find_if(_namespaces, [](const Namespace& each) { return each.active != nullptr; });
    return space == _namespaces.end() ? nullptr : space->active;
}

std::string AdRule::getGroupName() const {
    const AdRuleGroup* group = firstActiveGroup();
    return group ? group->getName() : "";
}

// Each name is followed by a comma, the last one too: "a,b,".
std::string AdRule::getRuleSetNameStr() const {
    std::string text;
    if (const AdRuleGroup* group = firstActiveGroup())
        for (const std::string& name : group->getRuleSets())
            text += name + ",";
    return text;
}

} // namespace ad
