/*
 * Turns the record of a finished game into the model that the summary screen shows.
 * BuildMatchSummary drives the rest: it copies the plain facts, makes a model for each player, and
 * only then derives what depends on them, because the collector is found from the racks, the score
 * adjustment from the collector and the reason, and the rematch from the order of the players. The
 * best words come from the turn service and not from the game record. Profiles and tournament
 * answers come through callbacks, which hold a reference to the model and so can still change it
 * after it has been returned.
 */
#include "match/summary/summary_builder.h"

#include "education/api/education_service.h"
#include "match/core/api/game_modes.h"
#include "match/core/api/game_service.h"
#include "match/core/api/turn_service.h"
#include "match/core/game_data.h"
#include "match/core/player_data.h"
#include "match/core/turn_data.h"
#include "metagame/api/player_service.h"
#include "metagame/api/profile_service.h"
#include "modes/api/express_service.h"
#include "modes/api/multiplayer_service.h"
#include "modes/api/tournament_service.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/games/game_queries.h"
#include "rules/play/api/records/action.h"
#include "rules/play/dictionary_manager.h"
#include "rules/play/rack_tiles.h"
#include "rules/play/stats_events.h"
#include "social/api/chat_room_service.h"

namespace Lexaro {

using Win = MatchSummaryWinStates;
using Reason = MatchSummaryGameOverReason;

// ---- Who won, and why ----

Win WinStateOf(const GameDetailDto& game, int userId) {
    // A resigned game is judged by the winner's id, just like a won one: with WinningPlayerId 11,
    // player 11 gets WIN and player 22 gets LOSE. Lost doesn't look at the id, so it is LOSE for
    // whoever asks. A rejected game falls to UNKNOWN.
    switch (game.Status) {
        case GameStatus::Won:
        case GameStatus::Resigned: return userId == game.WinningPlayerId ? Win::WIN : Win::LOSE;
        case GameStatus::Tied: return Win::DRAW;
        case GameStatus::Lost: return Win::LOSE;
        default: return Win::UNKNOWN;
    }
}

// Whether the game has ended through this player, who has rejected it, resigned or played the last tile.
static bool WasEndedBy(const GameDetailDto& game, int userId) {
    // A rejected game names nobody who rejected it, so it is the player who isn't the winner.
    if (game.Status == GameStatus::Rejected) return userId != game.WinningPlayerId;
    if (game.Status == GameStatus::Resigned) return userId == game.ResigningPlayerId;
    // Rejected and resigned games have returned by now, so only the others need the parcel with
    // the racks. An undecided game and a player without a record both count as ended by this
    // player.
    auto player = PlayerOf(*GetParcelOrFail<ClassicLexaroDataParcel>(game.Data), userId);
    return WinStateOf(game, userId) == Win::UNKNOWN || !player || player->Rack.empty();
}

Reason GameOverReasonOf(const GameDetailDto& game, int userId, bool canCancel) {
    using enum MatchSummaryGameOverReason;
    // This is worked out before the reason is known, so even reasons that ignore it, such as
    // NO_MORE_VALID_MOVES, need the classic parcel.
    const bool byMe = WasEndedBy(game, userId);
    switch (game.GameOverReason) {
        case GameOverReason::USER_REJECTED: return byMe ? YOU_REJECTED : OPPONENT_REJECTED;
        case GameOverReason::USER_RESIGNED:
        case GameOverReason::USER_RESIGNED_OUT_OF_TURN:
            // The check for a cancellation must come first. If 22 resigns against 11 while
            // `canCancel` is true, they get YOU_CANCELLED and OPPONENT_CANCELLED. Otherwise 22
            // gets YOU_RESIGNED, and 11 gets SINGLE_OPPONENT_RESIGNED if there are just the two of
            // them.
            if (canCancel) return byMe ? YOU_CANCELLED : OPPONENT_CANCELLED;
            if (byMe) return YOU_RESIGNED;
            return game.IsMultiplayer() ? OPPONENT_RESIGNED : SINGLE_OPPONENT_RESIGNED;
        case GameOverReason::LAST_TILE_PLAYED: return byMe ? YOU_PLAYED_LAST_TILE : OPPONENT_PLAYED_LAST_TILE;
        case GameOverReason::RAN_OUT_OF_TIME:
            // If each player has a clock, the clocks decide who wins, not the scores.
            if (!ModeRules::HasPlayerClocks(game.GameMode)) return GAME_OVER;
            // The winner's id is used here instead of `byMe`, which for a won game depends on who
            // has an empty rack and says nothing about the clocks.
            return userId == game.WinningPlayerId ? OPPONENT_EXPIRED : YOU_EXPIRED;
        case GameOverReason::NO_MORE_VALID_MOVES: return NO_VALID_MOVES;
        case GameOverReason::SIX_ZERO_RULE_GAME_OVER: return PASSED_TWICE;
        default: return GAME_OVER;
    }
}

GameMode RematchModeOf(GameMode mode) {
    const bool isUnavailable =
        GameModeExtensions::NeedsExpressKey(mode) && !Service<ILexaroExpressService>()->FeatureEnabled();
    return isUnavailable ? GameMode::MODERN : mode;
}

// ---- The players ----

namespace {

using Adjustment = MatchSummaryScoreAdjustmentMode;
using TournamentResult = TournamentMatchSummaryResults;

// The player's own tiles look different from those of the opponents.
Ref<TileModel> MakeSummaryTile(
    const Text& letter, int score, bool isBlank, GameLocale locale, size_t index, int userId) {
    auto tile = Make<TileModel>(letter, score, locale, isBlank, int(index), TileLayer::CUSTOM);
    tile->VisualState = userId == OwnUserId() ? TileVisualState::DEFAULT_RACK : TileVisualState::DEFAULT_UI;
    return tile;
}

// A rack is stored as letters only, so each letter becomes a Tile and goes through SetupTiles
// before its score and blank flag are read. A player without a record gets an empty rack.
std::vector<Ref<TileModel>> MakeSummaryRack(const ClassicLexaroDataParcel& classic, int userId) {
    std::vector<Ref<TileModel>> rack;
    auto player = PlayerOf(classic, userId);
    for (auto& letter : player ? player->Rack : std::vector<Text>()) {
        std::array tile{Tile::CreateFromLocaleLetter({classic.Locale, letter})};
        DictionaryManager::SetupTiles(tile, classic.Locale);
        // The size before the insertion is the tile's index, so the tiles are numbered 0, 1, 2
        // from the left.
        rack.push_back(
            MakeSummaryTile(letter, tile[0]->Score, tile[0]->IsBlank, classic.Locale, rack.size(), userId));
    }
    return rack;
}

Ref<MatchSummaryPlayerModel> MakeSummaryPlayer(
    const GameDetailDto& game, const ClassicLexaroDataParcel& classic, const PlayerStateBase& state) {
    auto player = Make<MatchSummaryPlayerModel>();
    player->UserId = state.UserId;
    player->PlayerModel = Service<ILexaroPlayerService>()->GetPlayer(state.UserId);
    player->FinalScore = state.Score;
    player->IsWinner = state.UserId == game.WinningPlayerId;
    player->RackTilesRemaining = MakeSummaryRack(classic, state.UserId);
    // One LEAVE action anywhere in the match rules a player out. CollectorOf and CanRematch both
    // rely on this flag.
    player->IsPlayerEligibleForRematch = std::ranges::none_of(classic.Actions, [&](auto& action) {
        return action->UserId == state.UserId && action->ActionType() == ActionType::LEAVE;
    });
    // The callback holds its own reference, so the model lives until the answer comes. A failed
    // answer leaves the profile as it was. RaiseChange makes a row that is already on the screen
    // read the profile.
    Service<ILexaroProfileService>()->GetProfile(state.UserId, [player](const auto& answer) {
        if (!answer.IsSuccess()) return;
        player->Profile = answer.Data;
        player->RaiseChange();
    });
    return player;
}

// The player who has played the last tile collects the value of the other racks, even
// without winning the match.
int CollectorOf(const MatchSummaryModel& summary) {
    // Players who have left are passed over, even if their rack is empty. If nobody who stayed has
    // an empty rack, the winner is the collector.
    auto playerWithoutTiles = std::ranges::find_if(summary.PlayerModels, [](auto& player) {
        return player->IsPlayerEligibleForRematch && player->RackTilesRemaining.empty();
    });
    return playerWithoutTiles == summary.PlayerModels.end() ? summary.WinnerUserId
                                                            : (*playerWithoutTiles)->UserId;
}

Adjustment AdjustmentOf(const MatchSummaryModel& summary) {
    switch (summary.GameOverReason) {
        case Reason::YOU_PLAYED_LAST_TILE:
        case Reason::OPPONENT_PLAYED_LAST_TILE:
            // The collector's id can be that of a winner who isn't among the players. Nobody could
            // receive the tiles then, so the racks aren't counted.
            return summary.GetPlayerModel(summary.CollectorUserId) ? Adjustment::WINNER_GET_ALL_RACKS
                                                                   : Adjustment::NONE;
        case Reason::PASSED_TWICE:
        case Reason::NO_VALID_MOVES: return Adjustment::SUBTRACT_SELF_RACK;
        default: return Adjustment::NONE;
    }
}

bool CanRematch(const GameDetailDto& game, const MatchSummaryModel& summary) {
    if (summary.IsTournament()) return false;
    // The first model is the player's own, because BuildMatchSummary has moved it to the front.
    // Without that order, the player could pass for an opponent here.
    auto opponents = summary.PlayerModels | std::views::drop(1);
    // With several opponents, one who has stayed is enough. A rejected multiplayer game skips this
    // branch and is judged by its first opponent alone, like a game for two.
    if (game.IsMultiplayer() && game.GameOverReason != GameOverReason::USER_REJECTED) {
        const bool hasStayingOpponent =
            std::ranges::any_of(opponents, [](auto& player) { return player->IsPlayerEligibleForRematch; });
        return hasStayingOpponent && Service<IMultiplayerService>()->IsMultiplayerVisible();
    }
    if (opponents.empty()) return false;
    auto& opponent = *opponents.front();
    // A block in either direction prevents the rematch.
    return opponent.UserId > 0 && !Service<IChatRoomLexaroService>()->IsUserBlocked(opponent.UserId) &&
        !opponent.PlayerModel->HasBlockedMe;
}

// ---- The best words ----

MatchSummaryWord MakeSummaryWord(
    const LexaroWordData& word, int score, GameLocale locale, const LexaroTurnData& turn) {
    MatchSummaryWord shown{{}, score};
    for (auto& tile : word.Tiles) {
        shown.Tiles.push_back(MakeSummaryTile(tile->Letter(), tile->Score(), tile->IsBlank(), locale,
            shown.Tiles.size(), turn.PlayerData ? turn.PlayerData->UserId : 0));
    }
    return shown;
}

void ReadStats(MatchSummaryGameStatsModel& stats, GameLocale locale) {
    Service<ILexaroTurnService> turns;
    auto playerOf = [](const LexaroTurnData& turn) {
        return turn.PlayerData ? Service<ILexaroPlayerService>()->GetPlayer(turn.PlayerData->UserId)
                               : nullptr;
    };
    const auto bestTurn = turns->GetCelebrationTurnType(CelebrationTurnType::BEST_WORD);
    const auto longestTurn = turns->GetCelebrationTurnType(CelebrationTurnType::LONGEST_WORD);
    if (bestTurn) {
        // Words beyond MAX_BEST_WORDS aren't shown, but they still count in the total below, which
        // is the score of the whole turn.
        for (auto& word : bestTurn->Words | std::views::take(stats.MAX_BEST_WORDS)) {
            stats.BestWords.push_back(MakeSummaryWord(*word, word->Score, locale, *bestTurn));
        }
        stats.BestWordsTotalScore = bestTurn->TurnScore;
        stats.BestWordsPlayer = playerOf(*bestTurn);
    }
    if (longestTurn) {
        stats.LongestWord = MakeSummaryWord(
            *longestTurn->CalculateLongestWord(0), longestTurn->TurnScore, locale, *longestTurn);
        stats.LongestWordPlayer = playerOf(*longestTurn);
        // This compares the turns and not the words. MatchSummaryGameStatsVM then hides the
        // separate longest word and mentions it beside the best words.
        stats.IsLongestOfBest = longestTurn == bestTurn;
    }
}

void SetTournamentResult(const Ref<MatchSummaryModel>& summary, const Text& gameId) {
    // The plain result is set for each match, before the tournament service is asked. It stays if
    // the answer is no or never comes, and WIN_TOURNAMENT replaces it if the answer is yes.
    switch (summary->WinState) {
        case Win::WIN: summary->TournamentMatchResult = TournamentResult::WIN_ROUND; break;
        case Win::LOSE: summary->TournamentMatchResult = TournamentResult::LOSE; break;
        case Win::DRAW: summary->TournamentMatchResult = TournamentResult::DRAW; break;
        case Win::UNKNOWN: break;
    }
    if (!summary->IsTournament()) return;
    Service<ITournamentService>()->CheckTournamentWon(summary->TournamentId, gameId, [summary](bool isWon) {
        if (isWon) summary->SetTournamentMatchState(TournamentResult::WIN_TOURNAMENT);
    });
}

}

Ref<MatchSummaryModel> BuildMatchSummary(const GameDetailDto& game) {
    auto openGame = Service<ILexaroGameService>()->Game();
    auto classic = GetParcelOrFail<ClassicLexaroDataParcel>(game.Data);
    // The player's id, the tournament and the right to cancel come from the open game, and the
    // rest from the record. The record must therefore belong to the game that is open.
    const int self = openGame->SelfUserId;

    auto summary = Make<MatchSummaryModel>();
    summary->GameId = game.GameId;
    summary->GameMode = game.GameMode;
    summary->ChatRoomId = game.ChatRoomId();
    summary->TournamentId = openGame->TournamentId;
    summary->WinnerUserId = game.WinningPlayerId;
    summary->WinState = WinStateOf(game, self);
    summary->IsCancelled = TurnBasedGameEndEvent::IsCancelled(game);
    summary->GameOverReason = GameOverReasonOf(game, self, openGame->CanCancel());

    for (auto& state : game.Players) {
        if (state) summary->PlayerModels.push_back(MakeSummaryPlayer(game, *classic, *state));
    }
    // The player comes first and the opponents keep their order. CanRematch depends on this, and
    // CollectorOf searches in this order.
    std::ranges::stable_partition(
        summary->PlayerModels, [&](auto& player) { return player->UserId == self; });
    // These three steps build on each other: the adjustment needs the collector, and the scores
    // before the racks are computed once the final scores, the racks and the adjustment are set.
    summary->CollectorUserId = CollectorOf(*summary);
    summary->ScoreAdjustmentMode = AdjustmentOf(*summary);
    summary->ComputeScoresBeforeRacks();

    ReadStats(*summary->GameStatsModel, classic->Locale);
    summary->CanRematch = CanRematch(game, *summary);
    if (GameModeExtensions::IsCoached(game.GameMode)) {
        summary->EducationStatsModel = Service<IEducationService>()->CreateEducationStatsModel(game);
        Service<IEducationService>()->RefreshStats();
    }
    SetTournamentResult(summary, game.GameId);
    return summary;
}

}
