// Alert spots: the small notices at the edges of the lobby's home panel. Each of them shows several features
// or promotions in turn.
#include "app/lobby/api/lobby_events.h"
#include "engine/parts.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/observable_behaviour.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/daily_point_chest_service.h"
#include "metagame/api/event_promo_service.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/records/dynamic_content.h"
#include "metagame/api/vanity_models.h"
#include "metagame/api/vanity_service.h"
#include "modes/api/alert_spots.h"
#include "modes/api/daily_puzzle_service.h"
#include "modes/api/masters_service.h"
#include "modes/api/records/settings.h"
#include "modes/api/streamline_service.h"
#include "modes/events/register.h"
#include "platform/foundation/clock.h"
#include "platform/network/api/network_health_service.h"
#include "social/api/native_share_service.h"

namespace Lexaro {

// Picks the notices that may stand in an alert spot and rotates the spot through them. Each update
// rebuilds the list from the settings, the feature locks and the trigger's promotions, then
// refreshes the shown notice or starts a transition. The transition hides the notice, takes the
// entry after _current, loads it first if it is a promotion, shows it and starts the waiting time,
// which leads to the next transition. In streamlined mode the list stays empty, and a second view
// model offers two fixed buttons.
static bool HasUnfinishedSocialTile() {
    return std::ranges::any_of(Service<IVanityService>()->GetAllTileModels(),
        [](auto& tile) { return tile->LockReason == MetagameLockReason::SOCIAL && !tile->IsComplete(); });
}

// Answers for the three features that need no promotion. Other values, such as DynamicContent and
// None, reach the last test and get false, so AvailableSpots has to add the promotions itself.
bool CanStandInAlertSpot(MultiAlertSpotFeatureType feature) {
    using enum MultiAlertSpotFeatureType;
    Service<ILevelUpService> levels;
    if (feature == SocialVIP) {
        return !levels->CheckFeatureLocked(FeatureLocks::DPC) && HasUnfinishedSocialTile();
    }
    if (feature == DailyPuzzle) {
        return !levels->CheckFeatureLocked(FeatureLocks::DAILY_PUZZLE) &&
            Service<IDailyPuzzleService>()->IsReadyAndEnabled();
    }
    const auto chest = Service<IDailyPointChestService>()->Model->ShownChallenge();
    return feature == DPC && !levels->CheckFeatureLocked(FeatureLocks::DPC) && chest && !chest->Locked;
}

namespace {

using SpotFeature = MultiAlertSpotFeatureType;

// The setting "MultiAlertSpotConfig-<trigger>" lists the features that the spot shows. Without this setting,
// it shows the promotions of the trigger.
class AlertSpotVM final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, AlertSpotVM, _gameTrigger); }

private:
    static constexpr float WAITING_TIME = 5, TRANSITION_TIME = 0.3f;

    struct Spot {
        SpotFeature Type = SpotFeature::None;
        Ref<DynamicEventPromoModel> Promo{};  // only for DynamicContent

        // Promotions are matched by FeatureId and not by object, so a spot is still found when the
        // service returns a new model for it. The types are compared first: the initial _current
        // has type None, which matches no entry, so its missing promotion is not read.
        bool operator==(const Spot& other) const {
            return Type == other.Type && (!Promo || Promo->FeatureId == other.Promo->FeatureId);
        }
    };

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _isShown, _featureToShow, _title, _currentModel, _needsAttention, _badgeCount,
            _showLexaroMasterCurrency, _puzzleState, _showExpirationDate, _expirationDate, _onClick);
    }
    void OnEnabled() override {
        auto update = [this](auto&...) { UpdateSpots(); };
        _connections += _promos->OnUpdate.Connect([this] { UpdateSpots(true); });
        _connections += _chests->Model->OnChange(update);
        _connections += DomainEvents::RegisterDomainEventHandler<FeatureLockDeltaEvent>(update);
        _connections += DomainEvents::RegisterDomainEventHandler<DailyPuzzleDataUpdated>(update);
        _connections += DomainEvents::RegisterDomainEventHandler<DynamicCloseEvent>([this](auto& event) {
            UpdateSpots();
            // If the closed promotion has left the list, UpdateSpots has already begun a
            // transition and _isShown is false. This case is for a closed promotion that is still
            // listed: it gives way to the next spot, unless it is the only one.
            const bool isShownPromo =
                _isShown.Value() && _current.Promo && _current.Promo->FeatureId == event.FeatureId;
            if (isShownPromo && _spots.size() > 1) HideAndShowNext();  // and show the next one
        });
        _connections += DomainEvents::RegisterDomainEventHandler<VanityServiceUpdateEvent>(update);
        _connections += DomainEvents::RegisterDomainEventHandler<LexaroMastersEvent>(update);
        UpdateSpots(true);  // changes may have been missed while this view was disabled
        // OnDisabled disposed the timer but left _isShown as it was. UpdateSpots restarts the
        // waiting only if there were fewer than two spots before, so a rotation that was running
        // must be resumed here. If a transition has just begun, _isShown is false and its timer is
        // left alone.
        if (_isShown.Value()) ScheduleNextSpot();
    }
    void OnDisabled() override {
        _connections.Clear();
        _timer.Dispose();
    }

    // The order of the settings is kept, and DynamicContent expands in place. With DPC,
    // DynamicContent, DailyPuzzle and two promotions, the result is DPC, both promotions,
    // DailyPuzzle, provided that both features are available.
    std::vector<Spot> AvailableSpots(const std::vector<SpotFeature>& features) const {
        std::vector<Spot> spots;
        if (Service<IStreamlineGameModeService>()->IsGameStreamlineMode()) return spots;
        for (SpotFeature feature : features) {
            if (CanStandInAlertSpot(feature)) spots.push_back({feature});
            if (feature != SpotFeature::DynamicContent) continue;
            for (auto& promo : _promos->GetEventPromos(_gameTrigger)) spots.push_back({feature, promo});
        }
        return spots;
    }

    void UpdateSpots(bool hasNewPromos = false) {
        const auto config = Settings::AlertSpots(_gameTrigger);
        // The waiting time and the features fall back separately: a setting with an empty feature
        // list still decides the waiting time.
        _waitingTime = config ? config->WaitingTimeSeconds : WAITING_TIME;
        const bool hasFeatures = config && !config->Features.empty();
        // Must be read before the list is replaced, because the last step needs the old count.
        const size_t previousSpotCount = _spots.size();
        _spots = AvailableSpots(hasFeatures ? config->Features : std::vector{SpotFeature::DynamicContent});
        const auto shownSpot = std::ranges::find(_spots, _current);
        if (!_isShown.Value() || shownSpot == _spots.end()) return HideAndShowNext();
        if (hasNewPromos && shownSpot->Promo) ReloadPromo(shownSpot->Promo);
        UpdateContent();
        // When the list grows from one spot to two, the waiting has to start here. With two or
        // more before, restarting it on each update would keep putting off the change.
        if (previousSpotCount < 2) ScheduleNextSpot();  // a single spot has no timer
    }

    // Shows the current promotion again. It may have changed, for instance because of another language.
    void ReloadPromo(Ref<DynamicEventPromoModel> promo) {
        // The old model stays on show until loading ends. By then the rotation may have moved on,
        // so the result is used only if the current spot still has this FeatureId.
        promo->Load([self = Weak(this), promo](bool loaded) {
            if (!self || !loaded || !self->_current.Promo) return;
            if (self->_current.Promo->FeatureId != promo->FeatureId) return;
            self->_current.Promo = promo;
            self->_currentModel.Set(promo);
            self->UpdateContent();
        });
    }

    // Shows the next spot after the transition.
    void HideAndShowNext() {
        _isShown.Set(false);
        _timer = TickerTimeout(TRANSITION_TIME, [this] { ShowNextSpot(); });
    }
    void ShowNextSpot() {
        if (_spots.empty()) return;
        // The search gives the place of _current, and the entry after it is next. With three
        // spots, index 2 leads to 3, which is past the end and becomes 0. If _current has left the
        // list, the search gives 3 and the sum is 4, which also becomes 0. A single spot follows
        // itself.
        const size_t index = size_t(std::ranges::find(_spots, _current) - _spots.begin()) + 1;
        _current = _spots[index < _spots.size() ? index : 0];
        if (!_current.Promo) return ShowCurrentSpot();
        _current.Promo->Load([self = Weak(this), promo = _current.Promo](bool loaded) {
            if (!self || self->_current.Promo != promo) return;
            if (loaded) return self->ShowCurrentSpot();
            Log::Error(
                "Failed loading AssetConfig for DynamicEventPromo", {{"feature_id", promo->FeatureId}});
            // The spot stays hidden after a failure. _current already is the failed promotion, so
            // the next transition goes on to the entry behind it.
            self->ScheduleNextSpot();
        });
    }
    void ShowCurrentSpot() {
        // The content is set before _isShown, so the spot does not appear with the data of the
        // previous one. _currentModel keeps the last promotion while a feature without one is
        // shown.
        _featureToShow.Set(_current.Type);
        if (_current.Promo) _currentModel.Set(_current.Promo);
        UpdateContent();
        _isShown.Set(true);
        ScheduleNextSpot();
        if (const auto promo = _current.Promo) promo->OnImpression();
    }
    LocalizableString Title() const {
        if (_current.Promo) return {_current.Promo->HeaderCopy, _current.Promo->HeaderCopy};
        if (_current.Type == SpotFeature::DailyPuzzle) return "PUZZLE_TITLE"_text;
        return _current.Type == SpotFeature::DPC ? "DPC_TITLE"_text : "BUTTERFLY_TITLE"_text;
    }
    // Sets its fields for every type of spot, with neutral values where they do not apply.
    // Otherwise the countdown of the puzzle, for example, would linger on a promotion.
    void UpdateContent() {
        _title.Set(Title());
        const bool isPuzzle = _current.Type == SpotFeature::DailyPuzzle;
        _puzzleState.Set(isPuzzle ? _puzzle->State() : DailyPuzzleState::NEW);
        _expirationDate.Set(isPuzzle ? _puzzle->CountdownEnd() : std::nullopt);
        _showExpirationDate.Set(_expirationDate.Value().has_value());
        const int rewards = isPuzzle ? _puzzle->GetCalendarRewardsPendingToClaim() : 0;
        _needsAttention.Set(
            rewards > 0 || (_current.Type == SpotFeature::DPC && _chests->IsReadyToCollect()));
        // Three pending rewards give "3". Without rewards the text is "!", which is what a chest
        // that is ready to collect shows.
        _badgeCount.Set(rewards > 0 ? Concat(rewards) : "!");
        _showLexaroMasterCurrency.Set(_current.Promo && _masters->IsReady() &&
            _masters->HasPrizeBoxLexaroMasterCurrencyReward(_current.Promo->CommodityKey));
    }
    // Keeps the current spot for the waiting time, and longer if a popup is open.
    void ScheduleNextSpot() {
        // A waiting time of zero or less turns the rotation off. The default gives 0.3 + 5 = 5.3
        // seconds, so the transition is not taken from the waiting time.
        if (_spots.size() < 2 || _waitingTime <= 0) return;
        _timer = TickerTimeout(TRANSITION_TIME + _waitingTime, [this] {
            // An open popup puts off the change by another full period. If the list has shrunk
            // below two spots, the call returns without a new timer, and UpdateSpots starts one
            // when the list grows again.
            if (_spots.size() < 2 || Service<IPopupsService>()->IsPopupOpen()) {
                ScheduleNextSpot();
            } else {
                HideAndShowNext();
            }
        });
    }

    void OnClick() {
        // While the spot is hidden, _current may already be a promotion that is still loading, and
        // a click must not open it.
        if (!_isShown.Value()) return;
        if (const auto promo = _current.Promo) {
            if (promo->UseCTAForAlertSpot) {
                promo->CTAButtonClick();
            } else {
                promo->OpenPopup();
            }
            return;
        }
        DomainEvents::Raise(AlertSpotClickedEvent{EnumName(_current.Type), _gameTrigger});
        if (_current.Type == SpotFeature::DailyPuzzle) {
            _puzzle->GoToGame(DailyPuzzleCreationFunnel::RightAlertSpot);
        } else if (_current.Type == SpotFeature::SocialVIP) {
            Service<INavigationService>()->Navigate(NavigationViews::POPUP_SOCIAL_VIP);
        } else if (_chests->IsReadyToCollect() && !_chests->CurrentChallenge()->UpdatedLocally) {
            // What remains here is DPC. A chest that is not ready, or whose challenge is marked
            // UpdatedLocally, opens the chest popup instead of being collected.
            if (NetworkHealthHelper::CheckInternetReachableWithNetworkTimeoutPopup()) {
                _chests->Collect(nullptr);
            }
        } else {
            Service<INavigationService>()->Navigate(NavigationViews::POPUP_DAILY_CHEST);
        }
    }

    Text _gameTrigger;
    Service<IDynamicEventPromoService> _promos;
    Service<IDailyPuzzleService> _puzzle;
    Service<IDailyPointChestService> _chests;
    Service<ILexaroMastersService> _masters;

    std::vector<Spot> _spots;
    Spot _current;
    float _waitingTime = WAITING_TIME;
    TickerTimeout _timer;
    Connections _connections;

    Observable<bool> _isShown, _needsAttention, _showLexaroMasterCurrency, _showExpirationDate;
    Observable<LocalizableString> _title;
    Observable<Text> _badgeCount;
    Observable<DailyPuzzleState> _puzzleState;
    Observable<std::optional<DateTime>> _expirationDate;
    Observable<SpotFeature> _featureToShow;
    Observable<Ref<DynamicEventPromoModel>> _currentModel;
    Observable<Action<>> _onClick{{this, &AlertSpotVM::OnClick}};
};

// The two buttons that the streamlined lobby shows instead of alert spots.
class StreamlineAlertSpotsVM final : public ObservableBehaviour {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _enabled, _inviteFriends, _socialLeaderboard);
    }
    void OnEnabled() override {
        _connections += DomainEvents::RegisterDomainEventHandler<LeveledUpEvent>([this](auto&) { Update(); });
        _connections += DomainEvents::RegisterDomainEventHandler<DefaultGameModeChangedEvent>(
            [this](auto&) { Update(); });
        Update();
    }
    void OnDisabled() override { _connections.Clear(); }
    void Update() {
        // Both conditions are evaluated again on each event, as a new level affects one and a
        // change of the default mode the other. Reaching exactly the unlock level is enough.
        const int unlockLevel = Settings::StreamlineAlertSpotsUnlockLevel();
        _enabled.Set(Service<IStreamlineGameModeService>()->IsGameStreamlineMode() &&
            Service<ILexaroProfileService>()->Self()->Level >= unlockLevel);
    }

    Observable<bool> _enabled;
    Observable<Action<>> _inviteFriends{[] { Service<INativeShareService>()->GenericInvite(); }};
    Observable<Action<>> _socialLeaderboard{
        [] { Service<INavigationService>()->Navigate(NavigationViews::POPUP_SOCIAL_LEADERBOARD); }};
    Connections _connections;
};

}

void RegisterAlertSpots() {
    REGISTER_PARTS(AlertSpotVM, StreamlineAlertSpotsVM);
}

}
