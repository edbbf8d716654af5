// The row of booster buttons between the board and the rack. It always shows the boosters of the open match.
#pragma once
#include "engine/pointer.h"
#include "framework/assets/api/asset_config.h"
#include "framework/mvvm/observer.h"
#include "framework/mvvm/view_model.h"
#include "match/core/boost_model.h"

namespace Lexaro {

class BoostBarVM final : public ObservableBehaviour {
public:
    // Shows one line of text above the buttons: why a booster can't be used, or what its marks on the board
    // mean. The line stays until the next click or key press.
    void ShowMessage(BoostErrorMessageStates message) { ShowLine(message, {}); }
    void ExplainMarks(BoostType used) { ShowLine({}, used); }
    void HideLine() { ShowLine({}, {}); }
    bool HasMessage() const { return _message != BoostErrorMessageStates::UNKNOWN; }
    // Shows a tip for the booster under the pointer: what it does and, if it costs gems, how many, and how
    // many the player has. Null hides the tip.
    void ShowTip(const LexaroBoostModel* boost);
    void HideTip() { ShowTip(nullptr); }
    // Shows the same tip until the next click or key press. Returns false if there is nothing more to show:
    // this tip is open already, or the booster has none.
    bool ShowTipByKey(const LexaroBoostModel& boost);
    // Called when a finger touches a button. If it rests there, the same tip appears, and lifting the finger
    // doesn't use the booster. The next press does, however long it takes.
    void AwaitRestingFinger(const LexaroBoostModel& boost);
    void OnPointerLeft();  // hides the tip, unless it stays until the next click or key press

private:
    void Fields(ObservableBinder& binder) override;
    void OnCreated() override;
    void OnDisabled() override;
    void ShowLine(BoostErrorMessageStates message, BoostType explained);
    Routine HideLineAtNextTouch();
    bool PrepareTip(const LexaroBoostModel* boost);  // returns false if the booster has no tip
    Routine ShowTipWhileHovered(Weak<Node> button);
    Routine ShowTipUntilNextTouch(BoostType type);
    Routine ShowTipToRestingFinger(Weak<Node> button, BoostType type);

    ObservableList<Ref<LexaroBoostModel>> _boostModels;
    Observable<bool> _isOnTurn, _isGameOver;
    Observable<BoostErrorMessageStates> _message;
    Observable<int> _guidedWords;  // number of words that a new player plays before boosters unlock
    Observable<BoostType> _explained;
    Observable<Text> _tip;
    Observable<bool> _hasTip;
    BoostType _lastingTip{};  // the booster whose tip stays until the next click or key press
    RoutineHandle _lineRoutine, _tipRoutine;
    Connections _connections;
};

class LexaroBoostVM final : public ViewModel<LexaroBoostModel>, public IPointerEnter, public IPointerExit {
public:
    static void Describe(PartFields& f);
    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerExit(PointerEvent&) override;
    // Called before a key presses the button. If that would cost gems, shows the price instead and returns
    // true. Returns false at the second press, while the price is still visible.
    bool ShowPriceBeforeKey();

private:
    void Fields(ObservableBinder& binder) override;
    void OnStarted() override;
    void OnModelBind() override;
    void OnModelUnBind() override;
    void OnModelUpdate() override;
    void OnButtonPress();
    void SetOnline(bool isOnline);
    BoostBarVM* FindBar() const;

    // Set only for a button outside the bar: its booster, and the bar that shows messages for it.
    ObserverOf<Ref<LexaroBoostModel>> _source;
    Weak<BoostBarVM> _bar;

    Observable<BoostType> _boostType;
    Observable<BoostStates> _boostState;
    Observable<BoostErrorMessageStates> _errorMessageStates;
    Observable<Text> _iacCost;
    Observable<Ref<AssetConfig>> _iacSprite;
    Observable<bool> _isAvailable, _isSwitchedOn, _isPutAway, _disableInput, _loadingPrices;
    Observable<Action<>> _buttonPress;
    ObservableEvent _onFirstTimeUse, _onTriggerTweakProactiveHint;

    bool _isOnline = true;
    double _lastPressTime = -1;
    std::shared_ptr<class ConnectivityActionsController> _connectionWatch;
    Connections _connections;
};

}
