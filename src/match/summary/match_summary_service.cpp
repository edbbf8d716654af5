/*
 * Builds the summary of a finished match and carries the player out of it, into a rematch or back
 * to a lobby. GetMatchSummary has to come first, because it stores the _game and _summary that the
 * rematch steps read. _pendingRematch holds the number of the request being waited for, or 0, and
 * an answer with another number is dropped. The ways out call ReportResultsShown, which lets one
 * report through for each time a summary is built.
 */
#include "match/summary/match_summary_service.h"

#include "app/games/start/answer_game.h"
#include "app/popups/api/toasts.h"
#include "education/api/education_service.h"
#include "framework/assets/api/localization_service.h"
#include "match/core/api/game_modes.h"
#include "match/summary/api/game_completed_events.h"
#include "match/summary/summary_builder.h"
#include "metagame/api/bot_service.h"
#include "modes/api/express_service.h"
#include "modes/api/tournament_service.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/data_event_service.h"
#include "platform/games/api/game_events.h"
#include "platform/games/game_queries.h"
#include "platform/network/api/network_health_service.h"
#include "rules/board/character_mappings.h"
#include "rules/modes/coach.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/data_parcel.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/rack_tiles.h"
#include "rules/play/stats_events.h"

namespace Lexaro {

bool MatchSummaryService::ShowMatchSummary() const {
    return IGameDataService::ShouldShowMatchSummary(*_turns->GameDetailDto());
}

MatchSummaryWinStates MatchSummaryService::GetMatchSummaryWinStates() const {
    auto& game = *_turns->GameDetailDto();
    return TurnBasedGameEndEvent::IsCancelled(game) ? MatchSummaryWinStates::UNKNOWN
                                                    : WinStateOf(game, OwnUserId());
}

Ref<MatchSummaryModel> MatchSummaryService::GetMatchSummary() {
    _game = _turns->GameDetailDto();
    _reportedGameId = nullptr;  // a past match may be opened and left several times
    // A request that is still under way belongs to a match that the player has left.
    if (std::exchange(_pendingRematch, 0)) _loading->StopLoading(this);
    _summary = BuildMatchSummary(*_game);
    return _summary;
}

// ---- Rematch ----

static void ShowRematchFailed() {
    auto toast = Make<LexaroToastModel>();
    toast->ToastType = ToastType::Notification;
    toast->Theme = ToastUITheme::SYSTEM_MESSAGE;
    toast->RefId = "RematchFailed";
    toast->Title = "SUMMARY_REMATCH_FAILED_TITLE"_text;
    toast->Message = "SUMMARY_REMATCH_FAILED"_text;
    Service<IToastService>()->ShowToast(toast);
}

void MatchSummaryService::Rematch(Function<void(const Ref<GameDetailDto>&)> onSuccess) {
    if (_summary->IsTournament()) return Cancel();
    if (_pendingRematch) return;
    // Checked before anything is reported or changed, so the player stays on the summary and can
    // try again.
    if (!Service<INetworkHealthService>()->IsReachable()) return ShowRematchFailed();
    auto request = MakeRematchRequest();
    // Happens in a multiplayer match when all the others left before the end, since
    // MakeRematchRequest leaves them out.
    if (request->Opponents().empty()) {
        Log()
            .WithDimension("GameID", _game->GameId)
            .Error("Tried to create a Rematch game with no opponents.");
        return Cancel();
    }
    ReportResultsShown();
    // The opponent may have started the rematch already.
    if (auto startedRematch = GetRematchOf(_game->GameId)) {
        return OnRematchGameCreated(startedRematch, onSuccess);
    }
    const bool isAgainstPracticeBot = std::ranges::any_of(
        _game->Players, [](auto& player) { return Service<IBotService>()->IsPracticeBot(player->UserId); });
    // The popup takes over from here: no request is sent and onSuccess isn't called.
    if (isAgainstPracticeBot) return _navigation->Navigate(NavigationViews::POPUP_SELECT_AI_DIFFICULTY);
    // A number rather than a flag, because requests can overlap. If request 1 is cancelled and
    // request 2 sent, the answer to 1 finds 2 here and is ignored.
    _pendingRematch = ++_rematchCount;
    _loading->StartLoading(this, {this, &MatchSummaryService::CancelRematch});
    _gameData->CreateGame(request,
        [self = Weak(this), number = _pendingRematch, onSuccess = std::move(onSuccess)](
            const auto& response) {
            // If the player has stopped waiting, the new game is still in the list of games.
            if (!self || self->_pendingRematch != number) return;
            // No answer and a refusal both become a null game, which OnRematchGameCreated treats
            // as a failure.
            self->OnRematchGameCreated(response && response->IsSuccess ? response->Data : nullptr, onSuccess);
        });
}

Ref<LexaroGameCreateRequest> MatchSummaryService::MakeRematchRequest() const {
    Service<ILexaroExpressService> express;
    const GameMode mode = RematchModeOf(_game->GameMode);
    const bool hasWon = _summary->WinState == MatchSummaryWinStates::WIN;

    auto request = Make<LexaroGameCreateRequest>();
    request->Locale = GetParcelOrFail<GameHeaderDataParcel>(_game->Data)->Locale;
    request->GameType = GameType::LEXARO;
    request->GameMode = mode;
    // RematchModeOf may give a different mode. The new game is then requested without a reference
    // to the finished one.
    request->GameIdToRematch = mode == _game->GameMode ? _game->GameId : Text("");
    request->StartContext = StartContext::PostGameRematch;
    if (_summary->IsMultiplayer()) {
        request->GameCreationFunnel = hasWon ? "MatchSummaryWon" : "MatchSummaryLost";
    } else {
        request->GameCreationFunnel = "MatchSummary";
    }
    request->ExpressKey = GameModeExtensions::NeedsExpressKey(mode) ? express->CurrentKey() : Text("");
    if (GameModeExtensions::IsCoached(mode)) {
        request->Metadata.Set(CoachingLevelKey, Service<IEducationService>()->GetRecommendedCoachingLevel());
        // The coach's language is that of the app, while request->Locale above is that of the
        // finished game.
        request->Metadata.Set(CoachLanguageKey, ToIsoString(Service<ILocalizationService>()->Locale()));
    }

    LexaroGameCreateRequest::OpponentList opponents;
    for (auto& player : _summary->PlayerModels) {
        if (player->UserId == OwnUserId()) continue;
        // In a match of two, the opponent stays in the request even after leaving early. Of two
        // opponents in a match of three, one who left is dropped and the other is still invited.
        if (_summary->IsMultiplayer() && !player->IsPlayerEligibleForRematch) continue;
        auto& opponent = opponents.emplace_back(Make<LexaroGameCreateOpponent>());
        opponent->OpponentUserId = player->UserId;
    }
    request->SetOpponents(opponents);
    return request;
}

void MatchSummaryService::OnRematchGameCreated(
    const Ref<GameDetailDto>& game, const Function<void(const Ref<GameDetailDto>&)>& onSuccess) {
    _pendingRematch = 0;
    _loading->StopLoading(this);
    // The results have been reported by now, so a failure leads to the lobby and not back to the
    // summary.
    if (!game) {
        ShowRematchFailed();
        _routines.Start(NavigateToLobby(NavigationViews::LOBBY_HOME));
        return;
    }
    _turns->SaveTurn(game->GameId, "0");
    AcceptGame(game->GameId);  // needed if the opponent has started the rematch
    // Runs before the game is entered, so it doesn't mean that entering has worked. If that fails,
    // EnterGame goes to the lobby.
    if (onSuccess) onSuccess(game);
    _routines.Start(EnterGame(game));
}

void MatchSummaryService::CancelRematch() {
    // Clearing the number makes the answer to the request come too late. With nothing pending, the
    // player stays put.
    if (std::exchange(_pendingRematch, 0)) _routines.Start(NavigateToLobby(NavigationViews::LOBBY_HOME));
}

void MatchSummaryService::EducationRematch(const Text& context) {
    if (_pendingRematch) return;
    if (!Service<INetworkHealthService>()->IsReachable()) return ShowRematchFailed();
    _pendingRematch = ++_rematchCount;
    ReportResultsShown();
    Service<IEducationService>()->OpenGame(context, "", [self = Weak(this), number = _pendingRematch](bool) {
        // Clears the number whether or not the game has opened, so that another attempt is
        // possible. The comparison keeps a late answer from clearing a newer request.
        if (self && self->_pendingRematch == number) self->_pendingRematch = 0;
    });
}

// ---- Leaving ----

void MatchSummaryService::Cancel() {
    _pendingRematch = 0;
    _loading->StopLoading(this);
    ReportResultsShown();
    if (_summary && _summary->IsTournament()) {
        const bool hasWon = _summary->WinState == MatchSummaryWinStates::WIN;
        Text nextGameId = hasWon ? GetParcelOrFail<GameHeaderDataParcel>(_game->Data)->NextGameId : nullptr;
        const bool hasNavigated = Service<ITournamentService>()->NavigateAfterFinishingMatch(
            _summary->TournamentId, _summary->WinState, nextGameId);
        // If the tournament service hasn't navigated, the player goes to a lobby as after an
        // ordinary match.
        if (hasNavigated) return;
    }
    // Read now, because the view may have changed by the time NavigateToLobby has waited for other
    // navigation.
    const bool isArena = _navigation->Current()->View == NavigationViews::GAME_ARENA_DUELS;
    _routines.Start(NavigateToLobby(isArena ? NavigationViews::LOBBY_ARENA : NavigationViews::LOBBY_HOME));
}

void MatchSummaryService::OnMatchLeft() {
    // The player is on the way to another place. A rematch that is still being created must not open there.
    if (std::exchange(_pendingRematch, 0)) _loading->StopLoading(this);
    ReportResultsShown();
}

Routine MatchSummaryService::NavigateToLobby(NavigationViews lobby) {
    co_await NavigationIdle();
    _navigation->Navigate(lobby);
}

// The game is taken by value, so it stays alive across the wait.
Routine MatchSummaryService::EnterGame(Ref<GameDetailDto> game) {
    co_await NavigationIdle();
    _navigation->NavigateToGame(game, false, [self = Weak(this)](bool hasEntered) {
        if (self && !hasEntered) self->_routines.Start(self->NavigateToLobby(NavigationViews::LOBBY_HOME));
    });
}

// Whether the player has seen the results before, and has opened the finished match again from the history.
static bool HasSeenResults(const GameDetailDto& game) {
    auto classic = GetParcel<ClassicLexaroDataParcel>(game.Data);
    auto own = classic ? PlayerOf(*classic, OwnUserId()) : nullptr;
    // A match without this data, or without the player in it, counts as not seen, so its
    // completion is published.
    return own && own->SeenGameResults;
}

// Reports each match once, however often the player tries to leave it. If the server has refused the last
// move, the match is not over after all, and nothing is reported.
void MatchSummaryService::ReportResultsShown() {
    if (!_game || _reportedGameId == _game->GameId) return;
    // Set before the events go out, so a handler that leads back here finds the match already
    // reported.
    _reportedGameId = _game->GameId;
    // _game was taken when the summary was built, so the list is asked whether the match is still
    // over. A match that isn't listed counts as over.
    if (auto listed = _gameData->GetGameById(_game->GameId); listed && !listed->IsGameOver()) return;
    // A match reopened from the history isn't published as completed again, but OnGameResultsShown
    // is still called for it.
    if (!HasSeenResults(*_game)) PublishGameCompleted();
    _gameData->OnGameResultsShown(_game->GameId);
}

void MatchSummaryService::PublishGameCompleted() {
    const int self = OwnUserId();
    // Finds the first other player. In a multiplayer match the events name this one opponent and
    // leave out the rest.
    auto other = std::ranges::find_if(_game->Players, [&](auto& player) { return player->UserId != self; });
    const int opponent = other == _game->Players.end() ? 0 : (*other)->UserId;
    // A missing opponent is logged, and the events still go out with the id 0.
    if (!opponent) {
        Log().WithDimension("opponent_id", opponent).Warn("The opponent model is null on GameCompletedEvent");
    }

    const GameResult result{_game->GameType, _game->GameMode, _summary->WinState, opponent,
        Service<IBotService>()->IsPracticeBot(opponent)};
    Service<IDataEventService> events;
    events->Publish(GameCompletedEvent(result));
    events->Publish(GameCompletedEventOld(result));
    GameCompletedDomainEvent::Raise(self, opponent);
}

}
