// The menu of a match. It asks before the player passes or resigns, and reports choices to its owner.
//
//   menu.Hydrate(isOnTurn, footer.TilesLeft());
//   menu.ChangeState(HamburgerVM::TOPPING_STATE::OPEN);
#pragma once
#include "framework/assets/api/asset_config.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/observable_behaviour.h"
#include "match/hud/online_state.h"
#include "match/core/api/rules_types.h"

namespace Lexaro {

class HamburgerVM final : public ObservableBehaviour {
public:
    // The state of the menu, and of each question in it. OPEN and CLOSE last as long as their animations.
    // The view reports the end of each, and OPENED or CLOSED follows.
    enum class TOPPING_STATE : int32_t { OPEN = 0, CLOSE = 1, CLOSED = 2, OPENED = 3 };
    using enum TOPPING_STATE;

    // Why the player can't exchange, pass, resign or ask for help.
    enum class Obstacle : int32_t {
        NONE = 0,
        NOT_ON_TURN = 1,
        OFFLINE = 2,
        OTHER = 3,
        BAG_TOO_EMPTY = 4,
        FIRST_WORDS = 5,  // the player is still in the guided turns of the tutorial
        SWAPPED = 6  // the player has exchanged tiles with a booster in this turn
    };

    struct Callbacks {
        Action<> passPress, forfeitPress, tileExchangePress;
        Action<> cameraZoomPress;  // called before the camera's CanZoom changes
        Action<> wordPowerPress, tileBagPress, hidePreviewsPress, onClosed, sharePress;
    };

    static AssetConfig Asset() { return {"Lexaro_Hamburger", "gamemodes/lexaro/prefabs.ab"}; }

    void RegisterCallbacks(Callbacks callbacks) { _callbacks = std::move(callbacks); }
    // Called before each opening. The menu takes everything else from the game that is open.
    void Hydrate(bool isOnTurn, Observable<int>& tilesLeft);
    void ChangeState(TOPPING_STATE state);  // opens only when closed
    // Called while the menu opens, to show only the question and not the list. If the player can't
    // pass or resign, the list stays and says why.
    void OpenPassQuestion();
    void OpenResignQuestion();
    TOPPING_STATE State() const { return _state; }
    bool CloseExtraOpenStates();  // returns whether a question was open

    static bool CanTileExchange();
    void SetShareDisabled(bool disabled);
    // While they are disabled, the player can't resign, and can only pass if no word is possible.
    void DisableNavigationElements();
    void EnableNavigationElements();

private:
    using ObservableState = Observable<TOPPING_STATE>;

    void Fields(ObservableBinder& binder) override;
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

    void OpenOnlyQuestion(bool isPossible, const Observable<Action<>>& button);
    void ToggleQuestion(ObservableState& question, const Text& trigger);
    void SetQuestionState(ObservableState& question, TOPPING_STATE state);
    void RefreshForfeitCost();  // also when the opponent plays while the menu is open
    void RefreshListVisibility();
    void RefreshDisabledEntries();
    // Closes the menu. Returns false if it isn't fully open, so that a second press does nothing.
    bool AcceptChoice();
    void OpenLeaveGroupPopup();
    void ConfirmForfeit();
    void ToggleZoom();
    void ToggleWordPowerMeter();

    ObservableState _state{TOPPING_STATE::CLOSED}, _passState{TOPPING_STATE::CLOSED},
        _forfeitState{TOPPING_STATE::CLOSED};
    Observable<Action<>> _stateTransitionComplete, _passStateComplete, _forfeitStateComplete, _close;
    Observable<Action<>> _buttonTileExchange, _buttonPass, _buttonPassConfirm, _buttonForfeit,
        _buttonForfeitConfirm, _buttonTileBag, _buttonHelp, _buttonShare, _buttonCameraZoom,
        _buttonWordPowerMeter, _hidePlayerPreviewsButton;

    Observable<bool> _isListSeen;  // false while a question is open

    // Which entries there are
    Observable<bool> _canTileExchange, _canPass, _canForfeit, _forfeitVisible, _canCancel, _tileBagVisible,
        _helpVisible, _shareVisible, _cameraZoomVisible, _wpmButtonVisible, _hidePlayerPreviewsVisible,
        _dailyPointChestVisible;
    // Which entries can't be pressed now
    Observable<bool> _isTileExchangeDisabled, _isPassDisabled, _isForfeitDisabled, _isTileBagDisabled,
        _isHelpDisabled, _isShareDisabled, _isCameraZoomDisabled, _isWordPowerMeterDisabled;
    Observable<Obstacle> _exchangeObstacle, _passObstacle, _helpObstacle, _forfeitObstacle;

    Observable<bool> _isRackLoss, _cameraZoomOn, _wpmVisible, _hidePlayerPreviewsEnabled;
    Observable<LocalizableString> _forfeitCost;
    Observable<int> _tileBagTextArgs;
    Observable<LexaroRulesType> _rules;

    Callbacks _callbacks;
    OnlineState _onlineState;
    bool _isMyTurn = false, _isBagTooEmpty = false, _isGroup = false, _shareDisabled = false,
         _navigationDisabled = false;
    bool _closesWithQuestion = false;  // the menu has opened only for a question, and closes with it
    Connection _onlineConnection, _tilesLeftConnection, _recordConnection, _consoleCommand;
};
ENUM_NAMES(HamburgerVM::TOPPING_STATE, OPEN, CLOSE, CLOSED, OPENED)
ENUM_NAMES(HamburgerVM::Obstacle, NONE, NOT_ON_TURN, OFFLINE, OTHER, BAG_TOO_EMPTY, FIRST_WORDS, SWAPPED)

}
