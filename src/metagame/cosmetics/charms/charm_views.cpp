/*
 * Fills the bindable fields of the charm screens from the models and controllers of charms. The
 * list and the activation popup listen to CharmsUpdatedEvent, while rows and indicators refresh
 * when their own model changes. Touches go the other way, to the charm's controller or to a
 * callback in the popup's config.
 */
#include "metagame/cosmetics/charms/charm_views.h"

#include "framework/assets/time_format.h"
#include "framework/shell/api/popup_content.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/triggers.h"

namespace Lexaro {

namespace {

Ref<AssetConfig> IconOf(const OwnedCharmModel& charm) {
    return charm.CommonCharmCommodity->GetBestHeaderIcon(1);
}
// The text depends on the group alone, so charms of one group that differ in duration share it.
LocalizableString DescriptionOf(const OwnedCharmModel& charm) {
    return {"CHARM_DESCRIPTION:" + charm.Group, ""};
}

// ---- The list ----

class CharmsListVM final : public ObservableBehaviour {
    using List = ObservableList<OwnedCharmModel, CharmController>;

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _activeCharms, _inactiveCharms, _activeCharmsCount, _inactiveCharmsCount,
            _isEmpty, _scrollPercent);
    }
    void OnStarted() override {
        // The event reports later changes, so the current charms are read once here.
        UpdateValues();
        _updateConnection = DomainEvents::RegisterDomainEventHandler<CharmsUpdatedEvent>([this](auto& event) {
            UpdateValues();
            // No code here sets anything but 0, so from the second activation on the value would
            // be unchanged. forceSet makes the list scroll up all the same.
            if (event.CharmActivated) _scrollPercent.Set(0, /*forceSet=*/true);
        });
    }
    void OnEnabled() override {
        Service<ITriggerService>()->CheckTrigger(
            Triggers::EnterCharms, /*callback=*/nullptr, /*allowDynamic=*/false);
    }

    void UpdateValues() {
        ShowCharms(Service<ICharmsService>()->GetActiveCharms(), _activeCharms, _activeCharmsCount);
        ShowCharms(Service<ICharmsService>()->GetInactiveCharms(), _inactiveCharms, _inactiveCharmsCount);
        _isEmpty.Set(_activeCharms.Count() + _inactiveCharms.Count() == 0);
    }
    // Rows of charms that are gone leave first, and the count is taken from the list when both
    // steps are done. UpdateValues calls this for both lists, so an activated charm changes sides
    // within one update.
    static void ShowCharms(const ICharmsService::Charms& charms, List& list, Observable<int>& count) {
        std::vector<Ref<ModelControllerPair<OwnedCharmModel, CharmController>>> pairs;
        for (auto& charm : charms) pairs.push_back(charm->ToPair());
        list.RemoveMissing(pairs, false);
        list.AddRange(pairs);
        count.Set(list.Count());
    }

    List _activeCharms, _inactiveCharms;
    Observable<int> _activeCharmsCount, _inactiveCharmsCount;
    Observable<bool> _isEmpty;
    Observable<float> _scrollPercent;
    Connection _updateConnection;
};

class CharmItemVM final : public ViewModel<OwnedCharmModel, CharmController> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _title, _description, _asset, _isActive, _canActivate, _duration, _showDuration,
            _timerModel, _showTimer, _showCtaBtn, _stackedDuration, _onCtaTouch, _onActivateTouch,
            _activationSuccessEvent, _stackingSuccessEvent);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        const OwnedCharmModel& charm = *Model();
        _title.Set(charm.Name());
        // An active charm can have its own text. If that is empty, the text of the group is used,
        // as for inactive charms.
        const bool hasActiveDescription = charm.IsActive && !charm.ActiveDescription.Empty();
        const LocalizableString description =
            hasActiveDescription ? charm.ActiveDescription : DescriptionOf(charm);
        _description.Set(description.Localize());
        _asset.Set(IconOf(charm));
        _isActive.Set(charm.IsActive);
        // The service sets Loading while an activation request runs, so the button is off until
        // the answer has come.
        _canActivate.Set(!charm.IsActive && !charm.Loading);
        _duration.Set(charm.EffectTimeStr());
        _showDuration.Set(charm.EffectTime && !charm.IsActive);
        _timerModel.Set(charm.TimerModel);
        // Doesn't depend on IsActive: an inactive charm with an effect time and an expiration
        // shows both its duration and its timer.
        _showTimer.Set(charm.TimerModel && charm.TimerModel->HasExpirationDate());
        _showCtaBtn.Set(charm.IsActive && Controller()->HasCta());
        _stackedDuration.Set(charm.StackedDurationStr);
    }
    // This doesn't happen in OnModelUpdate, because the effects of a new row don't listen yet at that time.
    void OnLateTick() override {
        if (!Model()) return;
        if (Controller()->JustActivated) _activationSuccessEvent.Raise();
        if (Controller()->JustStacked) _stackingSuccessEvent.Raise();
        // Follows the two checks, because it tells the controller that the row has reacted to the
        // flags.
        Controller()->AcknowledgeState();
    }

    Observable<Text> _title, _description, _duration, _stackedDuration;
    Observable<Ref<AssetConfig>> _asset;
    Observable<Ref<TimerModel>> _timerModel;
    Observable<bool> _isActive, _canActivate, _showDuration, _showTimer, _showCtaBtn;
    // CallToAction can close this view, so the Ref keeps the controller alive.
    Observable<Action<>> _onCtaTouch{[this] { Ref(Controller())->CallToAction(); }};
    Observable<Action<>> _onActivateTouch{[this] { Controller()->TryActivate(); }};
    ObservableEvent _activationSuccessEvent, _stackingSuccessEvent;
};

// ---- The popups ----

class ActivateCharmPopupContent final : public PopupContent {
    using Config = ActivateCharmPopupConfig;

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _charmAsset, _description, _effectTime, _showVideoButton, _videoadTime,
            _activate, _activateWithAds);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        const Config& config = ConfigAs<Config>();
        titleString = config.Charm->Model->Name();
        _charmAsset.Set(IconOf(*config.Charm->Model));
        _description.Set(DescriptionOf(*config.Charm->Model).Localize());
        _effectTime.Set(config.Charm->Model->EffectTimeStr());
        // Without a video the time below is a formatted zero, but the button it belongs to is off.
        _showVideoButton.Set(config.RewardedVideoExtension.has_value());
        _videoadTime.Set(FormatTime(
            config.RewardedVideoExtension.value_or(TimeSpan()), TimeRangeDisplay::SHORT_WITHOUT_ZEROES));
        _updateConnection = DomainEvents::RegisterDomainEventHandler<CharmsUpdatedEvent>([this](auto&) {
            // The service looks for expired charms once a second and raises this event after
            // removing some. So the popup closes if its charm runs out while the player is still
            // deciding.
            if (ConfigAs<Config>().Charm->IsExpired() && !IsBeingClosed()) Cancel();
        });
    }
    void Activate(bool withAds) {
        // A second touch while the popup closes must not activate again. Accept comes before the
        // callback, which may open another popup or start a video.
        if (IsBeingClosed()) return;
        Accept();
        ConfigAs<Config>().Activate(withAds);
    }

    Observable<Ref<AssetConfig>> _charmAsset;
    Observable<Text> _description, _effectTime, _videoadTime;
    Observable<bool> _showVideoButton;
    Observable<Action<>> _activate{[this] { Activate(/*withAds=*/false); }};
    Observable<Action<>> _activateWithAds{[this] { Activate(/*withAds=*/true); }};
    Connection _updateConnection;
};

// Shows the charm that stands in the way, not the one that the player tried to activate.
class ConflictingCharmPopupContent final : public PopupContent {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _charmAsset, _charmName);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        const OwnedCharmModel& charm = *ConfigAs<ConflictingCharmPopupConfig>().AlreadyActiveCharm->Model;
        _charmAsset.Set(IconOf(charm));
        _charmName.Set(charm.Name());
    }

    Observable<Ref<AssetConfig>> _charmAsset;
    Observable<Text> _charmName;
};

// ---- Active charms on the screens of duels, gauntlets and events ----

class ActiveCharmUpdaterVM final : public ViewModel<ActiveCharmUpdaterModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _hasCharm, _charmModel, _timerModel, _asset);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        // CharmModel is null while the group has no active charm. The service changes it and then
        // raises the change of the model.
        ShowCharm(Model()->CharmModel);
    }
    void OnModelUnBind() override {
        ViewModel::OnModelUnBind();
        // Without this, a view that has lost its model would go on showing the icon and timer of
        // the last charm.
        ShowCharm(nullptr);
    }
    void ShowCharm(const Ref<OwnedCharmModel>& charm) {
        _timerModel.Set(charm ? charm->TimerModel : nullptr);
        _asset.Set(charm ? IconOf(*charm) : nullptr);
        _charmModel.Set(charm);
        // Comes last, so that the icon and timer already belong to the new charm when this turns
        // true.
        _hasCharm.Set(charm != nullptr);
    }

    Observable<bool> _hasCharm;
    Observable<Ref<OwnedCharmModel>> _charmModel;
    Observable<Ref<TimerModel>> _timerModel;
    Observable<Ref<AssetConfig>> _asset;
};

// The button runs the OnPressed that the controller held at the latest model update. A later
// change of OnPressed needs another update to reach the button.
class CharmEntryBypassVM final : public ViewModel<ActiveCharmUpdaterModel, CharmEntryBypassController> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _onBypassButtonPressed, _timerModel);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        _onBypassButtonPressed.Set(Controller()->OnPressed);
        _timerModel.Set(Model()->TimerModel());
    }

    Observable<Action<>> _onBypassButtonPressed;
    Observable<Ref<TimerModel>> _timerModel;
};

}

// The view classes are in an unnamed namespace and can't be named elsewhere, so a new one has to
// be added to this list.
void RegisterCharmViews() {
    REGISTER_PARTS(ActivateCharmPopupContent, ActiveCharmUpdaterVM, CharmEntryBypassVM, CharmItemVM,
        CharmsListVM, ConflictingCharmPopupContent);
}

}
