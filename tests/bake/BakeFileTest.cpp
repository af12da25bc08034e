/*
 * Takes baked animation files through writing, loading and refusal. A file holds records, an index
 * from names to byte ranges and an eight-byte trailer that locates the index; the tests build such
 * files, spoil them and ask the shared KivSpineBakeManage for animations by name. A record that
 * cannot be used gives null and a log line with the file's name, or gives way to the packaged one
 * when it came from a patch.
 */
#include "bake/file/KivSpineBakeManage.h"
#include "engine/base/Codecs.h"
#include "engine/base/EngineConfig.h"
#include "engine/files/FileUtils.h"
#include "tests/support/bake/BakeFiles.h"
#include "tests/support/engine/Damage.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/engine/Stage.h"
#include "tests/support/java/JavaSide.h"
#include "tests/support/nimbrel/Gallery.h"

#include <gmock/gmock.h>

#include <cstring>

using namespace engine;
using namespace support;
using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

/// Not from our writer: "idle" with a moving quad and a triangle, two draw orders, a point and two events.
std::string foreignFile() {
    return std::string(asText(base64Decode(
        "EgRpZGxlGhwKAXASFwoACgUNAACAQAoFDQAAAEEKBQ0AAEBBIusBCAAS5gEKAWESlgEKMAoKDQAAIMEVAAAgwQoKDQAAIEEVAAAgwQoKDQAA"
        "IEEVAAAgQQoKDQAAIMEVAAAgQQowCgoNAAAgQRUAACDBCgoNAADwQRUAACDBCgoNAADwQRUAACBBCgoNAAAgQRUAACBBCjAKCg0AAPBBFQAA"
        "IMEKCg0AAEhCFQAAIMEKCg0AAEhCFQAAIEEKCg0AAPBBFQAAIEEaBQgBEIMGIgkI/wEQ/wEY/wEqAv8BMh4KHAoFFQAAgD8KCg0AAIA/FQAA"
        "gD8KBQ0AAIA/CgA6CgoICgYAAQICAwBCBgCAAQCAASJTCAESTwoBYhISChAKAAoFDQAAoEAKBRUAAKBAGgUIARCDBiIGCAoQFBgeKgKAATIS"
        "ChAKAAoFDQAAgD8KBRUAAIA/OgcKBQoDAAECQgQAAAAAcAEqDAoECgIAAQoECgIBADICCAEyBAgCEAE4BIABHpIBCggDEgJlMRICZTIKCwoE"
        "aWRsZRIDEJEDkQEAAA0AAAA=")));
}

std::pair<int32_t, int32_t> trailerOf(const std::string& file) {
    // The last eight bytes are the index's offset and then its length, in the machine's byte
    // order. The file must have at least these eight bytes.
    int32_t numbers[2];
    std::memcpy(numbers, file.data() + file.size() - sizeof numbers, sizeof numbers);
    return {numbers[0], numbers[1]};
}

struct BakeFile : testing::Test, JavaSide, BakeFiles {
    KivAnimationBakeModel* load(const std::string& bake, const std::string& animation, bool onDemand = false) {
        // Tests write new content under a name that is already loaded, so the manager has to let
        // go of the earlier models before it reads again. The result is a plain pointer; a caller
        // that needs it for longer keeps it in a RefPtr.
        manager->releaseAimationFile(bake);
        manager->loadAnimationFile(bake, "", onDemand);
        return manager->getAnimateByName(bake, animation);
    }

    /// What the schema's own compiler makes of the bytes.
    std::string decoded(const std::string& message, const std::string& bytes) {
        FileUtils* files = FileUtils::getInstance();
        // The bytes go through a file because the shell runs the decoder with input and output
        // redirected. Its text lands beside the input, as "message.txt".
        addFile("message", bytes);
        const std::string path = files->fullPath("message");
        const std::string command =
            DECODER " --decode=KivSpineBakeProto." + message + " <" + path + " >" + path + ".txt";
        EXPECT_EQ(std::system(command.c_str()), 0) << command;
        return files->readText(path + ".txt");
    }

    KivSpineBakeManage* manager = KivSpineBakeManage::getInstance();
    LogCapture log;
};

TEST_F(BakeFile, AForeignFileReadsAndComesBackFromOurWriterWithTheSameValues) {
    addFile("foreign.rb", foreignFile());
    const RefPtr<KivAnimationBakeModel> model = load("foreign", "idle");
    ASSERT_TRUE(model);
    EXPECT_EQ(manager->getAnimateByName("foreign", "idle"), model);
    const AnimationChannels& idle = model->getChannels();
    EXPECT_EQ(std::pair(idle.totalBakeFrame, idle.currentFrameRate), std::pair(4, 30));
    EXPECT_THAT(idle.drawOrderArr, ElementsAre(DrawOrder{0, 1}, DrawOrder{1, 0}));
    EXPECT_THAT(idle.eventArr, ElementsAre(EventMD{3, {"e1", "e2"}}));
    EXPECT_EQ(model->getABakeModePoint("p", 2), Vec2(8, 0));
    EXPECT_EQ(model->findSlotFromKey(0)->getChannels().posArray.at(2).at(1), (BAKE_POS_INT{50, -10}));

    const auto recordOf = [&](const std::string& file) {
        // Everything before the index is taken as one record, which holds only for a file with a
        // single animation.
        return decoded("KivAnimationBakeModel", file.substr(0, trailerOf(file).first));
    };
    // Our writer emits the four corner messages even when they are empty, while the foreign record
    // has none, so they are cut out before the texts are compared. If a corner were not found,
    // erase() would throw.
    std::string ours = recordOf(addBake("again", {idle}));
    for (const std::string corner : {"leftbottompos", "righttoppos", "leftbottomsubsizepos", "righttopsubsizepos"})
        ours.erase(ours.find(corner), (corner + " {\n}\n").size());
    EXPECT_EQ(ours, recordOf(foreignFile()));
}

TEST_F(BakeFile, WhatTheBuilderMadeDecodesWithTheSchemasCompiler) {
    addGallery(*this);
    const std::string file = FileUtils::getInstance()->readText("robot.rb");
    const auto [indexOffset, indexLength] = trailerOf(file);
    // Index and trailer must reach exactly to the end of the file, as the pieces decoded below are
    // cut by these numbers.
    ASSERT_EQ(size_t(indexOffset + indexLength + 8), file.size());
    const BakeRange wave = spine::KivBakeSpineIO::findIndex(toBytes(file))->at("wave");
    EXPECT_THAT(decoded("BakeDataIndex", file.substr(indexOffset, indexLength)),
                AllOf(HasSubstr("key: \"doze\""), HasSubstr("offset: " + std::to_string(wave.offset))));
    EXPECT_THAT(decoded("KivAnimationBakeModel", file.substr(wave.offset, wave.length)),
                AllOf(HasSubstr("animateName: \"wave\""), HasSubstr("texFileNameArr: \"robot.png\""),
                      HasSubstr("frame: 6\n  eventName: \"hello\""), HasSubstr("currentFrameRate: 15")));
}

TEST_F(BakeFile, OnDemandOnlyTheIndexAndTheRecordsAskedForAreFetched) {
    addBake("cat", {slidingTriangles("sit", 3), slidingTriangles("run", 5)});
    ASSERT_TRUE(load("cat", "run", true));
    EXPECT_EQ(calls("loadData").size(), 1u) << "the whole file is kept as well";

    forgetCalls();
    EngineConfig::setCharacterRbCache(false);
    EXPECT_EQ(load("cat", "run", true)->getTotalBakeFrame(), 5);
    EXPECT_EQ(manager->getAnimateByName("cat", "fly"), nullptr);
    // One fetch is for the index and one for the "run" record. "fly" is not in the index, so no
    // fetch is spent on it.
    EXPECT_EQ(calls("loadData").size(), 2u);

    // A fetch that brings nothing gives null and names the file once in the log.
    answer("loadData", {});
    EXPECT_EQ(manager->getAnimateByName("cat", "sit"), nullptr);
    EXPECT_EQ(log.countOf("cat.rb"), 1);
    restart();
    EXPECT_TRUE(manager->getAnimateByName("cat", "sit"));
}

TEST_F(BakeFile, WhatAPatchSpoilsComesFromThePackagedFile) {
    addBake("cat", {slidingTriangles("sit", 3), slidingTriangles("run", 5)});
    AnimationChannels faulty = slidingTriangles("sit", 4);
    // NaN makes this "sit" unusable but leaves the patch's index and its "run" intact. The frame
    // counts tell the sources apart: 4 and 9 belong to the patch, 3 and 5 to the package.
    faulty.lastDrawOverTime = NAN;
    const std::string patched = addBake("new", {faulty, slidingTriangles("run", 9)});
    const AssetFolder patch;
    for (const bool onDemand : {false, true}) {
        patch.write("cat.rb", patched);
        EXPECT_EQ(load("cat", "run", onDemand)->getTotalBakeFrame(), 9);
        ASSERT_TRUE(manager->getAnimateByName("cat", "sit"));
        EXPECT_EQ(manager->getAnimateByName("cat", "sit")->getTotalBakeFrame(), 3);
        // The cut takes the trailer away, so the records can no longer be located and "run" comes
        // from the package, with 5 frames.
        patch.write("cat.rb", patched.substr(0, 99));
        ASSERT_TRUE(load("cat", "run", onDemand));
        EXPECT_EQ(load("cat", "run", onDemand)->getTotalBakeFrame(), 5);
    }
}

TEST_F(BakeFile, ALoadOnTheWorkerArrivesLaterOrDiesWithTheManager) {
    addBake("cat", {slidingTriangles("sit", 3)});
    manager->loadAnimationFileAsync("cat", "", false);
    EXPECT_EQ(manager->getAnimateByName("cat", "sit"), nullptr);
    EXPECT_TRUE(runUntil([&] { return manager->getAnimateByName("cat", "sit"); }));

    manager->releaseAimationFile("cat");
    manager->loadAnimationFileAsync("cat", "", false);
    // The manager goes while the load is still pending, and its result must not turn up in the
    // next instance. The fixture's `manager` pointer is dead from here on, hence the new
    // getInstance() below.
    KivSpineBakeManage::destoryInstance();
    tick(3);
    EXPECT_EQ(KivSpineBakeManage::getInstance()->getAnimateByName("cat", "sit"), nullptr);
}

TEST_F(BakeFile, ARecordThatPlaybackWouldOverrunIsRefusedByName) {
    using Animation = AnimationChannels;
    // Turns a change to one slot's channels into a change to the animation. It works on a copy of
    // the channels, so the slot is built anew and put back.
    const auto inSlot = [](void (*spoil)(SlotChannels&)) {
        return [spoil](Animation& animation) {
            SlotChannels slot = animation.slotArr.at(0).getChannels();
            spoil(slot);
            animation.slotArr.at(0) = KivSlotBakeModel(slot);
        };
    };
    const std::function<void(Animation&)> faults[] = {
        [](Animation& a) { a = slidingTriangles("sit", 0); },
        [](Animation& a) { a = slidingTriangles("sit", 3, {-1}); },
        [](Animation& a) { a = slidingTriangles("sit", 3, {2'000'000'000}); },
        [](Animation& a) {
            // A draw order lists slot keys, and no slot here has key 7.
            a.drawOrderArr = {{0, 7}};
        },
        [](Animation& a) { a.drawOrderArrIndex.clear(); },
        [](Animation& a) {
            // The second number is an index into drawOrderArr, so it may not be negative.
            a.drawOrderArrIndex.push_back({2, -1});
        },
        [](Animation& a) { a.boneAttachs["hand"].pop_back(); },
        [](Animation& a) { a.lastDrawOverTime = NAN; },
        inSlot([](SlotChannels& s) { s.frameChangeArr.pop_back(); }),
        inSlot([](SlotChannels& s) { s.frameChangeArr[0] |= SlotChannels::kAlpha; }),
        inSlot([](SlotChannels& s) { s.posArray.clear(); }),
        inSlot([](SlotChannels& s) { s.uvArray[0].pop_back(); }),
        inSlot([](SlotChannels& s) { s.indicesArray[0][1] = 3; }),
        inSlot([](SlotChannels& s) {
            // 400 values are more than the 256 flagged changes need, so it is the number of
            // changes that is refused, not a shortage of values.
            s.blendFuncArray.resize(400);
            std::fill_n(s.frameChangeArr.begin(), 256, SlotChannels::kBlend);
        }),
    };
    int refused = 0;
    for (const auto& spoil : faults) {
        // With 300 frames there are enough change masks for the 256 that the last entry
        // overwrites.
        Animation animation = slidingTriangles("sit", 300);
        spoil(animation);
        addBake("bad", {animation});
        EXPECT_EQ(load("bad", "sit"), nullptr) << refused;
        // The capture lasts for the whole test, so the count has to grow by exactly one with each
        // refusal.
        EXPECT_EQ(log.countOf("bad.rb"), ++refused);
    }
}

TEST_F(BakeFile, DamagedFilesPlayOrAreNamedInTheLog) {
    const std::string good[] = {foreignFile(),
                                addBake("good", {slidingTriangles("a", 3, {0, 2}), slidingTriangles("b", 2, {2, 0})})};
    Random random(4);
    int played = 0;
    const int runs = longRun(600, 6000);
    for (int run = 0; run < runs; ++run) {
        // The file alternates by two and the kind of damage by three, so both files meet both
        // kinds. The small step lies between -3 and 3, and a step of 0 leaves the file as it was.
        std::string file = good[run % 2];
        // Most damage breaks the framing; a small step in one byte often leaves a record that parses.
        if (run % 3 == 0)
            file = damaged(file, random);
        else
            file[random.below(file.size())] += random.below(7) - 3;
        addFile("bad.rb", file);
        manager->releaseAimationFile("bad");
        stage->removeAllChildren();

        // This capture starts empty in every run, while the fixture's would still count the lines
        // of earlier runs.
        const LogCapture lines;
        KivBakeNode* node = addNode("bad");
        node->setEventCallBack([](const std::string&) {});
        ASSERT_TRUE(!node->getAnimations().empty() || lines.countOf("bad.rb") > 0);
        for (const std::string& name : node->getAnimations()) {
            // Every fifth run plays without a loop. The four steps of 0.04 seconds below outlast a
            // fade of 0.1, so playback after the fade is reached too.
            node->playMixAnimation(name, run % 5, 0.1f);
            ASSERT_TRUE(node->animationIsInscreen() || lines.countOf("bad.rb") > 0);
            played += node->animationIsInscreen();
            for (int step = 0; step < 4; ++step) {
                node->update(0.04f);
                tick();
            }
        }
    }
    // Guards the test itself: in 600 runs more than 150 animations must appear, or the damage
    // would be too heavy to exercise playback.
    EXPECT_GT(played, runs / 4);
}

} // namespace
