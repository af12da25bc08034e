/*
 * Finds the text of a level in files of a hundred levels each and decodes it into cells, shooter
 * queue, target scores and steps. Requests go through getLevelMapStr, which has the right file
 * loaded and split; the parsers then read fixed positions of the text. The texts of one file are
 * held at a time, beside strings with one map digit a level. Those digits have to be loaded before
 * a file is chosen, since they tell whether the level set reaches the level. Parsing changes state
 * too: getBubbles restarts the queue that getNextShootBubbleId uses up.
 */
#include "Classes/Game/Model/MMapData.h"

#include "Classes/Game/Bubble/BoardChance.h"
#include "Classes/Game/Bubble/MBubLoader.h"
#include "Classes/Game/Bubble/MMap.h"
#include "Classes/Game/Home/MapLevelController.h"
#include "Classes/Game/Model/Base62Field.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Tool/CoreFunc.h"
#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/files/FileUtils.h"

#include <set>

using namespace engine;

namespace {

constexpr int kLevelsPerFile = 100;
constexpr const char* kMapKindsFile = "levelType.txt";
constexpr int kBoxMapKind = 3;

// A level's text is this header, the shooter queue ("3@1@@") and the cells.
constexpr Base62Field kTypeField{0, 1};
constexpr Base62Field kTwoStarField{1, 3};
constexpr Base62Field kThreeStarField{4, 3};
constexpr Base62Field kStepsField{7, 2};
// The sum of the four field widths, 1 + 3 + 3 + 2. A field that is added or widened moves this and
// every field behind it.
constexpr size_t kHeaderWidth = 9;
constexpr char kSeparator = '@';
constexpr std::string_view kQueueEnd = "@@";
constexpr size_t kNumberWidth = 2;
constexpr size_t kPairWidth = 2 * kNumberWidth;

// Counted from 0, so this is the fifth level. Its own steps field is never read.
constexpr int kLevelWithFixedSteps = 4;
constexpr int kFixedSteps = 30;

int levelSet() {
    return MapLevelController::getInstance()->getGameLevelType();
}

// Level 250 gives 250 / 100 + 1 = 3, so "level3.txt", where it stands at position 50.
std::string defaultFileOf(int level) {
    return format("level%d.txt", level / kLevelsPerFile + 1);
}

int numberAt(std::string_view text, size_t position) {
    return Base62Field{position, kNumberWidth}.read(text);
}

/// Editors end files with a line break, which is no part of the format.
std::string withoutLineBreaks(std::string text) {
    std::erase_if(text, [](char c) { return c == '\n' || c == '\r'; });
    return text;
}

/// Runs of two to eight '1' are written 'a' to 'g'.
std::string decodeMapKinds(const std::string& file) {
    // The letter 'a' gives 'a' - 'a' + 2 = 2 ones and 'g' gives 8. Each position in the result is
    // a level number, so a run of the wrong length would shift the kind of every level after it.
    std::string kinds;
    for (const char c : CoreFunc::expandZeros(withoutLineBreaks(file))) {
        if (c >= 'a' && c <= 'g')
            kinds.append(c - 'a' + 2, '1');
        else
            kinds += c;
    }
    return kinds;
}

// Entries may have any width, as the separator ends them and not a count of characters. "3@1"
// gives two entries, and empty ones are skipped.
std::vector<int> parseQueue(std::string_view text) {
    std::vector<int> queue;
    for (const std::string& entry : CoreFunc::split1(std::string(text), {kSeparator})) {
        if (!entry.empty())
            queue.push_back(Base62Field{0, entry.size()}.read(entry));
    }
    return queue;
}

std::string readMapKinds(const std::string& name) {
    std::string kinds;
    FileUtils::getInstance()->load(name, [&](const std::string&, const Bytes& contents) {
        std::string decoded = decodeMapKinds(std::string(asText(contents)));
        // The kinds are later turned into numbers by subtracting '0', which only works for digits.
        // The result is assigned after this check, so a text that fails it leaves nothing behind.
        if (decoded.empty() || decoded.find_first_not_of("0123456789") != decoded.npos)
            throw std::runtime_error("it has to hold a digit for each level, and nothing else");
        kinds = std::move(decoded);
    });
    return kinds;
}

int stepsOf(std::string_view text, int level) {
    return level == kLevelWithFixedSteps ? kFixedSteps : kStepsField.read(text);
}

/// Whether nothing of a level is missing. Half a cell too many is ignored, but as the end of a file it tells of a cut.
bool isWhole(std::string_view text, int level, bool endsFile) {
    const size_t queueEnd = text.find(kQueueEnd);
    if (queueEnd == text.npos || stepsOf(text, level) == 0)
        return false;
    const std::string_view cells = text.substr(queueEnd + kQueueEnd.size());
    // A cell takes four characters. With 22 of them the surplus is 2, so the first 20 are checked
    // as five cells, unless the level ends its file, when it counts as damaged.
    const size_t surplus = cells.size() % kPairWidth;
    return (surplus == 0 || !endsFile) &&
           std::ranges::all_of(cells.substr(0, cells.size() - surplus), [](unsigned char c) { return isalnum(c); });
}

/// Each level comes from the first file that holds it whole, so that a damaged patch hides none of the packaged ones.
std::vector<std::string> readLevels(const std::string& name, int firstLevel) {
    // Both vectors grow together, so that a later file may hold more levels than an earlier one.
    std::vector<std::string> levels;
    std::vector<bool> whole;
    for (const std::string& path : FileUtils::getInstance()->fullPaths(name)) {
        const std::string content = MMapData::getInstance()->loadLevelByFileName(path);
        if (content.empty())
            continue;
        const auto found = CoreFunc::split1(CoreFunc::expandZeros(withoutLineBreaks(content)), "=");
        levels.resize(std::max(levels.size(), found.size()));
        whole.resize(levels.size());
        for (size_t i = 0; i < found.size(); ++i) {
            const bool foundWhole = isWhole(found[i], firstLevel + static_cast<int>(i), i + 1 == found.size());
            // A damaged text is still kept while nothing better is known. The first whole one
            // replaces it, and after that no later file can.
            if (levels[i].empty() || (foundWhole && !whole[i])) {
                levels[i] = found[i];
                whole[i] = foundWhole;
            }
        }
    }
    return levels;
}

} // namespace

MMapData* MMapData::getInstance() {
    static auto* instance = new MMapData;
    return instance;
}

// With the colour lists empty, the next request draws or collects them again. The shooter queue
// and the type digit stay until getBubbles sets them anew.
void MMapData::reset() {
    _hasBuddies = false;
    _rotates = false;
    _colorLevel = false;
    _buddyNum = 0;
    _randomColors.clear();
    _levelColors.clear();
    if (FileUtils::getInstance()->fullPath(_loadedFile) != _loadedPath)
        _levelTexts.clear();
}

std::string MMapData::loadLevelByFileName(const std::string& name) const {
    return FileUtils::getInstance()->readText(name);
}

// The default list serves as the mark that loading is done, so the kinds of the level set are read
// again only after unloadFiles has emptied it. If the default list turns out empty, each call
// tries the files again.
void MMapData::loadGameLevelTypeTxt() {
    if (!_mapKinds.empty())
        return;
    if (levelSet() != 0)
        _mapKindsOfSet = readMapKinds(format("%d%s", levelSet(), kMapKindsFile));
    _mapKinds = readMapKinds(kMapKindsFile);
}

int MMapData::getMaxLevel() {
    loadGameLevelTypeTxt();
    return static_cast<int>(_mapKinds.size());
}

// A level beyond both lists counts as normal, and so does a negative number, which becomes a huge
// unsigned one. Kind 3 is passed on only from the list of a level set; in the default list it
// turns into 0.
int MMapData::getMapLevelType(unsigned level) {
    loadGameLevelTypeTxt();
    if (levelSet() != 0 && level < _mapKindsOfSet.size())
        return _mapKindsOfSet[level] - '0';
    const int kind = level < _mapKinds.size() ? _mapKinds[level] - '0' : 0;
    return kind == kBoxMapKind ? 0 : kind;
}

// Does not load the kinds itself, so they have to be there already: with an empty list every level
// would get the default file. In set 2, level 250 is looked up in "2level3.txt".
std::string MMapData::fileOf(int level) const {
    const bool inSet = levelSet() != 0 && static_cast<size_t>(level) < _mapKindsOfSet.size();
    return inSet ? std::to_string(levelSet()) + defaultFileOf(level) : defaultFileOf(level);
}

void MMapData::loadGameLevelTxt(int level) {
    loadGameLevelTypeTxt();
    if (checkHaveGameLevel(level))
        return;
    _loadedFile = fileOf(level);
    _loadedPath = FileUtils::getInstance()->fullPath(_loadedFile);
    // Level 250 gives 200, the number of the first text in the file. readLevels needs it to
    // recognise the level with fixed steps.
    const int firstLevel = level - level % kLevelsPerFile;
    // If the file of the set yields nothing, the default one fills in, but _loadedFile keeps the
    // name of the set's file. That is the name checkHaveGameLevel compares, so the texts are not
    // read again on each request.
    _levelTexts = readLevels(_loadedFile, firstLevel);
    if (_levelTexts.empty())
        _levelTexts = readLevels(defaultFileOf(level), firstLevel);
}

void MMapData::unloadFiles() {
    _levelTexts.clear();
    _mapKinds.clear();
    _mapKindsOfSet.clear();
}

// The reference points into the loaded texts, so it holds only until another file is loaded or the
// texts are cleared. A negative level gives a negative remainder, which becomes a huge position
// and so counts as missing.
const std::string& MMapData::getLevelMapStr(int level) {
    static const std::string missing;
    loadGameLevelTxt(level);
    const auto position = static_cast<size_t>(level % kLevelsPerFile);
    return position < _levelTexts.size() ? _levelTexts[position] : missing;
}

// The text is parsed even for a type without cells, because parsing also fills the shooter queue.
// For that type the ceiling is dropped along with the cells.
std::vector<BubbleRecord> MMapData::getBubbles(int level) {
    _levelType = kTypeField.read(getLevelMapStr(level));
    std::vector<BubbleRecord> cells = parseFlyLevel(level);
    if (_levelType == kTypeWithoutCells)
        cells.clear();
    return cells;
}

std::vector<BubbleRecord> MMapData::parseFlyLevel(int level) {
    const std::string_view text = getLevelMapStr(level);
    // The start is capped because substr throws when it lies beyond the end, as it would for a
    // missing text.
    const std::string_view body = text.substr(std::min(kHeaderWidth, text.size()));
    const size_t queueEnd = body.find(kQueueEnd);
    _shooterQueue = parseQueue(body.substr(0, queueEnd));
    _queuePosition = 0;

    std::vector<BubbleRecord> cells;
    for (int column = 0; column < MMap::kColumns; ++column)
        cells.push_back({.id = BubbleId::Neutral, .index = column, .isInvalid = true});
    if (queueEnd == std::string_view::npos) {
        log::error("Level %d has no bubbles: its text in %s is %s. Rebuild the assets.", level + 1, _loadedFile.c_str(),
                   text.empty() ? "missing" : "cut short");
        return cells;
    }
    // The first two characters of a cell are its index and the next two its id. A remainder of
    // fewer than four characters is left out.
    for (size_t at = queueEnd + kQueueEnd.size(); at + kPairWidth <= body.size(); at += kPairWidth)
        cells.push_back({.id = numberAt(body, at + kNumberWidth), .index = numberAt(body, at)});
    return cells;
}

// The score for one star is not in the text but is half of that for two, rounded down: 25 gives
// 12.
std::array<int, 3> MMapData::getTargetScores(int level) {
    const std::string& text = getLevelMapStr(level);
    const int twoStars = kTwoStarField.read(text);
    return {twoStars / 2, twoStars, kThreeStarField.read(text)};
}

int MMapData::getStepsNum(int level) {
    return stepsOf(getLevelMapStr(level), level);
}

// The test for an empty text is needed for the level with fixed steps, which would have its 30
// even without a text.
bool MMapData::isPlayable(int level) {
    return !getLevelMapStr(level).empty() && getStepsNum(level) > 0;
}

void MMapData::setLevelType(char digit) {
    _levelType = CoreFunc::kiv62num(digit);
}

int MMapData::getNextShootBubbleId() {
    return _queuePosition < _shooterQueue.size() ? _shooterQueue[_queuePosition++] : BubbleId::None;
}

const std::vector<int>& MMapData::getRandomBubbleArray() {
    constexpr size_t fewestColors = 3;
    constexpr std::array weightsOfCounts{25, 50, 25};
    if (!_randomColors.empty())
        return _randomColors;

    // The index drawn is 0, 1 or 2, which makes 3, 4 or 5 colours, with 4 in half of the draws.
    // The set drops repeats, so the loop below can end only if kColorCount is no smaller than the
    // count.
    const size_t count = fewestColors + chance::weightedIndex(weightsOfCounts);
    std::set<int> colors;
    while (colors.size() < count)
        colors.insert(chance::below(BubbleId::kColorCount));
    _randomColors.assign(colors.begin(), colors.end());
    return _randomColors;
}

// The first call after a reset runs getBubbles for the current game's level, which also restarts
// the shooter queue, so it belongs before the first shot is taken from there. A level without
// plain colours leaves the list empty and is scanned on every call.
const std::vector<int>& MMapData::getNormalBubbleId() {
    if (!_levelColors.empty())
        return _levelColors;

    std::set<int> colors;
    for (const BubbleRecord& cell : getBubbles(GameModelController::getInstance()->getGameLevel())) {
        if (MBubble::isNotSpecialBubble(cell.id) && BubbleId::colorOf(cell.id) < BubbleId::kColorCount)
            colors.insert(BubbleId::colorOf(cell.id));
    }
    _levelColors.assign(colors.begin(), colors.end());
    return _levelColors;
}

void MMapData::setBuddyNum(int count) {
    _buddyNum = std::clamp(count, 0, kMaxBuddyNum);
}

// Each group is a two-character number, then pairs of id and weight, then a separator; a second
// separator ends the table. With one group of one pair, the scan goes from 9 to 11 to 15, steps
// over the separator to 16, finds the other one there and returns 17.
int MMapData::getCandidateGroup(int level) {
    const std::string& text = getLevelMapStr(level);
    _candidates.clear();
    _chosenCandidates.clear();

    size_t at = kHeaderWidth;
    while (at < text.size() && text[at] != kSeparator) {
        const int group = numberAt(text, at);
        std::vector<int> ids;
        std::vector<int> weights;
        // The separator is looked for only every four characters, so an entry has to consist of
        // full pairs.
        for (at += kNumberWidth; at < text.size() && text[at] != kSeparator; at += kPairWidth) {
            ids.push_back(numberAt(text, at));
            weights.push_back(numberAt(text, at + kNumberWidth));
        }
        // A negative index means that no candidate was drawn, and the group then gets no entry.
        // The choice has to be looked up before the ids are moved away below.
        if (const int chosen = chance::weightedIndex(weights); chosen >= 0)
            _chosenCandidates[group] = ids[chosen];
        _candidates[group] = std::move(ids);
        ++at;
    }
    return static_cast<int>(std::min(at + 1, text.size()));
}

std::vector<int> MMapData::bigIdToIds(int group) const {
    const auto found = _candidates.find(group);
    return found == _candidates.end() ? std::vector<int>{} : found->second;
}

int MMapData::getChosenCandidate(int group) const {
    const auto found = _chosenCandidates.find(group);
    return found == _chosenCandidates.end() ? BubbleId::None : found->second;
}

// Level 0 cannot be run alone, as any number below 1 stands for the whole range. Each round sets
// the level in the current game, because getNormalBubbleId asks there, and the last one tested
// stays set.
void MMapData::testGamePower(int level) {
    const int first = level < 1 ? 0 : level;
    const int last = level < 1 ? getMaxLevel() - 1 : level;
    for (int tested = first; tested <= last; ++tested) {
        reset();
        GameModelController::getInstance()->setLevel(tested);
        MBubLoader::create()->preLoadBubbles(tested);
    }
}
