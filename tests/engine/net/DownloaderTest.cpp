/*
 * Runs the downloader against a local server and checks what ends up on disk and in which order
 * the tasks end. The fixture's callbacks turn each ending into one string, the identifier for a
 * success or the error and status for a failure. Progress of the network and the callbacks happens
 * while a test waits in receiveUntil.
 */
#include "engine/net/Downloader.h"

#include "engine/files/FileUtils.h"
#include "tests/support/engine/LocalServer.h"

#include <gmock/gmock.h>

using namespace engine;
using testing::ElementsAre;

namespace {

struct Downloads : testing::Test {
    FileUtils* files = FileUtils::getInstance();
    const std::string folder = files->makeTemporaryFolder();
    const std::string contents = std::string(50'000, 'x');
    support::LocalServer<> server;
    std::string url;
    std::vector<std::string> ended;
    // One task at a time makes the endings follow the order of the starts, which the tests rely
    // on. The limit lies between the 50,000 bytes of "/file" and the 100,000 of "/large". As the
    // last member, the downloader is destroyed first, before the server and the list that its
    // callbacks use.
    std::unique_ptr<Downloader> downloader =
        std::make_unique<Downloader>(DownloadLimits{.tasksAtOnce = 1, .largestFile = 60'000});

    Downloads() {
        server.Get("/file", [this](const auto&, auto& response) { response.body = contents; });
        server.Get("/large", [this](const auto&, auto& response) { response.body = contents + contents; });
        server.Get("/moved", [](const auto&, auto& response) { response.set_redirect("/file"); });
        server.Get("/cut", [](const auto&, auto& response) {
            // Promises 100 bytes, sends 4 and breaks off.
            response.set_content_provider(100, "text/plain", [](auto, auto, httplib::DataSink& sink) {
                sink.write("half", 4);
                return false;
            });
        });
        url = "http://" + server.start();
        downloader->onSuccess = [this](const DownloadTask& task) { ended.push_back(task.identifier); };
        downloader->onError = [this](const DownloadTask&, Downloader::Error error, int status, const std::string&) {
            ended.push_back(std::to_string(static_cast<int>(error)) + ' ' + std::to_string(status));
        };
    }
};

} // namespace

TEST_F(Downloads, FilesArriveWholeWithProgress) {
    std::int64_t sum = 0;
    downloader->onProgress = [&](const DownloadTask&, auto bytes, auto received, auto expected) {
        sum += bytes;
        EXPECT_LE(received, expected);
    };
    // The folder "new" does not exist yet, so the download has to create it.
    downloader->start({url + "/file", folder + "/new/a", "first"});
    downloader->start({url + "/moved", folder + "/new/b", "second"});
    ASSERT_TRUE(support::receiveUntil([&] { return ended.size() == 2; }));
    EXPECT_THAT(ended, ElementsAre("first", "second"));
    // Two files of 50,000 bytes give 100,000: the redirect adds nothing to the progress.
    EXPECT_EQ(sum, 2 * std::ssize(contents));
    EXPECT_THAT(files->listFolder(folder + "/new"), ElementsAre(folder + "/new/a", folder + "/new/b"));
    EXPECT_TRUE(files->readText(folder + "/new/b") == contents);
}

TEST_F(Downloads, AFailureLeavesTheOldFileAndNothingElse) {
    const auto path = folder + "/a";
    files->writeFile(path, "old");
    downloader->start({url + "/missing", path});
    downloader->start({url + "/cut", path});
    downloader->start({url + "/large", path});
    downloader->start({"nonsense", path});
    downloader->start({url + "/file", path + "/below a file"});
    ASSERT_TRUE(support::receiveUntil([&] { return ended.size() == 5; }));
    // One entry for each start, in order: a refused status, a reply cut short, one over the size
    // limit, an unusable address, and a target whose parent is a file. Only the first has a status
    // to report, the others give -1.
    EXPECT_THAT(ended, ElementsAre("-3 404", "-3 -1", "-3 -1", "-1 -1", "-2 -1"));
    // The exact list also rules out leftovers of partial downloads.
    EXPECT_THAT(files->listFolder(folder), ElementsAre(path));
    EXPECT_EQ(files->readText(path), "old");
}

TEST_F(Downloads, ACallbackMayDestroyTheDownloader) {
    downloader->onSuccess = [this](const DownloadTask& task) {
        // Destroys the downloader while it is calling this function. The task must stay readable
        // for the next line, and the second download must not report any more.
        downloader.reset();
        ended.push_back(task.identifier);
    };
    downloader->start({url + "/file", folder + "/a", "first"});
    downloader->start({url + "/file", folder + "/b", "second"});
    ASSERT_TRUE(support::receiveUntil([&] { return !downloader; }));
    EXPECT_THAT(ended, ElementsAre("first"));
}
