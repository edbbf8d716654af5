// Decides when a classic game is over, and who has won.
#include "platform/foundation/clock.h"
#include "rules/modes/classic_game_module.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/rack_tiles.h"
#include "rules/words/bots/bot_move_helper.h"
#include "rules/words/dawg_board_scanner.h"

namespace Lexaro {

static constexpr int NON_SCORING_TURNS_TO_END_GAME_PER_USER = 2;

// The kind of turn decides, not its points. A word that was laid for 0 points still interrupts a
// scoreless run.
static bool IsScoreless(const ActionBase& turn) {
    return dynamic_cast<const SwapTilesAction*>(&turn) || dynamic_cast<const PassTurnAction*>(&turn);
}

Ref<GameOverAction> ClassicLexaroGameModule::CheckEndConditions(CompleteTurnActionBase& turn) {
    auto mover = PlayerOf(*_game, turn.UserId);
    // When a player leaves, CheckLastPlayer decides whether the game is over.
    if (mover && mover->Status == LexaroPlayerStatus::Left) return nullptr;
    // If the rack is refilled in a later step, an empty rack doesn't mean the end while the bag
    // still has tiles.
    const bool isRefilledLater = _game->DelegateRackRefill && _game->TileBag->TilesLeft() > 0;
    if (mover && mover->Rack.empty() && !isRefilledLater) {
        return EndGame(GameOverReason::LAST_TILE_PLAYED, turn);
    }
    if (IsScorelessRun(turn)) return EndGame(GameOverReason::SIX_ZERO_RULE_GAME_OVER, turn);
    // The search for moves comes last because it scans the board. It only runs once the bag is
    // empty, since until then players can still get other tiles.
    if (_game->TileBag->TilesLeft() > 0 || CanAnybodyMove()) return nullptr;
    return EndGame(GameOverReason::NO_MORE_VALID_MOVES, turn);
}

// When all others have left a game of three or more, the last player wins, whatever the score.
Ref<GameOverAction> ClassicLexaroGameModule::CheckLastPlayer(PlayerLeaveAction& leave) {
    // 0 means that the game goes on, or that it isn't a game of three or more.
    const int lastPlayerId = _game->IsMultiplayer() ? LastPlayingUserId(*_game) : 0;
    if (lastPlayerId == 0) return nullptr;
    return BaseGameModule::EndGame(leave, ToGameOverReason(leave.LeaveType), GameStatus::Won, lastPlayerId,
        Clock::Instance()->ServerTime(), GameModuleProcessFlags::None);
}

// Whether this turn, which isn't stored yet, and enough turns before it have scored nothing.
bool ClassicLexaroGameModule::IsScorelessRun(const CompleteTurnActionBase& turn) const {
    if (!IsScoreless(turn)) return false;
    // Seats with the user ID 0 don't count here. With fewer than two users, a scoreless run never
    // ends the game.
    const auto playerCount =
        std::ranges::count_if(_game->Players, [](auto& player) { return player->UserId != 0; });
    if (playerCount < 2) return false;
    // This turn is the first of the run, hence the - 1. Two players need 2 * 2 - 1 = 3 stored
    // turns before it, three players need 5.
    int turnsMissing = NON_SCORING_TURNS_TO_END_GAME_PER_USER * int(_game->Players.size()) - 1;
    // Goes back from the latest action and skips those that aren't turns. If the game is still too
    // short, some turns remain missing and the result is false.
    for (auto action = _game->Actions.rbegin(); turnsMissing > 0 && action != _game->Actions.rend();
        ++action) {
        if (!action->Is<CompleteTurnActionBase>()) continue;
        if (!IsScoreless(**action)) return false;
        --turnsMissing;
    }
    return turnsMissing == 0;
}

bool ClassicLexaroGameModule::CanAnybodyMove() const {
    DawgBoardScanner scanner(_dictionary->Dawg());
    return std::ranges::any_of(LexaroPlayers(), [&](auto& player) {
        return player->Status != LexaroPlayerStatus::Left && !player->Rack.empty() &&
            scanner.HasMoves(*_game->BoardLayout, *_game->BoardState,
                BotMoveHelper::CreateRack(_header->Locale, player->Rack));
    });
}

// Each player loses the value of the tiles on the rack. If only one player has no tiles left, this player
// wins what the others lose.
void ClassicLexaroGameModule::SettleRacks() {
    // If the racks are worth 0 and 7, the offsets become +7 and -7. The tiles of a player who has
    // left count towards the total, but such a player can't win it. Offsets are overwritten and
    // not added up, so a second call gives the same result.
    int totalValue = 0;
    std::vector<Ref<Player>> withoutTiles;
    for (auto& player : LexaroPlayers()) {
        int value = 0;
        for (auto& letter : player->Rack) {
            value += CharacterMappings::GetScoreForLetter(_header->Locale, letter);
        }
        player->RackTilesOffset = -value;
        totalValue += value;
        if (player->Status == LexaroPlayerStatus::Play && player->Rack.empty()) {
            withoutTiles.push_back(player);
        }
    }
    if (withoutTiles.size() == 1) withoutTiles[0]->RackTilesOffset = totalValue;
}

// Adds up the stored actions. While a turn is being processed, it isn't stored yet, and its points are
// missing.
OrderedMap<int, int> ClassicLexaroGameModule::GetTotalScorePerUser() const {
    OrderedMap<int, int> totals;
    for (auto& action : _game->Actions) totals[action->UserId] += action->Score();
    return totals;
}

Ref<GameOverAction> ClassicLexaroGameModule::EndGame(
    GameOverReason reason, CompleteTurnActionBase& lastTurn) {
    // Must come before the ranking, because scoreOf reads the offsets that are set here.
    SettleRacks();
    auto totals = GetTotalScorePerUser();
    // The last turn isn't stored yet, so its points are added by hand.
    totals[lastTurn.UserId] += lastTurn.Score();
    auto scoreOf = [&](const Ref<Player>& player) {
        return totals.Get(player->UserId) + player->RackTilesOffset;
    };

    auto ranking = LexaroPlayers();
    // Those who no longer play can't win, even with the highest score.
    std::erase_if(ranking, [](auto& player) { return player->Status != LexaroPlayerStatus::Play; });
    std::ranges::stable_sort(ranking, std::greater(), scoreOf);
    auto endGame = [&](GameStatus status, int winner) {
        return BaseGameModule::EndGame(
            lastTurn, reason, status, winner, Clock::Instance()->ServerTime(), GameModuleProcessFlags::None);
    };
    if (ranking.empty()) return endGame(GameStatus::Resigned, 0);
    // After sorting, the first two are enough to detect a tie for the win. Equal scores further
    // down don't matter.
    bool isTie = ranking.size() > 1 && scoreOf(ranking[0]) == scoreOf(ranking[1]);
    // In tournaments, a tie is broken later.
    return isTie ? endGame(GameStatus::Tied, 0) : endGame(GameStatus::Won, ranking[0]->UserId);
}

void ClassicLexaroGameModule::FinishGame(GameOverAction& gameOver) {
    // After a rejected game or one without turns, the results count as seen by everybody.
    if (dynamic_cast<RejectGameAction*>(&gameOver) || _game->TurnCount() == 0) {
        for (auto& player : _game->Players) player->SeenGameResults = true;
    }
    // A threshold below 1 turns this check off.
    if (_game->CloseGameScoreDeltaThreshold < 1 || _game->Players.size() < 2) return;
    std::vector<int> totals;
    for (auto& [userId, total] : GetTotalScorePerUser()) totals.push_back(total);
    std::ranges::sort(totals);
    // In a sorted list the smallest difference is between neighbours, so other pairs needn't be
    // compared. With a threshold of 5, totals of 80, 100 and 103 make a close game because of the
    // last two.
    for (size_t i = 1; i < totals.size(); ++i) {
        gameOver.CloseGame |= totals[i] - totals[i - 1] <= _game->CloseGameScoreDeltaThreshold;
    }
}

}
