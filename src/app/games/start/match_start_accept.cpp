// How the player leaves the versus screen: into a new game, into an existing one, by declining an invitation,
// or back.
#include "app/games/game_records.h"
#include "app/games/start/dictionary_mismatch_popup.h"
#include "app/games/start/answer_game.h"
#include "app/games/start/match_start_animator.h"
#include "app/games/start/match_start_popup.h"
#include "app/lobby/api/join_game_service.h"
#include "app/popups/api/error_popups.h"
#include "education/api/education_service.h"
#include "engine/app.h"
#include "framework/shell/api/connection_popups.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popup.h"
#include "framework/shell/api/popups_service.h"
#include "match/core/api/game_modes.h"
#include "match/core/api/turn_service.h"
#include "metagame/api/profile_service.h"
#include "modes/api/express_service.h"
#include "modes/api/live_pvp_service.h"
#include "modes/api/records/tree_climb.h"
#include "modes/api/streamline_service.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/data_event_service.h"
#include "platform/games/game_queries.h"
#include "platform/network/api/network_health_service.h"
#include "rules/board/api/constants/user_ids.h"
#include "rules/play/api/records/game_requests.h"
#include "sdk/analytics/api/records/client_events.h"
#include "social/api/social_card_model.h"
#include "social/api/social_player_events.h"
#include "social/api/social_player_service.h"

namespace Lexaro {

using Services = CommonServiceFactory;
using Versus = LexaroMatchStartPopupContent;

namespace {

// Says that the match couldn't be started, unless the errors service has done so already: it has messages for
// some failures only.
void ShowMatchFailedPopup() {
    auto popups = Services::GetServiceIfExists<IPopupsService>();
    if (!popups || popups->IsPopupOpen()) return;
    auto config = Make<ErrorPopupContent::Config>();
    config->localizedTitle = "UPLOAD_PHOTO_GENERIC_ERROR_TITLE"_text;
    config->localizedMessage = "VERSUS_FAILED"_text;
    popups->OpenPopup(config);
}

}

// ---- Starting ----

// Accepts a match that needs no tap. If the opponent isn't known yet, this waits a while for the server.
void Versus::AcceptWhenReady() {
    const bool canStart = _startsWithoutTap && _introPlayed && !_busy && IsActiveAndEnabled();
    if (!canStart) return;
    if (Opponent().LoadingState != AssetLoadingState::LOADING || Opponent().IsKnown()) return Accept();
    if (!_timeout) _timeout = TickerTimeout(DELAY_TIMEOUT, [this] { CancelWithConnectionError(); });
}

void Versus::Accept() {
    if (_busy || IsBeingClosed()) return;
    _interaction = "start_button";
    // The player has tapped the button, so no time is needed to read about the opponents.
    if (!std::exchange(_startsWithoutTap, false)) _opponentsShownUntil = 0;
    _timeout.Dispose();
    if (!NetworkHealthHelper::IsInternetReachable() || !Opponent().IsKnown()) {
        return CancelWithConnectionError();
    }
    _isLanguageButtonEnabled.Set(false);
    SetBusy(true);
    if (_game) {
        AcceptGame();
    } else {
        AcceptNewMatch();
    }
}

// ---- A new match ----

void Versus::AcceptNewMatch() {
    _loadingStatus.Set(AssetLoadingState::LOADING);
    _timeout = TickerTimeout(DELAY_TIMEOUT, [this] { CancelWithConnectionError(); });
    auto& opponent = *Opponent().Player.Value();
    const bool needsClassicGame = !opponent.IsSearchingPlayer() &&
        GameModeExtensions::IsStreamline(opponent.DefaultGameMode) &&
        !GameModeExtensions::IsStreamline(_gameMode);
    if (needsClassicGame) {
        _timeout.Dispose();  // the player has all the time to answer
        Service<IStreamlineGameModeService>()->OpenStartMatchConflictPopup(
            [self = Weak(this)](bool acceptsClassic) {
                if (!self || self->IsBeingClosed()) return;
                if (!acceptsClassic) return self->Cancel();
                self->SetGameMode(GameMode::CLASSIC);
                self->AcceptNewMatch();
            });
    } else if (GameModeExtensions::NeedsExpressKey(_gameMode)) {
        Service<ILexaroExpressService>()->GetCurrentEvent([self = Weak(this)](auto) {
            if (!self || self->IsBeingClosed()) return;
            self->_expressKey = Service<ILexaroExpressService>()->CurrentKey();
            self->CreateMatch();
        });
    } else {
        CreateMatch();
    }
}

void Versus::CreateMatch() {
    auto created = [self = Weak(this)](Ref<GameDetailDto> game) {
        if (self) self->OnGameCreate(std::move(game));
    };
    Service<IJoinGameService> games;
    if (IsMultiplayer()) return games->PlayMultiplayer(MultiplayerRequest(), created);
    const int opponentId = Opponent().Player.Value()->UserId;
    if (_matchType == MatchType::GAME_ROOM) {
        return games->PlayGameRoomMatchmaking(
            _gameRoom.Value()->Id, _gameMode, _locale, opponentId, GameCreateFunnel(), nullptr, created);
    }
    if (GameModeExtensions::IsCoached(_gameMode)) {
        return Service<IEducationService>()->CreateGame(created, GameCreateFunnel());
    }

    // This screen promises the prize of the match of the day, so the match must count as such, whichever way
    // the player has come here.
    if (_isMotd && IsMotdStillOn()) _matchSettings.StartContext = StartContext::MatchOfTheDay;
    SocialCardModel card;
    card.UserId = opponentId;
    card.GameMode = _gameMode;
    card.Context = _matchSettings.StartContext;
    card.GameCreationFunnel = GameCreateFunnel();
    card.ExpressKey = _expressKey;
    card.DifficultyKey = _matchSettings.DifficultyKey;
    games->PlaySocial(card, nullptr, created, _locale);
}

Ref<LexaroGameCreateRequest> Versus::MultiplayerRequest() const {
    auto request = Make<LexaroGameCreateRequest>();
    request->Locale = _locale;
    request->GameMode = _gameMode;
    request->GameType = GameType::LEXARO;
    request->StartContext = _matchSettings.StartContext;
    request->GameCreationFunnel = GameCreateFunnel();
    request->ExpressKey = _expressKey;
    request->DifficultyKey = _matchSettings.DifficultyKey;
    LexaroGameCreateRequest::OpponentList opponents;
    for (auto& seat : std::span(_seats).subspan(1, size_t(_numOfPlayers - 1))) {
        auto& opponent = *opponents.emplace_back(Make<LexaroGameCreateOpponent>());
        opponent.OpponentName = opponent.OpponentGameCenterPlayerName = seat.Player.Value()->UserName;
        opponent.OpponentUserId = seat.Player.Value()->UserId;
    }
    request->SetOpponents(std::move(opponents));
    return request;
}

void Versus::OnGameCreate(Ref<GameDetailDto> game) {
    if (game && _matchSettings.StartContext == StartContext::Recommended) {
        Service<IDataEventService>()->Publish(SocialPlayerGameStartEvent(
            *Opponent().Player.Value(), _matchSettings.MatchReason, _matchSettings.MatchReasonRefValue));
    } else if (game && _isMotd && _motdFriendsQuery) {
        Service<ISocialPlayerService>()->SetDirty(*_motdFriendsQuery);
    }
    // Even if the player has left meanwhile, the game counts as shown: this screen won't open for it again.
    if (game) Service<ILexaroTurnService>()->SaveTurn(game->GameId, /*opponentTurnsShown=*/"0");
    if (IsBeingClosed()) return;

    _game = std::move(game);
    if (_game) {
        ShowFoundPlayers(*_game);
        EnterGame();
        return;
    }
    if (_matchType == MatchType::GAME_ROOM) return CancelWithConnectionError();
    Cancel();
    Service<IPopupsService>()->DestroyAllPopups();
    MainThread::Post(ShowMatchFailedPopup);
}

// Fills the seats that were still searching with the players who were found.
void Versus::ShowFoundPlayers(const GameDetailDto& game) {
    auto* seat = &Opponent();
    for (auto& player : game.Players) {
        if (player->UserId == OwnUserId() || seat == std::end(_seats)) continue;
        if (seat->Transition == MatchStartSeat::TransitionType::SEARCHING &&
            Constants::UserConstants::IsRealUser(player->UserId)) {
            seat->ShowPlayer(player->UserId, GetAssetContext(), nullptr);
            _opponentsShownUntil = Time::Now() + READING;
        }
        ++seat;
    }
}

// The search opens the board by itself, below this screen.
void Versus::OnLiveSearchEnded() {
    _isSearchingLive = false;
    if (IsBeingClosed()) return;
    auto match =
        Service<ILivePVPService>()->IsConnected() ? Service<ILexaroTurnService>()->GameDetailDto() : nullptr;
    if (!match) return FinishClosePopup();
    SetBusy(true);
    ShowFoundPlayers(*match);
    CallAfterReading({this, &Versus::FinishClosePopup});
}

// ---- An existing game ----

void Versus::AcceptGame() {
    auto acceptAndEnter = [this] {
        if (_canDecline) Lexaro::AcceptGame(_game->GameId);
        EnterGame();
    };
    auto locale = _game->GameLocale();
    // In a game room, everybody plays in the room's language.
    const bool mustAsk = locale && GetGameRoomId(*_game).Null() &&
        !std::ranges::count(Service<ILexaroProfileService>()->GameLanguages(), *locale);
    if (!mustAsk) return acceptAndEnter();

    using Mismatch = DictionaryMismatchConfirmationPopupContent;
    Service<IPopupsService>()->OpenPopup(
        Make<Mismatch::Config>(*locale, [self = Weak(this), acceptAndEnter](Mismatch::Result result) {
            if (!self || self->IsBeingClosed()) return;
            if (result == Mismatch::Result::ACCEPT) return acceptAndEnter();
            self->SetBusy(false);
            self->_showButtons.Set(true);
            if (result == Mismatch::Result::DECLINE) self->OnDecline();
        }));
}

void Versus::OnDecline() {
    if (_busy || IsBeingClosed() || !_game) return;
    if (std::string_view(_interaction) == "close") _interaction = "decline";
    SetBusy(true);
    DeclineGame(_game, [self = Weak(this)](bool) {
        if (self) self->Cancel();
    });
}

// ---- To the board ----

void Versus::EnterGame() {
    // Without a number, the way to the board would lead to this screen again. With 0, the board still shows
    // the opponent's first word being laid.
    Service<ILexaroTurnService>()->SaveTurn(_game->GameId, /*opponentTurnsShown=*/"0");
    CallAfterReading([this] { _wayToBoard.Start(GoToBoard()); });
}

Routine Versus::GoToBoard() {
    co_await NavigationIdle();
    if (_isQuickTap) _timeout = TickerTimeout(DELAY_TIMEOUT, [this] { CancelWithConnectionError(); });
    Service<INavigationService>()->NavigateToGame(_game, false, [self = Weak(this)](bool hasEntered) {
        if (!self) return;
        if (hasEntered) {
            self->FinishClosePopup();
        } else {
            self->CancelWithConnectionError();
        }
    });
}

// Gives the player time to read about the opponents before the next step. A click or Enter skips the wait.
void Versus::CallAfterReading(Action<> nextStep) {
    _afterReading = std::move(nextStep);
    const double secondsLeft = _opponentsShownUntil - Time::Now();
    if (secondsLeft > 0) {
        _timeout = TickerTimeout(secondsLeft, [this] { FinishReading(); });
    } else {
        FinishReading();
    }
}

void Versus::FinishReading() {
    _opponentsShownUntil = 0;  // a click also counts while the match is still being created
    if (auto nextStep = std::exchange(_afterReading, nullptr)) {
        _timeout.Dispose();
        nextStep();
    }
}

void Versus::FinishClosePopup() {
    if (IsBeingClosed()) return;
    CleanUp();
    _isLanguageButtonEnabled.Set(false);
    _loadingStatus.Set(AssetLoadingState::LOADED);
    _state.Set(TransitionState::OUTRO);
    if (!IsLivePVPMatchMe() || Service<ILivePVPService>()->IsConnected()) {
        Service<IPopupsService> popups;
        popups->DestroyAllPopups(PopupSkeleton.Get());
        popups->ForceBlackOutFadeOutImmediately();
    }
    // If another popup covers this screen, nobody would see the animation.
    if (!IsActiveAndEnabled()) return PopupContent::Accept();
    _animatorController->PlayOutro([this] { PopupContent::Accept(); });
}

// ---- Back ----

void Versus::CancelWithConnectionError() {
    if (IsBeingClosed() || _state == TransitionState::OUTRO) return;
    Log::Warn("The match cannot be started",
        {{"opponent_known", Opponent().IsKnown()}, {"accepted", bool(_busy)},
            {"has_game", _game != nullptr}});
    Cancel();
    using Timeout = NetworkTimeoutPopupContent;
    Service<IPopupsService>()->OpenPopup(Make<Timeout::Config>(
        /*duration=*/0, /*closeOnReconnect=*/false, Timeout::TimeoutType::NO_CONNECTION));
}

void Versus::Cancel() {
    if (IsBeingClosed() || _state == TransitionState::OUTRO) return;
    // The player has seen the opponent, and doesn't want the match that was created for this screen. The
    // others of a group would go on without the player, so a group's match stays in the list.
    const bool isMatchNew = _isQuickTap && _game && _afterReading;
    if (isMatchNew && !IsMultiplayer() && GameModeExtensions::CanDeclineMatch(_game->GameMode)) {
        DeclineGame(_game, nullptr);
    }
    CleanUp();
    if (std::exchange(_isSearchingLive, false)) Service<ILivePVPService>()->CancelMatchMeSearch();
    // The player comes back to the popup below this one, if there is one.
    const bool isOverPage = Service<IPopupsService>()->PopupCount() > 1;
    PopupContent::Cancel();

    Service<INavigationService> navigation;
    auto currentPlace = navigation->Current();
    auto previousPlace = navigation->Previous();
    const bool isOnBoard = currentPlace->Route == NavigationRoute::GAME;
    const bool isHome = currentPlace->View == NavigationViews::LOBBY_HOME;
    const bool leadsHome =
        !isOnBoard && !isOverPage && previousPlace && previousPlace->Route == NavigationRoute::LOBBY;
    if (leadsHome && !isHome) navigation->Navigate(NavigationViews::LOBBY_HOME);
}

}
