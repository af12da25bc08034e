/*
 * Plays a token server and a logging service that share one EventLog. The game proves itself with
 * a salted MD5 and gets a random token, encrypted with the public half of a key pair made at
 * start; it decrypts the token with the private half and sends it along with its log entries. The
 * salt and the path of the private key reach the game as settings, so addRoutes must publish those
 * of the same EventLog that its handlers hold.
 */
#include "desktop/server/Server.h"
#include "engine/base/Codecs.h"
#include "engine/files/FileUtils.h"

#include <openssl/pem.h>
#include <openssl/rand.h>
#include <openssl/rsa.h>

#include <set>
#include <stdexcept>

using namespace engine;

namespace standin {
namespace {

constexpr char kProject[] = "stand-in";
constexpr int kUnauthorized = 401;
constexpr int kForbidden = 403;
// Less than kLifeSeconds, so the game is told to renew its token 600 seconds before the stated
// life is over.
constexpr int kRefreshSeconds = 3000;
constexpr int kLifeSeconds = 3600;

/// Letters, digits, "+" and "/". Not from the game's chance: a secret must not follow from a seed.
std::string secretText(std::size_t length) {
    // Base64 makes 4 characters of 3 bytes, so there are enough to cut from: 3 bytes give 4
    // characters, of which 3 stay. The cut also takes off any "=" at the end.
    Bytes bytes(length);
    RAND_bytes(bytes.data(), static_cast<int>(bytes.size()));
    return base64Encode(asText(bytes)).substr(0, length);
}

/// Made afresh for each process, so that no private key lies in the repository.
class KeyPair {
public:
    // Copies share the one key, which is freed with the last of them.
    KeyPair() : _key(EVP_RSA_gen(kBits), EVP_PKEY_free) {
        if (!_key)
            throw std::runtime_error("the stand-in server cannot make a key pair");
    }

    /// As PKCS#1 in PEM, into a folder that goes with the process. Gives the path.
    std::string savePrivateKey() const {
        const std::string path = FileUtils::getInstance()->makeTemporaryFolder() + "/event_log.pem";
        // Freeing the BIO on return closes the file, so it is complete when the caller gets the
        // path. No cipher or passphrase is given, so whoever reads it needs none.
        const std::shared_ptr<BIO> file(BIO_new_file(path.c_str(), "w"), BIO_free);
        PEM_write_bio_PrivateKey_traditional(file.get(), _key.get(), nullptr, nullptr, 0, nullptr, nullptr);
        return path;
    }

    /// Base64 of as many blocks as it takes.
    std::string seal(const Bytes& plain) const {
        const std::shared_ptr<EVP_PKEY_CTX> context(EVP_PKEY_CTX_new(_key.get(), nullptr), EVP_PKEY_CTX_free);
        EVP_PKEY_encrypt_init(context.get());
        EVP_PKEY_CTX_set_rsa_padding(context.get(), RSA_PKCS1_PADDING);
        std::string cipher;
        for (std::size_t at = 0; at < plain.size(); at += kPlainBlock) {
            Bytes block(kBits / 8);
            // The call reads this as the room in the block and writes the length used, so it is
            // set anew for each piece.
            std::size_t length = block.size();
            EVP_PKEY_encrypt(context.get(), block.data(), &length, &plain[at],
                             std::min(kPlainBlock, plain.size() - at));
            cipher += asText(block);
        }
        return base64Encode(cipher);
    }

private:
    static constexpr std::size_t kBits = 1024;
    // 128 bytes less the 11 that the padding takes: 117.
    static constexpr std::size_t kPlainBlock = kBits / 8 - RSA_PKCS1_PADDING_SIZE;

    std::shared_ptr<EVP_PKEY> _key;
};

/// The token server and the logging service, which takes that one's tokens.
struct EventLog {
    Reply answerToken(Request& request);
    Reply answerEvents(Request& request) const;

    // answerToken uses exactly three characters, one before, one between and one after the user
    // and the time.
    const std::string salt = secretText(3);
    const KeyPair key;
    // Whole header values, "Bearer " included, so that answerEvents can look up what it receives
    // unchanged. Earlier tokens stay valid when a new one is given.
    std::set<std::string> authorizations;
};

Reply EventLog::answerToken(Request& request) {
    const std::string& time = request.json["timestamp"].asString();
    const std::string& user = request.json["user_id"].asString();
    if (request.header("Content-Type") != "text/plain")
        request.complain("it is not text/plain");
    // With the salt "aB3", user "u1" and time "100", the hashed text is "au1B1003". A wrong value
    // ends the request here, before a token is made or remembered.
    if (time.empty() || user.empty() ||
        request.json["validation"] != md5Hex(salt[0] + user + salt[1] + time + salt[2])) {
        request.complain("its validation is wrong");
        return {kForbidden};
    }
    const std::string token = secretText(200);
    authorizations.insert("Bearer " + token);
    // By the device's clock, which tests move.
    const std::int64_t now = std::atoll(time.c_str());
    // For a timestamp of 1000 the grant says 4000 as `timestamp_expire` and 3600 as `expires_in`.
    const Json grant = Json::Object{{"access_token", token},
                                    {"timestamp_get", now},
                                    {"expires_in", kLifeSeconds},
                                    {"timestamp_expire", now + kRefreshSeconds}};
    return Reply::text(key.seal(toBytes(grant.dump())));
}

void checkEntry(Request& request, const Json& entry) {
    request.require(entry, {"jsonPayload"});
    const Json& payload = entry["jsonPayload"];
    if (payload.isNull()) // What is left of a damaged record.
        return;
    request.require(payload, {"event_name", "kiv_idx"});
    // Numbers and flags must come as text too, not only the two members demanded above.
    for (const auto& [name, value] : payload.asObject())
        if (!value.isString())
            request.complain('"' + name + "\" is no text");
    // These two stand in the entry as well as in its payload and must agree.
    for (const std::string lifted : {"timestamp", "insertId"})
        if (entry[lifted] != payload[lifted])
            request.complain("an entry and its payload differ in \"" + lifted + '"');
}

Reply EventLog::answerEvents(Request& request) const {
    const Json resource = Json::Object{{"type", "generic_node"}, {"labels", Json::Object{{"project_id", kProject}}}};
    if (request.header("Content-Type") != "application/json")
        request.complain("it is not application/json");
    if (request.json["resource"] != resource ||
        request.json["logName"] != std::string("projects/") + kProject + "/logs/events")
        request.complain("it names another resource or log");
    if (request.json["entries"].asArray().empty())
        request.complain("it has no entries");
    for (const Json& entry : request.json["entries"].asArray())
        checkEntry(request, entry);
    // Looked up last, so a request with an unknown token still gets its contents checked before
    // the 401.
    return authorizations.contains(request.header("Authorization")) ? Reply::text("{}") : Reply{kUnauthorized};
}

std::string describeEvents(const Request& request) {
    // The map sorts by name, so the text doesn't depend on the order of entries: "start", "end",
    // "start" becomes "end, start x2".
    std::map<std::string, int> counts;
    for (const Json& entry : request.json["entries"].asArray())
        ++counts[entry["jsonPayload"]["event_name"].asString()];
    std::string text;
    for (const auto& [name, count] : counts)
        text += (text.empty() ? "" : ", ") + name + (count > 1 ? " x" + std::to_string(count) : "");
    return text;
}

void addRoutes(Server& server) {
    // Both handlers hold a copy of this pointer, which keeps the tokens alive between requests and
    // after this function returns.
    const auto log = std::make_shared<EventLog>();
    server.addSetting({"KivGoolgLog", "project_id", kProject});
    server.addSetting({"deployment", "event_log_salt", log->salt});
    server.addSetting({"deployment", "event_log_key_file", log->key.savePrivateKey()});
    server.addRoute({
        .name = "token",
        .method = Method::Post,
        .path = "/token",
        .form = Form::Json,
        .answer = [log](Request& request) { return log->answerToken(request); },
    });
    server.addRoute({
        .name = "events",
        .method = Method::Post,
        .path = "/v2/entries:write",
        .form = Form::Json,
        .answer = [log](Request& request) { return log->answerEvents(request); },
        .describe = describeEvents,
    });
}

// Hands addRoutes over during static initialization, the one link from this code to the server.
const Service service(addRoutes);

} // namespace
} // namespace standin
