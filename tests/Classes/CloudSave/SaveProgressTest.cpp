/*
 * Checks what happens when the save in the cloud and the one on the device differ: when the player
 * is asked, what each answer leads to and when progress is uploaded. `SaveProgress` starts at
 * level 120 and reports conflicts to `cloud`, or answers uploads and downloads through
 * `GorvanPlatform`. `asks` then tells whether the choice opens, and the recorded Java calls show
 * what was sent. A Java method set to answer `{}` stays pending until the test calls back, and
 * ticks must pass before the effect can be checked.
 */
#include "Classes/CloudSave/SaveProgressModule.h"
#include "Classes/CloudSave/SaveProgressUI.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/GameApplication.h"
#include "Classes/Scene/MMainUsedScene.h"
#include "engine/scene/Director.h"
#include "engine/scene/Scene.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Space/DataSave.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Sync/ProgressSyncManager.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Sync/SyncHistory.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "tests/support/Classes/MenuGame.h"

using namespace engine;
using namespace testing;
using namespace support;

namespace {

// Milliseconds since 1970, at midnight UTC. One less falls on 6 March, which the test of the shown
// date uses.
constexpr std::int64_t kSeventhOfMarch = 1'709'769'600'000;

struct SaveProgress : MenuGame {
    SaveProgress() { goToMapAt(120); }

    static GorvanSDK::SaveSnapshotResult conflict(const std::string& cloudLevel,
                                                  std::int64_t savedAt = kSeventhOfMarch) {
        // The description carries the level of the cloud save as text.
        return {.onConflict = true, .onConflictDescription = cloudLevel, .onConflictLastModified = savedAt};
    }

    void conflictWith(const std::string& cloudLevel, std::int64_t savedAt = kSeventhOfMarch) {
        cloud.onProgressDataConflict(conflict(cloudLevel, savedAt));
    }

    /// The test answers it.
    void uploadUnanswered() {
        java.answer("saveSnapshot", {});
        // The upload must really start, or the answers that the tests give later would belong to
        // nothing.
        EXPECT_TRUE(GorvanSDK::ProgressSyncManager::getInstance()->startSyncUploading(false, "120", 0));
        tick();
    }

    /// Whether the choice has opened in place of the next step.
    bool asks() {
        bool wentOn = false;
        // Besides telling, this opens the panel, so after `true` its buttons can be tapped. The
        // callback runs when there is nothing to ask, possibly some frames later, hence the wait
        // before the result is read.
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
    // Neither the same level nor a text that is no number may lead to a question.
    for (const char* notAhead : {"120", "level 500", ""})
        conflictWith(notAhead);
    EXPECT_FALSE(asks());
    EXPECT_THAT(java.calls("forceSaveSnapshot"), IsEmpty());
    conflictWith("200");
    // The conflict reported last counts, although 200 is further and this save is a millisecond
    // older. Levels are shown one higher: 121 appears as "122" and the local 120 as "121".
    conflictWith("121", kSeventhOfMarch - 1);
    EXPECT_TRUE(asks());
    EXPECT_EQ(textOf(find("SaveChoice"), "cloudLevel"), "122");
    EXPECT_EQ(textOf(find("SaveChoice"), "localLevel"), "121");
    EXPECT_EQ(textOf(find("SaveChoice"), "cloudDate"), "2024-3-6");

    MPlayerData::getInstance()->unLockLevel(130);
    tapOn("localCard");
    // Asking again must leave the tapped card alone. The cloud save is ahead here, so only the tap
    // makes `btnKeep` force the local one.
    EXPECT_TRUE(asks()) << "without taking back what was tapped";
    tapOn("btnKeep");
    EXPECT_FALSE(find("SaveChoice"));
    EXPECT_FALSE(asks());
    // The forced save goes out as level 120, although `unLockLevel(130)` ran while the panel was
    // open.
    EXPECT_EQ(java.calls("forceSaveSnapshot").at(0).at(1), java::JavaValue("120"));
}

TEST_F(SaveProgress, LostProgressIsAQuestionAtEveryLevelAndTheFurtherSaveIsMarked) {
    // Collects the number of nodes in the scene after each round. One distinct number means that
    // no round leaves a panel behind.
    std::set<int> nodesLeft;
    for (const char* cloudLevel : {"119", "120", "121"}) {
        // With the progress in doubt, even a cloud save that is behind or level has to raise the
        // question.
        GorvanSDK::SyncHistory::getInstance()->doubtProgress();
        conflictWith(cloudLevel);
        EXPECT_TRUE(asks()) << cloudLevel;
        // Compares texts, which works because all three levels have three digits. The cloud is
        // marked for "120" and "121", so it wins a tie.
        EXPECT_EQ(find("cloudChosen")->isVisible(), cloudLevel >= std::string("120")) << cloudLevel;
        EXPECT_NE(find("cloudChosen")->isVisible(), find("localChosen")->isVisible());
        EXPECT_THAT(java.calls("saveSnapshot"), IsEmpty());
        tapOn("localCard");
        tapOn("btnKeep");
        nodesLeft.insert(Director::getInstance()->getRunningScene()->getChildrenCount());
    }
    EXPECT_THAT(nodesLeft, SizeIs(1));
}

TEST_F(SaveProgress, SavesThatStandLevelByNowAreNoQuestion) {
    conflictWith("121");
    // The conflict was ahead when it was reported. The levels must therefore be compared when the
    // question is due, not when the conflict arrives.
    MPlayerData::getInstance()->unLockLevel(122);
    EXPECT_FALSE(asks());
}

TEST_F(SaveProgress, TheLocalSaveReplacesTheOneThatItIsAheadOfAndNoLaterOne) {
    java.answer("saveSnapshot", {});
    // Ends the pending upload with a conflict; the module may answer that with another upload
    // during the ticks.
    const auto refuse = [&](const char* cloudLevel, std::int64_t savedAt) {
        GorvanPlatform::getInstance()->saveSnapshotCallback(conflict(cloudLevel, savedAt));
        tick(5);
    };
    conflictWith("200");
    uploadUnanswered();
    // The local 120 is ahead of 119, so the upload is tried a second time. The same refusal again
    // brings no third, and the older conflict with level 200 is forgotten.
    refuse("119", kSeventhOfMarch);
    refuse("119", kSeventhOfMarch); // Which is no reason to try for ever.
    EXPECT_FALSE(asks());
    ASSERT_THAT(java.calls("saveSnapshot"), SizeIs(2));
    EXPECT_EQ(java.calls("saveSnapshot").back().at(1), java::JavaValue("120"));
    // The repeated upload names the time of the save it may replace, so one stored later is not
    // overwritten.
    EXPECT_EQ(java.calls("saveSnapshot").back().at(3), java::JavaValue(kSeventhOfMarch));

    uploadUnanswered();
    // This upload is the third call and its repetition after 118 the fourth. Level 130 is ahead of
    // the local save, so the player is asked instead of a fifth.
    refuse("118", kSeventhOfMarch + 1);
    refuse("130", kSeventhOfMarch + 2); // Another device was faster.
    EXPECT_THAT(java.calls("saveSnapshot"), SizeIs(4));
    EXPECT_TRUE(asks());
    EXPECT_THAT(java.calls("forceSaveSnapshot"), IsEmpty());
}

TEST_F(SaveProgress, AnUploadWhoseAnswerWasLostDoesNotEndTheCloudSave) {
    cloud.loginGoogle();
    tick(5);
    GorvanSDK::SyncHistory::getInstance()->meetAnyCloud(); // As at the next start.
    // Totals since the start of the test: the second round adds exactly one upload and is not
    // blocked by the first.
    for (const size_t uploads : {3, 4}) {
        skip(60);
        EXPECT_TRUE(GorvanSDK::ProgressSyncManager::getInstance()->startSyncUploading(false, "120", 0));
        tick(5);
        EXPECT_THAT(java.calls("saveSnapshot"), SizeIs(uploads));
    }
    EXPECT_THAT(java.calls("forceSaveSnapshot"), IsEmpty());
}

TEST_F(SaveProgress, AWinReachesTheCloudThoughThePlayerLeavesTheMapAtOnce) {
    cloud.loginGoogle();
    tick(5);
    // No stars means a defeat, so the one upload counted below is that of the login.
    returnFromLevel(120, 0);
    runFor(1);
    EXPECT_THAT(java.calls("saveSnapshot"), SizeIs(1)) << "the level was lost";
    returnFromLevel(120, 3);
    runFor(1);
    // The player leaves after a second; the upload with level 121 must have been sent all the
    // same.
    pressBack();
    tick(5);
    ASSERT_THAT(java.calls("saveSnapshot"), SizeIs(2));
    EXPECT_EQ(java.calls("saveSnapshot").back().at(1), java::JavaValue("121"));
}

TEST_F(SaveProgress, WhatIsWonAfterTheLastLevelReachesTheCloudToo) {
    cloud.loginGoogle();
    tick(5);
    java.forgetCalls();
    // Forgets the calls after each check, so every expectation sees just what happened since the
    // one before.
    const auto expectUploads = [&](const Matcher<const std::vector<java::Arguments>&>& uploads, const char* when) {
        tick(10);
        EXPECT_THAT(java.calls("saveSnapshot"), uploads) << when;
        java.forgetCalls();
    };
    const auto expectUpload = [&](const char* when) { expectUploads(Not(IsEmpty()), when); };
    const auto expectNone = [&](const char* when) { expectUploads(IsEmpty(), when); };
    // All levels are done, so the level number no longer grows and cannot be the sign that there
    // is something new to upload.
    MPlayerData::getInstance()->unLockLevel(kLevels + 1);
    cloud.checkLoginStatus();
    expectUpload("at the start after one that ended on the last win's dialog");
    cloud.checkLoginStatus();
    expectNone("the cloud has it all");

    // A replay of an early level: the stars change while the last level stays.
    returnFromLevel(7, 3);
    expectUpload("after more stars");
    returnFromLevel(7, 0);
    expectNone("after a defeat");
    GameModelController::getInstance()->setGameWin(true);
    goToTitle()->config();
    expectUpload("after a win without more stars, which may have brought items");

    java.answer("saveSnapshot", {});
    cloud.upload();
    expectUpload("which nobody answers");
    // Lets the unanswered upload lapse, so that the next check is free to send it again.
    skip(31);
    cloud.checkLoginStatus();
    expectUpload("at the next start");
    // The cloud holds the same level as the device. After this refusal an unchanged save must not
    // be offered again.
    GorvanPlatform::getInstance()->saveSnapshotCallback(
        conflict(std::to_string(MPlayerData::getInstance()->getLastLevel())));
    tick(5);
    cloud.checkLoginStatus();
    expectNone("the cloud has refused the same before");
}

TEST_F(SaveProgress, AChoiceDuringAnUploadIsDoneWhenThatEnds) {
    for (const std::string card : {"localCard", "cloudCard"}) {
        conflictWith("121");
        EXPECT_TRUE(asks());
        // Started while the panel is open, so the choice below meets a running upload and has to
        // wait for it.
        uploadUnanswered();
        tapOn(card);
        tapOn("btnKeep");
        EXPECT_THAT(java.calls("forceSaveSnapshot"), IsEmpty());
        EXPECT_THAT(java.calls("loadDefaultSnapshot"), IsEmpty());
        // The download panel opens at once for the cloud card, although the download itself has
        // not been asked for yet.
        EXPECT_EQ(find("SaveDownload") != nullptr, card == "cloudCard");

        // The end of the upload, even with a conflict, releases the choice that was waiting.
        GorvanPlatform::getInstance()->saveSnapshotCallback(conflict("121"));
        tick(5);
        EXPECT_THAT(java.calls(card == "cloudCard" ? "loadDefaultSnapshot" : "forceSaveSnapshot"), SizeIs(1));
        java.forgetCalls();
    }
}

TEST_F(SaveProgress, AnAnswerCountsForNoOtherSaveThanTheOneInQuestion) {
    for (const char* method : {"saveSnapshot", "forceSaveSnapshot", "loadDefaultSnapshot"})
        java.answer(method, {});
    const auto refuse = [&](const char* cloudLevel, std::int64_t savedAt) {
        GorvanPlatform::getInstance()->saveSnapshotCallback(conflict(cloudLevel, savedAt));
        tick(5);
    };
    // The account may have changed while the app was away, so an answer given afterwards must
    // first be checked against the cloud.
    const auto leaveAndReturn = [&] {
        app->applicationDidEnterBackground();
        app->applicationWillEnterForeground();
    };
    conflictWith("121");
    EXPECT_TRUE(asks());
    leaveAndReturn();
    tapOn("localCard");
    tapOn("btnKeep");
    // The player answered about level 121, but the cloud reports 150 with another time. That
    // answer may not overwrite it, and a new question follows.
    refuse("150", kSeventhOfMarch + 1);
    EXPECT_THAT(java.calls("forceSaveSnapshot"), IsEmpty()) << "another account has a save of its own";
    EXPECT_TRUE(asks());
    leaveAndReturn();
    tapOn("localCard");
    tapOn("btnKeep");
    // Now the refusal names the very save that was shown, so the local one may replace it, once.
    refuse("150", kSeventhOfMarch + 1);
    EXPECT_THAT(java.calls("forceSaveSnapshot"), SizeIs(1)) << "the account is still the same";
    refuse("150", kSeventhOfMarch + 1);

    EXPECT_TRUE(asks());
    // No card is tapped this time: the cloud save is ahead and marked already, so this starts a
    // download.
    tapOn("btnKeep");
    java.forgetCalls();
    // What arrives is not the save of level 150 that was chosen. It is dropped without a restart,
    // and an upload finds out what the cloud holds now.
    GorvanPlatform::getInstance()->loadSnapshotCallback({.success = true, .detail = "5"});
    tick(5);
    EXPECT_FALSE(find("SaveRestart") || find("SaveDownload") || find("SaveChoice"));
    EXPECT_THAT(java.calls("saveSnapshot"), SizeIs(1)) << "which brings the next question";
}

TEST_F(SaveProgress, AChoiceWhoseDownloadFailsSaysWhyAndCanBePutOff) {
    conflictWith("121");
    EXPECT_TRUE(asks());
    // Putting the choice off is offered only after a download has failed.
    EXPECT_FALSE(find("btnLater")->isVisible());
    java.answer("loadDefaultSnapshot", {});
    // Pairs each result with the sentence that explains it: a failed fetch, or a fetch whose data
    // cannot be unpacked.
    const std::pair<GorvanSDK::LoadSnapshotResult, std::string> failures[] = {
        {{.success = false}, "notFetched"},
        {{.success = true, .data = "damaged"}, "notUnpacked"},
        {{.success = true, .data = ""}, "notUnpacked"}};
    for (const auto& [result, reason] : failures) {
        // Tapped anew in each round, so the panel has to stay usable after a failure.
        tapOn("btnKeep");
        GorvanPlatform::getInstance()->loadSnapshotCallback(result);
        tick(5);
        // One sentence shows at a time; the reason takes the place of the warning about the other
        // save.
        for (const std::string sentence : {"otherSaveGoes", "notFetched", "notUnpacked"})
            EXPECT_EQ(find(sentence)->isVisible(), sentence == reason) << sentence;
    }
    tapOn("btnLater");
    EXPECT_FALSE(find("SaveChoice"));
    // The same conflict, reported again, must not bring back a choice that was put off.
    conflictWith("121");
    EXPECT_FALSE(asks());
    EXPECT_THAT(java.calls("forceSaveSnapshot"), IsEmpty());
}

TEST_F(SaveProgress, TheBackKeyPutsOffNoChoiceButOneWhoseDownloadHasFailed) {
    conflictWith("121");
    EXPECT_TRUE(asks());
    // With so little memory the download is refused, which gives the second round its failure
    // without an answer from the cloud.
    java.answer("getAvailableMemory", 100);
    for (const bool hasFailed : {false, true}) {
        pressBack();
        tick(5);
        EXPECT_EQ(!find("SaveChoice"), hasFailed);
        if (!hasFailed)
            tapOn("btnKeep");
    }
}

TEST_F(SaveProgress, ADownloadThatIsRefusedOrFailsLeadsBackToTheChoice) {
    uploadUnanswered();
    // Keeps the data of a real upload, so that the download further down delivers something that
    // can be unpacked.
    const std::string snapshot(asText(java.calls("saveSnapshot").at(0).back().as<Bytes>()));
    GorvanPlatform::getInstance()->saveSnapshotCallback(conflict("121"));
    tick(5);
    EXPECT_TRUE(asks());
    java.answer("getAvailableMemory", 100);
    tapOn("btnKeep");
    EXPECT_FALSE(find("SaveDownload"));

    java.answer("getAvailableMemory", 1000);
    java.answer("loadDefaultSnapshot", {});
    tapOn("btnKeep");
    EXPECT_TRUE(find("SaveDownload"));
    // Nobody answers, so the download has to give up by itself and take its panel away.
    skip(31);
    EXPECT_FALSE(find("SaveDownload") || find("SaveRestart"));

    // The panel may be gone with its scene when the answer comes.
    tapOn("btnKeep");
    // The try with too little memory never reached Java, so these are the two that followed.
    EXPECT_THAT(java.calls("loadDefaultSnapshot"), SizeIs(2));
    Director::getInstance()->replaceScene(Scene::create());
    tick(2);
    // The question still holds the game back, but no panel opens, since a second answer would
    // collide with the download that is running.
    EXPECT_TRUE(asks());
    EXPECT_FALSE(find("SaveChoice")) << "whose answer would meet the running download";
    GorvanPlatform::getInstance()->loadSnapshotCallback({.success = true, .data = snapshot});
    EXPECT_TRUE(waitFor("SaveRestart", 1));

    // So may the restart panel, and the player's last word holds.
    Director::getInstance()->replaceScene(Scene::create());
    tick(2);
    EXPECT_TRUE(asks());
    tapOn("localCard");
    tapOn("btnKeep");
    // The downloaded save was waiting for the restart; choosing the local one has to withdraw it.
    EXPECT_EQ(GorvanSDK::getWaitCommitMode(), GorvanSDK::SyncDownloadCommitType::None);
}

TEST_F(SaveProgress, ThePromptIsAnsweredOnceHoweverOftenItIsTapped) {
    // The round that closes the prompt comes first, because the login of the other would still
    // hold afterwards.
    for (const std::string first : {"btnClose", "btnsign"}) {
        int answers = 0;
        const WeakPtr<SaveProgressUI> prompt = SaveProgressUI::create();
        Director::getInstance()->getRunningScene()->addChild(prompt, 200001);
        // Counts the calls that report no sign-in; exactly one is expected in each round.
        prompt->show([&](bool signedIn) { answers += !signedIn; });
        runFor(0.5);
        // No frame is run between the taps here, so the later ones still find the prompt and must
        // have no effect.
        for (const std::string button : {first.c_str(), "btnsign", "btnClose", "btnsign"})
            tap(find("SaveSignIn")->findDescendant(button));
        runFor(0.5);
        EXPECT_EQ(answers, 1);
        EXPECT_FALSE(prompt);
        EXPECT_EQ(cloud.isLoginGoogle(), first == "btnsign");
    }
    EXPECT_THAT(java.calls("tryGameServiceLogin"), SizeIs(1));
    EXPECT_EQ(java.calls("saveSnapshot").at(0).at(1), java::JavaValue("120"));
}

TEST_F(SaveProgress, ThePromptInvitesNobodyWhoHasSignedIn) {
    // The round without a login has to come first, as the login lasts into the next one.
    for (const bool signedIn : {false, true}) {
        if (signedIn)
            cloud.loginGoogle();
        tick(5);
        screen::showSignIn();
        runFor(0.5);
        EXPECT_EQ(find("progressSafe")->isVisible(), signedIn);
        EXPECT_EQ(find("whySignIn")->isVisible(), !signedIn);
        EXPECT_EQ(find("btnsign")->isVisible(), !signedIn);
        tapOn("btnClose");
        runFor(0.5);
    }
}
