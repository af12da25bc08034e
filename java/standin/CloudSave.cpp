/*
 * Simulates a game service's cloud saves with JSON files in a folder. The table's answers share
 * one Cloud, which reads or writes a snapshot and sends the outcome to the library later through a
 * native, failures included. Loading and saving need the signed-in flag, which is kept in the Java
 * side's own store and set by a login. A save is checked against the time of the stored snapshot,
 * so that newer progress is not overwritten unless the save is forced.
 */
#include "engine/base/Clock.h"
#include "engine/base/Codecs.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "java/standin/JavaClasses.h"
#include "java/standin/Natives.h"
#include "java/standin/Store.h"

using namespace engine;

namespace java::standin {
namespace {

struct Snapshot {
    std::string description;
    std::int64_t progress = 0;
    std::int64_t savedTime = 0; ///< Milliseconds since 1970.
    std::int64_t playedTime = 0;
    Bytes data;
};

/// The game service's saved games, kept on this machine: one file a snapshot.
class Cloud {
public:
    Cloud(std::string folder, std::shared_ptr<Store> own) : _folder(std::move(folder)), _own(std::move(own)) {}

    void signIn() {
        _own->set("signedIn", true);
        reportLogin();
    }

    void reportLogin() const { callNativeLater("nativeGameServiceLoginStatus", {isSignedIn(), ""}); }

    void load(const std::string& name) {
        // Loads and saves take turns, so a load does not read a file that a save is just writing,
        // and no other save can slip in between the check for a conflict and the write.
        const std::lock_guard lock(_mutex);
        const auto stored = isSignedIn() ? read(name) : std::nullopt;
        const char* message = stored ? "" : isSignedIn() ? "no snapshot" : "not signed in";
        // A failed load fills the remaining arguments from an empty Snapshot, so the native gets
        // the same number and kinds of arguments either way.
        const auto snapshot = stored.value_or(Snapshot());
        callNativeLater("nativeLoadSnapshotResult", {stored.has_value(), message, name, snapshot.description,
                                                     snapshot.progress, snapshot.savedTime, snapshot.data});
    }

    /// Name, description, progress, time of the last sync, played time, data.
    void save(const Arguments& arguments, bool force) {
        const std::lock_guard lock(_mutex);
        if (!isSignedIn())
            return reportSave("not signed in");
        const auto name = arguments[0].as<std::string>();
        const auto stored = read(name);
        // A stored time later than the caller's last sync means that someone else has saved since.
        // With 2000 stored, a last sync of 1500 is a conflict and one of 2000 is not. The file
        // stays as it is, and the stored snapshot goes along with the report so that the two can
        // be compared.
        if (stored && !force && stored->savedTime > arguments[3].as<std::int64_t>())
            return reportSave("conflict", 0, stored);

        // Later than the last one also when the clock was set back, or other devices would miss the conflict.
        const auto savedTime = std::max(Clock::wallMilliseconds(), stored ? stored->savedTime + 1 : 1);
        // The values follow the order of Snapshot's fields. With 1000 stored and the clock at 900,
        // the time written is 1001. The same time is reported, so a caller that hands it back as
        // its last sync passes the check above.
        if (write(name, {arguments[1].as<std::string>(), arguments[2].as<std::int64_t>(), savedTime,
                         arguments[4].as<std::int64_t>(), arguments[5].as<Bytes>()}))
            reportSave("", savedTime);
        else
            reportSave("cannot write the snapshot");
    }

private:
    // An empty failure text means success. Without a conflict the last fields come from an empty
    // Snapshot and mean nothing, as the flag before them is false.
    static void reportSave(const std::string& failure, std::int64_t savedTime = 0,
                           const std::optional<Snapshot>& conflict = {}) {
        const auto other = conflict.value_or(Snapshot());
        callNativeLater("nativeSaveSnapshotResult",
                        {failure.empty(), failure, savedTime, conflict.has_value(), other.data, other.description,
                         other.progress, other.savedTime, other.playedTime});
    }

    bool isSignedIn() const { return _own->number("signedIn"); }
    // The hash turns any name, even one with slashes, into a valid file name of fixed length. The
    // same name leads to the same file again.
    std::string pathOf(const std::string& name) const { return _folder + "/snapshot-" + md5Hex(name) + ".json"; }

    std::optional<Snapshot> read(const std::string& name) const {
        const auto json = Json::parse(FileUtils::getInstance()->readText(pathOf(name)));
        // Text that does not parse to an object counts as no snapshot: a load then says so, and a
        // save goes ahead without looking for a conflict.
        if (!json.isObject())
            return std::nullopt;
        return Snapshot{json["description"].asString(), json["progress"].asInt64(), json["savedTime"].asInt64(),
                        json["playedTime"].asInt64(), base64Decode(json["data"].asString())};
    }

    bool write(const std::string& name, const Snapshot& snapshot) const {
        // The keys must match those in read. The data is written as base64 because a JSON string
        // cannot carry arbitrary bytes.
        const Json json = Json::Object{{"description", snapshot.description},
                                       {"progress", snapshot.progress},
                                       {"savedTime", snapshot.savedTime},
                                       {"playedTime", snapshot.playedTime},
                                       {"data", base64Encode(asText(snapshot.data))}};
        log::info("The cloud gets a snapshot of %zu bytes", snapshot.data.size());
        return FileUtils::getInstance()->writeFile(pathOf(name), json.dump());
    }

    std::mutex _mutex;
    std::string _folder;
    std::shared_ptr<Store> _own;
};

} // namespace

void defineCloudSave(const Host& host, const std::shared_ptr<Store>& own) {
    // Three Strings and byte arrays aside, each J is a 64-bit long; the six parameters are the
    // indexes 0 to 5 that save reads.
    constexpr const char* kSaveSignature = "(Ljava/lang/String;Ljava/lang/String;JJJ[B)V";
    const std::string folder = host.cloudFolder.empty() ? host.dataFolder + "/system" : host.cloudFolder;
    FileUtils::getInstance()->createFolder(folder);
    // Each answer holds a share of the cloud, which lives on after this function for as long as
    // the table keeps one of them.
    const auto cloud = std::make_shared<Cloud>(folder, own);
    const auto load = [cloud](const Arguments& arguments) { cloud->load(arguments[0].as<std::string>()); };
    const std::vector<MethodTable::Row> rows = {
        {"loadDefaultSnapshot", "(Ljava/lang/String;)V", does(load)},
        {"saveSnapshot", kSaveSignature, does([cloud](const Arguments& arguments) { cloud->save(arguments, false); })},
        {"forceSaveSnapshot", kSaveSignature,
         does([cloud](const Arguments& arguments) { cloud->save(arguments, true); })},
        {"checkGameServiceLoginStatus", "()V", does([cloud](const Arguments&) { cloud->reportLogin(); })},
        {"tryGameServiceLogin", "()V", does([cloud](const Arguments&) { cloud->signIn(); })},
    };
    // Rows are entered one by one, so methods that the class already has under other names or
    // signatures remain.
    MethodTable::getInstance()->define(kPlatformClass, rows);
}

} // namespace java::standin
