/*
 * Sets up the desktop run so that the game and its library meet an answering server, filled ads
 * and downloads to fetch. The constructor first brings up the network, then overrides the
 * library's settings with the server's, and after that replaces Java methods and publishes files.
 * Changed and generated files go into a temporary folder that is searched before the packaged
 * ones.
 */
#include "desktop/services/Services.h"

#include "desktop/server/Server.h"
#include "desktop/server/Updates.h"
#include "engine/base/Clock.h"
#include "engine/base/Codecs.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Settings.h"
#include "engine/render/Image.h"
#include "gorvan_sdk/GorVanClass/Config/GorvanAppConfig.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Tool/Archive.h"
#include "java/standin/AdNetwork.h"
#include "java/standin/JavaClasses.h"
#include "java/standin/Natives.h"
#include "java/standin/RemoteConfig.h"

#include <cstdio>

using namespace engine;

namespace desktop {
namespace {

/// A folder in front of the packaged files.
class OwnFiles {
public:
    // _folder is already set here, as members are initialised before the body. There is no
    // destructor, so the folder stays in the search path after the object is gone.
    OwnFiles() { files().addSearchPath(_folder, true); }

    std::string pathOf(const std::string& name) const { return _folder + name; }

    /// Puts a copy of a packaged JSON file there, with one member replaced.
    void change(const std::string& name, const std::string& member, const Json& value) const {
        // Read through the search path, so a second change to the same file builds on the first.
        Json::Object contents = Json::parse(files().readText(name)).asObject();
        contents[member] = value;
        files().writeFile(pathOf(name), Json(contents).dump());
    }

private:
    static FileUtils& files() { return *FileUtils::getInstance(); }

    std::string _folder = files().makeTemporaryFolder() + '/';
};

void useTheStandInServer() {
    auto* server = standin::Server::getInstance();
    for (const auto& [section, key, value] : server->settings())
        GorvanAppConfig::overrideSetting(section, key, value);
    server->setObserver([](const standin::Request& request) {
        std::printf("-> %s\n", request.description.c_str());
        for (const std::string& complaint : request.complaints)
            std::printf("W server: %s\n", complaint.c_str());
        // Shows the lines at once even when the output goes to a pipe or a file.
        std::fflush(stdout);
    });
}

void sendEveryReport(const OwnFiles& files) {
    // The member's value is a string that holds JSON, not an object.
    files.change("ad.json", "parameters", R"({"LSR":"1000","GTSR":"1000"})"); // Per mille of the users.
    GorvanAppConfig::overrideSetting("gs2s", "isRequestGoogleS2S", "true");
    GorvanAppConfig::overrideSetting("KivGoolgLog", "type", "logging_all");
    for (const char* key : {"adsource_idfa", "adsource_idfa_real"})
        Settings::getInstance()->setString(key, "5a3b1e00-0000-4000-8000-000000000000");
}

/// The library uploads its install sources only when the Java side asks, and only once that knows the server's date.
void askForInstallSources() {
    auto* java = java::MethodTable::getInstance();
    java->replace("sendUserRetain", java::standin::answersWith("nativeSendLog"));
    java->replace("requestServerDate", java::standin::does([](const java::Arguments&) {
                      // Stored before the call, as the upload needs the date; it is taken from
                      // Clock and not from a server.
                      GorvanPlatform::setLongForKey("ReturnServerLoginDate2", Clock::now());
                      java::callNativeLater("nativeSendLog");
                  }));
}

std::string stripedPicture(const std::string& path, int width, int height) {
    constexpr int kStripe = 32;
    Image picture(width, height);
    // Diagonal stripes: x + y from 0 to 31 gives an even quotient and the lighter colour, 32 to 63
    // the darker one, 64 to 95 the lighter again.
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            picture.at(x, y) = (x + y) / kStripe % 2 ? Color4B{62, 72, 94, 255} : Color4B{78, 92, 120, 255};
    picture.savePng(path);
    return path;
}

void fillEveryAd(const OwnFiles& files) {
    auto* network = java::AdNetwork::getInstance();
    network->setDefault({.fills = true, .price = 6, .delay = 0.3f, .encryptedCpm = "sample"});
    network->setAsksForConsent(true);

    // The ads that the game draws in boxes of its own.
    const Json content = Json::Object{{"title", "SAMPLE AD"},
                                      {"body", "An ad network would fill this box."},
                                      {"action", "Sample"},
                                      {"iconFile", stripedPicture(files.pathOf("sample_icon.png"), 128, 128)},
                                      {"coverFile", stripedPicture(files.pathOf("sample_cover.png"), 600, 314)}};
    auto* java = java::MethodTable::getInstance();
    java->replace("getFacebookGameAdContent", java::always(content.dump()));
    for (const char* question : {"IsHaveFaceBookAd", "isFacebookNativeAdLoaded", "isFacebookNativeRandomAd"})
        java->replace(question, java::always(true));
}

/// The packaged floor models once more, as a newer version to download.
void offerPricingFiles() {
    const auto* files = FileUtils::getInstance();
    std::map<std::string, std::string> entries;
    for (const char* name : {"config_rc.json", "xgb_banner_admob.txt", "xgb_inter_admob.txt", "xgb_inter_unity.txt",
                             "xgb_inter_ironsource.txt"})
        entries[name] = files->readText(std::string("dynamic_ad/") + name);
    // If packing yields nothing, an empty file is offered, where publishPatch would throw.
    const std::string archive = gorvan::archive::pack(entries).value_or("");
    const std::string url = standin::Server::getInstance()->offerFile("rc_config.zip", archive);
    const Json model = Json::Object{{"url", url}, {"md5", md5Hex(archive)}, {"ver", 1}};
    const Json useModel = Json::Object{{"strategy", "rc"}};
    // The numbers are the game's two user groups.
    const Json pricing = Json::Object{{"RCFiles", model}, {"1", useModel}, {"2", useModel}};
    java::setRemoteValue("DyPricingConfig", pricing.dump());
}

/// One that can be seen: the title's logo in other colours.
void offerAPatch(const OwnFiles& files) {
    const std::string name = "start_logo.png";
    // The prefix keeps the copy from hiding the packaged logo, as this folder is searched first;
    // the new colours are then seen only through the patch.
    const std::string scratch = files.pathOf("patched_" + name);
    Image logo;
    logo.initWithFile(name);
    // A pixel of 200, 40, 10 becomes 40, 200, 10.
    for (Color4B& pixel : logo.pixels())
        std::swap(pixel.r, pixel.g);
    logo.savePng(scratch);
    standin::Updates::getInstance()->publishPatch("sample", 1, {{name, FileUtils::getInstance()->readText(scratch)}});
}

} // namespace

Services::Services(Network network) {
    // Has to come first: the files offered below need a socket that is already made, and the
    // settings are read from the server after it.
    if (network == Network::Loopback)
        _socket.emplace();
    else
        standin::Server::getInstance()->takeOverNetwork();
    useTheStandInServer();

    const OwnFiles files;
    sendEveryReport(files);
    askForInstallSources();
    fillEveryAd(files);
    offerPricingFiles();
    offerAPatch(files);
}

void Services::onReturnToGame() {
    // Once the flag is set, later returns do nothing; exchange reads and sets it in one step.
    if (!std::exchange(_hasReturned, true))
        java::callNativeLater("nativeOnLoadingBackAds");
}

} // namespace desktop
