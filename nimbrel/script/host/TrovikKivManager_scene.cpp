/*
 * Gives scripts their hold on what the scene file shows and plays: nodes, labels, sprites,
 * flights, timelines and sound. A service finds its target by key or path; when the lookup fails
 * it writes the caller's error record and yields null, zero or nothing, so that the script can go
 * on. `findNode` does the lookup and the type check for nodes. The versions for sub-files find the
 * host in `_subHosts` and run the same service there, on that file's own nodes. Success leaves the
 * record untouched, so it tells of a failure only if it was clear before.
 */
#include "engine/action/Actions.h"
#include "engine/base/Strings.h"
#include "engine/draw/ProgressTimer.h"
#include "engine/files/FileUtils.h"
#include "engine/render/SpriteFrameCache.h"
#include "engine/render/TextureCache.h"
#include "engine/ui/Control.h"
#include "nimbrel/host/KivAd.h"
#include "nimbrel/host/KivAudio.h"
#include "nimbrel/nodes/KivLabel.h"
#include "nimbrel/script/host/TrovikKivManager.h"
#include "nimbrel/timeline/NimbrelAnim.h"
#include "runtimes/skeleton/Spine.h"

#include <cstdlib>

using namespace engine;

namespace nimbrel {
namespace {

/// The two kinds of label have the same operations, but no common base for them.
template <class Change>
void changeLabel(Node* node, Change change) {
    // For null both casts fail, so callers can pass on a lookup result unchecked.
    if (auto* label = dynamic_cast<Label*>(node))
        change(*label);
    else if (auto* twoLayers = dynamic_cast<KivLabel*>(node))
        change(*twoLayers);
}

} // namespace

// Paths are stored whole, so "outer::inner" is one lookup and not a walk from file to file.
TrovikKivManager* TrovikKivManager::getTrovikKivManagerByPath(Text path, Error error) const {
    if (const auto found = _subHosts.find(path); found != _subHosts.end())
        return found->second;
    error = TrovikErrorInfo::ofHost(format("找不到这个路径[%s]对应的kiv文件", path.c_str()));
    return nullptr;
}

// Unlike the lookup above it writes no error; null means either an unknown path or a sub-file
// without a player.
KIVAnimationManager* TrovikKivManager::getSubKIVAnimationManager(Text path) const {
    const auto found = _subHosts.find(path);
    return found == _subHosts.end() ? nullptr : found->second->getKIVAnimationManager();
}

template <class Kind>
Kind* TrovikKivManager::findNode(Text key, Error error) const {
    const auto found = _nodes.find(key);
    // An unknown key, a node that has gone since and a node of another kind all end as null here
    // and give the same error.
    auto* node = found == _nodes.end() ? nullptr : dynamic_cast<Kind*>(found->second.get());
    if (!node)
        error = TrovikErrorInfo::ofHost(format("没找到【%s】中的【%s】节点", _id.c_str(), key.c_str()));
    return node;
}

template <class Kind>
Kind* TrovikKivManager::findSubFileNode(Text path, Text key, Error error) const {
    // The search runs on the sub-file's host, so a missing node is reported under that file's id.
    if (const auto found = _subHosts.find(path); found != _subHosts.end())
        return found->second->findNode<Kind>(key, error);
    error = TrovikErrorInfo::ofHost(format("[%s] 子kiv不存在", path.c_str()));
    return nullptr;
}

Node* TrovikKivManager::getNodeByKey(Text key, Error error) const {
    return findNode<Node>(key, error);
}

Node* TrovikKivManager::getLabelByKey(Text key, Error error) const {
    Node* node = getNodeByKey(key, error);
    // A null passes through with the error already written by the lookup; only a node of the wrong
    // kind gets the text below.
    if (!node || dynamic_cast<Label*>(node) || dynamic_cast<KivLabel*>(node))
        return node;
    error = TrovikErrorInfo::ofHost(format("[%s] 名字对应的节点不是字体", key.c_str()));
    return nullptr;
}

ProgressTimer* TrovikKivManager::getProgressByKey(Text key, Error error) const {
    return findNode<ProgressTimer>(key, error);
}

Control* TrovikKivManager::getControlByKey(Text key, Error error) const {
    return findNode<Control>(key, error);
}

spine::SkeletonAnimation* TrovikKivManager::getSpineByKey(Text key, Error error) const {
    return findNode<spine::SkeletonAnimation>(key, error);
}

spine4::SkeletonAnimation* TrovikKivManager::getSpine4ByKey(Text key, Error error) const {
    return findNode<spine4::SkeletonAnimation>(key, error);
}

Control* TrovikKivManager::getSubkivControlByKey(Text path, Text key, Error error) const {
    return findSubFileNode<Control>(path, key, error);
}

spine::SkeletonAnimation* TrovikKivManager::getSubkivSpineByKey(Text path, Text key, Error error) const {
    return findSubFileNode<spine::SkeletonAnimation>(path, key, error);
}

spine4::SkeletonAnimation* TrovikKivManager::getSubkivSpine4ByKey(Text path, Text key, Error error) const {
    return findSubFileNode<spine4::SkeletonAnimation>(path, key, error);
}

void TrovikKivManager::showNode(Text key, Error error) const {
    if (Node* node = getNodeByKey(key, error))
        node->setVisible(true);
}

void TrovikKivManager::setLabelTitle(Text key, Text text, Error error) const {
    changeLabel(getLabelByKey(key, error), [&](auto& label) { label.setLocalizationString(text); });
}

void TrovikKivManager::updatePlaceHolder(Text key, Text first, Text second, Text third, Text fourth,
                                         Error error) const {
    changeLabel(getLabelByKey(key, error),
                [&](auto& label) { label.updatePlaceHolderContent(first, second, third, fourth); });
}

void TrovikKivManager::kivProgressBar(Text key, float percent, Error error) const {
    if (ProgressTimer* bar = getProgressByKey(key, error))
        bar->setPercentage(percent);
}

Vec2 TrovikKivManager::worldPositionOf(Text key, Error error) const {
    const Node* node = getNodeByKey(key, error);
    // A node without a parent is refused although it exists. Both failures answer (0, 0), which
    // can also be a real position, so only the error tells them apart.
    if (node && node->getParent())
        return node->getWorldPosition();
    if (node)
        error = TrovikErrorInfo::ofHost("没有找到父节点无法转化为世界坐标");
    return {};
}

void TrovikKivManager::setSpriteImage(Text key, Text image, Error error) const {
    auto* sprite = findNode<Sprite>(key, error);
    if (!sprite)
        return;
    // For a missing file the cache would answer with its stand-in picture.
    const bool exists = FileUtils::getInstance()->fileExists(image);
    if (Texture* texture = exists ? TextureCache::getInstance()->addImage(image) : nullptr)
        sprite->setTexture(texture);
    else
        error = TrovikErrorInfo::ofHost(format("[%s] 没有找到这个纹理", image.c_str()));
}

void TrovikKivManager::setSpritePlist(Text key, Text sheet, Text frame, Error error) const {
    auto* sprite = findNode<Sprite>(key, error);
    if (!sprite)
        return;
    auto* frames = SpriteFrameCache::getInstance();
    // With no fallback a missing frame gives null, and that steers both steps: the sheet is loaded
    // only when the first search fails, and the second search shows whether loading helped.
    const auto find = [&] { return frames->getSpriteFrameByName(frame, {sheet}, SpriteFrameCache::Fallback::None); };
    if (!find())
        frames->addSpriteFramesWithFile(sheet);
    if (SpriteFrame* found = find())
        sprite->setSpriteFrame(found);
    else
        error = TrovikErrorInfo::ofHost(format("[%s] [%s] 没有找到这个纹理", sheet.c_str(), frame.c_str()));
}

void TrovikKivManager::nodeSetAnimAction(Text key, const Flight& flight, Error error) const {
    if (Node* node = getNodeByKey(key, error))
        runAnimFile(node, flight, {}, error);
}

// Needs a node that is not null. Both checks come before the node is touched, so after an error it
// carries on as it was and `completion` is dropped.
void TrovikKivManager::runAnimFile(Node* node, const Flight& flight, std::function<void()> completion, Error error) {
    const Node* parent = node->getParent();
    if (!parent) {
        error = TrovikErrorInfo::ofHost("播放动画文件的节点，没有父节点，所以他不能播放");
        return;
    }
    NimbrelAnim* animation = NimbrelAnim::createFromAnimFile(flight.file);
    if (!animation) {
        error = TrovikErrorInfo::ofHost(format("[%s] is no animation file", flight.file.c_str()));
        return;
    }
    // A node's position counts in its parent's space, so the world points are converted once, at
    // the start; a parent that moves during the flight carries the way along.
    animation->setStartPosition(parent->convertToNodeSpace(flight.start));
    animation->setEndPosition(parent->convertToNodeSpace(flight.end));
    Action* way = animation->getAction(flight.turns);
    // An empty function would throw when called, so without a completion the way runs alone.
    node->runAction(completion ? act::sequence({way, act::call(std::move(completion))}) : way);
}

// Reads the number at the start and ignores what follows: "12abc" gives 12, while "" and "abc"
// fail because `end` has not moved. `long long` can hold "3000000000", so the range check sees the
// true value and refuses it; a number too large even for that is clamped by `strtoll` and refused
// too.
std::optional<int> TrovikKivManager::parseTimeLineId(Text id, Error error) {
    char* end = nullptr;
    const long long number = std::strtoll(id.c_str(), &end, 10);
    if (end != id.c_str() && std::in_range<int>(number))
        return static_cast<int>(number);
    error = TrovikErrorInfo::ofHost(format("[%s] is no timeline id", id.c_str()));
    return {};
}

void TrovikKivManager::playTimeLine(Text id, Error error) {
    // Each run draws a new tag, and a bad id uses none up.
    if (const auto number = parseTimeLineId(id, error))
        playOneTimeLine(*number, getAnimIndex());
}

void TrovikKivManager::playOneTimeLine(int id, int tag) const {
    // Without a player the call does nothing and reports nothing.
    if (_player)
        _player->runAnimationsWithTag(id, tag);
}

void TrovikKivManager::stopTimeLine() const {
    if (_player)
        _player->stopAllNodeAction();
}

void TrovikKivManager::playWiseSound(Text bank, Text event) {
    kivprotocol::KivAudio::getInstance()->playAudio(bank, event);
}

bool TrovikKivManager::rewardVideoIsLoad(Text page) {
    return kivprotocol::KivAd::getInstance()->hasVideo(page);
}

Node* TrovikKivManager::getSubkivNodeByKey(Text path, Text key, Error error) const {
    // `askSubFile` adds the error record as the last argument, so a wrong path and a wrong key are
    // both reported in it.
    return askSubFile(path, error, &TrovikKivManager::getNodeByKey, key);
}

float TrovikKivManager::getSubkivNodeGlobalPostionX(Text path, Text key, Error error) const {
    return askSubFile(path, error, &TrovikKivManager::getNodeGlobalPostionX, key);
}

float TrovikKivManager::getSubkivNodeGlobalPostionY(Text path, Text key, Error error) const {
    return askSubFile(path, error, &TrovikKivManager::getNodeGlobalPostionY, key);
}

void TrovikKivManager::setSubkivLabelTitle(Text path, Text key, Text text, Error error) const {
    askSubFile(path, error, &TrovikKivManager::setLabelTitle, key, text);
}

void TrovikKivManager::updateSubkivPlaceHolder(Text path, Text key, Text first, Text second, Text third, Text fourth,
                                               Error error) const {
    askSubFile(path, error, &TrovikKivManager::updatePlaceHolder, key, first, second, third, fourth);
}

void TrovikKivManager::subkivProgressBar(Text path, Text key, float percent, Error error) const {
    askSubFile(path, error, &TrovikKivManager::kivProgressBar, key, percent);
}

void TrovikKivManager::setSubkivSpriteImage(Text path, Text key, Text image, Error error) const {
    askSubFile(path, error, &TrovikKivManager::setSpriteImage, key, image);
}

void TrovikKivManager::setSubkivSpritePlist(Text path, Text key, Text sheet, Text frame, Error error) const {
    askSubFile(path, error, &TrovikKivManager::setSpritePlist, key, sheet, frame);
}

void TrovikKivManager::playSubkivTimeLine(Text path, Text id, Error error) const {
    // The tag comes from the sub-file's own counter, so it may equal one in use in this file.
    askSubFile(path, error, &TrovikKivManager::playTimeLine, id);
}

void TrovikKivManager::stopSubkivTimeLine(Text path, Error error) const {
    // `stopTimeLine` takes no error record, so it does not fit `askSubFile`, which passes one to
    // the service it calls.
    if (const TrovikKivManager* file = getTrovikKivManagerByPath(path, error))
        file->stopTimeLine();
}

} // namespace nimbrel
