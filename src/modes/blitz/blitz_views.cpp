// The views of blitz games: clocks, cards and popups.
#include "app/games/api/start_match.h"
#include "app/games/cards/game_card_kinds.h"
#include "app/games/cards/game_card_vm.h"
#include "app/games/cards/running_game_cards.h"
#include "app/games/cards/typed_card_vm.h"
#include "app/games/game_records.h"
#include "engine/parts.h"
#include "framework/assets/time_format.h"
#include "framework/shell/api/dynamic_game_popup.h"
#include "framework/shell/api/navigation_service.h"
#include "match/core/api/game_service.h"
#include "match/core/game_data.h"
#include "metagame/api/dynamic_content_rule_service.h"
#include "metagame/api/profile_service.h"
#include "modes/api/streamline_service.h"
#include "modes/api/tournament_service.h"
#include "modes/blitz/blitz_service.h"
#include "modes/blitz/register.h"
#include "platform/games/api/game_data_service.h"
#include "rules/board/api/constants/user_ids.h"
#include "rules/board/mode_rules.h"
#include "sdk/analytics/api/analytics_module.h"
#include "social/api/records/profile.h"

namespace Lexaro {
namespace {

// ---- Clocks ----

class ClockTimerVM final : public ViewModel<ClockTimerModel> {
    // The comparison in ShowTimeLeft is strict and uses the rounded seconds: 30.4 seconds count as
    // 30 and aren't running out yet, while 29.9 count as 29 and are.
    static constexpr int64_t RunningOutSeconds = 30;

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _isPaused, _isRunningOut, _timeLeft);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        _isPaused.Set(Model()->IsPaused());
        ShowTimeLeft();
    }
    // A paused clock gets its text from OnModelUpdate alone. Ticks skip it, and they also skip a
    // view that has no model at the moment.
    void OnTick() override {
        if (!_isPaused && Model()) ShowTimeLeft();
    }
    void ShowTimeLeft() {
        const TimeSpan left = Model()->CalculateTimeLeft(Clock::Instance()->ServerTime());
        auto seconds = int64_t(left.TotalSeconds());
        // The text has two units, such as hours and minutes, and only changes when the smaller one does.
        int64_t smallerUnit = 1;
        if (left.TotalDays() >= 1) {
            smallerUnit = 3600;
        } else if (left.TotalHours() >= 1) {
            smallerUnit = 60;
        }
        // Rounds down to the smaller unit shown. With 3h 25m 40s left, 12340 seconds become 12300,
        // and this number stays the same until less than 3h 25m is left. With a day or more, whole
        // hours count in the same way.
        seconds -= seconds % smallerUnit;
        // An unchanged number means an unchanged text, so the formatting and both observables are
        // skipped on most ticks of a long clock. The field starts at -1, which no time left can
        // equal because clocks stop at 0, so the first call gets through.
        if (_lastTimeLeftSeconds == seconds) return;
        _lastTimeLeftSeconds = seconds;
        _timeLeft.Set(FormatTime(left, TimeRangeDisplay::SHORT));
        _isRunningOut.Set(seconds < RunningOutSeconds);
    }

    Observable<bool> _isPaused{true}, _isRunningOut;
    Observable<Text> _timeLeft;
    int64_t _lastTimeLeftSeconds = -1;
};

class BlitzHeaderVM final : public ViewModel<BlitzGameModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _timers);
        ViewModel::Fields(binder);
    }
    // The list gets the model's own timer objects, not copies, so they go on being updated by the
    // game. Binding fills the list and unbinding empties it. Without that, a view that is bound
    // again would show the former game's clocks before the new ones.
    void OnModelBind() override {
        ViewModel::OnModelBind();
        for (auto& slot : Model()->UserTimers) _timers.Add(slot.Timer);
    }
    void OnModelUnBind() override {
        ViewModel::OnModelUnBind();
        // Cards show the same clocks, so these must not be disposed.
        _timers.Clear(/*disposeChildren=*/false);
    }

    ObservableList<Ref<ClockTimerModel>> _timers;
};

// ---- Cards ----

struct BlitzGameCard : PvPGameCard {
    BlitzGameCard() { Template = GameCardTemplates::BLITZ; }

    Ref<ClockTimerModel> Timer;  // the player's clock
    Ref<TournamentModel> Tournament;  // null for a game outside tournaments
};

class BlitzGameCardData final : public LivePvpGameCardData {
public:
    explicit BlitzGameCardData(GameCardDataService& list)
        : LivePvpGameCardData(list, GameCardTemplates::BLITZ) {}

private:
    bool IsVisible() const override { return _blitz->IsEnabled(); }
    // The order matters: GetOrCreateGame creates a controller for a game that has none, so it
    // comes last, for games that have passed the other two tests. It returns null for a game that
    // isn't a blitz game, and such a game gets no card.
    bool BelongsInList(Game game) const override {
        return ModeRules::HasPlayerClocks(game->GameMode) && RunningGameCardProvider::BelongsInList(game) &&
            _blitz->GetOrCreateGame(*game);
    }
    // Expects a game that BelongsInList has accepted, as the result of GetOrCreateGame is used
    // here without a null check.
    Ref<RunningGameCard> MakeCard(Game game) const override {
        auto card = Make<BlitzGameCard>();
        // The card refers to the live clock instead of storing a number, so the time on it can go
        // on without a new card.
        card->Timer = _blitz->GetOrCreateGame(*game)->Model->SelfTimer().Timer;
        if (Text id = MetadataOf(*game, "TournamentId"); !id.Empty()) {
            card->Tournament = Service<ITournamentService>()->GetOrCreateTournament(id);
        }
        FillPvpCard(card, game);
        return card;
    }

    Service<BlitzService> _blitz;
};

// The model has to be a BlitzGameCard, because OnModelUpdate uses the result of the cast
// unchecked. BlitzGameCardData makes such cards.
class BlitzGameCardVM final : public PVPGameCardVM {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _blitzTimer, _isTournament);
        PVPGameCardVM::Fields(binder);
    }
    void OnModelUpdate() override {
        PVPGameCardVM::OnModelUpdate();
        _blitzTimer.Set(Model().As<BlitzGameCard>()->Timer);
        _isTournament.Set(Model().As<BlitzGameCard>()->Tournament != nullptr);
    }

    Observable<Ref<ClockTimerModel>> _blitzTimer;
    Observable<bool> _isTournament;
};
// A named array is needed because a string literal can't be passed directly as a pointer template
// argument. RegisterBlitz passes it to HomeLobbyTypedCardVM.
constexpr char BlitzCardField[] = "_blitzCardModel";

// Shown outside the board while the player's clock is running in a game. A tap opens the most urgent game.
class RunningClockVM final : public ObservableBehaviour {
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _isRunning, _about, _open); }
    // Builds the whole text anew on each tick, as the times, the games and the cached profiles can
    // all change in between. An opponent whose profile isn't cached is left out, and only the time
    // appears.
    void OnTick() override {
        const auto games = _blitz->GamesWithRunningClock();
        std::string gameList;
        for (auto& game : games) {
            const auto opponent =
                Service<ILexaroProfileService>()->TryGetCachedPlayer(game->UserTimers.back().UserId);
            const TimeSpan left = game->SelfTimer().Timer->CalculateTimeLeft(Clock::Instance()->ServerTime());
            const Text time = FormatTime(left, TimeRangeDisplay::SHORT);
            // <nobr> keeps the opponent's name and the time on one line.
            const char* separator = gameList.empty() ? "<nobr>" : " ·</nobr> <nobr>";
            const std::string entry = opponent ? Concat(opponent->DisplayName, ", ", time) : time.Str();
            // The separator ends the entry before it and begins the next one. Two games read "Ann,
            // 1m 5s · Bob, 40s", where the line can only break after the dot. The last entry is
            // closed after the loop.
            gameList += Concat(separator, entry);
        }
        // Without games, the old text stays and only _isRunning changes. Otherwise the text would
        // become a lone closing tag.
        if (!games.empty()) _about.Set(gameList + "</nobr>");
        _isRunning.Set(!games.empty());
    }

    Observable<bool> _isRunning;
    Observable<Text> _about;  // each opponent, and the player's time left
    // Asks for the games again, since a clock may have stopped after the last tick. In that case
    // the tap does nothing. Taking the first game relies on GamesWithRunningClock putting the most
    // urgent one there.
    Observable<Action<>> _open{[this] {
        const auto games = _blitz->GamesWithRunningClock();
        if (!games.empty()) {
            Service<INavigationService>()->NavigateToGame(
                Service<IGameDataService>()->GetGameById(games[0]->GameId));
        }
    }};
    Service<IBlitzService> _blitz;
};

// There is no opponent yet, so the navigation gets SEARCHING_USER_ID in place of a player's id.
// The card itself isn't needed.
void StartQuickMatch(const Ref<GameCardModelBase>&) {
    auto match = Make<StartMatchData>(
        StartMatchData{.StartContext = StartContext::Random, .GameMode = GameMode::BLITZ});
    Service<INavigationService>()->Navigate(
        Make<LexaroMatchStartNavigationModel>(Concat(Constants::UserConstants::SEARCHING_USER_ID), match));
}

// ---- Popups ----

// The rules of blitz in the board's help popup, which all games share. Other games don't show them.
class BlitzRulesVM final : public ObservableBehaviour {
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _isBlitz, _time); }
    // Runs once for each popup, which is enough because the limit for the whole game is shown, not
    // the time left. A limit of 100 seconds reads "1m 40s". Without a game, or without clock data
    // in it, _isBlitz is false and _time stays unset.
    void OnCreated() override {
        const auto game = Service<ILexaroGameService>()->Game();
        const auto clocks = game ? game->BlitzTimerDataParcel : nullptr;
        _isBlitz.Set(clocks != nullptr);
        if (clocks) {
            _time.Set(FormatTime(
                TimeSpan::FromSeconds(clocks->TimeLimitSeconds), TimeRangeDisplay::SHORT_WITHOUT_ZEROES));
        }
    }

    Observable<bool> _isBlitz;
    Observable<Text> _time;
};

// Passes the player's answer on to the CloseGameController of the shared service, which decides
// about leaving the board.
class BlitzCloseConfirmationPopup final : public DynamicGamePopupContent {
    void ProcessConfig() override {
        DynamicGamePopupContent::ProcessConfig();
        _blitz->CloseGameController.OnCloseConfirmationPopupShown();
    }
    void Accept() override {
        // A tap while the popup is closing is dropped. Otherwise the controller could get two
        // answers, such as a cancel after an accept.
        if (IsBeingClosed()) return;
        DynamicGamePopupContent::Accept();
        _blitz->CloseGameController.OnCloseConfirmationPopupAccepted();
    }
    void Cancel() override {
        if (IsBeingClosed()) return;
        DynamicGamePopupContent::Cancel();
        _blitz->CloseGameController.OnCloseConfirmationPopupCanceled();
    }

    Service<BlitzService> _blitz;
};

class BlitzEnableNotificationsPopup final : public DynamicGamePopupContent {
    void ProcessConfig() override {
        DynamicGamePopupContent::ProcessConfig();
        _blitz->EnableNotificationsController.OnEnableNotificationsPopupShown();
    }
    void Accept() override {
        if (IsBeingClosed()) return;
        DynamicGamePopupContent::Accept();
        _blitz->EnableNotificationsController.OnEnableNotificationsPopupAccepted();
    }
    void Cancel() override {
        if (IsBeingClosed()) return;
        DynamicGamePopupContent::Cancel();
        _blitz->EnableNotificationsController.OnEnableNotificationsPopupCanceled();
    }

    Service<BlitzService> _blitz;
};

}

static void RegisterBlitz() {
    REGISTER_PARTS(ClockTimerVM, BlitzHeaderVM, BlitzGameCardVM, RunningClockVM, BlitzRulesVM);
    Parts::Register<HomeLobbyTypedCardVM<BlitzGameCard, BlitzCardField>>("HomeLobbyBlitzGameCardVM");
    REGISTER_PARTS(BlitzCloseConfirmationPopup, BlitzEnableNotificationsPopup);
}

// Both registrations hold the same object. Cards and popups ask for BlitzService and the running
// clock asks for IBlitzService, so a second object would split the games and their clocks between
// them.
static void RegisterBlitzServices() {
    auto service = Make<BlitzService>();
    CommonServiceFactory::Register<BlitzService>(service);
    CommonServiceFactory::Register<IBlitzService>(service);

    using enum GameCardTemplates;
    Service<GameCardKinds> kinds;
    kinds->AddProvider(BLITZ, [](auto& list) { return std::make_unique<BlitzGameCardData>(list); });
    // The condition is a function, so it can be evaluated when the card is considered, not just at
    // startup.
    kinds->AddSingleCardKind(
        {.kind = MATCH_ME_BLITZ, .section = HomeLobbyCards::MATCH_ME_BLITZ, .isAvailable = [] {
             return BlitzService::OffersQuickMatch() &&
                 !Service<IStreamlineGameModeService>()->IsGameStreamlineMode();
         }});
    kinds->AddHandler(MATCH_ME_BLITZ, StartQuickMatch);
}

// The registered names differ from those of the assets: the question before leaving a blitz game
// uses the prefab AreYouSure_Tournament. Changing one name doesn't require changing the other.
static void NameBlitzPopups() {
    auto notifications = Make<DynamicGamePopupConfig>(
        "EnableNotificationsPopup", "popups/gamerooms/enablenotificationspopup.ab");
    notifications->UpdateAnalyticsData(Make<PopupContentAnalyticsModel>("notification_popup",
        "notification_popup", UIScreenType::Popup, "notifications", "settings", "enable_notifications"));
    Service<IDynamicContentRuleService> rules;
    rules->RegisterGamePopup("BlitzEnableNotificationsPopup", notifications);
    rules->RegisterGamePopup("BlitzCloseConfirmationPopup",
        Make<DynamicGamePopupConfig>("AreYouSure_Tournament", "popups/gamerooms/areyousuretournament.ab"));
}

// A const at namespace scope is visible in its own source file only, unless it was declared extern
// before. So register.h has to be included here. The start step needs the IBlitzService that
// RegisterBlitzServices registers.
const Feature BlitzFeature{
    .parts = RegisterBlitz,
    .services = RegisterBlitzServices,
    .popups = NameBlitzPopups,
    .start = {{StartStage::LATE, Initialize<IBlitzService>}},
};

}
