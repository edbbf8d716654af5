/*
 * Fills the versus screen from its config and clears up after it. ProcessConfig either shows the
 * game that the ID names or sets up a new match, then starts the intro. From there on, callbacks
 * take over: loaded profiles, the end of the intro and OnEnabled all lead to AcceptWhenReady. The
 * two paths leave their results in _startsWithoutTap, _canDecline and _numOfPlayers, which the
 * footer button and the intro depend on, so they must run first. OnClose and OnDestroyed share
 * CleanUp.
 */
#include "app/games/start/match_start_popup.h"

#include "app/api/triggers.h"
#include "app/games/game_records.h"
#include "app/games/start/difficulty_popup.h"
#include "app/games/start/match_start_animator.h"
#include "base/numbers.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "education/api/education_service.h"
#include "education/api/onboarding_service.h"
#include "engine/app.h"
#include "framework/assets/api/language_select_event.h"
#include "framework/assets/api/localization_service.h"
#include "framework/mvvm/client_events.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/reward_service.h"
#include "framework/shell/api/toast_service.h"
#include "framework/shell/api/trigger_service.h"
#include "match/core/api/dictionary_service.h"
#include "match/core/api/game_modes.h"
#include "metagame/api/bot_service.h"
#include "metagame/api/profile_service.h"
#include "modes/api/express_service.h"
#include "modes/api/live_pvp_service.h"
#include "modes/api/showdown_service.h"
#include "modes/api/streamline_service.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/games/api/game_data_service.h"
#include "platform/games/game_queries.h"
#include "rules/board/api/constants/user_ids.h"
#include "rules/play/api/records/limit_parcels.h"
#include "sdk/analytics/api/analytics_module.h"
#include "social/api/records/settings.h"
#include "social/api/social_player_service.h"

namespace Lexaro {

using Services = CommonServiceFactory;
using Versus = LexaroMatchStartPopupContent;

Versus::Config::Config(Text id, ::Lexaro::StartMatchData data, Answer<bool> onClose)
    : PopupConfig("LexaroMatchStartPopupContent", "popups/gamemodes.ab"),
      ID(std::move(id)),
      StartMatchData(std::move(data)),
      OnCloseCallback(std::move(onClose)) {
    gameTrigger = Triggers::EnterMatchStartPopup;
}

void Versus::Describe(PartFields& f) {
    PopupContent::Describe(f);
    PART_FIELDS(f, Versus, _animatorController, _introSeconds);
}

void Versus::Fields(ObservableBinder& binder) {
    for (int i = 0; auto& seat : _seats) seat.Fields(binder, i++);
    SCREEN_FIELDS(binder, _numOfPlayers, _socialState, _disableOpponentNavigation, _gameMode, _locale,
        _menuLanguage, _showFlag, _isLanguageButtonEnabled, _titleParamsTurns, _isQuickTap, _isSoloGame,
        _isLivePVPGame, _difficultyAI, _matchType, _gameRoom, _tournament, _isMotd, _hasRewards, _reward,
        _motdScoreMilestone, _state, _loadingStatus, _busy, _inFtue, _ftueOrBusy, _showButtons,
        _shouldShowCloseButton, _canDecline, _autoStartAfterIntroAnimation, _footerButton, _onDecline,
        _onReadOn);
    PopupContent::Fields(binder);
}

// ---- Opening ----

void Versus::ProcessConfig() {
    PopupContent::ProcessConfig();
    auto& config = ConfigAs<Config>();
    if (config.ID.Empty()) return PopupContent::Cancel();
    _holdsScreen = true;
    _toastHold = Service<IToastService>()->Hold();
    Service<IRewardService>()->SetDisplayLayer("Default");

    _matchSettings = config.StartMatchData;
    if (!_matchSettings.GameCreationFunnel.Empty()) GameCreateFunnel() = _matchSettings.GameCreationFunnel;
    auto firstTutorial = Service<IStreamlineGameModeService>()->GetFirstLobbyImpressionFtueSequence();
    // SetBusy combines _inFtue with the busy flag, so _inFtue has to be set first.
    _inFtue.Set(Service<ITriggerService>()->FtueCheckSequenceRunning(firstTutorial));
    SetBusy(false);
    _menuLanguage.Set(Service<ILocalizationService>()->Locale());
    _isLivePVPGame.Set(IsLivePVPMatchMe());
    _seats[0].ShowSelf(GetAssetContext());

    _game = Service<IGameDataService>()->GetGameById(config.ID);
    if (_game) {
        ShowGame();
    } else if (!ShowNewMatch()) {
        return Cancel();
    }
    // A profile that fails to load can close the popup from within the calls above, if its answer
    // comes at once. The intro must not start then.
    if (IsBeingClosed()) return;

    Service<IDictionaryService>()->PreloadDictionary(_locale);
    // ShowNewMatch sets _isQuickTap, so the first test concerns new matches that start by
    // themselves, not existing games that are entered automatically.
    _disableOpponentNavigation.Set((_isQuickTap && _startsWithoutTap) || _inFtue ||
        !GameModeExtensions::CanNavigateToOpponentProfile(_gameMode));
    auto footerButton = FooterButton::Continue;
    if (IsLivePVPMatchMe()) {
        footerButton = FooterButton::Cancel;
    } else if (_canDecline) {
        footerButton = FooterButton::Accept_Decline;
    }
    _footerButton.Set(footerButton);
    _isLanguageButtonEnabled.Set(!_startsWithoutTap && !_game && !IsLivePVPMatchMe());
    if (Service<INavigationService>()->Current()->IsNativeDeepLink) {
        SceneLoadedEvent::Raise(SceneLoadedEvent::GAME);
    }

    _state.Set(TransitionState::INTRO);
    _animatorController->PlayIntro(_numOfPlayers, [this] { OnIntroPlayed(); });
    // Whichever comes first, the animator's event or this timer of _introSeconds (1.2 unless set
    // otherwise), counts as the end of the intro, and OnIntroPlayed ignores the other. A match
    // that waits for a tap relies on the event alone.
    if (_startsWithoutTap) _introTimeout = TickerTimeout(_introSeconds, [this] { OnIntroPlayed(); });
}

// The user ids of the opponents that the config names, or none if one of them isn't valid.
static std::vector<int> OpponentIdsIn(const Versus::Config& config) {
    std::vector<int> opponents;
    for (auto& player : config.Opponents | std::views::take(Versus::MaxOpponents)) {
        opponents.push_back(player->UserId);
    }
    // Without a list, the ID names the single opponent: "42" gives 42, and text that isn't a
    // number gives 0, which has to pass the check below like the rest.
    if (opponents.empty()) opponents.push_back(ParseNumber<int>(config.ID).value_or(0));
    for (int userId : opponents) {
        if (Constants::UserConstants::IsRealUser(userId) ||
            LexaroPlayerServiceHelper::IsSearchingUser(userId)) {
            continue;
        }
        Log::Error("LexaroMatchStartPopupContent::ProcessConfig() Invalid player id",
            {{"player_id", userId}, {"config_id", config.ID}});
        // One bad id rejects the whole list, so ShowNewMatch returns false and ProcessConfig
        // cancels the popup.
        return {};
    }
    return opponents;
}

// Sets up the screen for a match that has yet to be created. A live search returns early, with the
// searching seat in place and _startsWithoutTap still false. With several opponents, the steps for
// practice bots and the match of the day are left out.
bool Versus::ShowNewMatch() {
    auto& config = ConfigAs<Config>();
    Service<ILexaroProfileService> profiles;
    const bool isInRoom = _matchSettings.StartContext == StartContext::GameRoom;
    const bool isCoached = GameModeExtensions::IsCoached(_matchSettings.GameMode);
    SetGameMode(_matchSettings.GameMode);
    _isQuickTap.Set(true);
    _showFlag.Set(true);
    // ProcessConfig has put the config's funnel into GameCreateFunnel() by now, if there was one;
    // this comparison depends on that order.
    if (isInRoom) ShowGameRoom(_matchSettings.GameRoom, GameCreateFunnel() == "MatchOfTheDay");
    if (GameModeExtensions::NeedsExpressKey(_matchSettings.GameMode)) {
        // The popup may be gone when the answer arrives, hence the weak pointer. The answer itself
        // is ignored, and the turns are read from the service.
        Service<ILexaroExpressService>()->GetCurrentEvent([self = Weak(this)](auto) {
            if (self) self->_titleParamsTurns.Set({Concat(Service<ILexaroExpressService>()->CurrentTurns())});
        });
    }
    if (isCoached) {
        _locale.Set(Service<IEducationService>()->GetCoachLanguage());
    } else if (isInRoom) {
        _locale.Set(_matchSettings.GameRoom->Locale);
    } else {
        _locale.Set(profiles->PrimaryLanguage());
    }

    // Registered before the branch for live matches, so that pausing the app cancels the screen
    // during a live search too.
    _connections += DomainEvents::RegisterDomainEventHandler<ApplicationPauseEvent>([this](auto& pause) {
        if (!pause.IsPaused) return;
        _afterReading = nullptr;  // so that Cancel doesn't take this for a refusal of the new match
        Cancel();
    });
    _connections +=
        DomainEvents::RegisterDomainEventHandler<LexaroLanguageSelectEvent>([this, isInRoom](auto& chosen) {
            if (isInRoom || _busy) return;
            _locale.Set(chosen.Language);
            Service<IDictionaryService>()->PreloadDictionary(chosen.Language);
        });

    if (config.Opponents.empty() && IsLivePVPMatchMe()) {
        Opponent().ShowSearching(OwnUserId());
        // Set before the search starts, so the flag is already true if the answer comes at once.
        _isSearchingLive = true;
        Service<ILivePVPService>()->BeginMatchMeSearch([self = Weak(this)] {
            if (self) self->OnLiveSearchEnded();
        });
        return true;
    }

    const auto opponents = OpponentIdsIn(config);
    if (opponents.empty()) return false;
    // A link has named a game that doesn't exist, so a new match is offered in its place.
    const bool isSubstitute = _matchSettings.StartContext == StartContext::DeepLink;
    const bool needsTap = isSubstitute || config.IsFromOutside;
    // With only one language, there is nothing to choose on this screen.
    _startsWithoutTap = isCoached || isInRoom || (profiles->GameLanguages().size() <= 1 && !needsTap);
    _showButtons.Set(!_startsWithoutTap);
    ShowOpponents(opponents);

    if (opponents.size() > 1) {
        MultiplayerAnalytics::TrackVersusScreen(PreviousScreen(), ScreenName());
        return true;
    }
    if (Opponent().Transition == MatchStartSeat::TransitionType::SEARCHING) {
        _matchSettings.StartContext = StartContext::Random;
    }
    if (Service<IBotService>()->IsPracticeBot(opponents[0])) ShowDifficulty();
    if (Service<IStreamlineGameModeService>()->IsGameStreamlineMode()) {
        _isMotd.Set(false);
    } else if (!isInRoom) {
        RequestSocialMotdStatus();
    }
    return true;
}

static bool CanDeclineMatch(const GameDetailDto& game) {
    using enum GameStatus;
    return GameModeExtensions::CanDeclineMatch(game.GameMode) &&
        (game.Status == Requested || game.Status == Playing || game.Status == Searching ||
            IsSocialInvite(game) || IsUnplayedAutoInvite(game));
}

void Versus::ShowGame() {
    SetGameMode(_game->GameMode);
    if (auto limit = GetParcel<TurnLimitDataParcel>(_game->Data)) {
        // The limit counts the turns of all players together, and the title gets one player's
        // share, rounded down: 25 turns for two players give 12.
        _titleParamsTurns.Set({Concat(limit->TurnLimit / int(_game->Players.size()))});
    }
    _canDecline.Set(CanDeclineMatch(*_game));
    _locale.Set(_game->GameLocale().value_or(GameLocale::Unknown));
    if (Text room = GetGameRoomId(*_game); !room.Null()) {
        ShowGameRoom(_matchSettings.GameRoom ? _matchSettings.GameRoom
                                             : Service<IGameRoomsService>()->GetOrCreateGameRoom(room),
            ToLower(Trim(MetadataOf(*_game, "GameRoomMatchOfTheDay"))) == "true");
    }
    if (Text tournament = MetadataOf(*_game, "TournamentId"); !tournament.Null()) {
        _tournament.Set(Service<ITournamentService>()->GetOrCreateTournament(tournament));
        // Comes after the room, so a tournament game in a room ends up as TOURNAMENT.
        _matchType.Set(MatchType::TOURNAMENT);
    }

    const bool entersAutomatically =
        !GetGameRoomId(*_game).Null() || GameModeExtensions::ShouldAutoEnterMatch(_game->GameMode);
    // The flag stays hidden only when the game isn't entered automatically, can't be declined and
    // the player has at most one game language.
    _showFlag.Set(
        entersAutomatically || _canDecline || Service<ILexaroProfileService>()->GameLanguages().size() > 1);
    _autoStartAfterIntroAnimation.Set(ConfigAs<Config>().AutoStartAfterIntroAnimation ||
        Service<ILexaroOnboardingService>()->IsPlayingOnboardingTurns());
    _startsWithoutTap = entersAutomatically || _autoStartAfterIntroAnimation;
    _showButtons.Set(!_startsWithoutTap);

    std::vector<int> opponents;
    for (auto& player : _game->Players) {
        if (player->UserId != OwnUserId() && opponents.size() < MaxOpponents) {
            opponents.push_back(player->UserId);
        }
    }
    ShowOpponents(opponents);
}

// Gives the users the seats from _seats[1] on, in order, so the list may hold at most MaxOpponents
// ids. Two ids make _numOfPlayers 3, which PlayIntro and IsMultiplayer depend on. The player's own
// seat isn't touched.
void Versus::ShowOpponents(const std::vector<int>& userIds) {
    _numOfPlayers.Set(int(userIds.size()) + 1);
    auto* nextSeat = &Opponent();
    for (int userId : userIds) {
        auto& seat = *nextSeat++;
        if (LexaroPlayerServiceHelper::IsSearchingUser(userId)) {
            seat.ShowSearching(userId);
            continue;
        }
        // Each opponent who isn't a searching placeholder restarts the reading time: one shown at
        // second 100 stays until 102.5.
        _opponentsShownUntil = Time::Now() + READING;
        seat.ShowPlayer(userId, GetAssetContext(), [self = Weak(this), userId](bool loaded) {
            if (!self || self->IsBeingClosed()) return;
            self->_socialState.Set(self->Opponent().Player.Value()->SocialState());
            if (loaded) return self->AcceptWhenReady();
            Log::Error("Failed to grab profile for player_id", {{"player_id", userId}});
            // While busy, a failed profile is only logged; otherwise it ends the screen, even if
            // other opponents have loaded.
            if (!self->_busy) self->CancelWithConnectionError();
        });
    }
}

void Versus::ShowGameRoom(Ref<GameRoomModel> room, bool isMotd) {
    _gameRoom.Set(std::move(room));
    _matchType.Set(MatchType::GAME_ROOM);
    _isMotd.Set(isMotd);
    _motdScoreMilestone.Set(Settings::GameRoomMatchOfTheDayPoints());
}

void Versus::ShowDifficulty() {
    auto label = DifficultyLabel(_matchSettings.DifficultyKey);
    _isSoloGame.Set(label.has_value());
    _difficultyAI.Set(label.value_or(""));
}

void Versus::RequestSocialMotdStatus() {
    constexpr int recommendedCount = 10;
    auto traits = Service<ILexaroExpressService>()->ModifyTraits(FriendTraits::NONE);
    _motdFriendsQuery = Make<FriendsQuery>(FriendSortOrder::RECOMMENDED, recommendedCount,
        FriendFilters::RECOMMENDED | FriendFilters::MATCH_OF_THEDAY, traits,
        ExpirationCacheType::LONG_EXPIRATION);
    Service<ISocialPlayerService>()->Get(*_motdFriendsQuery, [self = Weak(this)](auto answer) {
        auto& users = answer.Data.Items;
        auto motd =
            std::ranges::find(users, FriendSource::MATCH_OF_THE_DAY, [](auto& user) { return user->Source; });
        if (self && motd != users.end()) self->ShowMatchOfTheDay(**motd);
    });
}

// Does nothing if another opponent is suggested for the match of the day.
void Versus::ShowMatchOfTheDay(const FriendsModuleUser& suggestion) {
    const bool isOpponent = suggestion.User->UserId == Opponent().Player.Value()->UserId;
    if (!isOpponent) return;
    // IsMotdStillOn reads this field, so it must be set before the test.
    _motdEnd = suggestion.Expiration;
    if (!IsMotdStillOn()) return;  // the cached list is from an earlier day
    _isMotd.Set(true);
    _motdScoreMilestone.Set(Settings::MatchOfTheDayPoints());
    // A match of the day without rewards still counts as one; of several rewards, only the first
    // is shown.
    if (suggestion.Rewards.empty()) return;
    auto& reward = *suggestion.Rewards.front();
    _reward.Set(Make<HarbixRewardModel>(reward.CommodityKey, reward.Quantity));
    _hasRewards.Set(true);
}

bool Versus::IsMotdStillOn() const {
    // No end means no time limit. At the exact end time the match of the day is already over.
    return !_motdEnd || Clock::Instance()->ServerTime() < *_motdEnd;
}

void Versus::SetGameMode(GameMode mode) {
    _gameMode.Set(mode);
    _shouldShowCloseButton.Set(GameModeExtensions::ShouldShowMatchStartCloseButton(mode));
}

void Versus::SetBusy(bool busy) {
    _busy.Set(busy);
    // _busy must change only through this method, or _ftueOrBusy falls out of step.
    _ftueOrBusy.Set(_inFtue || busy);
}

bool Versus::IsLivePVPMatchMe() const {
    // The reason given in the config isn't enough; the service must also offer the feature at this
    // moment, so the result can change while the screen is open.
    return _matchSettings.MatchReason == MatchReason::MATCH_ME_LIVE &&
        Service<ILivePVPService>()->IsFeatureAndMatchMeAvailable();
}

void Versus::OnIntroPlayed() {
    if (std::exchange(_introPlayed, true)) return;
    AcceptWhenReady();
}

void Versus::OnEnabled() {
    AcceptWhenReady();
}

// ---- Closing ----

void Versus::OnClose() {
    if (IsMultiplayer()) {
        MultiplayerAnalytics::TrackVersusScreenTap(PreviousScreen(), _interaction, ScreenName());
    }
    // CleanUp comes before the callback, so code that reacts to the closing finds the display
    // layer reverted and the toast hold released.
    CleanUp();
    ConfigAs<Config>().OnCloseCallback(true);
    PopupContent::OnClose();
}

// Covers a removal without OnClose; after OnClose, CleanUp simply runs again. The search service
// may no longer exist at this point, so it's looked up without being required.
void Versus::OnDestroyed() {
    CleanUp();
    if (!std::exchange(_isSearchingLive, false)) return;
    // The popup was removed while the search was still running.
    if (auto live = Services::GetServiceIfExists<ILivePVPService>()) live->CancelMatchMeSearch(false);
}

// Can run twice, from OnClose and then from OnDestroyed. The exchange makes sure that the display
// layer is reverted once, and not at all if ProcessConfig left before changing it. Timers and
// routines are stopped first, so that they don't act on a closed screen.
void Versus::CleanUp() {
    _timeout.Dispose();
    _introTimeout.Dispose();
    _afterReading = nullptr;
    _wayToBoard.StopAll();
    _connections.Clear();
    _toastHold = {};
    if (!std::exchange(_holdsScreen, false)) return;
    if (auto rewards = Services::GetServiceIfExists<IRewardService>()) rewards->RevertDisplayLayer();
}

// The screen from which the player came, for the analytics of games with more than two players.
const ScreenNameAndCategory& Versus::PreviousScreen() {
    // This is a reference into the config, so the result is kept there: later calls get the same
    // screen even after navigation has moved on, and a caller can set it beforehand.
    auto& previous = ConfigAs<Config>().PreviousScreenAndCategory;
    if (!previous) {
        Service<INavigationService> navigation;
        auto currentPlace = navigation->Current();
        auto previousPlace = navigation->Previous();
        // Coming from the lobby to the game view counts as the lobby; from one game view to
        // another, the current place stays.
        if (currentPlace->View == NavigationViews::GAME_LEXARO && previousPlace &&
            previousPlace->View != NavigationViews::GAME_LEXARO) {
            currentPlace = previousPlace;
        }
        previous = MultiplayerAnalytics::GetScreenNameAndCategory(currentPlace->ToString());
    }
    return *previous;
}

}
