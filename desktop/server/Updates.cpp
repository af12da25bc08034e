/*
 * Answers an app's hot-update request with the steps from what it reports having to what has been
 * published. The publish calls put their data into shared state under _mutex; a request goes
 * through answer, which checks its form, and then instructionsFor, which compares it with that
 * state under the same mutex. Nothing is kept about an app between requests. A complaint about the
 * form does not hold back the reply.
 */
#include "desktop/server/Updates.h"

#include "desktop/server/Server.h"
#include "engine/base/Codecs.h"
#include "gorvan_sdk/GorVanClass/Tool/Archive.h"

using namespace engine;

namespace standin {
namespace {

/// As from a real server, the reply comes after the app's start and not in the middle of it.
constexpr double kLatency = 0.1;

/// Serves the contents, and gives their entry for a list of downloads.
Json offer(const std::string& contents) {
    const std::string md5 = md5Hex(contents);
    const std::string url = Server::getInstance()->offerFile("patches/" + md5, contents);
    return Json::Object{{"file_id", md5}, {"md5", md5}, {"url", url}, {"expiretime", 0}};
}

/// Null when the list has no such id.
Json entryOf(const Json& list, const Json& id) {
    const auto found = std::ranges::find(list.asArray(), id, [](const Json& entry) { return entry["id"]; });
    return found == list.asArray().end() ? Json() : *found;
}

void check(Request& request) {
    using enum Json::Type;
    static constexpr std::pair<const char*, Json::Type> kMembers[] = {
        {"package_name", String},
        {"version", Number},
        {"current_level", Number},
        {"rollout_id", Number},
        {"crash_times", Number},
        {"client_group", String},
        {"applied_hotfix_patch_info", Array},
        {"applied_kv_update_info", Array},
    };
    for (const auto& [name, type] : kMembers) {
        if (request.json[name].type() != type)
            request.complain(std::string(name) + " is missing or of another type");
    }
    for (const Json& patch : request.json["applied_hotfix_patch_info"].asArray())
        request.require(patch, {"id", "ver"});
    for (const Json& set : request.json["applied_kv_update_info"].asArray())
        request.require(set, {"id"});
    if (request.path != "/hot-update/OnStart" && request.path != "/hot-update/Normal")
        request.complain("there is no timing " + request.path);
    if (request.header("Content-Type") != "application/json")
        request.complain("the body is not declared as JSON");
}

Reply answer(Request& request) {
    check(request);
    Reply reply = Reply::json(Updates::getInstance()->instructionsFor(request.json));
    reply.delay = kLatency;
    return reply;
}

std::string describe(const Request& request) {
    std::string patches;
    for (const Json& patch : request.json["applied_hotfix_patch_info"].asArray())
        patches += ", " + patch["id"].asString() + ' ' + patch["ver"].dump();
    return "anything newer than app " + request.json["version"].dump() + patches + '?';
}

void addRoutes(Server& server) {
    server.addRoute({
        .name = "hot update",
        .method = Method::Post,
        .path = "/hot-update/",
        .form = Form::Json,
        .answer = answer,
        .describe = describe,
    });
}

const Service service(addRoutes);

} // namespace

Updates* Updates::getInstance() {
    static auto* instance = new Updates;
    return instance;
}

void Updates::publishPatch(const std::string& name, int version, const Files& files, Packing packing) {
    Version published;
    Files zipEntries;
    for (const auto& [fileName, contents] : files) {
        // Equal contents under two names share one id, and so one download or one zip entry.
        const std::string id = published.idsByName[fileName] = md5Hex(contents);
        if (packing == Packing::Zipped)
            zipEntries[id] = contents;
        else
            published.downloadsById[id] = offer(contents);
    }
    // Entries are named by id, not by file name; the add list from stepFrom links the two again.
    if (packing == Packing::Zipped)
        published.zips.push_back(offer(gorvan::archive::pack(zipEntries).value()));

    // Taken only now, so that hashing and packing hold up no request. Both lines belong under one
    // lock, as stepFrom calls versions.at(current). Older versions stay for their file lists; new
    // contents need a new number, or apps already at it get no step.
    const std::lock_guard lock(_mutex);
    _patches[name].current = version;
    _patches[name].versions[version] = std::move(published);
}

void Updates::publishValues(const std::string& id, const std::vector<Value>& values) {
    Json::Array entries;
    for (const auto& [key, type, value] : values)
        entries.push_back(Json::Object{{"key", key}, {"type", type}, {"value", value}});
    const std::lock_guard lock(_mutex);
    // Sets are matched by id alone, so new values under an id that an app has taken do not reach
    // it.
    _valueSets.push_back(Json::Object{{"id", id}, {"key_value", entries}});
}

void Updates::askForUpgrade(const std::string& target, bool isForced) {
    const std::lock_guard lock(_mutex);
    _upgrade = Json::Object{
        {"is_force", isForced}, {"url", target}, {"title", "Update"}, {"msg", "There is a newer version."}};
}

Json Updates::instructionsFor(const Json& client) const {
    const std::lock_guard lock(_mutex);
    Json::Array patches;
    for (const auto& [name, patch] : _patches) {
        // Any difference counts, not only an older version: an app at 2 while 1 is current gets a
        // step back to 1. Withdrawing relies on this, as it publishes version 0 without files.
        if (const int applied = entryOf(client["applied_hotfix_patch_info"], name)["ver"].asInt();
            applied != patch.current)
            patches.push_back(patch.stepFrom(applied, name));
    }
    Json::Array sets;
    std::ranges::copy_if(_valueSets, std::back_inserter(sets), [&](const Json& set) {
        return entryOf(client["applied_kv_update_info"], set["id"]).isNull();
    });

    Json::Object reply{{"patch", patches}, {"key_value", sets}, {"ask_upgrade_config", _upgrade}};
    // With nothing to tell, all three members go and the reply is an empty object; _upgrade is
    // null until askForUpgrade.
    std::erase_if(reply, [](const auto& member) { return member.second.isNull() || member.second == Json::Array(); });
    return reply;
}

Json Updates::Patch::stepFrom(int version, const std::string& name) const {
    const Version& wanted = versions.at(current);
    // A copy, as the loop takes names out of it. From a version not published here it is empty, so
    // every file is added and none deleted.
    auto obsolete = versions.contains(version) ? versions.at(version).idsByName : Files();
    Json::Array added;
    std::set<std::string> neededIds;
    for (const auto& [fileName, id] : wanted.idsByName) {
        // extract removes the name even if its contents changed, so only names that the wanted
        // version lacks are left to delete. From {a: 1, b: 2, d: 4} to {a: 1, b: 3, c: 5}, a is
        // skipped, b and c are added and d is deleted.
        if (const auto old = obsolete.extract(fileName); old && old.mapped() == id)
            continue;
        added.push_back(Json::Object{{"file_assetId", id}, {"config_path", '/' + fileName}, {"md5", id}});
        neededIds.insert(id);
    }
    Json::Array deleted;
    for (const auto& [fileName, id] : obsolete)
        deleted.push_back(Json::Object{{"config_path", '/' + fileName}});
    Json::Array downloads;
    for (const auto& [id, download] : wanted.downloadsById) {
        if (neededIds.contains(id))
            downloads.push_back(download);
    }
    // Zips are not cut down to the needed ids; they go along whole, even for one changed file.
    return Json::Object{
        {"patch_name", name},
        {"from_version", version},
        {"to_version", current},
        {"add", added},
        {"delete", deleted},
        {"file_download_list", downloads},
        {"zip_download_list", wanted.zips},
    };
}

} // namespace standin
