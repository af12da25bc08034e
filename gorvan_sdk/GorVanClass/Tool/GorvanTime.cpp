#include "gorvan_sdk/GorVanClass/Tool/GorvanTime.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Scheduler.h"

#include <netdb.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <array>
#include <cstring>
#include <thread>

using namespace engine;

const char* NTP_SERVER = "";

namespace {

constexpr std::int64_t kToleratedSeconds = 3;
constexpr float kTickSeconds = 100;
constexpr int kTicksBetweenQueries = 5;

constexpr int kReplyTimeoutMs = 5000;
constexpr std::uint8_t kClientRequestV3 = 0x1B;
constexpr std::size_t kTransmitSecondsAt = 40;
constexpr std::uint32_t kSecondsFrom1900To1970 = 2'208'988'800;
using NtpPacket = std::array<std::uint8_t, 48>;

/// Connected, so that only the asked server can answer.
bool connectTo(int socket, const std::string& server) {
    const std::size_t colon = server.rfind(':');
    const std::string port = colon == std::string::npos ? "123" : server.substr(colon + 1);
    addrinfo hints{};
    hints.ai_family = AF_INET;
    hints.ai_socktype = SOCK_DGRAM;
    addrinfo* address = nullptr;
    if (getaddrinfo(server.substr(0, colon).c_str(), port.c_str(), &hints, &address) != 0)
        return false;
    const bool connected = connect(socket, address->ai_addr, address->ai_addrlen) == 0;
    freeaddrinfo(address);
    return connected;
}

/// Sends the packet and overwrites it with the reply.
bool exchange(int socket, NtpPacket& packet) {
    if (send(socket, packet.data(), packet.size(), 0) < 0)
        return false;
    pollfd readable{.fd = socket, .events = POLLIN, .revents = 0};
    const int ready = poll(&readable, 1, kReplyTimeoutMs);
    if (ready < 0)
        log::warn("poll 调用失败: %s", std::strerror(errno));
    if (ready == 0)
        log::warn("接收 NTP 响应超时");
    return ready > 0 && recv(socket, packet.data(), packet.size(), 0) == std::ssize(packet);
}

} // namespace

bool queryNtpTime(std::int64_t& seconds) {
    if (!*NTP_SERVER)
        return false;
    const int socket = ::socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    if (socket < 0) {
        log::warn("NTP socket 创建失败: %s", std::strerror(errno));
        return false;
    }
    NtpPacket packet{kClientRequestV3};
    const bool answered = connectTo(socket, NTP_SERVER) && exchange(socket, packet);
    close(socket);
    if (!answered)
        return false;
    std::uint32_t since1900;
    std::memcpy(&since1900, &packet[kTransmitSecondsAt], sizeof since1900);
    // Unsigned on purpose: the wrap carries the count over its rollover in 2036.
    seconds = ntohl(since1900) - kSecondsFrom1900To1970;
    return true;
}

void updateTimeInfo(GorvanTimeInfo& info, std::int64_t serverSeconds) {
    info.clientTimestamp = GorvanTime::getClientTimestamp();
    info.serverTime = std::abs(serverSeconds - info.clientTimestamp) > kToleratedSeconds;
    info.timestamp = info.chosenTimestamp = info.serverTime ? serverSeconds : info.clientTimestamp;
    info.utcTime = Clock::utcTime(info.timestamp);
    info.localTime = Clock::localTime(info.timestamp);
}

GorvanTime::GorvanTime() : _calibratedAt(Clock::monotonicSeconds()) {
    updateTimeInfo(_calibration, getClientTimestamp());
    const auto onTick = [this](float) { tick(); };
    Scheduler::getInstance()->schedule(this, "GorvanTimeCalibrateTime", onTick, Timing::every(kTickSeconds));
}

std::int64_t GorvanTime::getClientTimestamp() {
    return Clock::now();
}

void GorvanTime::tick() {
    if (getTimeInfo().calibrated && _ticks < kTicksBetweenQueries) {
        ++_ticks;
        return;
    }
    calibrateTime();
    _ticks = 1;
}

void GorvanTime::calibrateTime() {
    if (!*NTP_SERVER || _calibrating.exchange(true))
        return;
    // This object is never destroyed, so the end of the process need not wait for a slow server.
    std::thread([this] {
        _updateTimeInfoWithServer();
        _calibrating = false;
    }).detach();
}

void GorvanTime::_updateTimeInfoWithServer() {
    std::int64_t seconds = 0;
    if (!queryNtpTime(seconds))
        return;
    const std::lock_guard lock(_mutex);
    _calibratedAt = Clock::monotonicSeconds();
    updateTimeInfo(_calibration, seconds);
    _calibration.calibrated = true;
}

GorvanTimeInfo GorvanTime::getTimeInfo() {
    const std::lock_guard lock(_mutex);
    GorvanTimeInfo info = _calibration;
    updateTimeInfo(info, info.timestamp + static_cast<std::int64_t>(Clock::monotonicSeconds() - _calibratedAt));
    return info;
}
