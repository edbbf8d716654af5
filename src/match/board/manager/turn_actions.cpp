#include "framework/assets/api/lexaro_audio_config.h"
#include "framework/shell/api/loading_screen_service.h"
#include "framework/shell/api/popups_service.h"
#include "match/hud/footer.h"
#include "match/hud/header_vm.h"
#include "match/hud/messages.h"
#include "match/board/manager/board_manager.h"
#include "match/board/manager/timing.h"
#include "match/board/view/board_vm.h"
#include "match/core/turn_data.h"
#include "platform/games/api/game_events.h"
#include "platform/network/api/network_health_service.h"

namespace Lexaro {

using enum BoardManagerStates;
using enum LexaroRulesType;

namespace {

bool IsValid(const Ref<LexaroTurnData>& turn) {
    return turn && turn->PlayWordStatus == PlayWordStatus::VALID;
}

// Whether to try to play this turn. Two errors don't prevent that, because GamePlayValid handles them.
bool MayBeSubmitted(const LexaroTurnData& turn) {
    using enum PlayWordStatus;
    return turn.PlayWordStatus == VALID || turn.PlayWordStatus == ERROR_NOT_YOUR_TURN ||
        turn.PlayWordStatus == ERROR_INVALID_ARGUMENTS;
}

}

void TurnActions::BeginTurn() {
    _manager.GameService->RefreshUI();
    _manager.ShowPlayerOnTurn(_manager.Game->SelfUserId);
    if (_manager.Board.Tiles.DirtyTiles) UpdateTurnAttempt();  // laid during the opponent's turn
    if (_manager.Board.HasToReshuffle()) {
        // Comes before the end of the game: if the new rack has no move either, the game is over, but the
        // player gets to see the new rack first.
        OnReshuffle();
    } else if (_manager.Board.IsGameOver()) {
        _manager.Rounds.RoundOver();
    } else if (_manager.IsOutOfTime()) {
        OutOfTime();
    } else {
        _manager.Coaching.ShowObjectionAgain();
        _manager.Tutorial.OnOwnTurn();
    }
}

// ---- Laying tiles ----

void TurnActions::OnTileMoved(const TileModel& moved) {
    auto& tiles = _manager.Board.Tiles;
    if (_isRecalling || !moved.IsPlayable) return;
    _manager.Typing.PutDownTile();  // another tile may be held up for the next click
    auto tile = tiles.GetTile(moved.Index, moved.LayerState);
    _manager.Views.Footer->HideTrayTotally();
    _manager.Panels.HideInvalidPlay();
    ClearInvalidMarks();
    if (tile->IsBlank && tile->IsBoard() && !tile->IsValidContent()) {
        return _manager.Panels.OpenBlankChooser(tile);
    }
    if (tile->IsBlank && !tile->IsBoard() && tile->IsValidContent()) {
        tiles.SetBlankTileLetterValue(*tile, Tile::BLANK_LETTER);
    }

    const bool wasOnBoard = tile->UndoLayer == TileLayer::BOARD;
    if (!wasOnBoard && !tile->IsBoard()) return;
    if (wasOnBoard && !tiles.GetTile(tile->UndoIndex, TileLayer::BOARD)) {
        tiles.Squares.GetSquare(tile->UndoIndex)->SetOccupied(false);
    }
    UpdateTurnAttempt();
    if (!tile->IsBoard()) return;
    tiles.Squares.GetSquare(tile->Index)->SetOccupied(true);
    _manager.Tutorial.OnTileLaid();
    if (!tile->DidPositionChange()) return;
    _manager.Views.Board->FollowPlacement(
        tile->Index, Preview ? Preview->CalculateTileIndiciesForSmartCamera() : std::vector<int>());
}

void TurnActions::UpdateTurnAttempt() {
    auto& board = _manager.Board;
    ClearInvalidMarks();  // left by the last attempt
    // A typed word may consist of letters that were on the board before, without a tile of the player's.
    const bool hasWord = board.Tiles.DirtyTiles || _manager.Typing.FindFault(PlayWordStatus::ERROR_NO_TILES);
    Preview = hasWord ? CreatePreview() : nullptr;
    // A faulty typed word scores nothing.
    if (Preview && Preview->TypingFault && !board.CurrentScorePip.IsValidWord.Value()) {
        board.CurrentScorePip.ClearValues();
    }
    board.PreviousScorePip.ChangeState(
        Preview ? ScorePipAnimationStates::HIDDEN : ScorePipAnimationStates::IDLE);
    _manager.SetBottomInfoPanel();
    auto outlinedSquares =
        IsValid(Preview) ? Preview->CalculateTileIndicies(WordRequestType::VALID) : std::vector<int>();
    for (auto& square : board.Squares.Squares) {
        if (std::ranges::count(outlinedSquares, square->Index)) {
            square->CalculateOutline(outlinedSquares);
        } else {
            square->ResetStamp(/*resetOccupied=*/false, /*resetWordRadar=*/false);
        }
    }
}

// The laid tiles as a turn that isn't played.
Ref<LexaroTurnData> TurnActions::CreatePreview() {
    auto turn = _manager.Board.PlaceTurn(/*commit=*/false);
    turn->TypingFault = _manager.Typing.FindFault(turn->PlayWordStatus);
    return turn;
}

void TurnActions::ClearInvalidMarks() {
    for (auto& tile : _manager.Board.Tiles.GetTilesOfLayer(TileLayer::BOARD)) {
        if (tile->VisualState == TileVisualState::INVALID) tile->RestoreSetTurnStartState();
    }
}

void TurnActions::RecallTiles(Function<void()> callback, TileAnimationType anim) {
    auto& tiles = _manager.Board.Tiles;
    int recalledCount = 0;
    _tilesSetAside.clear();
    _manager.Typing.PutDownTile();
    if (_manager.IsIn(READY_SELF_PLAYER, OVERTIME, READY_OPPONENT_PLAYER, SYNC)) {
        ClearInvalidMarks();
        _manager.Panels.HideInvalidPlay();
        _manager.Views.Board->StopFollowing();
        recalledCount = int(tiles.GetBoardPlayableTiles().size());
        _isRecalling = true;
        const bool wasAnyLaid = tiles.RackRecall(anim);
        if (wasAnyLaid && anim != TileAnimationType::SNAP) {
            LexaroAudioConfig::PlaySound(LexaroAudioType::RecallTiles, 0.15f);
        }
        _isRecalling = false;
        if (Preview || recalledCount) UpdateTurnAttempt();
    }
    if (callback) {
        _manager.Start(
            CallAfterRecall(anim == TileAnimationType::SNAP ? 0 : recalledCount, std::move(callback)));
    }
}

Routine TurnActions::CallAfterRecall(int tileCount, Function<void()> callback) {
    // The callback may show something anywhere on the board, as boosters do.
    co_await _manager.ZoomOut();
    if (tileCount > 0) co_await Seconds(BoardTiming::RecallTime(tileCount));
    callback();
}

// Enables the button again at once: the tiles can be used while they are still flying back.
void TurnActions::RecallPress() {
    if (!_manager.IsBusy()) RecallTiles(nullptr, TileAnimationType::RECALL);
    _manager.Typing.ForgetWord();
    _manager.Views.Footer->SetShuffleRecallDisabled(false);
}

void TurnActions::SetTilesAside() {
    const auto laidTiles = _manager.Board.Tiles.GetBoardPlayableTiles();
    // If one panel follows another, the tiles have already been set aside.
    auto tilesAside = laidTiles.empty() ? _tilesSetAside : std::vector<TileSetAside>();
    for (auto& tile : laidTiles) tilesAside.push_back({tile, tile->Content, tile->Index});
    RecallTiles(nullptr, TileAnimationType::SNAP);
    _tilesSetAside = std::move(tilesAside);
}

// Puts the tiles that were set aside back on the board. If one of them can't lie there any more, all of them
// stay on the rack.
void TurnActions::LayTilesAgain() {
    const auto tilesAside = std::exchange(_tilesSetAside, {});
    auto& tiles = _manager.Board.Tiles;
    const bool isBoardFree =
        _manager.IsIn(READY_SELF_PLAYER, READY_OPPONENT_PLAYER) && !_manager.IsBusy() && !tiles.IsEscrowOpen;
    const auto rack = tiles.GetRackTiles();
    const auto canLieAgain = [&](const TileSetAside& laid) {
        return std::ranges::count(rack, laid.tile) && laid.tile->IsMovable && !laid.tile->DragState &&
            !tiles.GetTile(laid.square, TileLayer::BOARD);
    };
    if (!isBoardFree || !tiles.GetBoardPlayableTiles().empty() ||
        !std::ranges::all_of(tilesAside, canLieAgain)) {
        return;
    }
    for (auto& [tile, letter, square] : tilesAside) {
        if (tile->IsBlank) tiles.SetBlankTileLetterValue(*tile, letter);
        // Forced, so that this doesn't count as the player's own move, which the camera would follow.
        tile->MoveInternal(square, TileLayer::BOARD, TileAnimationType::ANIMATE, /*force=*/true);
    }
}

void TurnActions::ShufflePress(bool sortAlphabetically) {
    if (!_manager.IsIn(READY_SELF_PLAYER, READY_OPPONENT_PLAYER)) return;
    RecallTiles(nullptr, TileAnimationType::SNAP);
    if (sortAlphabetically) {
        _manager.Board.Tiles.SortRack(Culture::Of(ToIsoString(_manager.Game->GameLocale)));
    } else {
        _manager.Board.Tiles.RackShuffle();
    }
    LexaroAudioConfig::PlaySound(LexaroAudioType::ShuffleTiles);
}

// Shows the new rack, unless the board is busy with something else. In that case, BeginTurn() does it later.
void TurnActions::OnReshuffle() {
    if (_manager.IsIn(READY_SELF_PLAYER) && !_manager.Exchange.IsSwapping()) {
        _manager.StartInState(ShowReshuffle());
    }
}

Routine TurnActions::ShowReshuffle() {
    const auto inputBlock = _manager.BlockInput();
    _manager.Hud.Message->Refresh(_manager.Game,
        Make<LexaroTurnData>(/*index=*/-1, _manager.GameService->Self(), TurnType::RESHUFFLE),
        /*roundOver=*/false, /*hasToReshuffle=*/true);
    _manager.Views.Message->ChangeGameOverState(MessageStates::INTRO);
    co_await BoardTiming::PacedSeconds(BoardTiming::NoMovesMessageTime);
    _manager.Board.ReshuffleAnimation();
    _manager.Reenter(READY_SELF_PLAYER);
}

void TurnActions::ResetSquaresAndTiles() {
    for (auto& square : _manager.Board.Squares.Squares) {
        square->ResetStamp(/*resetOccupied=*/true, /*resetWordRadar=*/true);
    }
    _manager.Board.Tiles.CancelDrag();
}

// ---- Playing the word ----

void TurnActions::PlayPress() {
    if (!_manager.IsBusy()) GamePlayAttempt(BoardGameplayAttemptFlags::AssessMove);
}

void TurnActions::GamePlayAttempt(BoardGameplayAttemptFlags flags) {
    if (_manager.IsIn(READY_SELF_PLAYER)) _manager.StartInState(SubmitWord(flags));
}

Routine TurnActions::SubmitWord(BoardGameplayAttemptFlags flags) {
    // A tile that the player is dragging goes back to its place, and counts as part of the word if that is on
    // the board.
    _manager.Board.Tiles.CancelDrag();
    auto turn = CreatePreview();
    // If the typed word lacks a letter, the player is told which one instead. That doesn't apply if the
    // player has since laid another, valid word by hand.
    if (!MayBeSubmitted(*turn) && turn->TypingFault) {
        if (_manager.Typing.ShowMissingLetter()) co_return;
    }
    WordPlayedEvent::Raise(turn->PlayWordStatus);
    if (turn->PlayWordStatus == PlayWordStatus::ERROR_NO_TILES) co_return _manager.Panels.ShowInvalidPlay();
    const auto inputBlock = _manager.BlockInput();
    Preview = turn;
    turn->WasSubmitted = true;
    _manager.SetBottomInfoPanel();
    if (!MayBeSubmitted(*turn)) {
        // Changes nothing, but reports the wrong words to analytics. The preview doesn't do that.
        _manager.Board.PlaceTurn(/*commit=*/true);
        co_return GamePlayInvalid(*turn);
    }
    _manager.SetUIButtonsDisabled(true);
    co_await _manager.ZoomOut();
    // If the coach objects, the coach's bubble enables the buttons again.
    if (_manager.Coaching.ShowObjection(AssessMoveKind::Play, flags)) co_return;
    TryToPlayValidWord(/*forcedPlay=*/false, _manager.Guard([this] { ResumeTurn(); }));
    if (_manager.Sync.IsConnectionPopupShown()) {
        co_await Until([this] { return !_manager.Sync.IsConnectionPopupShown(); });
    }
}

void TurnActions::GamePlayInvalid(const LexaroTurnData& turn) {
    auto& tiles = _manager.Board.Tiles;
    std::vector<int> wrongSquares;
    if (turn.PlayWordStatus == PlayWordStatus::ERROR_INVALID_WORD_FORMED) {
        wrongSquares = turn.CalculateTileIndicies(WordRequestType::ERROR);
    } else {
        for (auto& tile : tiles.GetBoardPlayableTiles()) wrongSquares.push_back(tile->Index);
    }
    tiles.SetTurnStartState(wrongSquares, TileLayer::BOARD);
    tiles.UpdateTileVisualState(wrongSquares, TileLayer::BOARD, TileVisualState::INVALID);
    _manager.Views.Board->StopFollowing();
    _manager.Panels.ShowInvalidPlay();
}

void TurnActions::TryToPlayValidWord(bool forcedPlay, Action<> onFail) {
    if (!_manager.HasRules(TWO_PLAYER_TIMED) || NetworkHealthHelper::IsInternetReachable()) {
        return GamePlayValid(forcedPlay);
    }
    _manager.Sync.ShowConnectionPopup(
        /*waitsForOpponent=*/false, _manager.Guard([this, forcedPlay] { GamePlayValid(forcedPlay); }),
        std::move(onFail));
}

// Whether the rules have refused what the board allowed. If so, the board is out of date.
static bool IsBoardOutdated(const LexaroTurnData& turn) {
    return turn.PlayWordStatus == PlayWordStatus::ERROR ||
        turn.PlayWordStatus == PlayWordStatus::ERROR_NOT_YOUR_TURN;
}

void TurnActions::GamePlayValid(bool forcedPlay) {
    if (!_manager.IsIn(READY_SELF_PLAYER)) return;
    auto turn = _manager.Board.PlaceTurn(/*commit=*/true, forcedPlay);
    if (IsBoardOutdated(*turn)) return _manager.Sync.ResetBoard();
    if (turn->PlayWordStatus != PlayWordStatus::PLAYED) return ResumeTurn();
    CommittedTurn = turn;
    Preview = nullptr;
    HasPlayedTurn = true;
    _manager.Typing.ForgetWord();
    _manager.Views.Header->IsLocalScoreAnimationLocked = true;
    // The turn passes to the opponent at once, although the word is still being animated.
    if (!_manager.Board.IsMyTurn()) _manager.GameService->RefreshUI();
    _manager.SetBottomInfoPanel();
    if (_manager.HasRules(TWO_PLAYER_TIMED) ||
        (_manager.HasRules(ONE_PLAYER_TIMED) && _manager.Game->Turn == 0)) {
        _manager.StopTimer();
    }
    _manager.Board.PreviousScorePip.ClearValues();
    ResetSquaresAndTiles();
    BoardUpdatedEvent::Raise();
    _manager.Tutorial.OnTurnPlayed();
    _manager.Views.Message->StopDelayedMessage();  // the message was about this turn
    _manager.ChangeState(TILES_ANIMATE);
}

// Called when an attempt to play has failed: the player's turn goes on, if there is time left.
void TurnActions::ResumeTurn() {
    _manager.SetUIButtonsDisabled(false);
    if (_manager.HasRules(TWO_PLAYER_TIMED) && _manager.IsOutOfTime()) AutoPass();
}

// ---- Turns without a word ----

void TurnActions::EndWithoutWord(const Ref<LexaroTurnData>& turn) {
    Preview = nullptr;
    _manager.Typing.ForgetWord();
    _manager.Panels.CloseAllVMs();
    _manager.Views.Board->ZoomOut();
    if (turn->HasErrorStatus()) return _manager.Sync.ResetBoard();
    CommittedTurn = turn;
    _manager.SetBottomInfoPanel();
    _manager.StopTimer();
    _manager.Tutorial.OnTurnPlayed();
    _manager.Views.Message->StopDelayedMessage();
    _manager.ChangeState(END_TURN);
}

void TurnActions::PassTurnAttempt(BoardGameplayAttemptFlags flags) {
    _tilesSetAside.clear();
    if (!_manager.IsIn(READY_SELF_PLAYER)) return;
    if (_manager.Coaching.ShowObjection(AssessMoveKind::Pass, flags)) return;
    HasPlayedTurn = true;
    const auto inputBlock = _manager.BlockInput();
    EndWithoutWord(_manager.Board.PassTurn());
}

void TurnActions::AutoPass() {
    if (!_manager.IsIn(READY_SELF_PLAYER)) return;
    HasPlayedTurn = false;
    const auto inputBlock = _manager.BlockInput();
    EndWithoutWord(_manager.Board.AutoPassTurn());
}

void TurnActions::ForfeitPress() {
    if (_manager.Board.IsGameOver()) return;
    if (CommittedTurn) {
        if (!_forfeit.IsRunning()) _forfeit = _manager.Start(ForfeitAfterTurn());
        return;
    }
    if (!NetworkHealthHelper::IsInternetReachable() &&
        !LexaroRulesTypeExtensions::AllowOfflineForfeit(_manager.Game->LexaroRulesType)) {
        _manager.Start(AwaitConnection());
        return;
    }
    RecallTiles(nullptr, TileAnimationType::SNAP);
    _manager.SetUIButtonsDisabled(true);
    auto inputBlock = _manager.BlockInput();
    _manager.Board.StopWaitingForTurn();
    auto turn = _manager.Board.ForfeitTurn();
    if (_manager.GameService->IsMultiplayer() && !turn->HasErrorStatus()) {
        _manager.Start(AwaitForfeit(turn, std::move(inputBlock)));
    } else {
        EndWithoutWord(turn);
    }
}

Routine TurnActions::ForfeitAfterTurn() {
    co_await Until([this] { return !CommittedTurn && !_manager.IsBusy(); });
    ForfeitPress();
}

// Giving up needs the server here. Shows the loading screen until the server can be reached; then the player
// may try again.
Routine TurnActions::AwaitConnection() {
    Service<ILoadingScreenService> loading;
    loading->StartLoading(&_manager, [] {});
    co_await Until(
        [&] { return NetworkHealthHelper::IsInternetReachable() || !loading->IsLoading(&_manager); });
    loading->StopLoading(&_manager);
}

// The others play on, so the server should know before the player leaves. If the loading screen gives up, the
// server is told later.
Routine TurnActions::AwaitForfeit(Ref<LexaroTurnData> turn, Connection /*inputBlock*/) {
    Service<ILoadingScreenService> loading;
    CommittedTurn = turn;
    _manager.Panels.CloseAllVMs();
    loading->StartLoading(&_manager, [] {});
    co_await Until([&] {
        return !Service<IGameDataService>()->HasPendingAction(_manager.Board.GameId()) ||
            !loading->IsLoading(&_manager);
    });
    loading->StopLoading(&_manager);
    EndWithoutWord(turn);
}

// ---- Running out of time ----

void TurnActions::OutOfTime() {
    if (!_manager.Game->IsGameTimed()) return;
    _manager.Sync.CloseConnectionPopup();
    Service<IPopupsService>()->DestroyAllPopups();
    if (!_manager.IsIn(READY_SELF_PLAYER) || _timeOut.IsRunning()) return;
    _manager.Panels.CloseAllVMs();
    _timeOut = _manager.Start(HandleOutOfTimeWhenIdle());
}

Routine TurnActions::HandleOutOfTimeWhenIdle() {
    auto& board = _manager.Board;
    if (_manager.IsBusy()) co_await Until([this] { return !_manager.IsBusy(); });
    if (!_manager.IsIn(READY_SELF_PLAYER) || !_manager.IsOutOfTime() || board.OpponentTurnPending()) {
        co_return;
    }
    _manager.SetUIButtonsDisabled(true);
    board.Tiles.CancelDrag();
    const bool hasWord = IsValid(board.PlaceTurn(/*commit=*/false));
    if (_manager.HasRules(ONE_PLAYER_TIMED)) {
        if (hasWord && !_manager.GameService->IsBufferTimeExpired()) {
            co_return GamePlayValid(/*forcedPlay=*/true);
        }
        board.OnTimerExpire();
        _manager.Rounds.RoundOver();
    } else if (!board.IsMyTurn()) {
        _manager.Sync.BackgroundTurnPending(/*polling=*/false);
    } else if (hasWord) {
        TryToPlayValidWord(/*forcedPlay=*/true, _manager.Guard([this] { AutoPass(); }));
    } else {
        AutoPass();
    }
}

}
