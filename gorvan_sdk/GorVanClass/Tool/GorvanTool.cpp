#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

#include "engine/base/Clock.h"
#include "engine/base/Codecs.h"
#include "engine/base/Device.h"
#include "engine/input/EventListener.h"
#include "engine/scene/Director.h"
#include "engine/scene/Node.h"
#include "gorvan_sdk/GorVanClass/Base/Days.h"
#include "gorvan_sdk/GorVanClass/Base/Scrambler.h"
#include "gorvan_sdk/GorVanClass/Config/Deployment.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"

using namespace engine;
using namespace gorvan;

namespace {

std::int64_t processorMilliseconds() {
    return Clock::processorTicks() * 1000 / Clock::kProcessorTicksPerSecond;
}

} // namespace

std::string GorvanTool::decrypt(const std::string& text) {
    return scrambler::unscramble(text);
}

std::string GorvanTool::encrypt(const std::string& text) {
    return scrambler::scramble(text, [this] { return randomString(1).front(); });
}

std::string GorvanTool::decompress(const std::string& text) {
    return scrambler::unpack(text);
}

std::string GorvanTool::compress(const std::string& text) {
    return scrambler::pack(text);
}

std::string GorvanTool::getMD5(const std::string& text) {
    return text.empty() ? text : md5Hex(text);
}

void GorvanTool::setStartTime(const std::string& name) {
    _stopwatches[name] = secondOfRun();
}

int GorvanTool::getIntervalTimeForStart(const std::string& name) const {
    return readStopwatch(name, secondOfRun());
}

void GorvanTool::setStartTimeMsec(const std::string& name) {
    _stopwatches[name] = processorMilliseconds();
}

int GorvanTool::getIntervalTimeMsecForStart(const std::string& name) const {
    return readStopwatch(name, processorMilliseconds());
}

int GorvanTool::readStopwatch(const std::string& name, std::int64_t now) const {
    const auto start = _stopwatches.find(name);
    return start == _stopwatches.end() ? 0 : static_cast<int>(now - start->second);
}

int GorvanTool::getIntervalSecForFirstLaunch() {
    return static_cast<int>(secondsSince(GorvanFile::getInstance()->getFirstLaunchSec()));
}

int GorvanTool::getIntervalMinForFirstLaunch() {
    return static_cast<int>(secondsSince(std::int64_t{GorvanFile::getInstance()->getFirstLaunchMin()} * 60) / 60);
}

int GorvanTool::getIntervalDayForFirstLaunch() {
    return getIntervalMinForFirstLaunch() / kMinutesPerDay + 1;
}

int GorvanTool::getIntervalDayForFirstLaunchUTC(std::int64_t second) {
    return UtcDay::at(second) - UtcDay::at(GorvanFile::getInstance()->getFirstLaunchSec());
}

int GorvanTool::getIntervalDayForFirstLaunchByRealDate() {
    const auto first = LocalDay::at(GorvanFile::getInstance()->getFirstLaunchSec());
    return LocalDay::today() - first;
}

int GorvanTool::getIntervalDayForInstall() {
    return UtcDay::today() - UtcDay::at(GorvanFile::getInstance()->getFirstInstallTime());
}

std::string GorvanTool::getCurrentLanguageCode() {
    return Device::current().languageCode();
}

void GorvanTool::swallowTouches(Node* node) {
    node->addListener(TouchListener::createBlocker());
}

void GorvanTool::smartScaleHeightNoContentSize(Node* node) {
    constexpr float kDesignHeight = 1136;
    const float heightShare = Director::getInstance()->getVisibleSize().height / kDesignHeight;
    if (node && heightShare < 1)
        node->setScale(node->getScale() - (1 - heightShare));
}

void GorvanTool::openGorvanCpiUrl() {
    const std::string& site = gorvan::Deployment::getInstance()->webSite;
    if (!site.empty() && Device::current().openUrl)
        Device::current().openUrl(site);
}

bool GorvanTool::isMemorySafe() {
    constexpr int kNeededMegabytes = 300;
    const int available = GorvanPlatform::getAvailableMemory();
    return available <= 0 || available > kNeededMegabytes;
}
