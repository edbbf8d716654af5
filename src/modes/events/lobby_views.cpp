// The views of the events lobby: the lobby itself, its containers and their tiles.
#include "framework/binders/gradient_image.h"
#include "framework/mvvm/observer.h"
#include "framework/shell/api/ingame_badges_service.h"
#include "match/hud/hints/hint_views.h"
#include "metagame/api/charms_service.h"
#include "metagame/api/event_promo_service.h"
#include "modes/api/triggers.h"
#include "modes/events/events_lobby_service.h"
#include "modes/events/register.h"

namespace Lexaro {
namespace {

// The view of the whole lobby. Fields that don't come from the model are filled in OnEnabled, and
// the containers in OnModelUpdate.
class EventsLobbyVM final : public ViewModel<EventLobbyModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _containerTypes, _openCalendarAction, _hasEventPromoCarousel,
            _isFeatureUnlocked, _featureUnlockLevel);
        ViewModel::Fields(binder);
    }
    // The promo and the feature lock are read only here, so a change to either while the lobby
    // stays enabled shows after the next enabling.
    void OnEnabled() override {
        _lobby->SaveBackNavigation();
        Service<IIngameBadgesService>()->AddSeen(
            EventsLobbyService::EVENT_LOBBY_BADGE, EventsLobbyService::EVENT_LOBBY_BADGE);
        _lobby->PublishLobbyImpression();
        _hasEventPromoCarousel.Set(FirstPromo() != nullptr);
        _isFeatureUnlocked.Set(_lobby->IsFeatureUnlocked());
        _featureUnlockLevel.Set(_lobby->FeatureUnlockLevel);
        // Bound last, so that the fields above are already filled when the model's first update
        // arrives.
        Bind(_lobby->GetEventLobbyModel());
    }
    // The list is emptied and refilled on each update, unlike the tiles in EventContainerVM, where
    // those still visible stay.
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        _containerTypes.Clear();
        _containerTypes.AddRange(Model()->Containers);
        // This must follow the filling of the list, so that the containers are in place when a
        // tutorial starts. It runs on every update, not just the first.
        _lobby->LaunchFtues();
    }

    // Returns the first promo in the service's order, or null if there are none. OpenCalendar asks
    // again instead of keeping the promo found in OnEnabled, so a click does nothing once the
    // promo has gone.
    static Ref<DynamicEventPromoModel> FirstPromo() {
        auto promos = Service<IDynamicEventPromoService>()->GetEventPromos(Triggers::EventPromoLobbyCarousel);
        return promos.empty() ? nullptr : promos[0];
    }
    void OpenCalendar() {
        if (auto promo = FirstPromo()) _lobby->OpenCalendar(promo);
    }

    // Sorting is off, so the containers keep the order they have in the model.
    ObservableList<EventContainerModel, EventContainerController> _containerTypes{/*disableSorting=*/true};
    Observable<Action<>> _openCalendarAction{{this, &EventsLobbyVM::OpenCalendar}};
    Observable<bool> _hasEventPromoCarousel, _isFeatureUnlocked;
    Observable<int> _featureUnlockLevel;
    Service<EventsLobbyService> _lobby;
};

// One container with its tiles. Each tile is a pair of an event's model and its controller, and
// the container's controller decides which of them are visible.
class EventContainerVM final : public ViewModel<EventContainerModel, EventContainerController> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _hasElements, _gameModes);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        const auto tiles = Controller()->GetVisibleEventPairs();
        // Drops only the tiles that are no longer visible. If the list holds A and B, and B and C
        // are visible, A goes, B stays, and AddRange is then given B and C.
        _gameModes.RemoveMissing(tiles);
        _gameModes.AddRange(tiles);
        _hasElements.Set(_gameModes.Any());
    }

    Observable<bool> _hasElements;
    ObservableList<EventModel, EventController> _gameModes{/*disableSorting=*/true};
};

// The tile of one event. OnModelBind sets what depends on the event's id alone, while
// OnModelUpdate works out the state and the looks again in full from the model and its config.
class EventVM final : public ViewModel<EventModel, EventController> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _visualState, _isActive, _isUpcoming, _isNew, _isLocked, _levelToUnlock,
            _isPendingToCollect, _rewardsPendingToCollect, _title, _descriptionText, _hasDescription,
            _progresModel, _hasProgressModel, _hasEnoughProgress, _milestonesListModel, _hasMilestones,
            _timerModel, _hasExpirationDate, _cooldownModel, _isInCooldown, _hasNextRound, _hasHearts,
            _emblem, _bannerModel, _hasBannerModel, _bgAsset, _hasBg, _color, _reward, _hasReward,
            _rewardCategory, _activeCharm, _onClicked);
        ViewModel::Fields(binder);
    }
    void OnModelBind() override {
        ViewModel::OnModelBind();
        // The id makes the node's name distinct for each event, as in EventCardDuels for
        // LobbyEventId::Duels.
        node->name = Concat("EventCard", EnumName(Model()->LobbyEventId));
        // The hints are optional: a tile whose node has no HintsBinder just goes without a
        // trigger.
        if (auto* hints = node->Get<HintsBinder>()) hints->_trigger = HintTriggerOf(Model()->LobbyEventId);
        _activeCharm.Set(Service<ICharmsService>()->GetActiveCharmUpdaterModel(Model()->LobbyEventId));
        Controller()->Shown();
    }
    // Needs a model that has its Config, because both parts take it by reference.
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        ShowState(*Model(), *Model()->Config);
        ShowLooks(*Model(), *Model()->Config);
    }
    // An event has its own hint trigger only if it has a case here, so a new event with a hint
    // needs one, too.
    static Text HintTriggerOf(LobbyEventId event) {
        switch (event) {
            case LobbyEventId::Adventures: return Triggers::HintAdventuresCard;
            case LobbyEventId::PuzzlePath: return Triggers::HintPuzzlePathCard;
            case LobbyEventId::Duels: return Triggers::HintDuelsCard;
            case LobbyEventId::Showdown: return Triggers::HintShowdownCard;
            default: return "";
        }
    }
    // An event counts as seen when its tile goes away, not when it appears, so its mark stays for
    // the whole visit. A locked event is left unseen and can still be marked as new once it's
    // unlocked. The tile may also be disabled while it has no model.
    void OnDisabled() override {
        if (!Model() || Model()->IsLocked) return;
        Model()->SetSeen();
        // Clears the mark at once, without waiting for a model update.
        _isNew.Set(false);
    }
    void OnTick() override {
        // UpdateTimers may replace this view's controller, so the copy keeps it alive during the call.
        if (auto controller = Controller(); controller && Model()) controller->UpdateTimers();
    }
    void OnClicked() {
        if (auto controller = Controller()) controller->OpenEvent();
    }

    void ShowState(const EventModel& model, const EventConfigModel& config) {
        _progresModel.Set(config.ProgressModel);
        _hasProgressModel.Set(config.ProgressModel != nullptr);
        // Only progress beyond the starting value counts. With an InitialProgress of 3, a Progress
        // of 3 gives false and 4 gives true.
        _hasEnoughProgress.Set(
            config.ProgressModel && config.ProgressModel->Progress > config.ProgressModel->InitialProgress);
        _milestonesListModel.Set(config.MilestonesListModel);
        // The list itself is passed on in any case, but it's only announced while the event is
        // active.
        _hasMilestones.Set(config.MilestonesListModel && model.IsActive());
        _timerModel.Set(config.TimerModel);
        // An upcoming event may have an expiration date already, but it isn't shown before the
        // event has begun.
        _hasExpirationDate.Set(model.HasExpirationDate() && !model.IsUpcoming());
        _cooldownModel.Set(model.GetNextEventTimer());
        _isInCooldown.Set(model.IsInCooldown());
        // Events with an end of their own don't begin again after the cooldown.
        _hasNextRound.Set(model.IsInCooldown() && !config.TimerModel);
        _isActive.Set(model.IsActive());
        _hasHearts.Set(model.LobbyEventId == LobbyEventId::Adventures && model.IsActive() && !model.IsLocked);
        _isUpcoming.Set(model.IsUpcoming());
        // A locked event isn't shown as new, even though its model keeps the mark.
        _isNew.Set(model.IsNew && !model.IsLocked);
        _isLocked.Set(model.IsLocked);
        _levelToUnlock.Set(model.LevelToUnlock);
        _isPendingToCollect.Set(model.IsPendingToCollect());
        _rewardsPendingToCollect.Set(config.RewardsPendingToCollect);
        // Set last, so that whatever reacts to the state finds the other fields of this method up
        // to date.
        _visualState.Set(model.GetEventState());
    }
    void ShowLooks(const EventModel& model, const EventConfigModel& config) {
        // Treats an invalid asset like a missing one, so that the flags derived from it below stay
        // false.
        auto validOrNull = [](const Ref<AssetConfig>& asset) {
            return asset && asset->IsValid() ? asset : nullptr;
        };
        const EventLook* look = Controller()->Look();
        auto logo = model.InfoModel && model.InfoModel->LogoModel
            ? validOrNull(Make<AssetConfig>(model.InfoModel->LogoModel->LogoSprite))
            : nullptr;
        // A valid logo of the event itself wins. Without one, the emblem of the look is used, and
        // without a look the emblem is null.
        _emblem.Set(logo || !look ? logo : Make<AssetConfig>(look->Emblem));
        if (look) {
            auto gradient = Make<GradientAsset>();
            gradient->colors = {look->Top, look->Top, look->Bottom, look->Bottom};
            _color.Set(gradient);
        }
        // The title is a key, such as EVENT_TITLE:Duels, and not the text itself.
        _title.Set({"EVENT_TITLE:" + EnumName(model.LobbyEventId), ""});
        _descriptionText.Set(model.DescriptionText.OrIfEmpty(""));
        _hasDescription.Set(!model.DescriptionText.Empty());
        auto banner = model.InfoModel ? model.InfoModel->BannerModel : nullptr;
        _bannerModel.Set(banner);
        // The banner's model is always passed on, but a banner without text, or one on a locked
        // event, stays hidden.
        _hasBannerModel.Set(banner && !banner->Text.Empty() && !model.IsLocked);
        _bgAsset.Set(validOrNull(config.BackgroundAssetConfig));
        // Reads the field back instead of the config, so that an invalid background counts as
        // none.
        _hasBg.Set(_bgAsset.Value() != nullptr);
        _reward.Set(validOrNull(config.Reward));
        _hasReward.Set(_reward.Value() && model.IsActive());
        _rewardCategory.Set(config.RewardCategory);
    }

    Observable<EventModel::VisualState> _visualState;
    Observable<bool> _isActive, _isUpcoming, _isNew, _isLocked, _isPendingToCollect, _isInCooldown,
        _hasNextRound, _hasHearts;
    Observable<bool> _hasDescription, _hasMilestones, _hasProgressModel, _hasEnoughProgress,
        _hasExpirationDate, _hasBannerModel, _hasBg, _hasReward;
    Observable<int> _levelToUnlock, _rewardsPendingToCollect;
    Observable<LocalizableString> _title;
    Observable<Text> _descriptionText;
    Observable<Ref<ProgressModel>> _progresModel;
    Observable<Ref<MilestonesListModel>> _milestonesListModel;
    Observable<Ref<TimerModel>> _timerModel, _cooldownModel;
    Observable<Ref<ActiveCharmUpdaterModel>> _activeCharm;
    Observable<Ref<BannerModel>> _bannerModel;
    Observable<Ref<AssetConfig>> _emblem, _bgAsset, _reward;
    Observable<Ref<GradientAsset>> _color;
    Observable<HarbixCategoryEnum> _rewardCategory;
    Observable<Action<>> _onClicked{{this, &EventVM::OnClicked}};
};

// Tells its node whether the events lobby is enabled. The service is asked once, at the start, so
// a later change of the feature doesn't reach the node.
class IsEventsLobbyBinder final : public ObservableBehaviour {
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _isEventsLobby); }
    void OnStarted() override { _isEventsLobby.Set(Service<IEventsLobbyService>()->FeatureEnabled()); }

    // Counts as enabled until OnStarted has asked the service.
    Observable<bool> _isEventsLobby{true};
};

}

// A view that is added to this file needs an entry in this list as well.
void RegisterEventsLobbyViews() {
    Assets::RegisterData<EventLobbyColorRepository>("EventLobbyColorRepository");
    REGISTER_PARTS(EventsLobbyVM, EventContainerVM, EventVM, IsEventsLobbyBinder);
}

}
