/*
 * Takes the dialog from shut through busy to open, and through busy again until it removes itself.
 * Subclasses start the opening and the collecting and answer how long each lasts; the stage
 * decides which of them a press starts.
 */
#include "Classes/Game/GamePower/LuckyBoxDialog.h"

#include "Classes/Game/GamePower/GamePowerLuckCell.h"
#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Tool/CoreFunc.h"
#include "Classes/Tool/NativeUtils.h"
#include "engine/action/Actions.h"
#include "engine/ui/ControlButton.h"

using namespace engine;

LuckyBoxDialog::LuckyBoxDialog() {
    bindMember("btnOk", _okButton);
    bindMember("sbxLuckCell", _prize);
    bindMember("layerWrapper", _wrapper);
    bindControl("onOkClick", &LuckyBoxDialog::onOkClick);
    bindControl("onAdDeclareClick", &LuckyBoxDialog::onAdDeclareClick);
}

void LuckyBoxDialog::onNodeLoaded(Node*, nimbrel::NodeLoader*) {
    CoreFunc::SmartScaleHeightNoContentSize(_wrapper);
    CoreFunc::swallowTouches(this);
    setKeyboardEnabled(true);
}

void LuckyBoxDialog::onOkClick() {
    if (_stage == Stage::Shut) {
        setStage(Stage::Busy);
        runAction(act::after(open(), [this] {
            setStage(Stage::Open);
            // Without a button nobody could make the second press, so the dialog makes it itself
            // and the prize is still collected.
            if (!_okButton)
                onOkClick();
        }));
    } else if (_stage == Stage::Open) {
        // Set before `collect()` runs, so that a further press finds neither `Shut` nor `Open` and
        // cannot collect twice.
        setStage(Stage::Busy);
        playAnim("out");
        runAction(act::sequence({act::after(collect(), [this] { onClosed(); }), act::removeSelf()}));
    }
}

void LuckyBoxDialog::onAdDeclareClick() {
    ShowAdDeclare();
}

void LuckyBoxDialog::showPrize(int type, int amount) {
    if (_prize)
        _prize->setGamePowerType(type, amount);
}

void LuckyBoxDialog::setStage(Stage stage) {
    _stage = stage;
    screen::setEnabled(_okButton, stage != Stage::Busy);
}
