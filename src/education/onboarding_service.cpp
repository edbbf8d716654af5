/*
 * Decides which players get the guided first turns and leads them through. Init() picks a variant
 * into _ftueConfig, startup navigation then opens a first game against a bot or the lobby, and the
 * methods for the board show the greeting, the popups and the end-of-turn tray.
 * IsPlayingOnboardingTurns() guards the guided steps, and a null _ftueConfig means that there are
 * none. What must outlast a restart is kept in PlayerPrefsProxy.
 */
#include "education/onboarding_service.h"

#include "app/games/api/start_games_popup.h"
#include "app/startup/app_config.h"
#include "education/api/records/settings.h"
#include "education/api/triggers.h"
#include "education/onboarding_analytics.h"
#include "framework/assets/api/asset_service.h"
#include "framework/mvvm/game_console.h"
#include "framework/mvvm/main.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/toast_service.h"
#include "framework/shell/api/trigger_service.h"
#include "match/board/api/board_events.h"
#include "match/core/api/game_service.h"
#include "match/core/game_data.h"
#include "metagame/api/profile_service.h"
#include "modes/api/streamline_service.h"
#include "platform/foundation/random.h"
#include "platform/games/api/deep_link_service.h"
#include "platform/services/api/account_service.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/turn_actions.h"
#include "social/api/records/profile.h"

namespace Lexaro {

static constexpr int MAX_LEVEL_FOR_ONBOARDING = 2;
// The opponent when the variant names none, that is, when FirstChallengerBotId is below 1.
static constexpr int DOVO_PRACTICE_BOT_ID = 8334173;

using Variant = LexaroOnboardingConfig;
const RecordType Variant::record = RecordType::Of<Variant>("LexaroOnboardingConfig",
    {RECORD_FIELDS(Variant, ShowAuthGate = 1, ShowStartGamesPopupAfterFirstTurn = 2,
        ShowFbButtonOnStartGamesPopup = 3, ShowFbPopupAfterFirstTurn = 4, ShowGemsTutorialOnFirstDpc = 5,
        TutorialTurnsBeforeEnterLobby = 6, UseNewWordingOnEottTutorial = 7,
        ShowFbPopupAfterOnboardingFinished = 8, FirstChallengerBotId = 9)});

using AbTest = LexaroOnboardingAbTestConfig;
const RecordType AbTest::record =
    RecordType::Of<AbTest>("LexaroOnboardingAbTestConfig", {RECORD_FIELDS(AbTest, Weights = 1, Configs = 2)});

static constexpr const char* DisabledKey = "onboarding-disabled-by-console";
static constexpr const char* CaseNumberKey = "onboarding-case-number";  // the index of the player's variant
static constexpr const char* SwitchedModeKey = "switchedMode";
// Set where players can connect to Facebook, when this has led to an account that the player had already.
static constexpr const char* FbConnectedKey = "onboarding-fb-connected";

static const LexaroProfileModel& Self() {
    return *Service<ILexaroProfileService>()->Self();
}

static const Setting<Ref<AbTest>> Variants{"ftue-flow-config-abtest"};

// The last unit of the weights is never drawn: with 50 and 50, the second variant has 49 chances in 99. This
// has to stay, because all clients must draw the same variant for a player.
int AbTest::ComputeAbTestCaseNumber(int userId) const {
    // With weights 50 and 50, a draw of 60 becomes 10 after the first weight and -40 after the
    // second, which gives 1; a draw of 49 becomes -1 at once and gives 0. The loop never picks a
    // weight of 0, and empty weights lead to the last line. The user's id seeds the generator, so
    // a player's draw can be repeated.
    int64_t total = std::accumulate(Weights.begin(), Weights.end(), int64_t(0));
    int64_t draw = int64_t(GeneralRandom(userId).NextDouble() * double(std::max<int64_t>(0, total - 1)));
    for (size_t i = 0; i < Weights.size(); ++i) {
        draw -= Weights[i];
        if (draw < 0) return int(i);
    }
    return 0;
}

void LexaroOnboardingService::Init() {
    // Has to exist before ChooseVariant() runs, which reports the assignment through it.
    _analyticsController = Make<OnboardingAnalyticsController>();
    _connections += GameConsole::AddCallback(
        "disable-onboarding", [] { PlayerPrefsProxy::PutBool(DisabledKey, true); }, "");
    _connections += GameConsole::AddCallback(
        "enable-onboarding", [] { PlayerPrefsProxy::PutBool(DisabledKey, false); }, "");
    _connections += GameConsole::AddCallback(
        "end-onboarding", [this] { PlayerPrefsProxy::PutBool(GuidedTurnsOverKey(), true); },
        "As if he had played his first words: the next start leads home");
    _isFeatureEnabled = Settings::LexaroFtue2Active() && !PlayerPrefsProxy::GetBool(DisabledKey) &&
        AppConfig::IsFeatureSupported("onboarding", "1.49.3").IsSupported;
    _ftueConfig = _isFeatureEnabled ? ChooseVariant() : nullptr;
    _turnsPlayed = Self().Stats->UserStats.Get("TurnBased.TurnsTaken");

    _hasSeenEott = _isDoneWithEott = false;
    _isNavigationEnabled = true;  // the board on which it was disabled is gone since the restart
    _connections += DomainEvents::RegisterDomainEventHandler<LexaroBoardStateEvent>([this](auto& board) {
        // The board manager is held only from the end of loading until unloading, so its users
        // check for null. The exchange below first sets the flag back to true, because
        // DisableNavigationOutsideBoard() does nothing while it is false.
        if (board.IsLoadingFinished()) {
            _boardManager = board.BoardManager;
            // Navigation was disabled on the previous board, so it has to be on the new one, too.
            if (!std::exchange(_isNavigationEnabled, true)) DisableNavigationOutsideBoard();
        }
        if (board.IsUnloading()) _boardManager = nullptr;
    });
    // The tray is done with once the player navigates after it was forced. Until then,
    // HasToForceEott() can be asked again and still say yes.
    _connections += DomainEvents::RegisterDomainEventHandler<NavigationEvent>(
        [this](auto&) { _isDoneWithEott |= _hasSeenEott; });
}

// The index is drawn and stored while the player is new. Later starts read the stored one, so
// changed weights don't move a player to another variant.
Ref<Variant> LexaroOnboardingService::ChooseVariant() const {
    auto test = Variants();
    if (!test) return nullptr;
    if (Service<IAccountService>()->IsNewUser()) {
        const int number = test->ComputeAbTestCaseNumber(Self().UserId);
        PlayerPrefsProxy::PutInt(CaseNumberKey, number);
        _analyticsController->TrackAbtestAssignment(Self().UserId, number);
    }
    size_t variant = size_t(PlayerPrefsProxy::GetInt(CaseNumberKey));
    // A negative index becomes a huge size_t, so this one comparison rejects it as well as those
    // past the end.
    return variant < test->Configs.size() ? test->Configs[variant] : nullptr;
}

// HasPlayedGuidedTurns() has to come last, because it uses _ftueConfig without a check and may
// store that the turns are over. Level 2 still belongs to the onboarding, level 3 doesn't.
bool LexaroOnboardingService::IsPlayingOnboardingTurns() const {
    if (!_ftueConfig || _ftueConfig->TutorialTurnsBeforeEnterLobby <= 0) return false;
    if (Self().Level > MAX_LEVEL_FOR_ONBOARDING) return false;
    if (PlayerPrefsProxy::GetBool(FbConnectedKey) || PlayerPrefsProxy::GetBool(SwitchedModeKey)) return false;
    if (Service<IStreamlineGameModeService>()->IsGameStreamlineMode()) return false;
    return !HasPlayedGuidedTurns();
}

// Stores the end once it is reached, because the count covers just the listed games and could fall
// if one left the list. With TutorialTurnsBeforeEnterLobby = 2, counts of 0 and 1 give false, and
// 2 writes the key.
bool LexaroOnboardingService::HasPlayedGuidedTurns() const {
    if (PlayerPrefsProxy::GetBool(GuidedTurnsOverKey())) return true;
    if (GetPlayedTurns() < _ftueConfig->TutorialTurnsBeforeEnterLobby) return false;
    PlayerPrefsProxy::PutBool(GuidedTurnsOverKey(), true);
    return true;
}

// The user's id is part of the key, so another account on the same device has guided turns of its
// own.
Text LexaroOnboardingService::GuidedTurnsOverKey() const {
    return Concat("onboarding-over-", Self().UserId);
}

// Counts the player's own PlayTilesAction entries over all listed games; other actions don't
// count. _turnsPlayed is a different number, which Init() reads from the profile's statistics.
int LexaroOnboardingService::GetPlayedTurns() const {
    int turns = 0;
    for (auto& game : _games->Games()) {
        auto classic = GetParcel<ClassicLexaroDataParcel>(game->Data);
        if (!classic) continue;
        for (auto& action : classic->Actions) {
            if (action.Is<PlayTilesAction>() && action->UserId == Self().UserId) ++turns;
        }
    }
    return turns;
}

// ---- Where the player begins ----

void LexaroOnboardingService::HandleStartupNavigation(Answer<bool> arrived, bool isSwitchingMode) {
    // Has to be stored before the check below, which reads it: switching modes leads to the lobby
    // at this very start.
    if (isSwitchingMode) PlayerPrefsProxy::PutBool(SwitchedModeKey, true);
    if (IsPlayingOnboardingTurns()) {
        NavigateToFirstGame(std::move(arrived));
    } else {
        _navigation->Navigate(NavigationViews::LOBBY_HOME, "", std::move(arrived));
    }
}

// Looks for the game of an earlier start first, so that a restart in the middle of it leads back
// there instead of creating a second one.
void LexaroOnboardingService::NavigateToFirstGame(Answer<bool> arrived) {
    for (auto game : _games->Games()) {
        if (game->StartContext == StartContext::FTUEForcedBotPlayGameV2) {
            return OpenFirstGame(game, std::move(arrived));
        }
    }
    auto request = Make<LexaroGameCreateRequest>();
    request->Locale = Self().PrimaryLanguage;
    request->GameMode = GameMode::MODERN;
    request->GameType = GameType::LEXARO;
    request->StartContext = StartContext::FTUEForcedBotPlayGameV2;
    request->GameCreationFunnel = "CreateGameFTUE_LexaroModern_FTUE";
    request->SetOpponentUserId(
        _ftueConfig->FirstChallengerBotId >= 1 ? _ftueConfig->FirstChallengerBotId : DOVO_PRACTICE_BOT_ID);
    // A missing answer becomes a null game, which OpenFirstGame() treats as a failure. The
    // reference is weak because the answer can come after the service is gone.
    _games->CreateGame(request,
        [self = Weak(this), arrived = std::move(arrived)](Ref<ResponseOf<GameDetailDto>> answer) mutable {
            if (self) self->OpenFirstGame(answer ? answer->Data : nullptr, std::move(arrived));
        });
}

// If the first game can't be opened, the player goes to the lobby instead. Without _ftueConfig, the
// onboarding is over until the next start, and the lobby shows all its cards.
void LexaroOnboardingService::OpenFirstGame(const Ref<GameDetailDto>& game, Answer<bool> arrived) {
    // arrived is handed on once: it gets the result of entering the game, or goes along to the
    // lobby, whose result then counts.
    auto onEntered = [self = Weak(this), arrived = std::move(arrived)](bool entered) mutable {
        if (entered || !self) return arrived(entered);
        self->_ftueConfig = nullptr;
        self->_navigation->Navigate(NavigationViews::LOBBY_HOME, "", std::move(arrived));
    };
    if (game) {
        _navigation->NavigateToGame(game, /*isRejoined=*/false, std::move(onEntered));
    } else {
        onEntered(false);
    }
}

// ---- On the board ----

// Before the first turn, a character greets the player and waits until the player presses the play button.
void LexaroOnboardingService::TryShowPlayButton() {
    if (!IsPlayingOnboardingTurns() || !IsPlayingFirstTurn()) return;
    Service<ITriggerService> triggers;
    // With the auth gate, no play button is made. Once the trigger for the accepted terms fires,
    // the welcome sequence is marked as complete instead.
    if (ShowAuthGate()) {
        if (triggers->CheckTrigger(FtueSequences::ONBOARDING_TERMS_AND_CONDITIONS_ACCEPTED)) {
            triggers->FtueCompleteSequence(FtueSequences::ONBOARDING_FIRST_MATCH_WELCOME);
        }
        return;
    }
    if (!triggers->CheckTrigger(Triggers::EnterFirstMatchOnboarding)) return;
    static const AssetConfig button{"ONBOARDING_play_button", "ftue/welcometolexaro.ab"};
    _connections += Service<IAssetService>()->CreateGameObjectAsync(
        button, [](Node*) {}, Main::Instance()->ftueCanvas.Get(), "Other");
}

void LexaroOnboardingService::TryShowBoostersFtue() {
    if (IsFeatureEnabled() && IsPlayingOnboardingTurns()) {
        Service<ITriggerService>()->CheckTrigger(FtueSequences::ONBOARDING_BOOSTERS_INTRO);
    }
}

// The callback is called at once if no popup is due, and otherwise when the popup closes, so the
// caller can go on in both cases.
void LexaroOnboardingService::TryShowPlayMultiFriendsPopup(Answer<> callback) {
    if (_turnsPlayed != 1 || !_ftueConfig || !_ftueConfig->ShowStartGamesPopupAfterFirstTurn) {
        return callback();
    }
    auto popup = Make<PlayMultiFriendsPopupConfig>();
    popup->UsingLexaroOnboarding = true;
    popup->ShowFbButton = _ftueConfig->ShowFbButtonOnStartGamesPopup;
    popup->IsFirstLogin = PlayerPrefsProxy::GetBool("IsFirstLogin", true);
    popup->OnboardingAnalyticsController = AnalyticsController();
    popup->OnClosePlayMultiFriendsPopup = [done = Make<Answer<>>(std::move(callback))] { (*done)(); };
    Service<IPopupsService>()->OpenPopup(popup);
}

// The flag keeps the request even if no board is loaded; the handler in Init() then applies it to
// the next one. A repeated call returns at once.
void LexaroOnboardingService::DisableNavigationOutsideBoard() {
    if (!std::exchange(_isNavigationEnabled, false)) return;
    if (_boardManager) _boardManager->DisableNavigationalButtons();
    Service<IToastService>()->SetPaused(true);
}

void LexaroOnboardingService::EnableNavigationOutsideBoard() {
    if (std::exchange(_isNavigationEnabled, true)) return;
    if (_boardManager) _boardManager->EnableNavigationalButtons();
    Service<IToastService>()->SetPaused(false);
    Service<IPopupsService>()->Unpause();
    // Invitations are removed from the front of the queue, up to the first other link: of two
    // invitations and a third link, the third stays. This has to happen before the links are
    // resumed, or they would be followed.
    Service<IDeepLinkService> links;
    // An invitation took effect when its link arrived. Following the link would only lead the player out of
    // the match.
    for (auto link = links->PeekQueue(); link && link->PeekArgument(1) == "invite";
        link = links->PeekQueue()) {
        links->Remove(*link);
    }
    links->SetPaused(false);  // otherwise, links wait until the player is in the lobby
}

// If guided turns follow the second word, the player first has to start another game from the end-of-turn
// tray, which gives a reason to come back.
bool LexaroOnboardingService::HasToForceEott() {
    // The count has to be exactly 2, so the tray is no longer forced after a third word.
    if (_isDoneWithEott || !IsPlayingOnboardingTurns() || GetPlayedTurns() != 2) return false;
    auto open = Service<ILexaroGameService>()->Game();
    const auto context = open ? open->GameDetailDto->StartContext : StartContext();
    if (context != StartContext::FTUEForcedBotPlayGame && context != StartContext::FTUEForcedBotPlayGameV2) {
        return false;
    }
    _hasSeenEott = true;
    return true;
}

}
