// What players see of blitz games: clocks, cards and two popups.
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
#include "rules/board/api/constants/user_ids.h"
#include "rules/board/mode_rules.h"
#include "sdk/analytics/api/analytics_module.h"
#include "social/api/records/profile.h"

namespace Lexaro {
namespace {

// ---- Clocks ----

class ClockTimerVM final : public ViewModel<ClockTimerModel> {
    static constexpr int64_t FewSeconds = 30;

    void Fields(ObservableBinder& binder) override {
        FIELDS(binder, _isPaused, _isRunningOut, _timeLeft);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        _isPaused.Set(Model()->IsPaused());
        ShowTimeLeft();
    }
    void OnTick() override {
        if (!_isPaused && Model()) ShowTimeLeft();
    }
    void ShowTimeLeft() {
        const TimeSpan left = Model()->CalculateTimeLeft(Clock::Instance()->ServerTime());
        auto seconds = int64_t(left.TotalSeconds());
        // two units are shown
        seconds -= seconds % (left.TotalDays() >= 1 ? 3600 : left.TotalHours() >= 1 ? 60 : 1);
        if (std::exchange(_lastTimeLeftSeconds, seconds) == seconds) return;
        _timeLeft.Set(FormatTime(left, TimeRangeDisplay::SHORT));
        _isRunningOut.Set(seconds < FewSeconds);
    }

    Observable<bool> _isPaused{true}, _isRunningOut;
    Observable<Text> _timeLeft;
    int64_t _lastTimeLeftSeconds = -1;
};

class BlitzHeaderVM final : public ViewModel<BlitzGameModel> {
    void Fields(ObservableBinder& binder) override {
        FIELDS(binder, _timers);
        ViewModel::Fields(binder);
    }
    void OnModelBind() override {
        ViewModel::OnModelBind();
        for (auto& slot : Model()->UserTimers) _timers.Add(slot.Timer);
    }
    void OnModelUnBind() override {
        ViewModel::OnModelUnBind();
        _timers.Clear(false);  // cards show the same clocks
    }

    ObservableList<Ref<ClockTimerModel>> _timers;
};

// ---- Cards ----

struct BlitzGameCard : PvPGameCard {
    BlitzGameCard() { Template = GameCardTemplates::BLITZ; }

    Ref<ClockTimerModel> Timer;       // the player's
    Ref<TournamentModel> Tournament;  // if it is played in one
};

class BlitzGameCardData final : public LivePvpGameCardData {
public:
    explicit BlitzGameCardData(GameCardDataService& list)
        : LivePvpGameCardData(list, GameCardTemplates::BLITZ) {}

private:
    bool IsVisible() const override { return _blitz->IsEnabled(); }
    bool Qualifies(Game game) const override {
        return ModeRules::HasPlayerClocks(game->GameMode) && RunningGameCardData::Qualifies(game) &&
            _blitz->GetOrCreateGame(*game);
    }
    Ref<RunningGameCard> MakeCard(Game game) const override {
        auto card = Make<BlitzGameCard>();
        card->Timer = _blitz->GetOrCreateGame(*game)->Model->SelfTimer().Timer;
        if (Text id = MetadataOf(*game, "TournamentId"); !id.Empty()) {
            card->Tournament = Service<ITournamentService>()->GetOrCreateTournament(id);
        }
        BindPvp(card, game);
        return card;
    }

    Service<BlitzService> _blitz;
};

class BlitzGameCardVM final : public PVPGameCardVM {
    void Fields(ObservableBinder& binder) override {
        FIELDS(binder, _blitzTimer, _tournament);
        PVPGameCardVM::Fields(binder);
    }
    void OnModelUpdate() override {
        PVPGameCardVM::OnModelUpdate();
        _blitzTimer.Set(Model().As<BlitzGameCard>()->Timer);
        _tournament.Set(Model().As<BlitzGameCard>()->Tournament);
    }

    Observable<Ref<ClockTimerModel>> _blitzTimer;
    Observable<Ref<TournamentModel>> _tournament;
};
constexpr char blitzField[] = "_blitzCardModel";

// Tells wherever he may forget it that the player's clock runs.
class RunningClockVM final : public ObservableBehaviour {
    void Fields(ObservableBinder& binder) override { FIELDS(binder, _isRunning, _about, _open); }
    void OnTick() override {
        const auto games = _blitz->GamesAgainstTime();
        std::string about;
        for (auto& game : games) {
            const auto opponent =
                Service<ILexaroProfileService>()->TryGetCachedPlayer(game->UserTimers.back().UserId);
            const Text time =
                FormatTime(game->SelfTimer().Timer->CalculateTimeLeft(Clock::Instance()->ServerTime()),
                    TimeRangeDisplay::SHORT);
            about += Concat(about.empty() ? "<nobr>" : " ·</nobr> <nobr>",
                opponent ? Concat(opponent->DisplayName, ", ", time) : time.Str());
        }
        if (!games.empty()) _about.Set(about + "</nobr>");
        _isRunning.Set(!games.empty());
    }

    Observable<bool> _isRunning;
    Observable<Text> _about;  // whom he plays, and how long he has
    Observable<Action<>> _open{[this] {
        const auto games = _blitz->GamesAgainstTime();
        if (!games.empty()) {
            Service<INavigationService>()->NavigateToGame(
                Service<IGameDataService>()->GetGameById(games[0]->GameId));
        }
    }};
    Service<IBlitzService> _blitz;
};

void StartQuickMatch(const Ref<GameCardModelBase>&) {
    auto match = Make<StartMatchData>(
        StartMatchData{.StartContext = StartContext::Random, .GameMode = GameMode::BLITZ});
    Service<INavigationService>()->Navigate(
        Make<LexaroMatchStartNavigationModel>(Concat(Constants::UserConstants::SEARCHING_USER_ID), match));
}

// ---- Popups ----

// In the help on the board, which all games share.
class BlitzRulesVM final : public ObservableBehaviour {
    void Fields(ObservableBinder& binder) override { FIELDS(binder, _isBlitz, _time); }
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

class BlitzCloseConfirmationPopup final : public DynamicGamePopupContent {
    void ProcessConfig() override {
        DynamicGamePopupContent::ProcessConfig();
        _blitz->CloseGameController.OnCloseConfirmationPopupShown();
    }
    void Accept() override {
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
    Parts::Register<HomeLobbyTypedCardVM<BlitzGameCard, blitzField>>("HomeLobbyBlitzGameCardVM");
    REGISTER_PARTS(BlitzCloseConfirmationPopup, BlitzEnableNotificationsPopup);
}

static void RegisterBlitzServices() {
    auto service = Make<BlitzService>();
    CommonServiceFactory::Register<BlitzService>(service);
    CommonServiceFactory::Register<IBlitzService>(service);

    using enum GameCardTemplates;
    Service<GameCardKinds> kinds;
    kinds->AddProvider(BLITZ, [](auto& list) { return std::make_unique<BlitzGameCardData>(list); });
    kinds->AddOneCard({.kind = MATCH_ME_BLITZ, .section = HomeLobbyCards::MATCH_ME_BLITZ, .belongs = [] {
                           return BlitzService::OffersQuickMatch() &&
                               !Service<IStreamlineGameModeService>()->IsGameStreamlineMode();
                       }});
    kinds->AddHandler(MATCH_ME_BLITZ, StartQuickMatch);
}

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

const Feature BlitzFeature{
    .parts = RegisterBlitz,
    .services = RegisterBlitzServices,
    .popups = NameBlitzPopups,
    .start = {{StartStage::LATE, Initialize<IBlitzService>}},
};

}
