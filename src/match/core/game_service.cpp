/*
 * Keeps the state of the one open match and tells the screens when it changes. Open creates the
 * match from a record, EnterGame ties it to a board, and ExitGame undoes both. EnterGame reads the
 * match without a check, so Open must come first. A Refresh that is accepted also rebuilds the
 * player list, from which the player, the opponent and the receivers of peer messages are taken.
 */
#include "match/core/game_service.h"

#include "engine/display.h"
#include "framework/shell/api/display_service.h"
#include "match/core/api/game_modes.h"
#include "match/core/api/match_events.h"
#include "match/core/board_model.h"
#include "match/core/game_data.h"
#include "match/core/player_data.h"
#include "platform/foundation/clock.h"
#include "platform/games/game_queries.h"
#include "sdk/ads/api/board_ads.h"

namespace Lexaro {

void LexaroGameService::Open(Ref<GameDetailDto> game) {
    // Must exist before Refresh, which does nothing without a match.
    _match = Make<OpenMatch>(OwnUserId());
    // Fills in the record and the players before the match itself is opened.
    Refresh(game);
    _match->Open(game);
    GameDtoReadyEvent::Raise(game->GameMode, game->GameType, game->IsMultiplayer());
}

void LexaroGameService::EnterGame(::Lexaro::BoardModel& board) {
    _board = &board;
    _tileMoveConnection = board.Tiles.OnTileMove.Connect(
        [this](const TileModel& tile) { OnTileDragging.Raise(tile.DragState); });
    // The screen stays on only in games that aren't turn-based. ExitGame lets it go dark again.
    Screen::KeepAwake(!Game()->IsGameTurnBased());
    if (GameModeExtensions::NotifiesPeers(Game()->GameMode())) {
        // The controller keeps its own copy of the opponents' ids, so the players must be known by
        // now. A later Refresh doesn't change that copy.
        _peerController.emplace(Game()->GameId(), OpponentsIds());
    }
}

BoardModel* LexaroGameService::BoardModel() const {
    return _board.Get();
}

void LexaroGameService::ExitGame() {
    _board = nullptr;
    _tileMoveConnection = {};
    _peerController.reset();
    Screen::KeepAwake(false);
    _boosts.ExitMatch();
    // Dropped last, because Game() returns null from here on.
    _match = nullptr;
}

void LexaroGameService::Refresh(const Ref<GameDetailDto>& game) {
    // Right after Open has made the match it has no record yet, so any game is accepted. After
    // that only records with the same id pass, so a late answer for another game can't replace the
    // open one.
    if (!_match || !game || (Game()->GameDetailDto && Game()->GameId() != game->GameId)) return;
    Game()->Refresh(game);
    UpdatePlayers();
}

void LexaroGameService::RefreshGameData(const Ref<GameDetailDto>& game) {
    // Unlike Refresh, this leaves the player list alone, so the entries in it still refer to the
    // earlier record.
    if (_match && game && Game()->GameId() == game->GameId) Game()->Refresh(game);
}

void LexaroGameService::RefreshUI() {
    if (!_match) return;
    // Counted before the signal, so that listeners already read the new numbers.
    Game()->CalculateTurnCounts(_turns->Turns(), _turns->GetPendingLocalTurn());
    OnRefreshUI.Raise();
}

void LexaroGameService::RefreshTimer() {
    if (!_match || !Game()->HasTimer) return;
    // Before EnterGame there is no board, and the end of the turn is then calculated without a
    // last turn.
    Game()->CalculateEndTurnTime(_board ? _board->LastProcessedTurn() : nullptr);
    OnRefreshTimer.Raise();
}

void LexaroGameService::SetPlayedTurn(const Ref<LexaroTurnData>& turn) {
    if (!_match) return;
    Game()->CalculateTurnCounts(_turns->Turns(), _turns->GetPendingLocalTurn());
    OnPlayedTurn.Raise(turn);
}

void LexaroGameService::SendGameEndedStatusToOpponents() {
    // Does nothing in modes that don't notify peers, since EnterGame makes no controller for them.
    if (_peerController) _peerController->SendGameEndedStatus();
}

bool LexaroGameService::CanShowTallHeader() const {
    if (!Service<IDisplayService>()->IsPortraitTall()) return false;
    const bool hasBanner = _match && Service<IBoardAdsController>()->ShowsBanner(*Game()->GameDetailDto);
    return !hasBanner;
}

// ---- Who plays ----

void LexaroGameService::UpdatePlayers() {
    _players.clear();
    _self = _opponent = nullptr;
    // A copy of the list, so that the rotation below doesn't reorder the players in the record.
    auto states = Game()->GameDetailDto->Players;
    auto ownState =
        std::ranges::find_if(states, [&](auto& state) { return state->UserId == Game()->SelfUserId; });
    if (ownState == states.end()) {
        Log().WithDimension("game_id", Game()->GameId()).Error("The player is not in the game");
        // The list stays empty and both _self and _opponent stay null, so users of these must cope
        // with that.
        return;
    }
    // Keeps the order of play around the table. With users 7, 3, 9 and own id 3, the result is 3,
    // 9, 7.
    std::ranges::rotate(states, ownState);  // the player comes first
    for (auto& state : states) {
        if (auto player = PlayerOf(state)) {
            _players.push_back(player);
        } else {
            Log()
                .WithDimension("game_id", Game()->GameId())
                .WithDimension("user_id", state->UserId)
                .Error("Could not initialize player because player data is missing");
        }
    }
    for (auto& player : _players) {
        if (player->IsSelf) {
            _self = player;
        } else if (!_opponent) {
            // Only the first other player is taken, the one who sits next after the player: 9 in
            // the example 3, 9, 7.
            _opponent = player;
        }
    }
}

// Null if the rules don't have this player yet, because an opponent is still being searched for.
Ref<LexaroPlayerData> LexaroGameService::PlayerOf(const Ref<PlayerStateBase>& state) const {
    auto classic = Game()->ClassicLexaroDataParcel;
    if (!classic) return nullptr;
    auto& parcels = classic->Players;
    auto found = std::ranges::find_if(
        parcels, [&](auto& parcel) { return parcel && parcel->UserId == state->UserId; });
    auto parcel = found == parcels.end() ? nullptr : found->As<LexaroPlayerStateDataParcel>();
    if (!parcel) return nullptr;
    auto player = Make<LexaroPlayerData>(state->UserId == Game()->SelfUserId);
    player->UserId = state->UserId;
    player->Score = state->Score;
    player->LexaroPlayerStateBase = state;
    player->LexaroPlayerStateDataParcel = parcel;
    player->LexaroPlayerModel = _playerService->GetPlayer(state->UserId);
    return player;
}

// Built from _players, so an opponent whom PlayerOf couldn't create is missing here too.
std::vector<int> LexaroGameService::OpponentsIds() const {
    std::vector<int> ids;
    for (auto& player : _players) {
        if (!player->IsSelf) ids.push_back(player->UserId);
    }
    return ids;
}

bool LexaroGameService::IsMultiplayer() const {
    return _match && Game()->GameDetailDto && Game()->GameDetailDto->IsMultiplayer();
}

bool LexaroGameService::IsPVP() const {
    return _match && GameModeExtensions::IsPvP(Game()->GameMode());
}

bool LexaroGameService::IsBufferTimeExpired() const {
    if (!_match) return true;
    auto clock = Clock::Instance();
    const DateTime now = clock->ServerTime();
    switch (Game()->LexaroRulesType) {
        case LexaroRulesType::TWO_PLAYER_TIMED:
            // The limit itself already counts as expired: with a last turn at 12:00:00 and a limit
            // of 30, this is true from 12:00:30 on. Before any turn, now stands in for the date,
            // so a positive limit can't have run out.
            return now >= Game()->LastTurnDate.value_or(now).AddSeconds(Game()->TimeLimit);
        case LexaroRulesType::ONE_PLAYER_TIMED:
            return now >= Game()->ExpirationTime.AddSeconds(Game()->BufferTime);
        default: return now >= clock->DeviceTime();  // without a limit, only the two clocks are compared
    }
}

}
