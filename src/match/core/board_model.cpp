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
#include "match/core/rack_order.h"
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

// Whether this is a match of the tutorial. The server doesn't know of it.
bool IsTutorial() {
    return Service<ITriggerService>()->FtueGameRunning();
}

bool IsLeave(const Ref<LexaroTurnData>& turn) {
    return turn->TurnType == TurnType::MULTIPLAYER_LEAVE ||
        turn->TurnType == TurnType::MULTIPLAYER_LEAVE_OUT_OF_TURN;
}

bool IsShownOnBoard(const Ref<LexaroTurnData>& turn) {
    return turn->IsCompleteTurn() || IsLeave(turn);
}

bool IsOpponents(const Ref<LexaroTurnData>& turn) {
    return IsShownOnBoard(turn) && turn->CurrentPlayer() == CurrentPlayer::OPPONENT;
}

// The newest of the first `count` turns. Uses of boosters are listed, too, but they are only part of a turn.
Ref<LexaroTurnData> NewestOf(const ILexaroTurnService::TurnList& turns, size_t count) {
    while (count > 0 && turns[count - 1]->TurnType == TurnType::BOOST) --count;
    return count ? turns[count - 1] : nullptr;
}

}

// ---- Setting up ----

BoardModel::BoardModel()
    : _match(_game->Match()), Squares(*_game->Game()->BoardLayout(), _game->Game()->GameMode()) {
    HoldBackUnseenTurns();
    Take(_match->Record());
    if (GameModeExtensions::IsAdventures(GameMode())) Service<IAdventuresBoard>()->GenerateTiles(Squares);
    LayBoard();
    FillRack(TileAnimationType::SNAP);
    if (!IsTutorial()) LayKeptTiles();
    ListenForGameOver();
    _connections += Tiles.DirtyTiles.AddListener([this](bool dirty) {
        if (!dirty) CurrentScorePip.ClearValues();
    });
    _connections += Tiles.OnTileMove.Connect([this](auto&) { KeepLaidTiles(); });
    _connections += Tiles.OnRackOrder.Connect([this] { KeepRackOrder(); });
    _connections += _match->OnNewRecord.Connect([this] { TakeNewest(); });
    Boosts.Init();
}

void BoardModel::Dispose() {
    _routines.StopAll();
    _waiting = nullptr;
    Lose();
    // The finished game left the list while it was open. Forget what the board has saved about it since then.
    if (IsGameOver() && !_gameData->GetGameById(GameId())) ForgetGame(GameId());
}

bool BoardModel::IsMyTurn() const {
    return _game->Game()->CurrentPlayer() == CurrentPlayer::SELF;
}

void BoardModel::Take(Ref<GameDetailDto> game) {
    const bool wasOnTurn = _match->Rules && Rules().Game->CurrentPlayerId == _game->Game()->SelfUserId;
    _game->Refresh(game);
    if (!_match->Rules || _match->Rules->Game != game) {
        auto& script = _game->Game()->ScriptedRandom;
        _match->Rules = std::make_unique<BoardRules>(game,
            _dictionaries->GetManager(game->GameLocale().value_or(GameLocale::Unknown), false),
            script && IsTutorial() ? Make<ScriptedRandom>(*script) : nullptr);
    }
    if (auto unseen = UnseenTurns(); !_pendingTurn && !unseen.empty() && IsOpponents(unseen[0])) {
        // An opponent who leaves during the player's turn is reported after that turn.
        const bool canWait = wasOnTurn && IsLeave(unseen[0]);
        if (!canWait) _pendingTurn = unseen[0];
    }
    _game->RefreshUI();
}

// Goes on with the player's turn in a newer record that has the same actions, such as the answer to a boost.
void BoardModel::TakeNewest() {
    auto newest = _match->Record();
    if (!newest || !_game->Game() || newest == Rules().Game || newest->GameId != GameId() || !IsMyTurn()) {
        return;
    }
    const size_t actions = GetParcelOrFail<ClassicLexaroDataParcel>(newest->Data)->Actions.size();
    if (actions == Rules().Classic->Actions.size()) Take(newest);
}

// The server may have sent a newer record during the player's turn, for instance after a booster. The turn
// goes on in that record, unless the old one holds boosters that are only posted together with the turn.
void BoardModel::CatchUp() {
    auto newest = _match->Record();
    if (!newest || newest->Version <= Rules().Game->Version) return;
    if (Rules().HasUnsent()) {
        Rules().Game->Version = newest->Version;
    } else {
        Take(newest);
    }
}

void BoardModel::Reinit() {
    Boosts.ResetBoosters();
    _pendingTurn = nullptr;
    _waiting = nullptr;
    _ending.Stop();
    _pendingTiles.clear();
    SetLastTurn(NewestOf(_match->Turns(), _match->Turns().size()));
    Take(_match->Record());
    Tiles.Tiles.Clear();
    KeepLaidTiles();
    Tiles.DirtyTiles.Set(false);
    PreviousScorePip.ClearValues();
    if (GameModeExtensions::ShouldRegenerateSquares(GameMode())) {
        Squares.TakePremiums(*Rules().Classic->BoardLayout);
    }
    if (GameModeExtensions::IsAdventures(GameMode())) Service<IAdventuresBoard>()->GenerateTiles(Squares);
    LayBoard();
    FillRack(TileAnimationType::SNAP);
    ListenForGameOver();
}

// Finds the turns that the player hasn't seen, so that they are shown one after the other. The device
// remembers how many of the opponents' turns the board has shown.
void BoardModel::HoldBackUnseenTurns() {
    auto& turns = _match->Turns();
    int unseen = int(std::ranges::count_if(turns, IsOpponents)) -
        std::max(0, _turns->GetTurnIndex(_game->Game()->GameId()));
    size_t seen = turns.size();
    for (size_t i = turns.size(); i-- > 0 && unseen > 0;) {
        if (!IsShownOnBoard(turns[i])) continue;
        if (!IsOpponents(turns[i])) break;  // the player has already answered it
        seen = i;
        --unseen;
    }
    SetLastTurn(NewestOf(turns, seen));
}

void BoardModel::LayBoard() {
    std::vector<int> heldBack;  // squares of the tiles that were laid in unseen turns
    auto unseen = UnseenTurns();
    for (auto& action : Rules().Classic->Actions) {
        auto play = action.As<PlayTilesAction>();
        if (!play || std::ranges::count(unseen, play->Id, [](auto& turn) { return turn->ActionId; }) == 0) {
            continue;
        }
        for (auto& tile : play->Tiles) heldBack.push_back(tile->BoardIndex.value_or(0));
    }
    const auto& lying = *Rules().Classic->BoardState;
    for (auto& tile : lying.Tiles()) {
        const int index = tile->BoardIndex;
        if (std::ranges::count(heldBack, index) > 0) continue;
        AddTile(lying.GetTileOnIndex(index), TileLayer::BOARD, TileAnimationType::SNAP);
    }
    // Marks the newest word, unless it was played on another board.
    const auto turns = std::views::reverse(_match->Turns());
    const auto lastWord = std::ranges::find_if(turns, [&](auto& turn) {
        return turn->TurnType == TurnType::PLAY && std::ranges::count(unseen, turn) == 0;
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
        MarkLastWord(turn);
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
    auto laid = Tiles.GetBoardPlayableTiles();
    if (laid.empty()) return Refuse(PlayWordStatus::ERROR_NO_TILES);
    auto play = CreatePlayTilesAction(laid);
    play->UserId = _game->Game()->SelfUserId;
    play->ForcedAction = forcedPlay;
    auto placement = _match->Rules->Preview(play);
    UpdateCurrentBubble(placement);
    if (!IsMyTurn()) return Refuse(PlayWordStatus::ERROR_NOT_YOUR_TURN);
    if (!commit || placement.State != BoardSubmitState::OK) {
        if (commit) PublishInvalidWords(*Rules().Game, *play, placement);
        return Make<LexaroTurnData>(/*index=*/-1, _game->Self(), placement, *Rules().Classic->BoardLayout,
            Rules().Dictionary->Locale());
    }
    Boosts.RemoveGhostTiles();
    auto turn = Complete(play);
    if (turn->HasErrorStatus()) return turn;
    Service<IBoardAdsController>()->IncrementTurnOpportunities(*Rules().Game);
    // The laid tiles are committed now and can't be taken back.
    for (auto tile : Tiles.Tiles) tile->UpdateVisualStatesFromTurn(true, *turn);
    KeepLaidTiles();
    CurrentScorePip.ClearValues();
    return turn;
}

Ref<LexaroTurnData> BoardModel::SwapTurn(
    const BoardTiles::TileList& tiles, const Ref<LexaroBoostModel>& boost) {
    if (tiles.empty()) return Refuse(PlayWordStatus::ERROR_NO_TILES);
    if (boost) {
        auto exchange = boost->CreateAction().As<SwapTilesBaseBoostAction>();
        SetSwappedTiles(*exchange, tiles);
        auto use = UseBoost(exchange);
        if (use) SendOff(tiles);
        return use ? use : Refuse(PlayWordStatus::ERROR);
    }
    auto turn = Complete(CreateSwapTilesAction(tiles));
    if (turn->HasErrorStatus()) return turn;
    SendOff(tiles);
    return turn;
}

void BoardModel::SendOff(const BoardTiles::TileList& tiles) {
    ClearPendingTiles();
    _pendingTiles = tiles;
    // Tiles that still lie on the rack go at once, because their slots are needed.
    if (std::ranges::any_of(tiles, [](auto& tile) { return tile->IsRack(); })) return ClearPendingTiles();
    int delay = int(tiles.size());
    for (auto& tile : tiles) {
        tile->SetAnimationState(TileAnimationType::TILE_SWAP, true, float(delay--));
        tile->Dead();
    }
}

void BoardModel::ClearPendingTiles() {
    auto gone = std::exchange(_pendingTiles, {});
    if (!gone.empty()) Tiles.Tiles.RemoveAll([&](auto& tile) { return std::ranges::count(gone, tile) > 0; });
}

Ref<LexaroTurnData> BoardModel::PassTurn() {
    Tiles.RackRecall(TileAnimationType::RECALL);
    return Complete(Make<PassTurnAction>());
}

Ref<LexaroTurnData> BoardModel::AutoPassTurn() {
    Tiles.RackRecall(TileAnimationType::RECALL);
    if (_game->Game()->AutoPassesLeft >= 1) {
        auto pass = Make<AutoPassAction>();
        pass->ForcedAction = true;
        return Complete(pass);
    }
    auto resign = Make<ResignAction>();
    resign->UserId = _game->Opponent()->UserId;  // the winner
    resign->Reason = GameOverReason::RAN_OUT_OF_TIME;
    if (!_match->Rules->Apply(resign)) return Refuse(PlayWordStatus::ERROR);
    Post();
    return TurnOf(resign);
}

Ref<LexaroTurnData> BoardModel::TurnOf(const Ref<ActionBase>& action, int index) const {
    return Make<LexaroTurnData>(index, _game->Self(), action, Rules().Dictionary->Locale());
}

Ref<LexaroTurnData> BoardModel::Refuse(PlayWordStatus status) const {
    return Make<LexaroTurnData>(_game->Self(), status);
}

Ref<LexaroTurnData> BoardModel::Complete(const Ref<ActionBase>& action) {
    CatchUp();
    if (!IsMyTurn()) return Refuse(PlayWordStatus::ERROR_NOT_YOUR_TURN);
    action->UserId = _game->Game()->SelfUserId;
    action->TurnDate = Clock::Instance()->ServerTime();
    if (!_match->Rules->Apply(action)) return Refuse(PlayWordStatus::ERROR);
    // The turn came too late, so the rules have ended the game instead.
    if (action->StopPropagation && GameModeExtensions::IsPlayedOffline(GameMode())) {
        Post();
        return Refuse(PlayWordStatus::ERROR);
    }
    auto turn = TurnOf(action, _match->GetSelfCompleteTurnIndex());
    AnnounceRewards(*turn);
    _match->Unconfirmed = turn;
    Boosts.ResetBoosters();
    Post();
    Boosts.ForgetPrepared();  // the server has prepared it for the old rack
    return turn;
}

// Raises events for what the rules have added to the record after the player's turn. There is no need to wait
// for the server, which will come to the same result.
void BoardModel::AnnounceRewards(LexaroTurnData& turn) {
    int self = _game->Game()->SelfUserId;
    for (auto& action : std::views::reverse(Rules().Classic->Actions)) {
        if (action->Id == turn.ActionId) break;
        if (action->UserId == self) turn.HydrateDailyPointsEarned(action.As<DailyPointsEarnedAction>());
    }
    LocalInventoryEvent granted;
    // Solo rounds against the clock pay for each word, whatever the setting says.
    const bool isRound =
        GameModeExtensions::IsSinglePlayer(GameMode()) && GameModeExtensions::IsRealTime(GameMode());
    auto rewards = PlayerOf(*Rules().Classic, self)->TurnRewardsModel;
    if (rewards && (isRound || !Settings::MatchPrizesAtItsEnd())) {
        for (auto& line : rewards->TurnRewards.Get(turn.ActionId)) {
            granted.Credits.push_back({line->CommodityKey, line->Quantity});
        }
    }
    if (!granted.Credits.empty()) DomainEvents::Raise(granted);
    // A match of the tutorial doesn't count in the statistics.
    for (auto& event : std::exchange(Rules().Classic->Events, {})) {
        if (!event.Is<StatsUpdateEvent>() || !IsTutorial()) Service<IDataEventService>()->Publish(*event);
    }
}

Ref<LexaroTurnData> BoardModel::UseBoost(const Ref<ActionBase>& action) {
    CatchUp();
    const auto used = action.As<BoostUsageAction>();
    const auto boost = used ? _game->Boosts().GetBoostByType(used->BoostType()) : nullptr;
    const bool isPaidByAdvert = boost && boost->IsVideoAd();
    action->UserId = _game->Game()->SelfUserId;
    if (!_match->Rules->Apply(action)) {
        _game->Boosts().OnRefused.Raise();
        return nullptr;
    }
    auto turn = TurnOf(action);
    if (used) turn->HydrateBoostData(*used, Rules().Dictionary->Locale());
    if (ChangesRack(turn->BoostType) || turn->BoostType == BoostType::SwapBoard) {
        Boosts.ResetBoosters();
        Boosts.ForgetPrepared();
    }
    // The server needs to know each use of the finder at once. Other boosts may be posted with the turn.
    const bool isFinder = action.Is<VadiRiveerRadarAction>() || action.Is<VadiRiveerSelectAction>();
    if (isFinder || LexaroRulesTypeExtensions::ShouldPostAction(_game->Game()->LexaroRulesType)) {
        Post();
    } else {
        _match->Take(Rules().Game);
    }
    _game->RefreshUI();
    // Now that this use is paid for, find out what the next one costs.
    if (isPaidByAdvert) _game->Boosts().TryRefreshBoosts(*boost);
    return turn;
}

// Sends the server all actions that it doesn't have yet: the boosts used during a turn, then the turn itself.
void BoardModel::Post() {
    auto game = Rules().Game;
    auto request = _match->Rules->TakeRequest();
    PublishPosted(*game, request->Actions);
    if (!GameModeExtensions::IsPlayedOffline(game->GameMode)) {
        _gameData->PlayTurnNow(game, request, [match = _match](const auto& response) {
            if (response->IsSuccess) match->Take(response->Data);
        });
    } else {
        if (!IsTutorial()) _gameData->PlayTurn(game, request);
        _match->Take(game);
    }
}

Ref<LexaroTurnData> BoardModel::ForfeitTurn() {
    CatchUp();
    if (IsGameOver()) return Refuse(PlayWordStatus::ERROR);
    int self = _game->Game()->SelfUserId;
    Ref<ActionBase> action;
    if (_game->IsMultiplayer()) {
        if (Rules().Game->CurrentPlayerId == self) {
            action = Make<PlayerLeaveByResignAction>();
        } else {
            action = Make<PlayerLeaveByResignOutOfTurnAction>();
        }
        action->UserId = self;
        if (!_match->Rules->Apply(action)) return Refuse(PlayWordStatus::ERROR);
    } else {
        action = _match->Rules->Forfeit(self);
    }
    Post();
    if (GameModeExtensions::IsDuel(GameMode())) Service<IDuelsLeaderboardService>()->RefreshCurrentDuels();
    return TurnOf(action);
}

void BoardModel::OnSquish(bool squished) {
    for (auto& tile : Tiles.GetTilesOfLayer(TileLayer::BOARD)) tile->SetSquish(squished);
    for (auto* pip : {&CurrentScorePip, &PreviousScorePip}) pip->Settle();
}

int BoardModel::UpdateRack(const Ref<LexaroTurnData>& turn) {
    if (turn->HasErrorStatus()) return 0;
    size_t before = Tiles.GetRackTiles().size();
    bool isPlay = turn->TurnType == TurnType::PLAY;
    if (isPlay) MarkLastWord(*turn);
    bool isWholeRack =
        turn->TurnType == TurnType::RESHUFFLE || turn->BoostType == BoostType::SwapAllTilesBoost;
    auto anim = TileAnimationType::EXCHANGE_SLIDE;
    if (isPlay) {
        anim = TileAnimationType::NEW_TILE;
    } else if (isWholeRack) {
        anim = TileAnimationType::UP_ON_RACK;
    }
    FillRack(anim);
    Tiles.OnRackOrder.Raise();
    return int(Tiles.GetRackTiles().size() - before);
}

void BoardModel::EndTurn(const Ref<LexaroTurnData>& turn) {
    OnTurnOver.Raise();
    SetLastTurn(turn);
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
        auto known = std::ranges::find(letters, tile->IsBlank ? Text(Tile::BLANK_LETTER) : tile->Content);
        if (known != letters.end()) letters.erase(known);
    }
    BoardTiles::TileList kept = Tiles.GetRackTiles();
    BoardTiles::TileList drawn;
    if (kept.empty()) letters = InRackOrder(GameId(), letters);
    for (auto& letter : letters) {
        const int delay = anim == TileAnimationType::SNAP ? 0 : int(drawn.size());
        if (auto tile = AddToRack(letter, anim, delay)) drawn.push_back(tile);
    }
    if (GameModeExtensions::IsAdventures(GameMode())) {
        Service<IAdventuresBoard>()->ModifyScores(_game->Game()->SelfUserId, kept, drawn);
    }
}

// Saves in which order the player has put the tiles. Tiles that lie on the board keep their place in it.
void BoardModel::KeepRackOrder() {
    BoardTiles::TileList own;
    std::ranges::copy_if(Tiles.Tiles, std::back_inserter(own), &TileModel::IsPlayable);
    std::ranges::stable_sort(own, {}, &TileModel::OriginalIndex);
    std::vector<Text> letters;
    for (auto& tile : own) letters.push_back(tile->IsBlank ? Text(Tile::BLANK_LETTER) : tile->Content);
    SaveRackOrder(GameId(), letters);
    auto rack = Tiles.GetRackTiles();
    std::ranges::sort(rack, {}, &TileModel::Index);
    RackSortedEvent::Raise(rack);
}

// Saves which tiles the player has laid, except for a blank whose letter isn't chosen yet.
void BoardModel::KeepLaidTiles() {
    LaidLetters laid;
    for (auto& tile : Tiles.GetBoardPlayableTiles()) {
        if (tile->IsValidContent()) {
            laid.Set(tile->Index, tile->IsBlank ? Tile::BLANK_LETTER + tile->Content : tile->Content);
        }
    }
    SaveLaidLetters(GameId(), laid);
}

// Lays the tiles where the player had left them. If one of them can't lie there any more, perhaps because an
// opponent has taken its square, all stay on the rack.
void BoardModel::LayKeptTiles() {
    BoardTiles::TileList rack = Tiles.GetRackTiles();
    BoardTiles::TileList laid;
    const auto kept = GetLaidLetters(GameId());
    for (auto& [square, letter] : kept) {
        auto tile = std::ranges::find_if(rack, [&](auto& tile) {
            return tile->IsBlank ? letter.View().starts_with(Tile::BLANK_LETTER) : tile->Content == letter;
        });
        if (tile == rack.end() || !(*tile)->CanLieOn(square)) return;
        laid.push_back(*tile);
        rack.erase(tile);
    }
    for (size_t i = 0; auto& [square, letter] : kept) {
        auto& tile = *laid[i++];
        if (tile.IsBlank) Tiles.SetBlankTileLetterValue(tile, letter.View().substr(1));
        tile.MoveInternal(square, TileLayer::BOARD, TileAnimationType::SNAP, true);
        tile.SetVisualState(TileVisualState::PLACING);
        Squares.GetSquare(square)->SetOccupied(true);
    }
}

Ref<TileModel> BoardModel::AddToRack(const Text& letter, TileAnimationType anim, int delay) {
    int slot = Tiles.GetOpenIndex(TileLayer::RACK);
    if (slot < 0) return nullptr;
    std::vector tile{Tile::CreateFromLocaleLetter({Rules().Dictionary->Locale(), letter})};
    Rules().Dictionary->SetupTiles(tile);
    tile[0]->BoardIndex = slot;
    return AddTile(tile[0], TileLayer::RACK, anim, delay);
}

// Shows what the laid tiles score, beside the last letter of their words.
void BoardModel::UpdateCurrentBubble(const TilePlacement& placement) {
    int index = -1, score = 0;
    for (auto* words : {&placement.Success, &placement.Failure}) {
        for (auto& word : *words) {
            index = std::max(index, word.EndIndex);
            score += word.WordScore;
        }
    }
    if (index < 0) {
        CurrentScorePip.ClearValues();
        PreviousScorePip.ChangeState(ScorePipAnimationStates::IDLE);
        return;
    }
    PreviousScorePip.ChangeState(
        PreviousScorePip.Index == index ? ScorePipAnimationStates::HIDDEN : ScorePipAnimationStates::IDLE);
    CurrentScorePip.SetValues(index, score, false, placement.State);
}

// ---- Games with a coach ----

// Asks the coach about a move. An assessment that praises the move is posted together with the turn.
Ref<AssessMoveAction> BoardModel::AssessMove(AssessMoveKind kind, const BoardTiles::TileList& tiles) {
    CatchUp();
    auto assessment = Make<AssessMoveAction>();
    assessment->Tiles = ToTransfer(tiles);
    assessment->MoveKind = kind;
    assessment->UserId = _game->Game()->SelfUserId;
    if (!_match->Rules->Apply(assessment)) return nullptr;
    if (!assessment->WasPraised) Post();
    return assessment;
}

Ref<AssessMoveAction> BoardModel::OpenAssessment() const {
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
    SendOff(rack);
    FillRack(TileAnimationType::UP_ON_RACK);
}

bool BoardModel::Reshuffle() {
    Tiles.RackRecall(TileAnimationType::RECALL);
    auto reshuffle = Make<RackReshuffleAction>();
    reshuffle->UserId = _game->Game()->SelfUserId;
    if (!_match->Rules->Apply(reshuffle)) return false;
    _reshuffle = TurnOf(reshuffle);
    _game->RefreshUI();
    return true;
}

void BoardModel::ReshuffleAnimation() {
    auto turn = std::exchange(_reshuffle, nullptr);
    if (!turn) return;
    Post();
    SendOff(Tiles.GetRackTiles());
    UpdateRack(turn);
}

void BoardModel::AddLetterToRack(const Ref<GoldenTile>& golden) {
    if (auto tile = AddToRack(golden->Letter, TileAnimationType::FADE_IN, 0)) tile->SetGoldenTile(golden);
}

void BoardModel::EndAlone(GameStatus status, GameOverReason reason) {
    auto over = Make<GameOverAction>();
    over->UserId = _game->Game()->SelfUserId;
    over->ResultingStatus = status;
    over->Reason = reason;
    if (IsGameOver() || !_match->Rules->Apply(over)) return;
    Post();
    EndTurn(TurnOf(over));
}

bool BoardModel::ExtendRound(const RoundExtension& metadata, const PurchaseItemModel& purchasedItem) {
    auto& credits = purchasedItem.Credits;
    auto credit =
        std::ranges::find(credits, Text("RoundExtensions"), &PurchaseCommodityModel::CommodityCategoryKey);
    auto extension = Make<ExtendGameAction>();
    const bool hasCredit = credit != credits.end();
    extension->CommodityKey = hasCredit ? credit->CommodityKey : Text("");
    extension->TurnsAdded = hasCredit ? credit->Quantity * metadata.Turns : 0;
    extension->TimeAdded = metadata.Time;
    extension->PurchasedListing = purchasedItem.Name;
    extension->PurchasedStorefrontContext = purchasedItem.StorefrontContext;
    extension->UserId = _game->Game()->SelfUserId;
    if (!_match->Rules->Apply(extension)) return false;
    Rules().Game->Status = GameStatus::Playing;
    _ending.Stop();
    Post();
    Take(Rules().Game);
    return true;
}

// ---- The opponent's turn ----

ILexaroTurnService::TurnList BoardModel::UnseenTurns() const {
    auto& turns = _match->Turns();
    auto from = turns.begin();
    if (_match->Shown) {
        from = std::ranges::find(turns, _match->Shown->ActionId, [](auto& turn) { return turn->ActionId; });
    }
    if (_match->Shown && from != turns.end()) ++from;
    ILexaroTurnService::TurnList unseen;
    std::copy_if(from, turns.end(), std::back_inserter(unseen), IsShownOnBoard);
    return unseen;
}

void BoardModel::SetLastTurn(const Ref<LexaroTurnData>& turn) {
    _match->Shown = turn;
    auto game = _game->Game()->GameDetailDto;
    auto shown = std::ranges::count_if(_match->Turns(), IsOpponents) -
        std::ranges::count_if(UnseenTurns(), IsOpponents);
    _turns->SaveTurn(game->GameId, Concat(shown));
    if (turn && game->IsMultiplayer()) _turns->SetLastSeenTurnIndex(game, turn->ActionId);
}

void BoardModel::GetOpponentsTurn(TurnCallback callback) {
    _waiting = std::move(callback);
    _match->GetOpponentTurn(
        _match->Shown ? _match->Shown->ActionId : Text(), [self = Weak(this)](const TurnUpdateModel& update) {
            if (!self || !self->_waiting) return;
            auto waiting = std::exchange(self->_waiting, nullptr);
            self->Take(update.dto);
            self->ShowOpponentsTurn(update.turn, true);
            waiting(update.turn);
        });
}

void BoardModel::ShowOpponentsTurn(const Ref<LexaroTurnData>& turn, bool animate) {
    OnTurnOver.Raise();
    SetLastTurn(turn);
    if (!IsShownOnBoard(turn)) return;
    turn->DidThisTurnAnimate = !animate;
    MakeRoomFor(*turn);
    if (animate) Tiles.IsBusy.Set(true);
    for (auto tile : Tiles.Tiles) tile->UpdateVisualStatesFromTurn(false, *turn);
    if (animate && turn->TurnType == TurnType::SWAP) OpponentRack.Swap(turn->TilesSwapped);
    if (turn->TurnType != TurnType::PLAY) return;

    std::vector<Ref<Tile>> laid;
    for (int index : turn->CalculateTileIndicies(WordRequestType::ALL)) {
        if (!Tiles.GetTile(index, TileLayer::BOARD)) laid.push_back(turn->GetTileData(index)->Data);
    }
    std::ranges::sort(laid, {}, [](auto& tile) { return tile->BoardIndex; });
    Rules().Dictionary->SetupTiles(laid);
    auto anim = animate ? TileAnimationType::NEW_BOARD_TILE : TileAnimationType::SNAP;
    // The opponent's tiles fly from the rack to their squares. Only letters beyond those need new tiles.
    const size_t laidFromRack = animate ? OpponentRack.Lay(laid) : 0;
    for (size_t i = laidFromRack; i < laid.size(); ++i) {
        AddTile(laid[i], TileLayer::BOARD, anim, int(i) + 1);
    }
    for (auto& tile : laid) {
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
    auto unseen = UnseenTurns();
    _pendingTurn = !unseen.empty() && IsOpponents(unseen[0]) ? unseen[0] : nullptr;
    if (_match->Shown && _match->Shown->TurnType == TurnType::PLAY) MarkLastWord(*_match->Shown);
    UpdateOpponentRack(TileAnimationType::UI_SCALE);
    _game->RefreshUI();
}

void BoardModel::MarkLastWord(const LexaroTurnData& turn) {
    auto squares = turn.CalculateTileIndiciesForSmartCamera();
    if (!squares.empty()) {
        PreviousScorePip.SetValues(squares.back(), turn.TurnScore, true, BoardSubmitState::OK);
    }
}

// Shows how many tiles the next opponent has. While a turn of theirs is still to be shown, it's the number
// that they had before it.
void BoardModel::UpdateOpponentRack(TileAnimationType anim) {
    auto next = Rules().Game->IsMultiplayer() ? _turns->GetNextActivePlayerData(_game->Game()->SelfUserId)
                                              : _game->Opponent();
    auto opponent = _pendingTurn ? _pendingTurn->PlayerData : next;
    if (!opponent || !LexaroRulesTypeExtensions::ShouldInitOpponentRack(_game->Game()->LexaroRulesType)) {
        return;
    }
    int userId = _pendingTurn || IsMyTurn() ? opponent->UserId : Rules().Game->CurrentPlayerId;
    const int playedSince = _pendingTurn ? _pendingTurn->TilesPlayed : 0;
    OpponentRack.Resize(int(Rules().RackOf(userId).size()) + playedSince, anim);
}

void BoardModel::ListenForGameOver() {
    if (_game->Game()->LexaroRulesType == LexaroRulesType::ONE_PLAYER_TIMED) return;
    _match->RegisterGameOverCallback([self = Weak(this)](auto&) {
        if (!self) return;
        self->_ending.Stop();
        self->_ending = self->_routines.Start(self->EndGame());
    });
}

bool BoardModel::HasShownAll() const {
    const bool isOnTurn = Rules().Game->CurrentPlayerId == _game->Game()->SelfUserId;
    if (_pendingTurn) return false;
    // An opponent who has left during the player's turn needn't be shown.
    return std::ranges::all_of(UnseenTurns(), [&](auto& turn) { return isOnTurn && IsLeave(turn); });
}

Routine BoardModel::EndGame() {
    co_await Until([this] { return HasShownAll() && !Tiles.IsBusy.Value(); });
    ShowEnd();
    co_await Seconds(2);
    if (IsGameOver()) OnGameOver.Raise();
}

void BoardModel::ShowEnd() {
    auto end = _turns->GetGameOverTurn();
    if (!end) return;
    SetLastTurn(end);
    if (_match->Record()->IsGameOver()) Take(_match->Record());
}

// ---- The server's record ----

bool BoardModel::WasPlayedElsewhere() const {
    const auto& known = Rules().Classic->Actions;
    return std::ranges::any_of(ActionsOf(*_match->Record()), [&](auto& action) {
        const bool isMove =
            action.template Is<CompleteTurnActionBase>() || action.template Is<BoostUsageAction>();
        return isMove && action->UserId == _game->Game()->SelfUserId &&
            std::ranges::count(known, action->Id, [](auto& done) { return done->Id; }) == 0;
    });
}

void BoardModel::SyncLastTurn(const Ref<LexaroTurnData>& turn, Function<void(bool)> callback) {
    if (turn->TurnIndex < 0) return callback(true);  // the end of a game has no index
    _match->GetTurn(turn->TurnIndex,
        [self = Weak(this), turn, callback = std::move(callback)](const TurnUpdateModel& update) {
            if (!self) return;
            self->Take(update.dto);
            callback(update.turn->ActionId == turn->ActionId && self->IsClientRackSyncedWithServer());
        });
}

bool BoardModel::IsClientRackSyncedWithServer() const {
    auto letters = Rules().RackOf(_game->Game()->SelfUserId);
    return std::ranges::all_of(
        Tiles.GetRackTiles(), [&](auto& tile) { return std::ranges::count(letters, tile->Content) > 0; });
}

void BoardModel::Refresh(Function<void()> callback) {
    if (IsTutorial()) {
        if (callback) callback();
        return;
    }
    _turns->Refresh([self = Weak(this), callback = std::move(callback)](bool) {
        if (!self || !self->_match->Record()) return;
        self->Take(self->_match->Record());
        if (callback) callback();
    });
}

void BoardModel::RefreshTurns(Function<void(bool)> callback, bool snapUnprocessedTurns) {
    Refresh([this, callback = std::move(callback), snapUnprocessedTurns] {
        auto unseen = snapUnprocessedTurns ? UnseenTurns() : ILexaroTurnService::TurnList();
        for (auto& turn : unseen) ShowOpponentsTurn(turn, false);
        if (!unseen.empty()) EndOpponentsTurn();
        callback(!unseen.empty());
    });
}

}
