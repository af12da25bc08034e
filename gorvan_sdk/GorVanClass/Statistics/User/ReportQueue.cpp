/*
 * Delivers records to the gateway and keeps those it did not take. send joins the stored waiting
 * list with the new records into one encrypted report, and the reply decides what follows. A taken
 * report has all its records removed from the list; otherwise only the new ones are added, as the
 * older ones are still in it.
 */
#include "gorvan_sdk/GorVanClass/Statistics/User/ReportQueue.h"

#include "gorvan_sdk/GorVanClass/Net/GameToolNet.h"
#include "gorvan_sdk/GorVanClass/Net/Query.h"

#include <algorithm>

using engine::Json;

namespace gtuser2 {
namespace {

// An acknowledged reply whose info says "timeout" still counts as not taken, so its records are
// kept for the next report.
bool wasTaken(const std::string& reply) {
    return gorvan::isAcknowledged(reply) && Json::parse(reply)["data"]["info"].asString() != "timeout";
}

} // namespace

ReportQueue::ReportQueue(const std::string& key, NET_ACT act)
    : _waiting{.key = key, .layout = Json::Layout::Compact}, _act(act) {}

void ReportQueue::send(const std::string& packageName, const Json::Array& records) const {
    Json::Array batch = _waiting.get();
    batch.insert(batch.end(), records.begin(), records.end());
    // The list is named "props" for purchases as well, since both queues share this method.
    const Json payload = Json::Object{{"pck", packageName}, {"props", batch}};
    const auto takeReply = [*this, batch, records](const std::string& reply) {
        wasTaken(reply) ? forget(batch) : keep(records);
    };
    GameToolNet::getInstance()->sendHttp(_act, GameToolNet::encrypt(payload.dump()), takeReply);
}

void ReportQueue::keep(const Json::Array& records) const {
    Json::Array waiting = _waiting.get();
    waiting.insert(waiting.end(), records.begin(), records.end());
    _waiting.set(std::move(waiting));
}

void ReportQueue::forget(const Json::Array& records) const {
    // Reads the list again instead of using the one from sending, because other replies may have
    // changed it meanwhile. Records are matched by their "ai" number.
    Json::Array waiting = _waiting.get();
    for (const Json& sent : records)
        std::erase_if(waiting, [&](const Json& record) { return record["ai"] == sent["ai"]; });
    if (waiting.empty())
        _waiting.clear();
    else
        _waiting.set(std::move(waiting));
}

} // namespace gtuser2
