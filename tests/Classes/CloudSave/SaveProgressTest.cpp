#include "Classes/CloudSave/SaveProgressModule.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "engine/scene/Director.h"
#include "engine/scene/Scene.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Sync/ProgressSyncManager.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "tests/support/Classes/MenuGame.h"

using namespace engine;
using namespace testing;
using namespace support;

namespace {

constexpr std::int64_t kSeventhOfMarch = 1'709'769'600'000;

struct SaveProgress : MenuGame {
    SaveProgress() { goToMapAt(120); }

    void conflictWith(const std::string& cloudLevel, std::int64_t savedAt = kSeventhOfMarch) {
        cloud.onProgressDataConflict({.onConflictDescription = cloudLevel, .onConflictLastModified = savedAt});
    }

    /// Whether the choice has opened in place of the next step.
    bool asks() {
        bool wentOn = false;
        cloud.checkConflict([&] { wentOn = true; });
        runFor(0.5);
        return !wentOn;
    }

    static void tapOn(const std::string& button) {
        tap(find(button));
        tick(5);
    }

    SaveProgressModule& cloud = *SaveProgressModule::getInstance();
};

} // namespace

TEST_F(SaveProgress, TheChoiceShowsTheNewestCloudSaveThatIsAheadAndOneAnswerSettlesIt) {
    for (const char* notAhead : {"120", "3", "level 500", ""})
        conflictWith(notAhead);
    EXPECT_FALSE(asks());
    conflictWith("200");
    EXPECT_TRUE(asks());
    conflictWith("121", kSeventhOfMarch - 1);
    EXPECT_TRUE(asks());
    EXPECT_EQ(textOf(find("SaveChoice"), "cloudLevel"), "122");
    EXPECT_EQ(textOf(find("SaveChoice"), "localLevel"), "121");
    EXPECT_EQ(textOf(find("SaveChoice"), "cloudDate"), "2024-3-6");

    MPlayerData::getInstance()->unLockLevel(130);
    tapOn("localCard");
    tapOn("btnKeep");
    EXPECT_FALSE(find("SaveChoice"));
    EXPECT_FALSE(asks());
    EXPECT_EQ(java.calls("forceSaveSnapshot").at(0).at(1), java::JavaValue("120"));
}

TEST_F(SaveProgress, ADownloadThatIsRefusedOrFailsLeadsBackToTheChoice) {
    conflictWith("121");
    EXPECT_TRUE(asks());
    java.answer("getAvailableMemory", 100);
    tapOn("btnKeep");
    EXPECT_FALSE(find("SaveDownload"));

    java.answer("getAvailableMemory", 1000);
    java.answer("loadDefaultSnapshot", {});
    tapOn("btnKeep");
    EXPECT_TRUE(find("SaveDownload"));
    skip(31);
    EXPECT_FALSE(find("SaveDownload") || find("SaveRestart"));

    // The panel may be gone with its scene when the answer comes.
    tapOn("btnKeep");
    EXPECT_THAT(java.calls("loadDefaultSnapshot"), SizeIs(2));
    Director::getInstance()->replaceScene(Scene::create());
    tick(2);
    GorvanPlatform::getInstance()->loadSnapshotCallback({.success = true});
    EXPECT_TRUE(waitFor("SaveRestart", 1));

    // So may the restart panel, and the player's last word holds.
    Director::getInstance()->replaceScene(Scene::create());
    tick(2);
    EXPECT_TRUE(asks());
    tapOn("localCard");
    tapOn("btnKeep");
    EXPECT_EQ(GorvanSDK::getWaitCommitMode(), GorvanSDK::SyncDownloadCommitType::None);
}

TEST_F(SaveProgress, ThePromptIsAnsweredOnceHoweverOftenItIsTapped) {
    for (const std::string first : {"btnClose", "btnsign"}) {
        int answers = 0;
        cloud.openLoginPanel([&](bool signedIn) { answers += !signedIn; });
        runFor(0.5);
        for (const std::string button : {first.c_str(), "btnsign", "btnClose", "btnsign"})
            tap(find("SaveSignIn")->findDescendant(button));
        runFor(0.5);
        EXPECT_EQ(answers, 1);
        EXPECT_FALSE(find("SaveSignIn"));
        EXPECT_EQ(cloud.isLoginGoogle(), first == "btnsign");
    }
    EXPECT_THAT(java.calls("tryGameServiceLogin"), SizeIs(1));
    EXPECT_EQ(java.calls("saveSnapshot").at(0).at(1), java::JavaValue("120"));
}
