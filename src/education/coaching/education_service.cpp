/*
 * Ties the coach to the rest of the app: the feature switch, the home lobby's cards, the events
 * lobby, the popups and the links. When the feature is first enabled, the service creates the
 * Classroom, whose downloads report to RefreshReadiness; once all have arrived, the feature counts
 * as active and the cards and tiles are told to look again. Until then, requests for a game or a
 * popup are answered with null or lead to the lobby, which waits behind a loading screen. The
 * functions at the end register the service and must have run before a card or a route can reach
 * it.
 */
#include "app/games/cards/game_card_kinds.h"
#include "app/lobby/api/global_popup_manager.h"
#include "education/api/education_service.h"
#include "education/api/ftue_service.h"
#include "education/api/ftue_step.h"
#include "education/api/records/settings.h"
#include "education/coaching/education_analytics.h"
#include "education/coaching/education_views.h"
#include "education/coaching/move_assessment.h"
#include "education/coaching/register.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/of_player.h"
#include "framework/shell/api/loading_screen_service.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/feature_coordinator.h"
#include "metagame/api/player_service.h"
#include "modes/api/events_lobby_service.h"
#include "modes/api/lobby_event.h"
#include "platform/games/api/game_events.h"
#include "rules/modes/api/records/coaching_assessment.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

namespace {

// The service sets `_isReady` in RefreshReadiness alone, and only to true, when `_classroom`
// exists. Code that has tested `_isReady` may therefore use the classroom without a further check.
struct SchoolOfPlayer {
    Ref<Classroom> _classroom;  // null until the feature is first enabled
    bool _isReady = false;
    Connection _tutorialEvents, _gameRemovals;
};

class EducationService final : OfPlayer<SchoolOfPlayer>,
                               public IEducationService,
                               public IFeatureService,
                               public ILobbyEvent,
                               public Tracked {
public:
    void Init() override { Service<IEventsLobbyService>()->RegisterLobbyEventService(*this); }
    void EnabledStatusChange(bool enabled) override {
        // Switching the feature off keeps the classroom, so switching it on again sends no new
        // requests. The event is raised in either case.
        if (enabled && !_classroom) InitServiceData();
        DomainEvents::Raise(FeatureAvailabilityStatusChangedEvent{FeatureLocks::EDUCATION, enabled});
    }

    bool IsFeatureActive() const override { return _isReady; }
    // The lobby shows its tutorial only to players who have no running game with the coach.
    bool IsFtuePending() const override {
        return _classroom && !EducationJoinGameController::ActiveGame() &&
            Service<IFtueService>()->IsSequenceAvailable(FtueSequences::EDUCATION_LOBBY);
    }
    Ref<LexaroPlayerModel> GetTeacherModel() const override {
        // Until the options have arrived, TeacherId() is 0, which must not be looked up as a
        // player.
        return _isReady ? Service<ILexaroPlayerService>()->GetPlayer(_classroom->Join.TeacherId()) : nullptr;
    }

    void TryLaunchEottFTUE() override {
        if (!IsFtuePending() || !Settings::EnableEducationEottFtue()) return;
        Service<ITriggerService>()->CheckTrigger(
            FtueSequences::EDUCATION_EOTT, /*callback=*/nullptr, /*allowDynamic=*/false);
    }

    // ---- Games ----

    GameLocale GetCoachLanguage() const override {
        // A running game keeps its own language, whatever the player has chosen since. If it is in
        // English and the player has picked German, the result is English; German counts from the
        // next game on.
        auto game = EducationJoinGameController::ActiveGame();
        if (game && game->GameLocale()) return *game->GameLocale();
        return _classroom ? _classroom->Language.Locale() : GameLocale::English_US;
    }
    Text GetRecommendedCoachingLevel() const override {
        return _classroom ? _classroom->Join.RecommendedCoachingLevel() : nullptr;
    }

    void CreateGame(Answer<Ref<GameDetailDto>> onGameCreate, const Text& funnel) override {
        // The caller gets its answer even when no game can be created yet, so it isn't left
        // waiting.
        if (!_isReady) return onGameCreate(nullptr);
        _classroom->Join.CreateGame(std::move(onGameCreate), funnel);
    }
    void OpenGame(const Text& funnel, const Text& section, Answer<bool> entered) override {
        // While the lobby's tutorial is pending, a tap on the card leads to the lobby instead of a
        // game. That is reported as a LOBBY click, and `entered` gets false because no match was
        // entered. Callers may pass null for it, as the card does.
        if (_isReady && !IsFtuePending()) {
            return _classroom->Join.OpenGame(funnel, section, std::move(entered));
        }
        EducationAnalytics::SendEducationCardClicked(EducationAnalytics::CardClick::LOBBY, section);
        Service<INavigationService>()->Navigate(NavigationViews::POPUP_EDUCATION_LOBBY);
        if (entered) entered(false);
    }

    // ---- Popups ----

    Ref<Object> CreateEducationStatsModel(const GameDetailDto& game) override {
        // A game's own figures travel with its data, so no request is needed. Games without the
        // coach's parcel or without statistics give null. The result is a plain Object, which
        // OpenStatsPopup turns back into EducationStatsModel.
        auto education = GetParcel<EducationDataParcel>(game.Data);
        if (!education || !education->Statistics) return nullptr;
        return Make<EducationStatsModel>(
            education->Statistics->LocalizedLabelsByKey, education->Statistics->Aggregations);
    }
    void RefreshStats() override {
        if (_classroom) _classroom->Stats.Download();
    }
    void OpenStatsPopup(const Ref<Object>& stats) override {
        Service<IPopupsService>()->OpenPopup(EducationPopups::Stats(stats.As<EducationStatsModel>()));
    }

    // If the server's answers are still missing, a loading screen waits for them. RefreshReadiness then opens
    // the lobby.
    void OpenLobbyPopup(Answer<bool> opened) {
        // `this` marks the loading screen as the lobby's. RefreshReadiness asks for the same mark
        // to find out whether somebody is waiting for the lobby.
        if (_classroom && !_isReady) Service<ILoadingScreenService>()->StartLoading(this);
        GlobalPopupManager::Open(_isReady ? EducationPopups::Lobby(_classroom) : nullptr, std::move(opened));
    }
    Ref<PopupConfig> GetGlossaryPopupConfig() const {
        return _isReady ? EducationPopups::Glossary(_classroom) : nullptr;
    }
    Ref<PopupConfig> GetStatsPopupConfig() const {
        return _isReady ? EducationPopups::Stats(_classroom->Stats.Model) : nullptr;
    }

    // ---- Its tile in the events lobby ----

    EventFeatureModel GetEventFeatureModel() const override {
        return {.Id = LobbyEventId::Education, .BadgeCategory = ""};
    }
    FeatureLocks FeatureLock() const override { return FeatureLocks::EDUCATION; }
    bool IsConfigEnabled() const override {
        return Service<IFeatureCoordinator>()->IsConfigEnabled(FeatureName::EDUCATION);
    }
    bool IsLocked() const override {
        return Service<IFeatureCoordinator>()->IsLocked(FeatureName::EDUCATION);
    }
    bool ExistsModel() const override { return _isReady; }
    Ref<EventConfigModel> GetEventConfigModel() override { return Make<EventConfigModel>(); }
    Text GetDescriptionText() const override { return "EVENTS_LOBBY_EDUCATION_DESCRIPTION"_text.Localize(); }
    bool GetIsNew() const override { return IsFtuePending(); }
    int NumberOfPendingRewards() const override { return 0; }
    void OnActiveClicked(EventsLobbyContainerId container) override {
        EducationAnalytics::SendEventsLobbyPressed(container);
        Service<INavigationService>()->Navigate(NavigationViews::POPUP_EDUCATION_LOBBY);
    }

private:
    void InitServiceData() {
        _classroom = Make<Classroom>([this] { RefreshReadiness(); });
        // The end of the lobby's tutorial makes IsFtuePending false. The tile in the events lobby
        // then no longer counts as new, so the listeners have to ask again.
        _tutorialEvents =
            DomainEvents::RegisterDomainEventHandler<FtueStepEvent>([](const FtueStepEvent& step) {
                if (step.SequenceType == FtueSequences::EDUCATION_LOBBY && step.IsComplete) {
                    RaiseStatusEvents();
                }
            });
        // Without a running game, the card for a new one is shown again.
        _gameRemovals = DomainEvents::RegisterDomainEventHandler<GameRemovedEvent>([this](auto&) {
            // Before the service is ready there is nothing to show again; RefreshReadiness raises
            // the same events when the time comes.
            if (_isReady) RaiseStatusEvents();
        });
    }
    void RefreshReadiness() {
        // Runs after each successful download, so most early calls end here. The test for null
        // covers an answer that arrives while the Classroom is still being constructed and isn't
        // assigned yet.
        if (!_classroom || !_classroom->IsReady()) return;
        // Later downloads, such as those after a change of the menu language, stop here and don't
        // announce the feature again. The flag is set before the events are raised, so that their
        // handlers already find the feature active.
        if (std::exchange(_isReady, true)) return;
        RaiseStatusEvents();
        Service<ILoadingScreenService> loading;
        // Without a loading screen from OpenLobbyPopup, nobody has asked for the lobby, and it
        // must not open by itself. Otherwise the navigation leads back to OpenLobbyPopup, which
        // now has a popup to open.
        if (!loading->IsLoading(this)) return;
        loading->StopLoading(this);
        Service<INavigationService>()->Navigate(NavigationViews::POPUP_EDUCATION_LOBBY);
    }
    static void RaiseStatusEvents() {
        // The first event makes the home lobby's card check its condition again, see AddGameCard;
        // the second is for the tile in the events lobby.
        EducationFeatureStatusReadyEvent::Raise();
        LobbyEventChangedEvent::Raise(LobbyEventId::Education);
    }
};

void AddGameCard() {
    // This card offers a new game, so it disappears while a game with the coach is running.
    auto canStartGame = [] {
        return Service<IEducationService>()->IsFeatureActive() && !EducationJoinGameController::ActiveGame();
    };
    Service<GameCardKinds> kinds;
    kinds->AddSingleCardKind({.kind = GameCardTemplates::EDUCATION,
        .section = HomeLobbyCards::EDUCATION,
        .isAvailable = canStartGame,
        .subscribe = SubscribeTo<EducationFeatureStatusReadyEvent>});
    kinds->AddHandler(GameCardTemplates::EDUCATION, [](auto& card) {
        // The same card appears in the lobby and during a match, and the current route tells which
        // it was. Positions count from 0 but are reported from 1: the first card gives
        // "active_game_tray_1" in the lobby and "end_of_turn_tray_1" in a match.
        const bool isInLobby = Service<INavigationService>()->Current()->Route != NavigationRoute::GAME;
        const char* funnel = isInLobby ? "HomeLobbyCards" : "Eott";
        const char* section = isInLobby ? "active_game_tray_" : "end_of_turn_tray_";
        Service<IEducationService>()->OpenGame(funnel, Concat(section, card->PositionIndex + 1), nullptr);
    });
}

}

static void RegisterEducationServices() {
    using enum NavigationViews;
    // One object serves as the education service and as the feature's service, so the feature
    // coordinator switches the same instance that the rest of the app asks for games.
    auto service = Make<EducationService>();
    CommonServiceFactory::Register<IEducationService>(service);
    CommonServiceFactory::Register<IBoardMoveAssessmentController>(
        MakeEducationBoardMoveAssessmentController());
    Service<IFeatureCoordinator>()->SetFeatureService(FeatureName::EDUCATION, service,
        {.IsOn = Settings::EducationFeatureEnabled, .Name = "education", .Lock = FeatureLocks::EDUCATION});

    Service<GlobalPopupManager> router;
    // The lobby needs the full handler, because it may have to start a loading screen and must
    // pass on the answer. The other two popups only supply a config, which is null until the
    // service is ready.
    router->Add(POPUP_EDUCATION_LOBBY, [self = Weak(service.Get())](auto&, Answer<bool> opened) {
        self->OpenLobbyPopup(std::move(opened));
    });
    router->AddPopup(POPUP_EDUCATION_GLOSSARY,
        [self = Weak(service.Get())](auto&) { return self->GetGlossaryPopupConfig(); });
    router->AddPopup(
        POPUP_EDUCATION_STATS, [self = Weak(service.Get())](auto&) { return self->GetStatsPopupConfig(); });
    AddGameCard();
}

// The link leads to the same view as the tile in the events lobby. A player who arrives by it
// before the downloads are done therefore also gets the loading screen first.
const Feature CoachingFeature{
    .parts = RegisterCoaching,
    .services = RegisterEducationServices,
    .start = {{StartStage::LATE, Initialize<FeatureName::EDUCATION>}},
    .links = {{TopLevelRoute::EDUCATION_LOBBY, NavigationViews::POPUP_EDUCATION_LOBBY}},
};

}
