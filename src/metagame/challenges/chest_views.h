// The views of the daily chests: the button with the current chest, and the popup with all chests of the day.
#pragma once
#include "framework/mvvm/view_model.h"
#include "framework/shell/api/popup_content.h"
#include "metagame/api/daily_point_chest_service.h"
#include "metagame/api/triggers.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

// ENUM_NAMES below repeats this list, so a state added here has to be added there, too. The
// numbers skip 5 and 6, so a state's number isn't its position in that list: ReadyToCollect has
// the number 7, but is the sixth name.
enum class DailyPointChestAnimationStates : int32_t {
    NotSet = 0,
    Intro = 1,
    IntroLocked = 2,
    Idle = 3,
    IdleLocked = 4,
    ReadyToCollect = 7,
    ReadyToCollectLocked = 8,
    Sleeping = 9,
    Processing = 10,
    ProcessingOffline = 11,
    WatchToUnlock = 12,
};
ENUM_NAMES(DailyPointChestAnimationStates, NotSet, Intro, IntroLocked, Idle, IdleLocked, ReadyToCollect,
    ReadyToCollectLocked, Sleeping, Processing, ProcessingOffline, WatchToUnlock)

// The button with the current chest.
class DailyPointChestVM final : public ViewModel<DailyPointChestModel> {
public:
    static void Describe(PartFields& f);

private:
    using Animation = DailyPointChestAnimationStates;

    void Fields(ObservableBinder& binder) override;
    void OnStarted() override;
    void OnModelUpdate() override;
    Animation AnimationState(bool isIntro) const;
    void OnClick();
    void OnCollected();

    // true: the button is in the lobby. false: it is beside the board, and appears together with the board.
    bool IsLobby = false;

    Observable<DailyPointChestStates> _state{DailyPointChestStates::Loading};
    Observable<Animation> _animationState;
    // Empty if there is no time to count down to. DailyPointChestModel::Hydrate takes the
    // expiration of the assigned chest or else the next refill, and either can be missing.
    Observable<std::optional<DateTime>> _resetTime;
    Observable<float> _progress;
    Observable<Text> _meterLabel;
    Observable<Ref<AssetConfig>> _icon;
    Observable<bool> _locked, _loaded, _proactiveHintAllowed, _isOffline, _isBusy, _tappedWhileProcessing,
        _isDoubled, _showLexaroMasterCurrency;
    ObservableEvent _chestUpdated, _onAutoCollect, _onChestUpdatedInLivePVP;
    Observable<Action<>> _clickAction{{this, &DailyPointChestVM::OnClick}};

    Service<IDailyPointChestService> _chests;
    // Keep this member last. Members are destroyed in reverse order, so the connections go before
    // the observables and the service above them.
    Connections _connections;
};

// A chest in the popup.
struct DailyPointChestInfoModel : Object {
    // A reference to the challenge, not a copy, so a later change to that object, such as the
    // Claimed flag that Hydrate sets, is visible here as well.
    Ref<ChallengeModel> Chest;
    bool IsCurrent = false;
};

class DailyPointChestInfoVM final : public ViewModel<DailyPointChestInfoModel> {
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;
    void ShowInfo();

    Observable<bool> _locked, _claimed, _isCurrent, _isDoubled, _showLexaroMasterCurrency;
    Observable<Text> _goal;
    Observable<Ref<AssetConfig>> _icon;
    Observable<Action<>> _showInfo{{this, &DailyPointChestInfoVM::ShowInfo}};
};

class DailyPointChestInfoPopupContent final : public PopupContent {
public:
    struct Config : PopupConfig {
        Config() : PopupConfig("DailyPointChestInfoPopupContent", "popups/dailypointchest.ab") {
            // Set in the constructor, so whoever opens the popup with this config gets the trigger
            // without having to name it.
            gameTrigger = Triggers::EnterDailyChestPopup;
        }
    };
    void ProcessConfig() override;
    void OnOutroAfterAcceptComplete() override;

private:
    static constexpr size_t ROWS = 3;

    void Fields(ObservableBinder& binder) override;
    void Refresh();
    void OnClickAd();
    void ShowSocialButterfly();

    Observable<DailyPointChestStates> _state{DailyPointChestStates::Loading};
    Observable<std::optional<DateTime>> _resetTime;
    Observable<float> _meterPercent;
    Observable<Text> _meterLabel;
    Observable<bool> _meterFilled, _hasFtueChest, _hasChallengeAssigned, _canWatchAd, _hasSocialTile;
    // The entries have the model type of DailyPointChestInfoVM: a chest together with the mark
    // whether it is the current one.
    ObservableList<Ref<DailyPointChestInfoModel>> _models;
    Observable<Action<>> _onClickAd{{this, &DailyPointChestInfoPopupContent::OnClickAd}};
    Observable<Action<>> _showSocialButterfly{{this, &DailyPointChestInfoPopupContent::ShowSocialButterfly}};

    Service<IDailyPointChestService> _chests;
    // Declared last for the same reason as the connections of DailyPointChestVM: it is destroyed
    // before the fields above it.
    Connection _modelConnection;
};

}
