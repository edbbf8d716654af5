/*
 * Plugs duels and the gauntlet into the app: their services, popups, lobby cards, view parts,
 * start steps and links all hang on the one Feature record at the end. A card's availability test
 * decides whether the ladder shows among the player's games, and the card's handler decides where
 * a tap leads. LobbyEventChangedEvent ties the parts together: the card kinds subscribe to it, and
 * enabled card view models answer it by rereading their ladder from the service. The ladder itself
 * stays in the services, so the cards only mirror it.
 */
#include "modes/ladders/register.h"

#include "app/games/cards/game_card_kinds.h"
#include "app/lobby/api/global_popup_manager.h"
#include "base/culture.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/triggers.h"
#include "metagame/progression/feature_popups.h"
#include "modes/ladders/duels/duels_match_start_popup.h"
#include "modes/ladders/duels/duels_reward_popup.h"
#include "modes/ladders/duels/duels_service.h"
#include "modes/ladders/duels/duels_summary.h"
#include "modes/ladders/gauntlet/gauntlet_lobby.h"
#include "modes/ladders/gauntlet/gauntlet_popups.h"
#include "modes/ladders/gauntlet/gauntlet_service.h"
#include "modes/ladders/gauntlet/gauntlet_transition.h"

namespace Lexaro {

namespace {

// The lock is tested before the ladder, so locked duels keep a card even without a current ladder.
// An expired ladder keeps its card only while rewards are unclaimed, and a finished one has none.
bool HasDuelsCard() {
    auto duels = TheDuels();
    if (!duels) return false;
    if (duels->IsLocked()) return true;
    auto ladder = duels->Current();
    return ladder && !ladder->IsDone() && (!ladder->HasExpired() || ladder->HasUnclaimedRewards());
}

// While duels are locked, the card tells the level at which they are unlocked.
Ref<GameCardModelBase> CreateDuelsCard() {
    // Dereferences TheDuels() without a test, so it may run only where HasDuelsCard has found the
    // service.
    auto card = Make<StaticGameCard>();
    // The lock is read once, when the card is made. The tap handler goes by this field and not by
    // the service, so a tap matches what the card shows.
    card->Locked = TheDuels()->IsLocked();
    if (card->Locked) card->HomeLobbyTemplate = HomeLobbyCards::LOCKED_DUELS;
    return card;
}

// Unlike duels, a locked gauntlet has no card. HasActiveEvent() must be tested before
// CurrentGauntlet() is dereferenced, which the order of the && terms ensures.
bool HasGauntletCard() {
    auto gauntlet = TheGauntlet();
    return gauntlet && gauntlet->HasActiveEvent() && !gauntlet->IsLocked() &&
        !gauntlet->CurrentGauntlet()->IsMapComplete();
}

// The base of the cards that show duels and the gauntlet among the player's games.
class LadderCardVM : public ObservableBehaviour {
protected:
    // Runs on enabling and again on each lobby event while the card is enabled, so an
    // implementation has to cope with a ladder that has gone.
    virtual void UpdateValues() = 0;
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _progress, _nextFreeToEnter, _freeToEnter, _timerFinished);
    }
    void ShowProgress(const TreeClimbModel& ladder, const ProgressModel& progress) {
        // The localized text is a pattern that gets the progress as its first argument and the
        // goal as its second.
        _progress.Set(
            Format(progress.ProgressbarTextKey.Localize(), progress.Progress, progress.ProgressGoal));
        _nextFreeToEnter.Set(ladder.CooldownExpireTime());
        _freeToEnter.Set(ladder.IsFree());
    }

private:
    void OnEnabled() override {
        // The handler captures a plain `this`, so the connection is dropped in OnDisabled. The
        // direct call after it catches up on changes that happened while the card was disabled.
        _updateConnection = DomainEvents::RegisterDomainEventHandler<LobbyEventChangedEvent>(
            [this](auto&) { UpdateValues(); });
        UpdateValues();
    }
    void OnDisabled() override { _updateConnection = {}; }

    Observable<Text> _progress;
    Observable<DateTime> _nextFreeToEnter;
    Observable<bool> _freeToEnter;
    // Frees the entry on the spot when the countdown ends, without waiting for an event. The next
    // UpdateValues replaces the value with the ladder's own answer.
    Observable<Action<>> _timerFinished{[this] { _freeToEnter.Set(true); }};
    Connection _updateConnection;
};

class DuelsLobbyVM final : public LadderCardVM {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _duelsExpire, _readyToCollectMax);
        LadderCardVM::Fields(binder);
    }
    void UpdateValues() override {
        auto ladder = TheDuels()->Current();
        if (!ladder) return;
        ShowProgress(*ladder, *ladder->ProgressModel);
        _duelsExpire.Set(ladder->ExpireTime());
        // With a goal of 10, positions 10 and 12 both count as ready, until the ladder is done.
        _readyToCollectMax.Set(ladder->Position >= ladder->Goal && !ladder->IsDone());
    }

    Observable<DateTime> _duelsExpire;
    Observable<bool> _readyToCollectMax;
};

class GauntletGameCardVM final : public LadderCardVM {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _eventEnd);
        LadderCardVM::Fields(binder);
    }
    void UpdateValues() override {
        auto ladder = TheGauntlet()->CurrentGauntlet();
        // Without a ladder the card keeps its last values.
        if (!ladder) return;
        ShowProgress(*ladder, *ladder->ProgressModel);
        _eventEnd.Set(ladder->ExpireTime());
    }

    Observable<DateTime> _eventEnd;
};

}

static void RegisterLadderServices() {
    using enum NavigationViews;
    CommonServiceFactory::Register<IDuelsLeaderboardService, DuelsLeaderboardService>();
    CommonServiceFactory::Register<IGauntletService, GauntletService>();

    Service<GlobalPopupManager> router;
    router->AddPopup(POPUP_DUELS_MATCH_START, [](auto&) -> Ref<PopupConfig> {
        // A link can lead here while duels are still locked.
        if (auto locked = LockedFeaturePopupContent::ConfigIfLocked(FeatureLocks::DUELS)) return locked;
        return Make<DuelsMatchStartPopup::Config>();
    });
    router->AddPopup(POPUP_LOBBY_GAUNTLET, [](auto& nav) -> Ref<PopupConfig> {
        auto locked = LockedFeaturePopupContent::ConfigIfLocked(FeatureLocks::GAUNTLET);
        // The lock popup appears only if the gauntlet is also enabled in the config. Otherwise
        // even a locked gauntlet goes on to CreateLobbyPopupConfig.
        if (locked && TheGauntlet()->IsConfigEnabled()) return locked;
        return TheGauntlet()->CreateLobbyPopupConfig(nav.Id == GauntletLobbyPopup::FROM_CAROUSEL);
    });
    router->AddPopup(POPUP_HOW_TO_PLAY_GAUNTLET, [](auto&) { return GauntletNotice("HowToPlay"); });
    router->AddPopup(POPUP_BOOST_INFO_GAUNTLET, [](auto&) { return GauntletNotice("BoostInfo"); });

    Service<GameCardKinds> kinds;
    // Duels need a makeCard of their own because their card looks different while locked. The
    // gauntlet below has no locked card and does without one.
    kinds->AddSingleCardKind({.kind = GameCardTemplates::DUELS,
        .section = HomeLobbyCards::DUELS,
        .isAvailable = HasDuelsCard,
        .makeCard = CreateDuelsCard,
        .subscribe = SubscribeTo<LobbyEventChangedEvent>});
    kinds->AddSingleCardKind({.kind = GameCardTemplates::GAUNTLET,
        .section = HomeLobbyCards::GAUNTLET,
        .needsNetwork = false,
        .isAvailable = HasGauntletCard,
        .subscribe = SubscribeTo<LobbyEventChangedEvent>});
    kinds->AddHandler(GameCardTemplates::DUELS, [](auto& card) {
        if (card->Locked) {
            Service<ITriggerService>()->CheckTrigger(Triggers::ClickLockedDuels);
        } else {
            Service<INavigationService>()->Navigate(POPUP_DUELS_MATCH_START);
        }
    });
    kinds->AddHandler(GameCardTemplates::GAUNTLET, [](auto&) {
        // A game in progress goes first; the lobby opens only if there was none to resume.
        if (!TheGauntlet()->TryResumeGameInProgress()) TheGauntlet()->OpenLobby(/*fromCarousel=*/false);
    });
}

static void RegisterLadders() {
    Assets::RegisterData<GauntletStageMapper>("GauntletStageMapper");
    // LadderCardVM is missing here because it is abstract; its two subclasses bind its fields
    // through their own Fields().
    REGISTER_PARTS(DuelsLobbyVM, DuelsMatchStartPopup, DuelsBackground, DuelsTrack, DuelsCollectionVM,
        DuelsTierVM, GauntletGameCardVM, GauntletLobbyPopup, GauntletMapVM, GauntletStageVM,
        GauntletMapLevelVM, GauntletMapProgressBarVM, GauntletMapSafeZoneVM, GauntletTransitionVM);
    RegisterDuelsRewardPopup();
    RegisterDuelsSummary();
    RegisterDuelsBoard();
    RegisterGauntletPopups();
    RegisterGauntletBoard();
}

// Only the first link names a lock. The second leads to the same popup, whose factory tests the
// lock itself, so both routes end at the lock popup while duels are locked.
const Feature LaddersFeature{
    .parts = RegisterLadders,
    .services = RegisterLadderServices,
    .start = {{StartStage::LATE, Initialize<IDuelsLeaderboardService>},
        {StartStage::LATE, Initialize<IGauntletService>}},
    .links = {{.route = TopLevelRoute::DUELS_LOBBY,
                  .view = NavigationViews::POPUP_DUELS_MATCH_START,
                  .lock = FeatureLocks::DUELS},
        {TopLevelRoute::DUELS_EVENT_MATCH_START_POPUP, NavigationViews::POPUP_DUELS_MATCH_START}},
    .facts = {{"DuelsCooldown", [] { return !TheDuels()->IsFree(); }}},
};

}
