/*
 * Moves a game through a series of prepared boards. ProcessAction reacts to the start, to real
 * plays and to board swaps: DrawNextBoard or DrawExtraBoard advances an index in the gauntlet
 * parcel, and DealBoard puts that board, its bag and its rack into the classic parcel. Progress is
 * kept in the parcels, not in the module.
 */
#include "rules/modes/gauntlet.h"

#include "rules/board/api/common_exception.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/board/api/records/board.h"
#include "rules/play/api/records/boost_actions.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/dictionary_manager.h"

namespace Lexaro {

using Flags = GameModuleProcessFlags;

void GauntletModule::Init(const DataParcels& parcels, const GameModuleParameters&) {
    _gauntlet = GetParcelOrFail<GauntletDataParcel>(parcels);
    _game = GetParcelOrFail<ClassicLexaroDataParcel>(parcels);
    _boosts = GetParcel<BoostsDataParcel>(parcels);
}

// The pointer leads into the boosts parcel, so writing through it changes the limit that
// HasPaidUseLeft reads.
int* GauntletModule::FindSwapLimit(int userId) {
    auto* limits = _boosts ? _boosts->MaxUsesPerTurnPerUser.Find(userId) : nullptr;
    return limits ? &(*limits)[BoostType::SwapTileBoost] : nullptr;
}

Ref<ActionBase> GauntletModule::ProcessAction(const Ref<ActionBase>& action, Flags flags) {
    const bool isReal = flags == Flags::None;
    if (action.Is<StartGameAction>() || (action.Is<PlayTilesAction>() && isReal)) {
        // With three boards and one extra, a count of four means that nothing is left to deal, and
        // the last play must not try to draw.
        const size_t playCount = size_t(std::ranges::count_if(
            _game->Actions, [](auto& earlier) { return earlier.template Is<PlayTilesAction>(); }));
        const bool hasPlayedAllBoards = playCount == _gauntlet->Boards.size() + _gauntlet->ExtraBoards.size();
        // BoardIndex is -1 before the first draw. With three boards this holds for -1, 0 and 1,
        // but not for 2.
        const bool hasRegularBoard = _gauntlet->BoardIndex + 1 < int(_gauntlet->Boards.size());
        if (!hasPlayedAllBoards && (hasRegularBoard || _gauntlet->ExtensionsRemaining > 0)) {
            DealBoard(DrawNextBoard());
            if (int* limit = FindSwapLimit(action->UserId)) *limit = 1;
        }
        ++_gauntlet->BoardsPlayed;
        _gauntlet->CurrentScore += action->Score();
    } else if (action.Is<SwapBoardAction>() && isReal) {
        // Takes an extra board even if regular ones remain. BoardIndex stays put, so the series
        // goes on where it was.
        DealBoard(DrawExtraBoard());
        // If the player has already swapped tiles, allow it once more on the new board.
        int* limit = FindSwapLimit(action->UserId);
        if (limit && _boosts->BoostsThisTurn.Get(action->UserId).Get(BoostType::SwapTileBoost) > 0) ++*limit;
    } else if (action.Is<ExtendGameAction>()) {
        --_gauntlet->ExtensionsRemaining;
    } else if (auto gameOver = action.As<GameOverAction>();
        gameOver && gameOver->Reason == GameOverReason::TARGET_SCORE_REACHED) {
        // Three boards, two turns and a bonus of 50 give 1 * 50. Extensions can make the
        // difference negative, hence the check.
        const int unplayedCount = int(_gauntlet->Boards.size()) - _game->TurnCount();
        if (unplayedCount > 0) gameOver->BonusScore = unplayedCount * _gauntlet->RemaininigBoardBonus;
    }
    return nullptr;
}

const GauntletBoard& GauntletModule::DrawNextBoard() {
    if (_gauntlet->BoardIndex + 1 >= int(_gauntlet->Boards.size())) return DrawExtraBoard();
    auto& board = *_gauntlet->Boards[++_gauntlet->BoardIndex];
    _gauntlet->CurrentBoardId = board.BoardId;
    return board;
}

const GauntletBoard& GauntletModule::DrawExtraBoard() {
    if (_gauntlet->ExtraBoardIndex + 1 >= int(_gauntlet->ExtraBoards.size())) {
        throw CommonException(LexaroErrors::Gauntlet::NotEnoughExtraBoardsForLevel);
    }
    return *_gauntlet->ExtraBoards[++_gauntlet->ExtraBoardIndex];
}

// Deals copies, so that a game in memory behaves like one that has been saved and loaded: there, the prepared
// board and the board in play are separate objects, too.
void GauntletModule::DealBoard(const GauntletBoard& board) {
    // The layout is shared with the prepared board, so changing it in play would change both.
    _game->BoardLayout = board.BoardLayout;
    _game->BoardState = DeepCopy(board.BoardState);
    DictionaryManager::SetupTiles(_game->BoardState->Tiles(), _game->Locale);
    _game->TileBag = DeepCopy(board.TileBag);
    for (auto& player : _game->Players) player.As<LexaroPlayerStateDataParcel>()->Rack = board.Rack;
}

}
