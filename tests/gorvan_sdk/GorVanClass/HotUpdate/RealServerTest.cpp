#include "engine/base/Codecs.h"
#include "engine/base/Random.h"
#include "tests/gorvan_sdk/GorVanClass/HotUpdate/UpdatingApp.h"
#include "tests/support/engine/SelfSigned.h"

#include <arpa/inet.h>
#include <fmt/core.h>
#include <sys/prctl.h>
#include <sys/wait.h>

#include <thread>

using namespace engine;
using namespace QZHotUpdate;
using namespace support;

namespace {

// A format string: doubled braces come out as single ones, and the gaps take user, port, TLS
// options, reply and directives in that order. The log format is read back by the tests, so
// changing it changes what they look for.
constexpr char kConfiguration[] = R"(
daemon off;
{}
pid pid;
events {{}}
http {{
    client_body_temp_path temp; proxy_temp_path temp; fastcgi_temp_path temp; uwsgi_temp_path temp; scgi_temp_path temp;
    log_format ranges '$uri $status $http_range';
    access_log access.log ranges;
    server {{
        listen 127.0.0.1:{} {};
        root .;
        location /hot-update/ {{ return 200 '{}'; }}
        location /big {{ {} }}
    }}
}})";

/// An nginx that serves a folder of its own as whoever runs the test. It inherits its socket, so that the port is known
/// before it starts, needs no waiting for, and stays the same when it starts again.
class Nginx {
public:
    Nginx() {
        // The port is left at 0, so the kernel picks a free one, and `getsockname` then tells
        // which.
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        auto* generic = reinterpret_cast<sockaddr*>(&address);
        EXPECT_TRUE(bind(_socket, generic, size) == 0 && listen(_socket, 8) == 0 &&
                    getsockname(_socket, generic, &size) == 0);
        port = ntohs(address.sin_port);
    }

    ~Nginx() {
        stop();
        close(_socket);
    }

    // Reads `certificateFile` now, so a change to it takes effect with the next start.
    void start(const std::string& reply, const std::string& directives) {
        // Root's workers would run as nobody, who may not read the folder.
        const char* user = geteuid() == 0 ? "user root;" : "";
        const std::string tls = certificateFile.empty()
                                    ? ""
                                    : fmt::format("ssl; ssl_certificate {0}; ssl_certificate_key {0}", certificateFile);
        FileUtils::getInstance()->writeFile(folder + "nginx.conf",
                                            fmt::format(kConfiguration, user, port, tls, reply, directives));
        // nginx takes over listening sockets whose numbers it finds in this variable, instead of
        // opening its own.
        const std::string sockets = fmt::format("NGINX={};", _socket);
        const char* environment[] = {sockets.c_str(), nullptr};
        if ((_process = fork()) == 0) {
            // Takes nginx down with the test, should that die without calling `stop`.
            prctl(PR_SET_PDEATHSIG, SIGTERM);
            execle("/usr/sbin/nginx", "nginx", "-p", folder.c_str(), "-c", "nginx.conf", "-e", "stderr", nullptr,
                   environment);
            // Reached only if nginx could not be started. `_exit` keeps the child from running the
            // test program's own cleanup.
            _exit(1);
        }
    }

    /// Breaks off what it is sending.
    void stop() {
        // Clearing the number first makes a second call harmless, as when the destructor follows a
        // `stop`. The test on zero matters because `kill` with 0 would signal the whole process
        // group.
        if (const pid_t process = std::exchange(_process, 0); process > 0 && kill(process, SIGTERM) == 0)
            waitpid(process, nullptr, 0);
    }

    const std::string folder = FileUtils::getInstance()->makeTemporaryFolder() + '/';
    int port = 0;
    /// With one, it speaks https.
    std::string certificateFile;

private:
    // Opened without the close-on-exec flag, so the number stays valid in nginx.
    const int _socket = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0);
    pid_t _process = 0;
};

/// The instructions to make "big.bin" of the server's file "big".
std::string offer(const std::string& address, const std::string& contents) {
    return fmt::format(
        R"({{"patch":[{{"patch_name":"ui","to_version":1,"add":[{{"file_assetId":"f","config_path":"/big.bin"}}],)"
        R"("file_download_list":[{{"file_id":"f","url":"{}/big","md5":"{}"}}]}}]}})",
        address, md5Hex(contents));
}

} // namespace

TEST(HotUpdateFromNginx, ADownloadThatIsCutOffHalfwayResumesWithTheNextRun) {
    ASSERT_EQ(access("/usr/sbin/nginx", X_OK), 0) << "./check installs it";
    constexpr std::int64_t kSize = 2 << 20;
    auto* files = FileUtils::getInstance();
    Random random(1);
    std::string contents(kSize, 0);
    // Random bytes, so that a piece resumed at the wrong offset cannot match by chance.
    std::ranges::generate(contents, [&] { return static_cast<char>(random.next()); });

    Nginx nginx;
    const std::string host = fmt::format("127.0.0.1:{}", nginx.port);
    files->writeFile(nginx.folder + "big", contents);
    const std::string reply = offer("http://" + host, contents);
    // The first 1,048,576 of 2,097,152 bytes come at full speed and the rest at one byte per
    // second, which leaves the transfer hanging about halfway.
    nginx.start(reply, fmt::format("limit_rate_after {}; limit_rate 1;", kSize / 2));

    Phone phone;
    Phone::configure("hot_update", "host", host);
    phone.startSdk();
    const std::string partial = UpdatingApp::folder() + "ui___1/f";
    // A real peer keeps real time.
    const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(30);
    // Waits for two fifths, 838,860 bytes, which lies well below the point where the limit sets
    // in.
    while (files->fileSize(partial) < kSize * 2 / 5 && std::chrono::steady_clock::now() < deadline)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    nginx.stop();
    tick();
    const std::int64_t arrived = files->fileSize(partial);
    ASSERT_THAT(arrived, testing::AllOf(testing::Gt(kSize / 3), testing::Lt(kSize * 2 / 3)));
    EXPECT_FALSE(files->fileExists("big.bin"));

    // Same port as before but no limit. The long absence that follows is what makes the app run
    // its update again.
    nginx.start(reply, "");
    phone.leaveFor(1200);
    tick();
    EXPECT_TRUE(contentOf("big.bin") == contents);
    // `stop` waits for nginx to exit, so the log is complete when it is read.
    nginx.stop();
    // Status 206 and a range that begins at the bytes already on disk prove that the download was
    // continued, not started over.
    EXPECT_THAT(contentOf(nginx.folder + "access.log"), testing::HasSubstr(fmt::format("/big 206 bytes={}-", arrived)));
}

TEST(HotUpdateFromNginx, OverHttpsOnlyAHostWithATrustedCertificateOfItsOwnIsHeard) {
    const SelfSigned own("127.0.0.1");
    const SelfSigned others("elsewhere.invalid");
    Nginx nginx;
    const std::string host = fmt::format("https://127.0.0.1:{}", nginx.port);
    FileUtils::getInstance()->writeFile(nginx.folder + "big", "patched");
    Phone phone;
    Phone::configure("hot_update", "host", host);

    // Starts nginx with one certificate while the app trusts another, runs an update and returns
    // what arrived. A patch would stay in place for later calls, so the case that succeeds has to
    // come last.
    const auto patchFrom = [&](const SelfSigned& shown, const SelfSigned& trusted) {
        nginx.certificateFile = shown.write();
        nginx.start(offer(host, "patched"), "");
        trusted.trust();
        HotUpdateController::getInstance()->startHotUpdate();
        tick();
        skip(10);
        tick();
        nginx.stop();
        return contentOf("big.bin");
    };
    // The first host shows a certificate nobody vouches for. The second shows a trusted one that
    // was issued for another name.
    EXPECT_EQ(patchFrom(own, others), "");
    EXPECT_EQ(patchFrom(others, others), "");
    // The connection has to fail before any request is sent, not merely have its reply ignored.
    EXPECT_EQ(contentOf(nginx.folder + "access.log"), "");
    EXPECT_EQ(patchFrom(own, own), "patched");
}
