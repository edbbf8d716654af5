#include "match/core/board_model.h"

#include "framework/assets/api/lexaro_audio_config.h"
#include "framework/shell/api/trigger_service.h"
#include "match/core/api/game_modes.h"
#include "match/core/api/match_events.h"
#include "match/core/api/records/settings.h"
#include "match/core/boost_model.h"
#include "match/core/game_actions.h"
#include "match/core/game_boosts.h"
#include "match/core/game_data.h"
#include "match/core/player_data.h"
#include "match/core/saved_tiles.h"
#include "match/core/turn_data.h"
#include "match/core/turn_service.h"
#include "metagame/api/local_inventory_event.h"
#include "metagame/api/purchase_service.h"
#include "metagame/api/records/commodities.h"
#include "modes/api/adventures_board.h"
#include "modes/api/duels_service.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/data_event_service.h"
#include "platform/foundation/random.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/coaching_actions.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/game_state.h"
#include "rules/play/api/records/boost_actions.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/boost_module.h"
#include "rules/play/rack_tiles.h"
#include "rules/play/stats_events.h"
#include "sdk/ads/api/board_ads.h"

namespace Lexaro {

using namespace GameActionsController;

namespace {

// Whether a tutorial is running that plays a game of its own, which the server doesn't know. A new player's
// first match isn't such a game: it is saved and sent like any other.
bool IsTutorialsOwnGame() {
    return Service<ITriggerService>()->FtueGameRunning();
}

bool IsLeave(const Ref<LexaroTurnData>& turn) {
    return turn->TurnType == TurnType::MULTIPLAYER_LEAVE ||
        turn->TurnType == TurnType::MULTIPLAYER_LEAVE_OUT_OF_TURN;
}

bool IsShownOnBoard(const Ref<LexaroTurnData>& turn) {
    return turn->IsCompleteTurn() || IsLeave(turn);
}

bool IsOpponentsTurn(const Ref<LexaroTurnData>& turn) {
    return IsShownOnBoard(turn) && turn->CurrentPlayer() == CurrentPlayer::OPPONENT;
}

// The newest of the first `count` turns. Uses of boosters are listed, too, but they are only part of a turn.
Ref<LexaroTurnData> NewestTurn(const ILexaroTurnService::TurnList& turns, size_t count) {
    while (count > 0 && turns[count - 1]->TurnType == TurnType::BOOST) --count;
    return count ? turns[count - 1] : nullptr;
}

}

// ---- Setting up ----

BoardModel::BoardModel()
    : _match(_game->Match()), Squares(*_game->Game()->BoardLayout(), _game->Game()->GameMode()) {
    HoldBackUnseenTurns();
    UseRecord(_match->Record());
    if (GameModeExtensions::IsAdventures(GameMode())) Service<IAdventuresBoard>()->GenerateTiles(Squares);
    SetUpBoard();
    FillRack(TileAnimationType::SNAP);
    if (!IsTutorialsOwnGame()) RestoreLaidTiles();
    ListenForGameOver();
    _connections += Tiles.DirtyTiles.AddListener([this](bool dirty) {
        if (!dirty) CurrentScorePip.ClearValues();
    });
    _connections += Tiles.OnTileMove.Connect([this](auto&) { StoreLaidTiles(); });
    _connections += Tiles.OnRackReordered.Connect([this] { StoreRackOrder(); });
    _connections += _match->OnNewRecord.Connect([this] { OnNewRecord(); });
    Boosts.Init();
}

void BoardModel::Dispose() {
    _routines.StopAll();
    _opponentTurnCallback = nullptr;
    MarkAsDestroyed();
    // The finished game left the list while it was open. Forget what the board has saved about it since then.
    if (IsGameOver() && !_gameData->GetGameById(GameId())) ForgetGame(GameId());
}

bool BoardModel::IsMyTurn() const {
    return _game->Game()->CurrentPlayer() == CurrentPlayer::SELF;
}

void BoardModel::UseRecord(Ref<GameDetailDto> game) {
    const bool wasOnTurn = _match->Rules && Rules().Game->CurrentPlayerId == _game->Game()->SelfUserId;
    _game->Refresh(game);
    if (!_match->Rules || _match->Rules->Game != game) {
        auto& script = _game->Game()->ScriptedRandom;
        _match->Rules = std::make_unique<BoardRules>(game,
            _dictionaries->GetManager(game->GameLocale().value_or(GameLocale::Unknown), false),
            script && IsTutorialsOwnGame() ? Make<ScriptedRandom>(*script) : nullptr);
    }
    if (auto unseenTurns = UnseenTurns();
        !_pendingTurn && !unseenTurns.empty() && IsOpponentsTurn(unseenTurns[0])) {
        // An opponent who leaves during the player's turn is reported after that turn.
        const bool canWait = wasOnTurn && IsLeave(unseenTurns[0]);
        if (!canWait) _pendingTurn = unseenTurns[0];
    }
    _game->RefreshUI();
}

// Goes on with the player's turn in a newer record that has the same actions, such as the answer to a boost.
void BoardModel::OnNewRecord() {
    auto newestRecord = _match->Record();
    if (!newestRecord || !_game->Game() || newestRecord == Rules().Game || newestRecord->GameId != GameId() ||
        !IsMyTurn()) {
        return;
    }
    const size_t actionCount = GetParcelOrFail<ClassicLexaroDataParcel>(newestRecord->Data)->Actions.size();
    if (actionCount == Rules().Classic->Actions.size()) UseRecord(newestRecord);
}

// The server may have sent a newer record during the player's turn, for instance after a booster. The turn
// goes on in that record, unless the old one holds boosters that are only posted together with the turn.
void BoardModel::CatchUpWithServer() {
    auto newestRecord = _match->Record();
    if (!newestRecord || newestRecord->Version <= Rules().Game->Version) return;
    if (Rules().HasUnsentActions()) {
        Rules().Game->Version = newestRecord->Version;
    } else {
        UseRecord(newestRecord);
    }
}

void BoardModel::Rebuild() {
    Boosts.ResetBoosters();
    _pendingTurn = nullptr;
    _opponentTurnCallback = nullptr;
    _gameEndRoutine.Stop();
    _exchangedTiles.clear();
    SetLastShownTurn(NewestTurn(_match->Turns(), _match->Turns().size()));
    UseRecord(_match->Record());
    Tiles.Tiles.Clear();
    StoreLaidTiles();
    Tiles.DirtyTiles.Set(false);
    PreviousScorePip.ClearValues();
    if (GameModeExtensions::ShouldRegenerateSquares(GameMode())) {
        Squares.UpdatePremiums(*Rules().Classic->BoardLayout);
    }
    if (GameModeExtensions::IsAdventures(GameMode())) Service<IAdventuresBoard>()->GenerateTiles(Squares);
    SetUpBoard();
    FillRack(TileAnimationType::SNAP);
    ListenForGameOver();
}

// Finds the turns that the player hasn't seen, so that they are shown one after the other. The device
// remembers how many of the opponents' turns the board has shown.
void BoardModel::HoldBackUnseenTurns() {
    auto& turns = _match->Turns();
    int unseenCount = int(std::ranges::count_if(turns, IsOpponentsTurn)) -
        std::max(0, _turns->GetTurnIndex(_game->Game()->GameId()));
    size_t seenCount = turns.size();
    for (size_t i = turns.size(); i-- > 0 && unseenCount > 0;) {
        if (!IsShownOnBoard(turns[i])) continue;
        if (!IsOpponentsTurn(turns[i])) break;  // the player has already answered it
        seenCount = i;
        --unseenCount;
    }
    SetLastShownTurn(NewestTurn(turns, seenCount));
}

void BoardModel::SetUpBoard() {
    std::vector<int> heldBackSquares;  // squares of the tiles that were laid in unseen turns
    auto unseenTurns = UnseenTurns();
    for (auto& action : Rules().Classic->Actions) {
        auto play = action.As<PlayTilesAction>();
        if (!play ||
            std::ranges::count(unseenTurns, play->Id, [](auto& turn) { return turn->ActionId; }) == 0) {
            continue;
        }
        for (auto& tile : play->Tiles) heldBackSquares.push_back(tile->BoardIndex.value_or(0));
    }
    const auto& boardState = *Rules().Classic->BoardState;
    for (auto& tile : boardState.Tiles()) {
        const int index = tile->BoardIndex;
        if (std::ranges::count(heldBackSquares, index) > 0) continue;
        AddTile(boardState.GetTileOnIndex(index), TileLayer::BOARD, TileAnimationType::SNAP);
    }
    // Marks the newest word, unless it was played on another board.
    const auto turns = std::views::reverse(_match->Turns());
    const auto lastWord = std::ranges::find_if(turns, [&](auto& turn) {
        return turn->TurnType == TurnType::PLAY && std::ranges::count(unseenTurns, turn) == 0;
    });
    if (lastWord != turns.end() && !GameModeExtensions::ShouldInstantUpdateTiles(GameMode())) {
        const auto& turn = **lastWord;
        for (int index : turn.CalculateTileIndicies(WordRequestType::ALL)) {
            const bool isNew = std::ranges::count(turn.LaidSquares, index) > 0;
            if (auto tile = Tiles.GetTile(index, TileLayer::BOARD)) {
                tile->SetTurnStartState(
                    isNew ? TileVisualState::RECENTLY_PLAYED : TileVisualState::RECENTLY_USED);
            }
        }
        ShowPreviousScore(turn);
    }
    if (auto disabled = GetParcel<DisabledSquaresDataParcel>(Rules().Game->Data)) {
        Squares.Disable(disabled->BoardIndexes);
    }
    UpdateOpponentRack(TileAnimationType::UI_SNAP);
}

Ref<TileModel> BoardModel::AddTile(
    const Ref<Tile>& tile, TileLayer layer, TileAnimationType anim, int delay) {
    auto model = Make<TileModel>(Tiles, tile, layer);
    model->SetAnimationState(anim, false, float(delay));
    Tiles.Tiles.Add(model);
    return model;
}

// ---- The player's turn ----

Ref<LexaroTurnData> BoardModel::PlaceTurn(bool commit, bool forcedPlay) {
    auto turn = TryPlay(commit, forcedPlay);
    OnTurnUpdate.Raise(turn);
    return turn;
}

Ref<LexaroTurnData> BoardModel::TryPlay(bool commit, bool forcedPlay) {
    if (commit) Tiles.CancelDrag();
    auto laidTiles = Tiles.GetBoardPlayableTiles();
    if (laidTiles.empty()) return RefusedTurn(PlayWordStatus::ERROR_NO_TILES);
    auto play = CreatePlayTilesAction(laidTiles);
    play->UserId = _game->Game()->SelfUserId;
    play->ForcedAction = forcedPlay;
    auto placement = _match->Rules->Preview(play);
    UpdateCurrentBubble(placement);
    if (!IsMyTurn()) return RefusedTurn(PlayWordStatus::ERROR_NOT_YOUR_TURN);
    if (!commit || placement.State != BoardSubmitState::OK) {
        if (commit) PublishInvalidWords(*Rules().Game, *play, placement);
        return Make<LexaroTurnData>(/*index=*/-1, _game->Self(), placement, *Rules().Classic->BoardLayout,
            Rules().Dictionary->Locale());
    }
    Boosts.RemoveGhostTiles();
    auto turn = CompleteTurn(play);
    if (turn->HasErrorStatus()) return turn;
    Service<IBoardAdsController>()->IncrementTurnOpportunities(*Rules().Game);
    // The laid tiles are committed now and can't be taken back.
    for (auto tile : Tiles.Tiles) tile->UpdateVisualStatesFromTurn(true, *turn);
    StoreLaidTiles();
    CurrentScorePip.ClearValues();
    return turn;
}

Ref<LexaroTurnData> BoardModel::SwapTurn(
    const BoardTiles::TileList& tiles, const Ref<LexaroBoostModel>& boost) {
    if (tiles.empty()) return RefusedTurn(PlayWordStatus::ERROR_NO_TILES);
    if (boost) {
        auto exchange = boost->CreateAction().As<SwapTilesBaseBoostAction>();
        SetSwappedTiles(*exchange, tiles);
        auto boostTurn = UseBoost(exchange);
        if (boostTurn) FlyTilesAway(tiles);
        return boostTurn ? boostTurn : RefusedTurn(PlayWordStatus::ERROR);
    }
    auto turn = CompleteTurn(CreateSwapTilesAction(tiles));
    if (turn->HasErrorStatus()) return turn;
    FlyTilesAway(tiles);
    return turn;
}

void BoardModel::FlyTilesAway(const BoardTiles::TileList& tiles) {
    ClearPendingTiles();
    _exchangedTiles = tiles;
    // Tiles that still lie on the rack go at once, because their slots are needed.
    if (std::ranges::any_of(tiles, [](auto& tile) { return tile->IsRack(); })) return ClearPendingTiles();
    int delay = int(tiles.size());
    for (auto& tile : tiles) {
        tile->SetAnimationState(TileAnimationType::TILE_SWAP, true, float(delay--));
        tile->Dead();
    }
}

void BoardModel::ClearPendingTiles() {
    auto exchangedTiles = std::exchange(_exchangedTiles, {});
    if (!exchangedTiles.empty()) {
        Tiles.Tiles.RemoveAll([&](auto& tile) { return std::ranges::count(exchangedTiles, tile) > 0; });
    }
}

Ref<LexaroTurnData> BoardModel::PassTurn() {
    Tiles.RackRecall(TileAnimationType::RECALL);
    return CompleteTurn(Make<PassTurnAction>());
}

Ref<LexaroTurnData> BoardModel::AutoPassTurn() {
    Tiles.RackRecall(TileAnimationType::RECALL);
    if (_game->Game()->AutoPassesLeft >= 1) {
        auto pass = Make<AutoPassAction>();
        pass->ForcedAction = true;
        return CompleteTurn(pass);
    }
    auto resign = Make<ResignAction>();
    resign->UserId = _game->Opponent()->UserId;  // the winner
    resign->Reason = GameOverReason::RAN_OUT_OF_TIME;
    if (!_match->Rules->Apply(resign)) return RefusedTurn(PlayWordStatus::ERROR);
    Post();
    return TurnOf(resign);
}

Ref<LexaroTurnData> BoardModel::TurnOf(const Ref<ActionBase>& action, int index) const {
    return Make<LexaroTurnData>(index, _game->Self(), action, Rules().Dictionary->Locale());
}

Ref<LexaroTurnData> BoardModel::RefusedTurn(PlayWordStatus status) const {
    return Make<LexaroTurnData>(_game->Self(), status);
}

Ref<LexaroTurnData> BoardModel::CompleteTurn(const Ref<ActionBase>& action) {
    CatchUpWithServer();
    if (!IsMyTurn()) return RefusedTurn(PlayWordStatus::ERROR_NOT_YOUR_TURN);
    action->UserId = _game->Game()->SelfUserId;
    action->TurnDate = Clock::Instance()->ServerTime();
    if (!_match->Rules->Apply(action)) return RefusedTurn(PlayWordStatus::ERROR);
    // The turn came too late, so the rules have ended the game instead.
    if (action->StopPropagation && GameModeExtensions::IsPlayedOffline(GameMode())) {
        Post();
        return RefusedTurn(PlayWordStatus::ERROR);
    }
    auto turn = TurnOf(action, _match->GetSelfCompleteTurnIndex());
    AnnounceRewards(*turn);
    _match->UnconfirmedTurn = turn;
    Boosts.ResetBoosters();
    Post();
    Boosts.ForgetPreparedMoves();  // the server has prepared it for the old rack
    return turn;
}

// Raises events for what the rules have added to the record after the player's turn. There is no need to wait
// for the server, which will come to the same result.
void BoardModel::AnnounceRewards(LexaroTurnData& turn) {
    int ownId = _game->Game()->SelfUserId;
    for (auto& action : std::views::reverse(Rules().Classic->Actions)) {
        if (action->Id == turn.ActionId) break;
        if (action->UserId == ownId) turn.HydrateDailyPointsEarned(action.As<DailyPointsEarnedAction>());
    }
    LocalInventoryEvent grantedRewards;
    // Solo rounds against the clock pay for each word, whatever the setting says.
    const bool isTimedSoloRound =
        GameModeExtensions::IsSinglePlayer(GameMode()) && GameModeExtensions::IsRealTime(GameMode());
    auto rewards = PlayerOf(*Rules().Classic, ownId)->TurnRewardsModel;
    if (rewards && (isTimedSoloRound || !Settings::MatchPrizesAtItsEnd())) {
        for (auto& line : rewards->TurnRewards.Get(turn.ActionId)) {
            grantedRewards.Credits.push_back({line->CommodityKey, line->Quantity});
        }
    }
    if (!grantedRewards.Credits.empty()) DomainEvents::Raise(grantedRewards);
    // A match of the tutorial doesn't count in the statistics.
    for (auto& event : std::exchange(Rules().Classic->Events, {})) {
        const bool isPublished = !event.Is<StatsUpdateEvent>() || !IsTutorialsOwnGame();
        if (isPublished) Service<IDataEventService>()->Publish(*event);
    }
}

Ref<LexaroTurnData> BoardModel::UseBoost(const Ref<ActionBase>& action) {
    CatchUpWithServer();
    const auto boostUse = action.As<BoostUsageAction>();
    const auto boost = boostUse ? _game->Boosts().GetBoostByType(boostUse->BoostType()) : nullptr;
    const bool isPaidByAdvert = boost && boost->IsVideoAd();
    action->UserId = _game->Game()->SelfUserId;
    // The board may still show a turn when the match is over. Even then, the rules would charge the player.
    if (IsGameOver() || !_match->Rules->Apply(action)) {
        _game->Boosts().OnUseRefused.Raise(BoostErrorMessageStates::NOT_AVAILABLE);
        return nullptr;
    }
    auto turn = TurnOf(action);
    if (boostUse) turn->HydrateBoostData(*boostUse, Rules().Dictionary->Locale());
    if (ChangesRack(turn->BoostType) || turn->BoostType == BoostType::SwapBoard) {
        Boosts.ResetBoosters();
        Boosts.ForgetPreparedMoves();
    }
    // The server needs to know each use of the finder at once. Other boosts may be posted with the turn.
    const bool isFinder = action.Is<VadiRiveerRadarAction>() || action.Is<VadiRiveerSelectAction>();
    if (isFinder || LexaroRulesTypeExtensions::ShouldPostAction(_game->Game()->LexaroRulesType)) {
        Post();
    } else {
        _match->UpdateRecord(Rules().Game);
    }
    _game->RefreshUI();
    // Now that this use is paid for, find out what the next one costs.
    if (isPaidByAdvert) _game->Boosts().TryRefreshBoosts(*boost);
    return turn;
}

// Sends the server all actions that it doesn't have yet: the boosts used during a turn, then the turn itself.
void BoardModel::Post() {
    auto game = Rules().Game;
    auto request = _match->Rules->CreateRequest();
    PublishPostedActions(*game, request->Actions);
    if (!GameModeExtensions::IsPlayedOffline(game->GameMode)) {
        _gameData->PlayTurnNow(game, request, [match = _match](const auto& response) {
            if (response->IsSuccess) match->UpdateRecord(response->Data);
        });
    } else {
        if (!IsTutorialsOwnGame()) _gameData->PlayTurn(game, request);
        _match->UpdateRecord(game);
    }
}

Ref<LexaroTurnData> BoardModel::ForfeitTurn() {
    CatchUpWithServer();
    if (IsGameOver()) return RefusedTurn(PlayWordStatus::ERROR);
    int ownId = _game->Game()->SelfUserId;
    Ref<ActionBase> action;
    if (_game->IsMultiplayer()) {
        if (Rules().Game->CurrentPlayerId == ownId) {
            action = Make<PlayerLeaveByResignAction>();
        } else {
            action = Make<PlayerLeaveByResignOutOfTurnAction>();
        }
        action->UserId = ownId;
        if (!_match->Rules->Apply(action)) return RefusedTurn(PlayWordStatus::ERROR);
    } else {
        action = _match->Rules->Forfeit(ownId);
    }
    Post();
    if (GameModeExtensions::IsDuel(GameMode())) Service<IDuelsLeaderboardService>()->RefreshCurrentDuels();
    return TurnOf(action);
}

void BoardModel::OnSquish(bool squished) {
    for (auto& tile : Tiles.GetTilesOfLayer(TileLayer::BOARD)) tile->SetSquish(squished);
    for (auto* pip : {&CurrentScorePip, &PreviousScorePip}) pip->FinishAnimation();
}

int BoardModel::UpdateRack(const Ref<LexaroTurnData>& turn) {
    if (turn->HasErrorStatus()) return 0;
    size_t oldTileCount = Tiles.GetRackTiles().size();
    bool isPlay = turn->TurnType == TurnType::PLAY;
    if (isPlay) ShowPreviousScore(*turn);
    bool isWholeRack =
        turn->TurnType == TurnType::RESHUFFLE || turn->BoostType == BoostType::SwapAllTilesBoost;
    auto anim = TileAnimationType::EXCHANGE_SLIDE;
    if (isPlay) {
        anim = TileAnimationType::NEW_TILE;
    } else if (isWholeRack) {
        anim = TileAnimationType::UP_ON_RACK;
    }
    // Where boards change, the next letters are dealt with the next board.
    if (!isPlay || !GameModeExtensions::ChangesBoards(GameMode())) FillRack(anim);
    Tiles.OnRackReordered.Raise();
    return int(Tiles.GetRackTiles().size() - oldTileCount);
}

void BoardModel::EndTurn(const Ref<LexaroTurnData>& turn) {
    OnTurnOver.Raise();
    SetLastShownTurn(turn);
    _pendingTurn = nullptr;
    CurrentScorePip.ClearValues();
    Tiles.DirtyTiles.Set(false);
    _game->Refresh(Rules().Game);
    _game->RefreshUI();
}

// Creates tiles for the letters on the player's rack that have none yet, and puts them into free slots.
void BoardModel::FillRack(TileAnimationType anim) {
    auto letters = Rules().RackOf(_game->Game()->SelfUserId);
    for (auto tile : Tiles.Tiles) {
        if (!tile->IsPlayable) continue;
        auto rackLetter =
            std::ranges::find(letters, tile->IsBlank ? Text(Tile::BLANK_LETTER) : tile->Content);
        if (rackLetter != letters.end()) letters.erase(rackLetter);
    }
    BoardTiles::TileList keptTiles = Tiles.GetRackTiles();
    BoardTiles::TileList drawnTiles;
    if (keptTiles.empty()) letters = InSavedRackOrder(GameId(), letters);
    for (auto& letter : letters) {
        const int delay = anim == TileAnimationType::SNAP ? 0 : int(drawnTiles.size());
        if (auto tile = AddToRack(letter, anim, delay)) drawnTiles.push_back(tile);
    }
    if (GameModeExtensions::IsAdventures(GameMode())) {
        Service<IAdventuresBoard>()->ModifyScores(_game->Game()->SelfUserId, keptTiles, drawnTiles);
    }
}

// Saves in which order the player has put the tiles. Tiles that lie on the board keep their place in it.
void BoardModel::StoreRackOrder() {
    BoardTiles::TileList ownTiles;
    std::ranges::copy_if(Tiles.Tiles, std::back_inserter(ownTiles), &TileModel::IsPlayable);
    std::ranges::stable_sort(ownTiles, {}, &TileModel::OriginalIndex);
    std::vector<Text> letters;
    for (auto& tile : ownTiles) letters.push_back(tile->IsBlank ? Text(Tile::BLANK_LETTER) : tile->Content);
    SaveRackOrder(GameId(), letters);
    auto rack = Tiles.GetRackTiles();
    std::ranges::sort(rack, {}, &TileModel::Index);
    RackSortedEvent::Raise(rack);
}

// Saves which tiles the player has laid, except for a blank whose letter isn't chosen yet.
void BoardModel::StoreLaidTiles() {
    LaidLetters laidLetters;
    for (auto& tile : Tiles.GetBoardPlayableTiles()) {
        if (tile->IsValidContent()) {
            laidLetters.Set(tile->Index, tile->IsBlank ? Tile::BLANK_LETTER + tile->Content : tile->Content);
        }
    }
    SaveLaidLetters(GameId(), laidLetters);
}

// Lays the tiles where the player had left them. If one of them can't lie there any more, perhaps because an
// opponent has taken its square, all stay on the rack.
void BoardModel::RestoreLaidTiles() {
    BoardTiles::TileList rack = Tiles.GetRackTiles();
    BoardTiles::TileList laidTiles;
    const auto storedLetters = GetLaidLetters(GameId());
    for (auto& [square, letter] : storedLetters) {
        auto tile = std::ranges::find_if(rack, [&](auto& tile) {
            return tile->IsBlank ? letter.View().starts_with(Tile::BLANK_LETTER) : tile->Content == letter;
        });
        if (tile == rack.end() || !(*tile)->CanLieOn(square)) return;
        laidTiles.push_back(*tile);
        rack.erase(tile);
    }
    for (size_t i = 0; auto& [square, letter] : storedLetters) {
        auto& tile = *laidTiles[i++];
        if (tile.IsBlank) Tiles.SetBlankTileLetterValue(tile, letter.View().substr(1));
        tile.MoveInternal(square, TileLayer::BOARD, TileAnimationType::SNAP, true);
        tile.SetVisualState(TileVisualState::PLACING);
        Squares.GetSquare(square)->SetOccupied(true);
    }
}

Ref<TileModel> BoardModel::AddToRack(const Text& letter, TileAnimationType anim, int delay) {
    int slot = Tiles.FirstFreeSlot(TileLayer::RACK);
    if (slot < 0) return nullptr;
    std::vector tile{Tile::CreateFromLocaleLetter({Rules().Dictionary->Locale(), letter})};
    Rules().Dictionary->SetupTiles(tile);
    tile[0]->BoardIndex = slot;
    return AddTile(tile[0], TileLayer::RACK, anim, delay);
}

// Shows what the laid tiles score, beside the last letter of their words.
void BoardModel::UpdateCurrentBubble(const TilePlacement& placement) {
    int lastSquare = -1, score = 0;
    for (auto* words : {&placement.ValidWords, &placement.InvalidWords}) {
        for (auto& word : *words) {
            lastSquare = std::max(lastSquare, word.EndIndex);
            score += word.WordScore;
        }
    }
    if (lastSquare < 0) {
        CurrentScorePip.ClearValues();
        PreviousScorePip.ChangeState(ScorePipAnimationStates::IDLE);
        return;
    }
    PreviousScorePip.ChangeState(PreviousScorePip.Index == lastSquare ? ScorePipAnimationStates::HIDDEN
                                                                      : ScorePipAnimationStates::IDLE);
    CurrentScorePip.SetValues(lastSquare, score, false, placement.State);
}

// ---- Games with a coach ----

// Asks the coach about a move. An assessment that praises the move is posted together with the turn.
Ref<AssessMoveAction> BoardModel::AssessMove(AssessMoveKind kind, const BoardTiles::TileList& tiles) {
    CatchUpWithServer();
    auto assessment = Make<AssessMoveAction>();
    assessment->Tiles = ToTransferTiles(tiles);
    assessment->MoveKind = kind;
    assessment->UserId = _game->Game()->SelfUserId;
    if (!_match->Rules->Apply(assessment)) return nullptr;
    if (!assessment->WasPraised) Post();
    return assessment;
}

Ref<AssessMoveAction> BoardModel::CurrentObjection() const {
    auto& actions = Rules().Classic->Actions;
    auto last = actions.empty() ? nullptr : actions.back().As<AssessMoveAction>();
    return last && !last->WasPraised ? last : nullptr;
}

// ---- Solo games ----

void BoardModel::PrePurchaseSwapTurn(const PurchaseItemModel& item) {
    auto rack = Tiles.GetRackTiles();
    auto swap = Make<SwapTilesBoostAction>();
    swap->IsFullRackSwap = true;
    swap->IsPreGame = true;
    swap->BoostStorefrontContext = item.StorefrontContext;
    swap->BoostListing = item.Name;
    SetSwappedTiles(*swap, rack);
    if (!UseBoost(swap)) return;
    // UseBoost may have left the boost to be posted with the next turn, but the player pays for it now.
    if (!LexaroRulesTypeExtensions::ShouldPostAction(_game->Game()->LexaroRulesType)) Post();
    FlyTilesAway(rack);
    FillRack(TileAnimationType::UP_ON_RACK);
}

bool BoardModel::Reshuffle() {
    Tiles.RackRecall(TileAnimationType::RECALL);
    auto reshuffle = Make<RackReshuffleAction>();
    reshuffle->UserId = _game->Game()->SelfUserId;
    if (!_match->Rules->Apply(reshuffle)) return false;
    _pendingReshuffle = TurnOf(reshuffle);
    _game->RefreshUI();
    return true;
}

void BoardModel::ReshuffleAnimation() {
    auto turn = std::exchange(_pendingReshuffle, nullptr);
    if (!turn) return;
    Post();
    FlyTilesAway(Tiles.GetRackTiles());
    UpdateRack(turn);
}

void BoardModel::AddLetterToRack(const Ref<GoldenTile>& golden) {
    if (auto tile = AddToRack(golden->Letter, TileAnimationType::FADE_IN, 0)) tile->SetGoldenTile(golden);
}

void BoardModel::EndSoloGame(GameStatus status, GameOverReason reason) {
    auto gameOver = Make<GameOverAction>();
    gameOver->UserId = _game->Game()->SelfUserId;
    gameOver->ResultingStatus = status;
    gameOver->Reason = reason;
    if (IsGameOver() || !_match->Rules->Apply(gameOver)) return;
    Post();
    EndTurn(TurnOf(gameOver));
}

bool BoardModel::ExtendRound(const RoundExtension& metadata, const PurchaseItemModel& purchasedItem) {
    auto& credits = purchasedItem.Credits;
    auto credit =
        std::ranges::find(credits, Text("RoundExtensions"), &PurchaseCommodityModel::CommodityCategoryKey);
    auto extension = Make<ExtendGameAction>();
    const bool hasCredit = credit != credits.end();
    extension->CommodityKey = hasCredit ? credit->CommodityKey : Text("");
    extension->TurnsAdded = hasCredit ? credit->Quantity * metadata.Turns : 0;
    extension->TimeAdded = metadata.Time;  // only once; the server computes the same
    extension->PurchasedListing = purchasedItem.Name;
    extension->PurchasedStorefrontContext = purchasedItem.StorefrontContext;
    extension->UserId = _game->Game()->SelfUserId;
    if (!_match->Rules->Apply(extension)) return false;
    Rules().Game->Status = GameStatus::Playing;
    _gameEndRoutine.Stop();
    Post();
    UseRecord(Rules().Game);
    return true;
}

// ---- The opponent's turn ----

ILexaroTurnService::TurnList BoardModel::UnseenTurns() const {
    auto& turns = _match->Turns();
    auto from = turns.begin();
    if (_match->LastShownTurn) {
        from = std::ranges::find(
            turns, _match->LastShownTurn->ActionId, [](auto& turn) { return turn->ActionId; });
    }
    if (_match->LastShownTurn && from != turns.end()) ++from;
    ILexaroTurnService::TurnList unseenTurns;
    std::copy_if(from, turns.end(), std::back_inserter(unseenTurns), IsShownOnBoard);
    return unseenTurns;
}

void BoardModel::SetLastShownTurn(const Ref<LexaroTurnData>& turn) {
    _match->LastShownTurn = turn;
    auto game = _game->Game()->GameDetailDto;
    auto shownCount = std::ranges::count_if(_match->Turns(), IsOpponentsTurn) -
        std::ranges::count_if(UnseenTurns(), IsOpponentsTurn);
    _turns->SaveTurn(game->GameId, Concat(shownCount));
    if (turn && game->IsMultiplayer()) _turns->SetLastSeenTurnIndex(game, turn->ActionId);
}

void BoardModel::GetOpponentsTurn(TurnCallback callback) {
    _opponentTurnCallback = std::move(callback);
    _match->GetOpponentTurn(_match->LastShownTurn ? _match->LastShownTurn->ActionId : Text(),
        [self = Weak(this)](const TurnUpdateModel& update) {
            if (!self || !self->_opponentTurnCallback) return;
            auto notifyCaller = std::exchange(self->_opponentTurnCallback, nullptr);
            self->UseRecord(update.record);
            self->ShowOpponentsTurn(update.turn, true);
            notifyCaller(update.turn);
        });
}

void BoardModel::ShowOpponentsTurn(const Ref<LexaroTurnData>& turn, bool animate) {
    OnTurnOver.Raise();
    SetLastShownTurn(turn);
    if (!IsShownOnBoard(turn)) return;
    turn->DidThisTurnAnimate = !animate;
    MakeRoomFor(*turn);
    if (animate) Tiles.IsBusy.Set(true);
    for (auto tile : Tiles.Tiles) tile->UpdateVisualStatesFromTurn(false, *turn);
    if (animate && turn->TurnType == TurnType::SWAP) OpponentRack.AnimateSwap(turn->TilesSwapped);
    if (turn->TurnType != TurnType::PLAY) return;

    std::vector<Ref<Tile>> laidTiles;
    for (int index : turn->CalculateTileIndicies(WordRequestType::ALL)) {
        if (!Tiles.GetTile(index, TileLayer::BOARD)) laidTiles.push_back(turn->GetTileData(index)->Data);
    }
    std::ranges::sort(laidTiles, {}, [](auto& tile) { return tile->BoardIndex; });
    Rules().Dictionary->SetupTiles(laidTiles);
    auto anim = animate ? TileAnimationType::NEW_BOARD_TILE : TileAnimationType::SNAP;
    // The opponent's tiles fly from the rack to their squares. Only letters beyond those need new tiles.
    const size_t laidFromRack = animate ? OpponentRack.LayTiles(laidTiles) : 0;
    for (size_t i = laidFromRack; i < laidTiles.size(); ++i) {
        AddTile(laidTiles[i], TileLayer::BOARD, anim, int(i) + 1);
    }
    for (auto& tile : laidTiles) {
        Tiles.GetTile(tile->BoardIndex, TileLayer::BOARD)
            ->SetTurnStartState(TileVisualState::RECENTLY_PLAYED);
    }
    if (animate) {
        PreviousScorePip.ClearValues();
        LexaroAudioConfig::PlaySound(LexaroAudioType::OpponentTile);
    }
}

// Tiles that the player has laid in advance stay there, unless the opponent's word needs their squares.
void BoardModel::MakeRoomFor(const LexaroTurnData& turn) {
    Tiles.CancelDrag();
    auto squares = turn.CalculateTileIndicies(WordRequestType::ALL);
    auto isTaken = [&](auto& tile) { return std::ranges::count(squares, tile->Index) > 0; };
    if (std::ranges::any_of(Tiles.GetBoardPlayableTiles(), isTaken)) {
        Tiles.RackRecall(TileAnimationType::SNAP);
    }
}

void BoardModel::EndOpponentsTurn() {
    // If somebody has left, their letters are back in the bag, and an opponent's word may refill all racks.
    FillRack(TileAnimationType::NEW_TILE);
    auto unseenTurns = UnseenTurns();
    _pendingTurn = !unseenTurns.empty() && IsOpponentsTurn(unseenTurns[0]) ? unseenTurns[0] : nullptr;
    if (_match->LastShownTurn && _match->LastShownTurn->TurnType == TurnType::PLAY) {
        ShowPreviousScore(*_match->LastShownTurn);
    }
    UpdateOpponentRack(TileAnimationType::UI_SCALE);
    _game->RefreshUI();
}

void BoardModel::ShowPreviousScore(const LexaroTurnData& turn) {
    auto squares = turn.CalculateTileIndiciesForSmartCamera();
    if (!squares.empty()) {
        PreviousScorePip.SetValues(squares.back(), turn.TurnScore, true, BoardSubmitState::OK);
    }
}

int BoardModel::OwnerOfOpponentRack() const {
    if (!LexaroRulesTypeExtensions::ShouldInitOpponentRack(_game->Game()->LexaroRulesType)) return 0;
    auto nextPlayer = Rules().Game->IsMultiplayer()
        ? _turns->GetNextActivePlayerData(_game->Game()->SelfUserId)
        : _game->Opponent();
    auto opponent = _pendingTurn ? _pendingTurn->PlayerData : nextPlayer;
    if (!opponent) return 0;
    return _pendingTurn || IsMyTurn() ? opponent->UserId : Rules().Game->CurrentPlayerId;
}

// Shows how many tiles the next opponent has. While a turn of theirs is still to be shown, it's the number
// that they had before it.
void BoardModel::UpdateOpponentRack(TileAnimationType anim) {
    const int userId = OwnerOfOpponentRack();
    if (userId == 0) return;
    const int playedSince = _pendingTurn ? _pendingTurn->TilesPlayed : 0;
    OpponentRack.Resize(int(Rules().RackOf(userId).size()) + playedSince, anim);
}

void BoardModel::ListenForGameOver() {
    if (_game->Game()->LexaroRulesType == LexaroRulesType::ONE_PLAYER_TIMED) return;
    _match->RegisterGameOverCallback([self = Weak(this)](auto&) {
        if (!self) return;
        self->_gameEndRoutine.Stop();
        self->_gameEndRoutine = self->_routines.Start(self->EndGame());
    });
}

bool BoardModel::HasShownAllTurns() const {
    const bool isOnTurn = Rules().Game->CurrentPlayerId == _game->Game()->SelfUserId;
    if (_pendingTurn) return false;
    // An opponent who has left during the player's turn needn't be shown.
    return std::ranges::all_of(UnseenTurns(), [&](auto& turn) { return isOnTurn && IsLeave(turn); });
}

Routine BoardModel::EndGame() {
    co_await Until([this] { return HasShownAllTurns() && !Tiles.IsBusy.Value(); });
    ShowFinalScores();
    // When a clock has run out, the player has seen that the game would end.
    if (Rules().Game->GameOverReason != GameOverReason::RAN_OUT_OF_TIME) co_await Seconds(2);
    if (IsGameOver()) OnGameOver.Raise();
}

void BoardModel::ShowFinalScores() {
    auto gameOverTurn = _turns->GetGameOverTurn();
    if (!gameOverTurn) return;
    SetLastShownTurn(gameOverTurn);
    if (_match->Record()->IsGameOver()) UseRecord(_match->Record());
}

// ---- The server's record ----

bool BoardModel::WasPlayedElsewhere() const {
    const auto& knownActions = Rules().Classic->Actions;
    return std::ranges::any_of(ActionsOf(*_match->Record()), [&](auto& action) {
        const bool isMove =
            action.template Is<CompleteTurnActionBase>() || action.template Is<BoostUsageAction>();
        return isMove && action->UserId == _game->Game()->SelfUserId &&
            std::ranges::count(knownActions, action->Id, [](auto& done) { return done->Id; }) == 0;
    });
}

void BoardModel::SyncLastTurn(const Ref<LexaroTurnData>& turn, Function<void(bool)> callback) {
    if (turn->TurnIndex < 0) return callback(true);  // the end of a game has no index
    _match->GetTurn(turn->TurnIndex,
        [self = Weak(this), turn, callback = std::move(callback)](const TurnUpdateModel& update) {
            if (!self) return;
            self->UseRecord(update.record);
            callback(update.turn->ActionId == turn->ActionId && self->IsClientRackSyncedWithServer());
        });
}

bool BoardModel::IsClientRackSyncedWithServer() const {
    auto letters = Rules().RackOf(_game->Game()->SelfUserId);
    return std::ranges::all_of(
        Tiles.GetRackTiles(), [&](auto& tile) { return std::ranges::count(letters, tile->Content) > 0; });
}

void BoardModel::Refresh(Function<void()> callback) {
    if (IsTutorialsOwnGame()) {
        if (callback) callback();
        return;
    }
    _turns->Refresh([self = Weak(this), callback = std::move(callback)](bool) {
        if (!self || !self->_match->Record()) return;
        self->UseRecord(self->_match->Record());
        if (callback) callback();
    });
}

void BoardModel::RefreshTurns(Function<void(bool)> callback, bool snapUnprocessedTurns) {
    Refresh([this, callback = std::move(callback), snapUnprocessedTurns] {
        auto unseenTurns = snapUnprocessedTurns ? UnseenTurns() : ILexaroTurnService::TurnList();
        for (auto& turn : unseenTurns) ShowOpponentsTurn(turn, false);
        if (!unseenTurns.empty()) EndOpponentsTurn();
        callback(!unseenTurns.empty());
    });
}

}
