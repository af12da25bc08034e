#pragma once

#include "Classes/Tool/QCoreLayer.h"

#include <array>

namespace engine {
class Label;
class Sprite;
class SpriteFrame;
} // namespace engine

class MapLayer2;

/// The island map, an alternative to the level map that no screen opens. Its file holds a bottom block of places, one
/// repeating block and samples of every look; the repeating block is shown in both cells of a `MapLayer2`, so a fixed
/// set of slots serves any number of levels. It is meant to be a scroll view's container. Levels count from 0.
class MapLayer : public QCoreLayer {
public:
    MapLayer();

    static MapLayer* Layer();
    /// It has no size until it has its content.
    bool init() override { return true; }
    /// Builds every slot; once, before the layer enters the scene. Without places or cells the map stays empty.
    void setContent(MapLayer2* scenery);

    /// Reveals the map a little beyond the ten levels that hold the last unlocked one.
    void updateMapLayerSize();
    /// The height of the whole map.
    int getMapLayerContentSize() const;
    float getMaxHeight() const;
    /// The level's position on the map.
    engine::Vec2 getTempBtnForLevel(int level) const;
    int getMapBtnTag(int level) const { return slotNumber(level) + 1; }
    engine::Node* getCurrentBatchNode(int level) const { return groupOf(level).buttons; }
    engine::Node* getCurrentLableNode(int level) const { return groupOf(level).labels; }

    /// Relabels cell 1 or 2, which has moved above or below the other.
    void updateLevelUi(int cell, bool upward);
    /// Refreshes the level's slot.
    void setIslandData(int level);
    void toLevelLocation(int level, bool animated, float duration);
    void nodeLevelClick(int level);

    // The return from a level.
    void updateCurBtn();
    void beforeShowLevel();
    void showLevelState();
    /// Answers how long the stars' show lasts.
    float showStarBtn();

    // The way to a newly unlocked level, which ends in its dialog or in the rate-us dialog.
    void playCurLevelEffect();
    void handleNextLevelLogic();
    void PlayFlowerShowAnim();
    void handelCurLevelEffect();

    // Story mode: a spider covers the levels with webs, and each costs a life to burn.
    void playSpiderShow();
    void heartType6handle();
    void flyFireAnim();
    void updateCobWeb();

    /// Pops the level's button in.
    void changeMapLevel(int level);
    void playCurItemInAnim() { handelCurLevelEffect(); }
    void playCurItemOutAnim();
    void playEvaluateLayerShow();
    void setCloudPosition(bool withEffect);

    void onEnter() override;
    bool onTouchBegan(engine::Touch* touch) override;
    void onTouchMoved(engine::Touch* touch) override;
    void onTouchEnded(engine::Touch* touch) override;

private:
    static constexpr int kStars = 3;
    static constexpr int kOpeningLock = 1314;
    /// Room above the highest level.
    static constexpr float kHeadroom = 250;
    /// The map is revealed, and the story told, in tens of levels.
    static constexpr int kDecade = 10;
    static constexpr int kLastSpunLevel = 16;

    enum class Look { Shadow, Light, ThreeStars };

    struct Slot {
        int level = 0;
        engine::RefPtr<engine::Sprite> button;
        engine::RefPtr<engine::Sprite> cobweb;
        std::array<engine::RefPtr<engine::Sprite>, kStars> stars;
        engine::RefPtr<engine::Label> label;
    };

    /// The slots of the bottom block, or those of one cell.
    struct Group {
        engine::RefPtr<engine::Node> buttons;
        engine::RefPtr<engine::Node> labels;
        std::vector<Slot> slots;
    };

    bool hasContent() const { return _markerHolder != nullptr; }
    int bottomCount() const;
    int repeatCount() const;
    int slotNumber(int level) const;
    const Group& groupOf(int level) const;
    const Slot& slotOf(int level) const { return groupOf(level).slots[slotNumber(level)]; }
    const engine::Node* firstPlace(const Group& group) const;

    void initLevelUi();
    Slot createMapBtn(engine::Vec2 position, engine::Node* parent, int level) const;
    engine::Label* createMapLabel(engine::Node* parent, int level, engine::Vec2 position) const;
    void placeLike(engine::Node* node, const engine::Node* sample, engine::Vec2 position) const;
    engine::Sprite* sample(const std::string& name) const;
    engine::SpriteFrame* sampleFrame(const std::string& name) const;
    engine::SpriteFrame* buttonFrame(int level, Look look) const;
    void showStars(const Slot& slot, int stars) const;
    void handelBtnSpriteFrame(int level, int stars);

    bool isJustUnlocked() const;
    QCoreLayer* keptEffect(engine::RefPtr<QCoreLayer>& effect, const char* file, int level);
    void handelSbxSpriteFrame(int level, int stars);
    void showStarBtnFinish();
    void PlayFlowerShowAnimFinished();
    void handelCurLevelEffectFinish();
    void checkIsShowEvaluateLayer(int level);
    void tellSpiderStory();
    void spiderShowAnim(engine::Node* holder);
    void addSpiderWeb(int level);
    void spiderShowAnimFinish();
    void updateCobWebFinish();
    engine::Vec2 inStoryOverlay(const engine::Node* node) const;

    engine::WeakPtr<engine::Node> _backdrop;
    engine::WeakPtr<engine::Node> _sampleHolder;
    engine::WeakPtr<engine::Node> _bottomPlaces;
    engine::WeakPtr<engine::Node> _repeatPlaces;
    engine::WeakPtr<engine::Label> _labelSample;
    std::map<std::string, engine::WeakPtr<engine::Sprite>> _samples;
    engine::WeakPtr<MapLayer2> _scenery;

    /// The bottom block, cell 1 and cell 2.
    std::array<Group, 3> _groups;
    engine::RefPtr<engine::Node> _markerHolder;
    engine::RefPtr<engine::Node> _marker;
    engine::RefPtr<QCoreLayer> _indicator;
    engine::RefPtr<QCoreLayer> _starShow;
    engine::RefPtr<QCoreLayer> _webBurn;
    int _markerLevel = 0;
    bool _dragged = false;
};

using MapLayerLoader = LoaderOf<MapLayer>;
