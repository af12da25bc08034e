/*
 * Runs short scripts against an open scene and compares what they report and what they change with
 * tables of expected text. Each row is run in a scene, given half a second and one round of
 * answers, and then both the main file and its sub-file are compared with a snapshot that the
 * fixture took before any script ran. A row with two names for a method is run a second time
 * against the sub-file, so one line proves both forms. The last test joins the scripts of the four
 * tables and looks in them for each method that the agent type registers, so a new method needs a
 * row here.
 */
#include "nimbrel/script/agent/Catalogue.h"

#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/draw/ProgressTimer.h"
#include "engine/render/SpriteFrameCache.h"
#include "engine/ui/Control.h"
#include "nimbrel/nodes/KivLabel.h"
#include "runtimes/skeleton/SkeletonNode.h"
#include "runtimes/tree/format/AgentMeta.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/nimbrel/Gallery.h"
#include "tests/support/nimbrel/ScriptedScene.h"
#include "tools/source/Words.h"

using namespace engine;
using namespace support;
using nimbrel::TrovikKivManager;

namespace {

/// A script, its events, and then all that has changed in the file half a second later. The game and the ads answer
/// after 0.3 s.
///
/// A script with "own|other" in it stands for two: one with the first names, and one with the second names in which
/// every "~" is the path of the sub-file. That one must change the sub-file in the same way, and leave its own alone.
struct Case {
    std::string script;
    std::string events;
    // Pairs of "name=value" joined by "; ", in the alphabetical order of the names in stateOf.
    // Empty means that both files must look untouched.
    std::string changes;
};

// The rows with the global g depend on their order: the first finds it unset and then stores 7,
// which the next row reads. The event of num cuts after one decimal and does not round: the
// tangent of 1 is 1.557 and shows as 1.5. That also makes the random row predictable, since
// whatever lies between 1 and 1.09 shows as 1.0. numRandOperator adds a half and cuts towards
// zero, so 2.5 gives 3, -2.7 gives -2, and 1e30 stops at the largest int.
const std::vector<Case> kData = {
    {"storageTemporaryVariables(one, 5); num(getLocalTreeFloat(one)); see(getLocalTreeString(a))", "5.0; A"},
    {"num(getLocalTreeFloat(a)); see(getLocalTreeString(one))",
     "!1 数字临时变量[a]没有被储存; 0.0; !1 字符串临时变量[one]没有被储存; "},
    {"storageTemporaryVariablesString(a, x); see(getLocalTreeString(a))", "x"},
    {"is($temporaryVariablesBool); storageTemporaryVariableBool(true); is($temporaryVariablesBool)", "no; yes"},
    {"set(temporaryVariablesFloat, 2.5); set(temporaryVariablesInt, $temporaryVariablesFloat);"
     "set(temporaryVariablesString, floatToString($temporaryVariablesInt)); see($temporaryVariablesString)",
     "2.000000"},
    {"addFunLocalBoolToMap(p, true); addFunLocalStringToMap(p, x); customFunc(#, params); clearFunLocalMap();"
     "customFunc(#, params)",
     "yes; x; !1 Bool函数参数[p]没有被储存; no; !1 字符串函数参数[p]没有被储存; "},
    {"addFunLocalBoolToMap(p, true); addFunLocalStringToMap(p, x); is(getFunBoolVar(p)); see(getFunStringVar(p))",
     "!1 Bool函数参数[p]没有被储存; no; !1 字符串函数参数[p]没有被储存; "},
    {"setCoderDataVar|setSubTrovikCoderDataVar(#, ~v, x)", "", "v=x"},
    {"setCoderDataVar(#, v, 12.5kg); num(getCoderFloat(v)); see(getCoderString(v)); num(getCustomFloat(v))",
     "12.5; 12.5kg; !2 []中的没有找到[v]变量; 0.0", "v=12.5kg"},
    {"setCustomDataVar(#, v, 1); addCustomDataVar(#, v, 2.5); see(getCustomString(v))", "3.500000"},
    {"addCustomDataVar(#, v, 0.12); addCustomDataVar(#, v, 0.01); see(getCustomString(v))",
     "#!2 []中的没有找到[v]变量; 0.129999"},
    {"setCustomDataVar(#, v, nan); addCustomDataVar(#, v, 1); see(getCustomString(v))", "0.000000"},
    {"see(getGlobalString(g)); setGlobalDataVar(#, g, 7)", "!2 没有找到全局变量[g]; "},
    {"num(getGlobalFloat(g))", "7.0"},
    {"globalListVarAdd(#, l, x); globalListVarAdd(#, l, y); globalListVarInsertBefore(#, l, 1, y);"
     "globalListVarReplace(#, l, 0, z); num(globalListVarFindValueID(l, y)); see(globalListVarIndexValue(l, 0));"
     "globalListVarDeleteOne(#, l, 0); is(globalListVarHasValue(l, z)); is(globalListVarHasValue(l, y));"
     "num(globalListVarCount(l)); globalListVarDeleteAll(#, l); num(globalListVarCount(l))",
     "1.0; z; no; yes; 2.0; 0.0"},
    {"globalListVarInsertBefore(#, l, 0, x); globalListVarAdd(#, l, x); globalListVarDeleteOne(#, l, -1);"
     "globalListVarReplace(#, l, 1, y); see(globalListVarIndexValue(l, 1)); num(globalListVarFindValueID(l, y))",
     "#!2 插入时，下标【0】超出的全局数组【l】的上限【0】; #!2 删除的下标【-1】超出的全局数组【l】的上限【1】; "
     "#!2 替换时，下标【1】超出的全局数组【l】的上限【1】; !2 取值时下标【1】超出的全局数组【l】的上限【1】; ; "
     "!2 数组【l】中没有找到【y】; 0.0"},
    {"VectorAdd(l, x); VectorAdd(l, y); VectorAdd(l, x); VectorRemove(l, x); VectorRemove(l, z); num(VectorLength(l));"
     "is(VectorContains(l, x)); is(VectorContains(m, x)); num(globalListVarCount(l)); VectorClear(l);"
     "num(VectorLength(l))",
     "2.0; yes; no; 0.0; 0.0"},
    {"storageTemporaryVariablesString(ab, stringLink(a, b)); is(findSubString(ab, b)); is(findSubString(b, ab));"
     "is(stringEqual(a, a)); is(stringEqual(a, ab)); see(stringLinkMoreOperator(a, b, ab, b, a))",
     "yes; no; yes; no; ABABBA"},
    {"storageTemporaryVariablesString(a, 泡); num(stringLen(a))", "3.0"},
    {"num(stringToFloat(-1.5x)); num(stringToFloat(x)); num(stringToFloat(1e99))", "-1.5; 0.0; 0.0"},
    {"see(floatFormat(2.999, 2)); see(floatFormat(2.999, 0)); see(floatFormat(1.5, 8)); see(floatFormat(12.5, -3));"
     "see(floatFormat(inf, 2))",
     "2.99; 2; 1.50000000; 12; inf.00"},
    {"num(numberOperator(minus, 0)); num(numberOperator(minus, 1)); num(numberOperator(minus, 2));"
     "num(numberOperator(ten, 3)); num(numberOperator(one, 4)); num(numberOperator(one, 5));"
     "num(numberOperator(one, 6)); num(numberOperator(soon, 7)); num(numberOperator(soon, 8));"
     "num(numberOperator(one, 9)); num(numberOperator(ten, 10)); num(numberOperator(ten, 11));"
     "num(numberOperator(two, 12)); num(numberOperator(two, 13)); num(numberOperator(two, 14))",
     "2.7; -3.0; -2.0; 3.1; 0.8; 0.5; 1.5; 0.2; 1.3; 0.7; 2.3; 1.0; 7.3; 100.0; !1 数学处理类型[14]，我不认识; 0.0"},
    {"num(numModOperator(minus, two)); num(numModOperator(one, zero))", "-0.7; !1 被除数不能是0，亲; 0.0"},
    {"storageTemporaryVariables(x, 2.5); storageTemporaryVariables(y, 1e30); see(numRandOperator(x));"
     "see(numRandOperator(minus)); see(numRandOperator(y))",
     "3; -2; 2147483647"},
    {"storageTemporaryVariables(x, 1.09); num(randOperator(x, one)); num(randOperator(one, x))", "1.0; 1.0"},
    {"LogMessage(100%s)", "log 100%s"},
};

// What counts is the state at the end, so hiding and showing again in one script expects no
// change. The position of the node "sub" is not part of stateOf, so moving it leaves no trace
// there, but it shifts what is inside: the star at 110, 20 in the main file is at 112, 30 in the
// sub-file once that stands at 2, 10.
const std::vector<Case> kScene = {
    {"hiddenSelf(#); is(isHiddenNode(star))", "no", "root=hidden"},
    {"hiddenSelf(#); showSelf(#)"},
    {"hiddenNode|hiddenKivNode(#, ~star); is(isHiddenNode|isHiddenKivNode(~star))", "yes", "star=hidden"},
    {"showNode|showKivNode(#, ~ghost)", "", "ghost=shown"},
    {"nodeSetPos|sceneNodeSetPos(#, ~star, one, two); num(nodeGetPosX|sceneNodeGetPosX(~star));"
     "num(nodeGetPosY|sceneNodeGetPosY(~star))",
     "1.0; 2.0", "at=1 2"},
    {"nodeSetPos(#, sub, zero, ten); num(nodeGetGlobalPosX(star)); num(nodeGetGlobalPosY(star));"
     "nodeSetPos(#, sub, two, ten); num(sceneNodeGetGlobalPosX(sub, star)); num(sceneNodeGetGlobalPosY(sub, star))",
     "110.0; 20.0; 112.0; 30.0"},
    {"setNodeRotation|setSubkivNodeRotation(#, ~star, 45)", "", "rotation=45"},
    {"setNodeScale|setSubkivNodeScale(#, ~star, two, ten)", "", "scale=2 10"},
    {"setButtonEnable|setSubkivButtonEnable(#, ~button, false)", "", "button=off"},
    {"setLabelTitle|setSceneLabelTitle(#, ~layers, Hi)", "", "layers=Hi"},
    {"updateLabelPlaceHolder|updateSceneLabelPlaceHolder(#, ~label, a, b, b, a)", "", "label=A B B A"},
    {"storageTemporaryVariablesString(f, wide.png); setSpriteImage|setSubkivSpriteImage(#, ~star, f)", "", "width=30"},
    {"storageTemporaryVariablesString(s, samples.plist); storageTemporaryVariablesString(f, star.png);"
     "setSpritePlist|setSubkivSpritePlist(#, ~star, s, f)",
     "", "width=64"},
    {"setSpineSkeletonSkin|setSubKivSpineSkeletonSkin(#, ~old, gold)", "", "old=gold"},
    {"setSpine4SkeletonSkin|setSubKivSpine4SkeletonSkin(#, ~new, gold)", "", "new=gold"},
    {"setSpineSkelFrame|setSubKivSpineSkelFrame(#, ~old, wave, true)", "", "old=waving"},
    {"setSpine4SkelFrame|setSubKivSpine4SkelFrame(#, ~new, wave, false)", "", "new=waving"},
    {"kivProgressBar|sceneProgressBar(#, ~bar, 40)", "", "bar=40"},
};

// The number "soon" is 0.2 s and timeline 0 lasts as long, so both are over when the answers come
// at 0.3 s, while timeline 1 still runs at the end. A wait is answered once: the second query
// after the same wait says no. The ends of a flight are in world coordinates, and the parent of
// the star lies at x = 100, so a flight to x = 10 leaves the star at -90. A label that counts to
// -2.7 shows -2.
const std::vector<Case> kTimed = {
    {"playTimeLine|playSubkivTimeLine(#, ~1); see(on)", "on", "timeline=long"},
    {"playTimeLine(#, 1); playSubkivTimeLine(#, sub, 1); stopTimeLine(#); stopSubkivTimeLine(#, sub)"},
    {"playTimeLineWait(#, 0); is(getTimeLineState(x)); is(getTimeLineState(x))", "yes@0.2; no@0.2"},
    {"playSubkivTimeLineWait(#, sub, 0); stopTimeLine(#); is(getSubkivTimeLineState(x, x))", "yes@0.2"},
    {"playTimeLineWait|playSubkivTimeLineWait(#, ~0); playTimeLine|playSubkivTimeLine(#, ~1); is(getTreeState())", "no",
     "timeline=long"},
    {"playTimeLineWithCallBack|playSubkivTimeLineWithCallBack(#, ~0, back); see(on)", "on; back@0.2"},
    {"playTimeLineWithCallBack(#, 0, back); stopTimeLine(#)"},
    {"playRotationAnim|playSubkivRotationAnim(#, ~star, soon, ten); is(getTreeState())", "no", "rotation=10"},
    {"playRotationAnimWait(#, star, soon, ten); is(getRotationAnimState(x))", "yes@0.2", "rotation=10"},
    {"playSubkivRotationAnimWait(#, sub, star, soon, ten); is(getSubkivRotationAnimState(x, x))", "yes@0.2",
     "sub rotation=10"},
    {"playRotationAnimWithCallBack|playSubkivRotationAnimWithCallBack(#, ~star, soon, ten, back); see(on)",
     "on; back@0.2", "rotation=10"},
    {"playScaleAnim|playSubkivScaleAnim(#, ~star, soon, two); see(on)", "on", "scale=2 2"},
    {"playScaleAnimWait(#, star, soon, two); is(getScaleAnimState(x))", "yes@0.2", "scale=2 2"},
    {"playSubkivScaleAnimWait(#, sub, star, soon, two); is(getSubkivScaleAnimState(x, x))", "yes@0.2", "sub scale=2 2"},
    {"playScaleAnimWithCallBack|playSubkivScaleAnimWithCallBack(#, ~star, soon, two, back)", "back@0.2", "scale=2 2"},
    {"nodeSetAnimAction(#, star, Fly, one, two, ten, two); see(on)", "on", "at=-90 2"},
    {"storageTemporaryVariableBool(true); nodeSetAnimWaitAction(#, star, Fly, one, two, one, ten);"
     "is(getNodeAnimState(x, x))",
     "yes@0.2", "at=-99 10; rotation=turned"},
    {"nodeSetAnimActionWithCallBack(#, star, Fly, back, one, two, one, ten)", "back@0.2", "at=-99 10"},
    {"labelNumberIncrease|sceneLabelNumberIncrease(#, ~label, soon, ten, minus)", "", "label=-2"},
    {"progressBarUpdate|sceneProgressBarUpdate(#, ~bar, soon, one, ten)", "", "bar=10"},
    {"customFunc|kivCustomFunc(#, ~slow); is(getSubKivTreeState(x))", "yes@0.2", "scale=2 2"},
    {"addFunLocalStringToMap(p, x); startLoop(thrice); is(getLoopState(x))", "x; 1.0; x; 2.0; x; 3.0; yes"},
    {"num(getLoopTimes()); onLoopEnd()", "0.0"},
    {"notifyDevelopment(#, a); notifyDevelopmentWithParam(#, a, b); notifyDevelopmentWithParamAndNode(#, a, b, star);"
     "notifyDevelopmentWithParamAndSubkivNode(#, a, b, sub, star)",
     "told A; told AB; told AB star; told AB other star"},
    {"notifyDevelopmentWait(#, a); is(getNotifyDevelopmentState(x))", "told A waiting; yes@0.3"},
    {"notifyDevelopmentWithParamWait(#, a, b); notifyDevelopmentWithParamAndNodeWait(#, a, b, star);"
     "notifyDevelopmentWithParamAndSubkivNodeWait(#, a, b, sub, star); is(getNotifyDevelopmentState(x))",
     "told AB waiting; told AB star waiting; told AB other star waiting; yes@0.3"},
    {"kivCustomFunc(#, sub, tell)", "told A by sub"},
    {"messageSend(#, k, b); messageSend(#, other, a); see(on)", "B; on"},
    {"showInterstitialAds(#, p); is(getInterstitialAdsState(x))", "ad p; yes@0.3"},
    {"showRewardVideoAds(#, good); getRewardVideoAdsState(x); is($videoIsSuccess)", "video good; yes@0.3"},
    {"set(videoIsSuccess, true); showRewardVideoAds(#, p); getRewardVideoAdsState(x); is($videoIsSuccess)",
     "video p; no@0.3"},
    {"is(rewardVideoIsLoad(good)); is(rewardVideoIsLoad(p))", "yes; no"},
    {"playWiseSound(#, a, b)", "sound AB"},
};

// A variable that was never stored is reported and read as 0, and the call goes on with it, hence
// "at=0 2". A node, file, picture or timeline that is not found leaves the scene as it was. A wait
// that could not begin must answer no at once, since a tree that stayed parked would also be
// counted at the end of check.
const std::vector<Case> kErrors = {
    {"nodeSetPos|sceneNodeSetPos(#, ~Star, x, y); is(isHiddenNode|isHiddenKivNode(~Star))",
     "#!2 没找到【】中的【Star】节点; !2 没找到【】中的【Star】节点; no"},
    {"nodeSetPos(#, star, x, two)", "!1 数字临时变量[x]没有被储存", "at=0 2"},
    {"showKivNode(#, p, star); setSceneLabelTitle(#, p, label, x); setSubkivButtonEnable(#, p, button, false);"
     "stopSubkivTimeLine(#, p)",
     "#!2 找不到这个路径[p]对应的kiv文件; #!2 找不到这个路径[p]对应的kiv文件; #!2 [p] 子kiv不存在"},
    {"setLabelTitle(#, star, x); labelNumberIncrease(#, bar, one, one, two)",
     "#!2 [star] 名字对应的节点不是字体; #!2 [bar] 名字对应的节点不是字体"},
    {"setButtonEnable(#, bar, false); progressBarUpdate(#, star, one, one, two); setSpriteImage(#, bar, a);"
     "setSpineSkeletonSkin(#, new, gold)",
     "#!2 没找到【】中的【bar】节点; #!2 没找到【】中的【star】节点; #!2 没找到【】中的【bar】节点; "
     "#!2 没找到【】中的【new】节点"},
    {"storageTemporaryVariablesString(s, samples.plist); storageTemporaryVariablesString(f, a.png);"
     "setSpriteImage(#, star, a); setSpritePlist(#, star, s, f)",
     "#!2 [A] 没有找到这个纹理; #!2 [samples.plist] [a.png] 没有找到这个纹理"},
    {"playTimeLine(#, x); playTimeLineWait(#, 99999999999); is(getTreeState())",
     "#!2 [x] is no timeline id; #!2 [99999999999] is no timeline id; no"},
    {"playTimeLineWait(#, 7); is(getTreeState()); playSubkivTimeLineWait(#, p, 0); is(getTreeState());"
     "playSubkivTimeLineWithCallBack(#, p, 0, back)",
     "no; no"},
    {"playRotationAnimWait(#, x, one, one); is(getTreeState())", "#!2 没找到【】中的【x】节点; no"},
    {"nodeSetAnimActionWithCallBack(#, star, Gone, back, one, one, one, one)", "#!2 [Gone] is no animation file"},
    {"kivCustomFunc(#, p, back); is(getTreeState()); customFunc(#, gone); is(getTreeState()); startLoop(gone);"
     "is(getTreeState())",
     "#!2 找不到这个路径[p]对应的kiv文件; no; no; no"},
    {"notifyDevelopmentWithParamAndNode(#, a, b, x)", "told AB; #!2 没找到【】中的【x】节点"},
    {"updateSubTrovikVariables(#, p, x)", "#!2 找不到这个路径[p]对应的kiv文件"},
};

/// Keeps the first or the second name of every "own|other".
std::string formOf(std::string script, bool ofSubFile) {
    // There is no step in the loop head because each pass takes one bar out of the text, which is
    // what ends the loop. A bar can therefore stand for nothing else in a script.
    for (std::size_t bar; (bar = script.find('|')) != std::string::npos;) {
        // The name before the bar begins after the nearest space, bracket or semicolon. At the
        // very start of a script none is found, and npos + 1 wraps to 0, which is the right place.
        const std::size_t start = script.find_last_of(" (;", bar) + 1;
        // In "hiddenNode|hiddenKivNode(#" the bar is at 10 and the bracket at 24. The sub-file
        // form drops the 11 characters from 0 up to and including the bar; the other form drops
        // the 14 from the bar up to the bracket.
        ofSubFile ? script.erase(start, bar + 1 - start) : script.erase(bar, script.find('(', bar) - bar);
    }
    // "(#, ~star)" becomes "(#, sub, star)" for the sub-file and "(#, star)" for the main one. The
    // comma belongs to the replacement, so a "~" goes directly before the next argument.
    return tools::replaceAll(script, "~", ofSubFile ? "sub, " : "");
}

// Puts all that the rows can change into readable text, so that two states can be compared name by
// name and a difference can be printed as it is. The file needs each of the nodes named here,
// because the results of the lookups are used without a test for null. What the lookups write to
// error is not read.
std::map<std::string, std::string> stateOf(const TrovikKivManager& file) {
    TrovikErrorInfo error;
    const auto node = [&](const char* key) { return file.getNodeByKey(key, error); };
    const auto look = [](const Node* shown) { return shown->isVisible() ? "shown" : "hidden"; };
    // One word for the look of a skeleton. The skin is asked about first, so a robot in gold reads
    // as "gold" even while it is being animated, and a row should change one of the two.
    const auto pose = [&](const char* key) {
        auto& robot = dynamic_cast<skeleton::SkeletonNode&>(*node(key));
        const skeleton::Skeleton& bones = *robot.getSkeleton();
        // The skin is taken off a copy, because looking must not change the node that is shown.
        skeleton::Skeleton plain = bones;
        plain.setSkin("");
        // The skin is recognised by its effect: the slot that is drawn first holds another
        // attachment than it would without a skin.
        const bool isGold =
            bones.getAttachment(bones.getDrawOrder()[0]) != plain.getAttachment(plain.getDrawOrder()[0]);
        // Track 0 has an entry once an animation has been set on it, so the answer does not depend
        // on how far the animation has got.
        return isGold ? "gold" : robot.getCurrent(0) ? "waving" : "still";
    };
    const Node& star = *node("star");
    // Null while no timeline runs, which is turned into an empty text below; a std::string must
    // not be made from null.
    const char* timeline = file.getKIVAnimationManager()->getRunningSequenceName();
    // An angle beyond 80 degrees to either side is given as "turned" and not as a number, so the
    // row of a flight that turns its node needs no exact angle. Positions are rounded to whole
    // numbers for the same reason of tolerance, while the other numbers are printed as they are.
    return {{"root", look(file.getRootNode())},
            {"star", look(&star)},
            {"ghost", look(node("ghost"))},
            {"at", format("%.0f %.0f", star.getPositionX(), star.getPositionY())},
            {"rotation", std::abs(star.getRotation()) > 80 ? "turned" : format("%g", star.getRotation())},
            {"scale", format("%g %g", star.getScaleX(), star.getScaleY())},
            {"width", format("%g", star.getContentSize().width)},
            {"label", dynamic_cast<Label&>(*node("label")).getString()},
            {"layers", dynamic_cast<KivLabel&>(*node("layers")).getString()},
            {"button", file.getControlByKey("button", error)->isEnabled() ? "on" : "off"},
            {"bar", format("%g", file.getProgressByKey("bar", error)->getPercentage())},
            {"old", pose("old")},
            {"new", pose("new")},
            {"timeline", timeline ? timeline : ""},
            {"v", file.getCoderString("v", error)}};
}

// Each test gets a scene with the gallery and a handful of small trees that the rows start by
// name. The log is led into the events for as long as the fixture lives.
class Catalogue : public ScriptedScene {
protected:
    // Pictures and trees are laid down before open(), and the snapshot is taken after it, before
    // any row has run.
    Catalogue() {
        addGallery(*this);
        // The frame cache is one for the whole process. Frames of this sheet that are still in it
        // would be found without the sheet being read, and the row that loads from the sheet would
        // prove less.
        SpriteFrameCache::getInstance()->removeSpriteFramesFromFile("samples.plist");
        addPicture("wide.png", 30, 5);
        addTree("back", "see(back)");
        addTree("tell", "notifyDevelopment(#, a)");
        addTree("mail", "see(getFunStringVar(消息参数))");
        addTree("params", "is(getFunBoolVar(p)); see(getFunStringVar(p))");
        // The last call answers no, since the star is visible, and a no ends the tree there. The
        // caller that waits for this tree is still told yes at 0.2 s.
        addTree("slow", "playScaleAnimWait(#, star, soon, two); getTreeState(); isHiddenNode(star)");
        // Ends its loop in the third pass: getLoopTimes gives 1, 2 and 3, which floatFormat writes
        // without decimals, and the comparison with "3" stops the first two passes before they
        // reach onLoopEnd.
        addTree("thrice", "see(getFunStringVar(p)); num(getLoopTimes()); storageTemporaryVariablesString(c, 3);"
                          "storageTemporaryVariablesString(n, floatFormat(getLoopTimes(), 0)); stringEqual(n, c);"
                          "onLoopEnd()");
        // Info lines become events, so that LogMessage can be checked like any other call. Lines
        // of other levels are dropped here.
        log::setSink([this](log::Level level, std::string_view, std::string_view text) {
            if (level == log::Level::Info)
                note("log " + std::string(text));
        });
        open();
        // Taken from the main file but used for the sub-file as well, so both have to start out
        // with the same values.
        _untouched = stateOf(*host);
    }
    // The sink holds a pointer to this fixture, so a line logged after its end would reach a dead
    // object.
    ~Catalogue() override { log::setSink({}); }

    void check(const std::vector<Case>& cases) {
        for (const Case& each : cases) {
            check(formOf(each.script, false), each.events, each.changes);
            // The second form expects the same events, but its changes under the prefix "sub ". An
            // empty expectation stays empty, as a prefix alone would never match.
            if (each.script.find('|') != std::string::npos)
                check(formOf(each.script, true), each.events, each.changes.empty() ? "" : "sub " + each.changes);
        }
    }

private:
    // Time stands at 0.3 s when the answers are given and at 0.5 s when the results are compared.
    // Effects of 0.2 s thus end before the answers, and the order of the events is fixed.
    void check(const std::string& script, const std::string& expectedEvents, const std::string& expectedChanges) {
        SCOPED_TRACE(script);
        run(script);
        runFor(0.3f);
        answer();
        runFor(0.2f);
        EXPECT_EQ(events, expectedEvents);
        // Both files are looked at in each run, so a call that reaches the right node in the wrong
        // file fails the row twice over: its own change is absent and a stray one appears.
        EXPECT_EQ(changesOf(*host, "") + changesOf(*subHost(), "sub "), expectedChanges);
        // Nothing may be left running or waiting, in either file. The row with the animation file
        // "Gone" is expected to leave exactly one behind, and the comparison with true stands for
        // that 1.
        EXPECT_EQ(host->getTreeCount() + subHost()->getTreeCount() + host->getAsyncWaiterCount(),
                  script.find("Gone") != std::string::npos);
    }

    // The prefix is put before the first change and not before each, as in "sub at=1 2; v=x".
    // Without a change the result is empty and has no prefix.
    std::string changesOf(const TrovikKivManager& file, const std::string& prefix) const {
        std::string changes;
        for (const auto& [name, value] : stateOf(file)) {
            if (value != _untouched.at(name))
                changes += (changes.empty() ? prefix : "; ") + name + "=" + value;
        }
        return changes;
    }

    std::map<std::string, std::string> _untouched;
};

TEST_F(Catalogue, VariablesListsTextsAndNumbers) {
    check(kData);
}

TEST_F(Catalogue, ChangesToTheScene) {
    check(kScene);
}

TEST_F(Catalogue, WhatTakesTimeOrLeavesTheTree) {
    check(kTimed);
}

TEST_F(Catalogue, WrongNamesAndKindsAreReportedAndChangeNothing) {
    check(kErrors);
}

// C++ does not fix the order in which the arguments of one call are evaluated. If both numbers
// were read inside an argument list, the reports could come in either order, so each call here
// gets two unknown variables and x must be named before y.
TEST_F(Catalogue, NumbersAreReadInTheOrderOfTheParameters) {
    for (const std::string call :
         {"numModOperator(x, y)", "randOperator(x, y)", "nodeSetPos(#, star, x, y)", "setNodeScale(#, star, x, y)",
          "playRotationAnim(#, star, x, y)", "playScaleAnimWait(#, star, x, y)",
          "labelNumberIncrease(#, label, x, y, one)", "progressBarUpdate(#, bar, one, x, y)"}) {
        run(call);
        EXPECT_LT(events.find("[x]"), events.find("[y]")) << call << ": " << events;
    }
}

// The frame is in the cache and says that it came from packed.plist, a sheet that this test never
// creates. The call has to be content with the cached frame; trying to read the sheet would leave
// a line in the log.
TEST_F(Catalogue, AFrameThatIsThereNeedsNoSheetFile) {
    addFrame("loaded.png", 30)->setSheetFile("packed.plist");
    const LogCapture log;
    run("storageTemporaryVariablesString(s, packed.plist); storageTemporaryVariablesString(f, loaded.png);"
        "setSpritePlist(#, star, s, f)");
    EXPECT_EQ(node("star")->getContentSize().width, 30);
    EXPECT_TRUE(log.lines().empty());
}

TEST_F(Catalogue, NoMethodIsWithoutACase) {
    // Each script is added in both forms with a space before it, so that a method at the very
    // start of a row also has a separator in front.
    std::string scripts;
    for (const auto* cases : {&kData, &kScene, &kTimed, &kErrors}) {
        for (const Case& each : *cases)
            scripts += " " + formOf(each.script, false) + " " + formOf(each.script, true);
    }
    run("");
    for (const auto& [name, method] : behaviac::AgentMeta::GetAgentMetas().at(kiv::kAgentType)->getMethods()) {
        // The separator before and the bracket after make it a match of the whole name:
        // stringLinkMoreOperator( does not count as a case for stringLink.
        const auto isCalledAfter = [&](char before) { return scripts.find(before + name + '(') != std::string::npos; };
        EXPECT_TRUE(std::ranges::any_of(std::string_view(" (;"), isCalledAfter)) << name;
    }
}

} // namespace
