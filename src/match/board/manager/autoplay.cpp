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

enum class AutoPlayMode : int32_t { CANCEL = 0, RANDOM = 1, MASTER = 2, MIN = 3 };
constexpr const char* ModeKey = "debug-auto-play";

const Move* Choose(const std::vector<Move>& moves, AutoPlayMode mode) {
    if (moves.empty()) return nullptr;
    if (mode == AutoPlayMode::MASTER) return &*std::ranges::max_element(moves, {}, &Move::score);
    if (mode == AutoPlayMode::MIN) return &*std::ranges::min_element(moves, {}, &Move::score);
    return &moves[size_t(ThreadSafeRandom::Random().Next(int(moves.size())))];
}

std::vector<Ref<Tile>> RackOn(const BoardModel& board) {
    auto& rules = board.Rules();
    return BotMoveHelper::CreateRack(
        rules.Dictionary->Locale(), rules.RackOf(Service<ILexaroGameService>()->Game()->SelfUserId));
}
std::vector<Move> MovesOn(const BoardModel& board) {
    auto& rules = board.Rules();
    return DawgBoardScanner(rules.Dictionary->Dawg())
        .Scan(*rules.Classic->BoardLayout, *rules.Classic->BoardState, RackOn(board));
}

void TellBestMove(IBoardManager* manager) {
    auto* board = manager ? manager->BoardModel() : nullptr;
    const auto moves = board ? MovesOn(*board) : std::vector<Move>();
    const Move* best = Choose(moves, AutoPlayMode::MASTER);
    if (best) {
        Log::Info("Best move",
            {{"word", best->word}, {"x", best->x}, {"y", best->y}, {"vertical", best->isVertical},
                {"score", best->score}});
    } else {
        Log::Info("There is no move");
    }
}

void Play(IBoardManager& manager) {
    const auto mode = AutoPlayMode(PlayerPrefsProxy::GetInt(ModeKey));
    auto* board = manager.BoardModel();
    if (mode == AutoPlayMode::CANCEL || !board) return;
    if (manager.State() != BoardManagerStates::READY_SELF_PLAYER) return;
    auto& rules = board->Rules();
    const GameLocale locale = rules.Dictionary->Locale();
    const auto rack = RackOn(*board);
    const auto moves = MovesOn(*board);
    const Move* move = Choose(moves, mode);
    if (!move) return;
    board->Boosts.LayWord(
        MoveToPlayedTiles(rack, *move, *rules.Classic->BoardLayout, *rules.Classic->BoardState, locale));
    manager.GamePlayAttempt(BoardGameplayAttemptFlags::None);
}

}

void AddAutoPlay(Connections& commands) {
    auto next = std::make_shared<TickerTimeout>();
    auto shown = std::make_shared<Weak<IBoardManager>>();
    commands += GameConsole::AddCallback(
        "get-bestmove", [shown] { TellBestMove(shown->Get()); }, "the move with the highest score");
    commands += DomainEvents::RegisterDomainEventHandler<LexaroBoardStateEvent>([next, shown](auto& change) {
        *shown = change.BoardManager;
        if (change.State != BoardManagerStates::READY_SELF_PLAYER) return;
        if (PlayerPrefsProxy::GetInt(ModeKey) == int(AutoPlayMode::CANCEL)) return;
        *next = TickerTimeout(0.5f, [manager = Weak(change.BoardManager)] {
            if (manager) Play(*manager);
        });
    });
    for (auto [name, mode] : {std::pair("cancel", AutoPlayMode::CANCEL), {"random", AutoPlayMode::RANDOM},
             {"master", AutoPlayMode::MASTER}, {"min", AutoPlayMode::MIN}}) {
        commands += GameConsole::AddCallback(
            Concat("auto-play-", name), [mode] { PlayerPrefsProxy::PutInt(ModeKey, int(mode)); },
            "the board plays by itself, from the next turn on");
    }
}

}
