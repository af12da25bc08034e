/*
 * Turns a batch of events into one JSON request, posts it with the current token and settles the
 * batch when the reply comes. sendEvent saves the upload's number, reports the start and keeps
 * only the ids for the callback. _onRequestCompleted then has the logger delete those events or
 * save its events to file, reports the result and ends the flush. initInSingleThread must set
 * projectId and requestIdx before the first upload.
 */
#include "gorvan_sdk/GorVanClass/Analytics/Log/KivLogRequestHandle.h"

#include "engine/net/HttpClient.h"
#include "gorvan_sdk/GorVanClass/Analytics/KivGoogleAnalytics.h"
#include "gorvan_sdk/GorVanClass/Analytics/Log/JsonWriter.h"
#include "gorvan_sdk/GorVanClass/Analytics/Log/KivEventLogger.h"
#include "gorvan_sdk/GorVanClass/Analytics/Log/KivEventStorage.h"
#include "gorvan_sdk/GorVanClass/Analytics/Log/KivLogTokenHandle.h"
#include "gorvan_sdk/GorVanClass/Base/Numbers.h"
#include "gorvan_sdk/GorVanClass/Config/Deployment.h"
#include "gorvan_sdk/GorVanClass/Config/GorvanAppConfig.h"
#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"
#include "runtimes/store/MMKV.h"

using namespace engine;
using kivAnalytics::KivGoogleAnalytics;

namespace kivlog {
namespace {

constexpr const char* kCounterKey = "kiv_google_send_count";
constexpr int kAccepted = 200;
constexpr int kRejected = 400; ///< Sending the same again would not help.
constexpr int kUnauthorized = 401;

auto& projectId = *new std::string; // Never destroyed: a worker may still upload while the process ends.
// Counts uploads across runs. A result is reported with the number current at that moment, so it
// matches its start only if no other upload began in between.
int requestIdx = 0;

void report(const std::string& event, KivGoogleAnalytics::TextProperties properties) {
    properties["idx"] = std::to_string(requestIdx);
    KivGoogleAnalytics::getInstance()->_onKivANACustomEvent(event, properties);
}

void writeResource(JsonWriter& json) {
    json.StartObject();
    json.member("type", "generic_node");
    json.Key("labels");
    json.StartObject();
    json.member("project_id", projectId);
    json.EndObject();
    json.EndObject();
}

// The whole record becomes jsonPayload, and the two members are written again beside it, where the
// service looks for them. A stored record that could not be read is "null", and HasMember may be
// asked only of an object.
void writeEntry(JsonWriter& json, const KivLogEvent& event) {
    rapidjson::Document payload;
    payload.Parse(event.json().c_str());
    json.StartObject();
    json.Key("jsonPayload");
    payload.Accept(json);
    for (const char* name : {"timestamp", "insertId"}) {
        if (payload.IsObject() && payload.HasMember(name)) {
            json.Key(name);
            payload[name].Accept(json);
        }
    }
    json.EndObject();
}

std::string _makeEventListToSendData(const EventList& batch) {
    JsonWriter json;
    json.StartObject();
    json.Key("resource");
    writeResource(json);
    json.Key("entries");
    json.StartArray();
    for (const auto& event : batch)
        writeEntry(json, *event);
    json.EndArray();
    json.member("logName", "projects/" + projectId + "/logs/events");
    json.EndObject();
    return json.text();
}

void _onRequestCompleted(int status, const EventIds& ids) {
    auto* logger = KivEventLogger::getInstance();
    if (status == kUnauthorized)
        KivLogTokenHandle::updateToken();
    // With 200 or 400 the events are done with. Any other status, such as 401 or 503, leads to
    // saveEventsToFile instead of deletion.
    if (status == kAccepted || status == kRejected)
        logger->deleteEvents(ids);
    else
        logger->saveEventsToFile();
    // Reported before endFlush, so that requestIdx still has this upload's number if ending the
    // flush lets another begin.
    report(status == kAccepted ? "KGL_SendToServer_Succeed" : "KGL_SendToServer_Failed",
           {{"code", std::to_string(status)}, {"size", std::to_string(ids.size())}});
    logger->endFlush();
}

} // namespace

void KivLogRequestHandle::initInSingleThread() {
    projectId = GorvanAppConfig::getInstance()->getLoggingProjectId();
    QZASSERT(!projectId.empty(), "projectId不可以为空! 请检查app.txt");
    QZASSERT(projectId.find('#') == projectId.npos, "projectId有误,注释和代码不可以写在同一行");
    requestIdx = KivEventStorage::store().getInt32(kCounterKey);
}

void KivLogRequestHandle::sendEvent(const EventList& batch) {
    KivEventStorage::store().set(kCounterKey, gorvan::increase(requestIdx));
    report("KGL_SendToServer_Start", {{"size", std::to_string(batch.size() + 1)}});

    // The callback may run after this function has returned, so it holds its own copy of the ids;
    // batch is only borrowed.
    EventIds ids;
    for (const auto& event : batch)
        ids.insert(event->id());
    HttpClient::getInstance()->send({
        .method = HttpRequest::Method::Post,
        .url = gorvan::Deployment::getInstance()->eventLogHost + "/v2/entries:write",
        .headers = {"Authorization: Bearer " + KivLogTokenHandle::getToken(), "Content-Type: application/json"},
        .body = _makeEventListToSendData(batch),
        .callback = [ids](const HttpResponse& response) { _onRequestCompleted(response.status, ids); },
    });
}

} // namespace kivlog
