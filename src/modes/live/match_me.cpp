/*
 * Runs the search for a live opponent as a series of tries. Each try asks the server for a game,
 * opens its board and enters a session there, and _state decides which events count at each step.
 * EndTry closes a try: unless an opponent was found, it gives up the game and brings the player
 * back to the start place. RetryOrEndSearch then begins the next try, or ends the search and calls
 * the answer passed to Begin. The event connections live from Begin until the search ends.
 */
#include "modes/live/match_me.h"

#include "framework/assets/api/language_select_event.h"
#include "framework/shell/api/navigation_service.h"
#include "metagame/api/profile_service.h"
#include "modes/api/records/settings.h"
#include "modes/live/live_matches.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/games/api/game_data_service.h"
#include "platform/games/api/game_events.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/game_requests.h"

namespace Lexaro {

// The list isn't cleared between searches, so games from earlier ones count too.
bool MatchMe::HasGivenUp(const Text& gameId) const {
    return std::ranges::count(_givenUpGames, gameId) > 0;
}

// ---- The search ----

void MatchMe::Begin(Answer<> onEnded) {
    // A second call during a search is answered at once and leaves the running search as it is.
    if (IsSearching()) return onEnded();
    _onEnded = std::move(onEnded);
    _game = nullptr;
    // If the way back from an earlier search isn't finished, the current place may be its board,
    // so the old start place is kept.
    if (!_isNavigating) _startPlace = Service<INavigationService>()->Current();
    _live.Analytics.Publish(LivePVPUIAnalytics::MATCH_ME_SCREEN_LOADED);
    _connections = {};
    _connections += DomainEvents::RegisterDomainEventHandler<LexaroLanguageSelectEvent>([this](auto&) {
        // The limits come first, because EndTry may begin the next try at once, and that checks
        // them.
        ResetLimits();
        EndTry(Reason::Restart);
    });
    _connections += DomainEvents::RegisterDomainEventHandler<GameRemovedEvent>(
        [this](auto& removed) { OnGameOver(removed.GameId); });
    _connections +=
        DomainEvents::RegisterDomainEventHandler<GamesUpdatedEvent>([this](const GamesUpdatedEvent& updated) {
            for (auto& game : updated.GameDtos) {
                if (game && game->IsGameOver()) OnGameOver(game->GameId);
            }
        });
    _connections += _live.Model.OnSessionStatusChanged.Connect([this] { OnSessionStatus(); });
    _connections +=
        _live.Model.OnOpponentStatusChanged.Connect([this](int userId) { OnOpponentStatus(userId); });
    ResetLimits();
    BeginTry();
}

// The waiting time covers all tries together, so BeginTry doesn't restart it.
void MatchMe::ResetLimits() {
    _tryCount = 0;
    _searchTimeout.Start(double(Settings::LivePvpMatchMeMaxWaitingTime()));
}

// A negative maximum means any number of tries. The first try isn't a retry: with a maximum of 2,
// the count is 0, 1 and 2 before the three tries that may run, and 3 stops the fourth.
bool MatchMe::IsOutOfTries() const {
    const int maxTries = Settings::LivePvpMatchMeMaxRetries();
    return (maxTries >= 0 && _tryCount > maxTries) || _searchTimeout.GetRemainingSeconds() <= 0;
}

void MatchMe::BeginTry() {
    if (IsOutOfTries()) return EndTry(Reason::Cancelled);
    ++_tryCount;
    _state = State::WaitingForMatch;
    // Blocks each type of popup but the one that reports a failed search. RetryOrEndSearch lifts
    // the block.
    _live.BlockedPopups = EnumFlagger<LivePVPInfoType>();
    for (auto type : EnumValues<LivePVPInfoType>()) {
        if (type != LivePVPInfoType::MATCH_ME_CANNOT_FIND_PLAYER) {
            _live.BlockedPopups = _live.BlockedPopups | type;
        }
    }
    RequestMatch();
}

// Sends only one request for each language at a time, because two requests would find two opponents. The
// answer counts for the try that is waiting when it arrives, even if an earlier one has sent the request.
void MatchMe::RequestMatch() {
    const auto language = Service<ILexaroProfileService>()->PrimaryLanguage();
    // While the player is being taken somewhere, nothing is sent. OnBack makes up for it.
    if (_isNavigating || std::ranges::count(_requestedLanguages, language)) return;
    _requestedLanguages.push_back(language);
    _live.Connection.FindMatch(
        _live.Analytics.LastFunnel, [self = Weak(this), language](const Ref<GameDetailDto>& game) {
            if (!self) return;
            // Removed before the answer is handled, because OnMatchAnswer may begin a try that
            // asks for the same language again.
            std::erase(self->_requestedLanguages, language);
            self->OnMatchAnswer(game, language);
        });
}

void MatchMe::OnMatchAnswer(const Ref<GameDetailDto>& game, GameLocale language) {
    const bool isAwaited = _state == State::WaitingForMatch && !_isNavigating &&
        language == Service<ILexaroProfileService>()->PrimaryLanguage();
    // A game that arrives after a cancellation or for a former language is given up, so that its
    // opponent doesn't wait. Resign ignores null.
    if (!isAwaited) return Resign(game);
    if (game) {
        OnMatchFound(game);
    } else {
        EndTry(Reason::Restart);
    }
}

void MatchMe::OnMatchFound(const Ref<GameDetailDto>& game) {
    _game = game;
    _state = State::EstablishingMatch;
    _isNavigating = true;
    Service<INavigationService>()->NavigateToGame(
        game, /*isRejoined=*/false, [self = Weak(this), endedTries = _endedTryCount](bool opened) {
            if (!self) return;
            // An equal count means that the try which opened the board is still running.
            if (self->_endedTryCount == endedTries) {
                self->_isNavigating = false;
                self->OnBoardOpened(opened);
            } else if (opened) {
                // The search was cancelled on the way to the board.
                Service<INavigationService>()->Navigate(self->_startPlace, [self](bool) {
                    if (self) self->OnBack();
                });
            } else {
                self->OnBack();
            }
        });
}

// The player is back from the way to a board that isn't needed any more.
void MatchMe::OnBack() {
    _isNavigating = false;
    // A new try may have begun on the way, with its request held back by _isNavigating.
    if (_state == State::WaitingForMatch) RequestMatch();
}

// Called when the opponent has given up the game. If the player is still on the way to the board,
// OnBoardOpened starts the next try.
void MatchMe::OnGameOver(const Text& gameId) {
    if (!_game || _game->GameId != gameId) return;
    // Cleared before EndTry, so that no resignation is sent for a game that is already over.
    _game = nullptr;
    if (_state != State::EstablishingMatch) EndTry(Reason::Restart);
}

void MatchMe::OnBoardOpened(bool opened) {
    if (_state != State::EstablishingMatch) return;
    if (!opened || !_game || !_live.Session.Board()) return EndTry(Reason::Restart);
    _state = State::EnteringSession;
    _live.EnterSession();
}

void MatchMe::OnOpponentSilent() {
    if (_state == State::EnteringSession) EndTry(Reason::Restart);
}

// Moves a session on from EnteringSession to WaitingForOpponent, and ends the try with Found once
// both are connected. AVAILABLE means that the session is gone, so the next try begins.
void MatchMe::OnSessionStatus() {
    auto& model = _live.Model;
    const bool isInSession = _state == State::EnteringSession || _state == State::WaitingForOpponent;
    if (!isInSession) return;
    if (model.Is(LivePVPState::AVAILABLE)) return EndTry(Reason::Restart);
    if (model.IsConnected()) return EndTry(Reason::Found);
    if (model.IsWaiting()) _state = State::WaitingForOpponent;
}

void MatchMe::OnOpponentStatus(int userId) {
    if (_state != State::WaitingForOpponent || _live.Model.IsConnected()) return;
    const auto opponent = _live.Model.Players.Get(userId);
    if (!opponent.IsOnline()) EndTry(Reason::Restart);
}

// With Left, the player stays where they are, and no popup is opened at the end.
void MatchMe::Cancel(bool returns) {
    if (IsSearching()) EndTry(returns ? Reason::Cancelled : Reason::Left);
}

// ---- The end of the search ----

void MatchMe::EndTry(Reason reason) {
    // Makes navigation answers that belong to this try recognizable as late.
    ++_endedTryCount;
    // In this state, the events that follow don't end the try again.
    _state = State::EstablishingMatch;
    if (reason == Reason::Found) {
        _game = nullptr;
        _live.Analytics.Publish(LivePVPUIAnalytics::MATCH_ME_SCREEN_SUCCESS);
        return RetryOrEndSearch(reason);
    }
    // _game is emptied first, so an event about the removal of this game finds nothing to end.
    Resign(std::exchange(_game, nullptr));
    if (_live.Model.IsConnected() || _live.Model.IsWaiting()) {
        _live.Session.Leave(LivePVPEndSessionContext::MATCH_ME_INTERRUPTED, false);
    } else {
        _live.Session.EndLocally();
    }
    Service<INavigationService> navigation;
    if (reason == Reason::Left || navigation->Current()->Equals(*_startPlace)) {
        return RetryOrEndSearch(reason);
    }
    navigation->Navigate(_startPlace, [self = Weak(this), reason, endedTries = _endedTryCount](bool) {
        // The search goes on whether or not the navigation succeeded, unless another EndTry has
        // taken over.
        if (self && self->_endedTryCount == endedTries) self->RetryOrEndSearch(reason);
    });
}

void MatchMe::RetryOrEndSearch(Reason reason) {
    if (reason == Reason::Restart) return BeginTry();
    // Must be read before _searchTimeout is stopped, because it depends on the remaining time.
    const bool isOutOfTries = reason != Reason::Found && IsOutOfTries();
    _live.BlockedPopups = {};
    _state = State::NotSearching;
    _connections = {};
    _searchTimeout.Stop();
    // IsSearching is already false when the callback runs.
    std::exchange(_onEnded, nullptr)();
    if (reason == Reason::Found) return;
    if (isOutOfTries && reason != Reason::Left) {
        _live.OpenPopup(LivePVPInfoType::MATCH_ME_CANNOT_FIND_PLAYER);
    } else {
        _live.Analytics.Publish(LivePVPUIAnalytics::MATCH_ME_SCREEN_CANCEL);
    }
    _live.RefreshState();
}

// Gives up a game that was found for this search.
void MatchMe::Resign(const Ref<GameDetailDto>& game) {
    if (!game) return;
    _givenUpGames.push_back(game->GameId);
    // With an opponent set in Overrides, the game is remembered as given up, but no resignation is
    // sent.
    if (_live.Connection.Overrides.MatchMeOpponent) return;
    auto turn = Make<ProcessEventsRequest>();
    turn->Actions.emplace_back(Make<ResignAction>())->UserId = OpponentOf(*game);  // the winner
    Service<IGameDataService>()->PlayTurnNow(game, turn, nullptr);
}

}
