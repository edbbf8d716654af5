/*
 * Plays the player's turns by itself once a console command has stored a mode in the preferences.
 * A command tries to play at once, and later turns are started by the board's state events, after
 * a short delay. Both ways lead to PlayTurn, which reads the rack, scans the board, picks a move
 * by the mode, lays its tiles and submits them. The present manager is held weakly and shared by
 * the event handler and the commands, so a command outside a match finds none and plays nothing.
 */
#include "match/board/manager/autoplay.h"

#include "framework/mvvm/game_console.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "match/board/api/board_events.h"
#include "match/board/api/board_manager.h"
#include "match/core/board_model.h"
#include "match/core/game_data.h"
#include "match/core/game_service.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/random.h"
#include "rules/words/bots/bot_move_helper.h"
#include "rules/words/bots/laid_tiles.h"
#include "rules/words/dawg_board_scanner.h"

namespace Lexaro {

namespace {

// The numbers are stored in the preferences, so changing them would change the meaning of a mode
// that is already stored.
enum class AutoPlayMode : int32_t { CANCEL = 0, RANDOM = 1, MASTER = 2, MIN = 3 };
constexpr const char* ModeKey = "debug-auto-play";

// The result points into `moves`, which has to outlive it, and is null if there are none. Of equal
// scores, the first wins: with 12, 30, 30 and 8, MASTER picks the second move and MIN the fourth.
const Move* ChooseMove(const std::vector<Move>& moves, AutoPlayMode mode) {
    if (moves.empty()) return nullptr;
    if (mode == AutoPlayMode::MASTER) return &*std::ranges::max_element(moves, {}, &Move::score);
    if (mode == AutoPlayMode::MIN) return &*std::ranges::min_element(moves, {}, &Move::score);
    return &moves[size_t(ThreadSafeRandom::Random().Next(int(moves.size())))];
}

// This is the rack of the player on this device, whoever's turn it is.
std::vector<Ref<Tile>> ReadRack(const BoardModel& board) {
    auto& rules = board.Rules();
    return BotMoveHelper::CreateRack(
        rules.Dictionary->Locale(), rules.RackOf(Service<ILexaroGameService>()->Game()->SelfUserId));
}
std::vector<Move> FindMoves(const BoardModel& board) {
    auto& rules = board.Rules();
    return DawgBoardScanner(rules.Dictionary->Dawg())
        .Scan(*rules.Classic->BoardLayout, *rules.Classic->BoardState, ReadRack(board));
}

// Works without a manager, and with one whose board is already unloaded: BoardModel() is null
// then, the list stays empty, and the log says that there is no move.
void LogBestMove(IBoardManager* manager) {
    auto* board = manager ? manager->BoardModel() : nullptr;
    const auto moves = board ? FindMoves(*board) : std::vector<Move>();
    const Move* best = ChooseMove(moves, AutoPlayMode::MASTER);
    if (best) {
        Log::Info("Best move",
            {{"word", best->word}, {"x", best->x}, {"y", best->y}, {"vertical", best->isVertical},
                {"score", best->score}});
    } else {
        Log::Info("There is no move");
    }
}

void PlayTurn(IBoardManager& manager) {
    const auto mode = AutoPlayMode(PlayerPrefsProxy::GetInt(ModeKey));
    auto* board = manager.BoardModel();
    if (mode == AutoPlayMode::CANCEL || !board) return;
    // A command can come during the opponent's turn, and the state can change while the timer
    // runs, so the state is checked here and not only by the callers.
    if (manager.State() != BoardManagerStates::READY_SELF_PLAYER) return;
    auto& rules = board->Rules();
    const GameLocale locale = rules.Dictionary->Locale();
    const auto rack = ReadRack(*board);
    const auto moves = FindMoves(*board);
    const Move* move = ChooseMove(moves, mode);
    if (!move) return;
    // The tiles are laid first, because the attempt below submits what lies on the board.
    board->Boosts.LayWord(
        MoveToPlayedTiles(rack, *move, *rules.Classic->BoardLayout, *rules.Classic->BoardState, locale));
    manager.GamePlayAttempt(BoardGameplayAttemptFlags::None);
}

}

void AddAutoPlayCommands(Connections& commands) {
    auto nextTurn = std::make_shared<TickerTimeout>();
    auto currentManager = std::make_shared<Weak<IBoardManager>>();
    commands += GameConsole::AddCallback(
        "get-bestmove", [currentManager] { LogBestMove(currentManager->Get()); },
        "the move with the highest score");
    commands += DomainEvents::RegisterDomainEventHandler<LexaroBoardStateEvent>(
        [nextTurn, currentManager](auto& change) {
            *currentManager = change.BoardManager;
            // The manager has been stored before this check, so the commands also know the board
            // during the opponent's turn.
            if (change.State != BoardManagerStates::READY_SELF_PLAYER) return;
            if (PlayerPrefsProxy::GetInt(ModeKey) == int(AutoPlayMode::CANCEL)) return;
            *nextTurn = TickerTimeout(0.5f, [manager = Weak(change.BoardManager)] {
                // The match may have ended during the half second. PlayTurn also reads the mode
                // again, so a cancel within that time still stops this turn.
                if (manager) PlayTurn(*manager);
            });
        });
    for (auto [name, mode] : {std::pair("cancel", AutoPlayMode::CANCEL), {"random", AutoPlayMode::RANDOM},
             {"master", AutoPlayMode::MASTER}, {"min", AutoPlayMode::MIN}}) {
        commands += GameConsole::AddCallback(
            Concat("auto-play-", name),
            [mode, currentManager] {
                PlayerPrefsProxy::PutInt(ModeKey, int(mode));
                // If the player's turn has already begun, no event announces it again, so it is
                // played from here. After a cancel, PlayTurn returns at once.
                if (auto* manager = currentManager->Get()) PlayTurn(*manager);
            },
            mode == AutoPlayMode::CANCEL ? "the player plays again" : "the board plays by itself");
    }
}

}
