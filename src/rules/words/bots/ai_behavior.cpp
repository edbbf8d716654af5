#include "rules/words/bots/ai_behavior.h"

#include "base/numbers.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/board/api/records/board_state.h"
#include "rules/board/api/records/tile_bag_state.h"
#include "rules/board/tile.h"
#include "rules/words/bots/ai_strategies.h"
#include "rules/words/bots/draw_probability.h"
#include "rules/words/bots/laid_tiles.h"

namespace Lexaro {

// Without a move, the computer player exchanges tiles for a better balance of vowels and consonants. It
// keeps its blanks. If too few tiles are left in the bag, it passes.
static BotTurn NoAvailableMove(const AiSituation& situation, GameLocale locale) {
    if (situation.bag->TilesLeft() < BoardLayout::RACK_TILE_MAX) return {};
    auto isVowel = [&](auto& tile) { return CharacterMappings::IsVowel(locale, tile->Content.Letter); };
    std::vector<Ref<Tile>> candidates;  // sorted by points, the highest first
    std::ranges::copy_if(
        situation.rack, std::back_inserter(candidates), [](auto& tile) { return tile && !tile->IsBlank; });
    std::ranges::stable_sort(candidates, std::greater(),
        [&](auto& tile) { return CharacterMappings::GetScoreForLetter(locale, tile->Content.Letter); });
    auto vowels = std::ranges::count_if(candidates, isVowel);
    const DrawProbability unseen(*situation.layout->TileBagState, *situation.board, situation.rack);
    const float vowelShare = unseen.VowelShare();
    // The player's rack holds some of the unseen tiles.
    const int drawableCount = unseen.Total() - BoardLayout::RACK_TILE_MAX;

    std::vector<Ref<Tile>> tiles;
    if (vowels >= 2) {
        auto consonant = std::ranges::find_if_not(candidates, isVowel);
        if (consonant != candidates.end()) tiles.push_back(*consonant);
    } else {
        constexpr int rackSize = BoardLayout::RACK_TILE_MAX;
        const int maxExchanged = vowels == 0 ? RoundToInt((1 - vowelShare) * rackSize)
                                             : std::min(rackSize - 1, CeilToInt(vowelShare * rackSize));
        // Cheap tiles go first, unless the rack has no vowel and vowels are rare.
        const bool areVowelsRare = vowelShare < 0.33f;
        if (vowels == 1 || !areVowelsRare) std::ranges::reverse(candidates);
        candidates.resize(std::clamp(std::min(maxExchanged, drawableCount), 0, int(candidates.size())));
        std::ranges::copy_if(
            candidates, std::back_inserter(tiles), [&](auto& tile) { return !isVowel(tile); });
    }
    if (tiles.empty() || drawableCount <= 0) return {};
    return {.turnType = TurnActionType::SwapLetters, .swappingTiles = std::move(tiles)};
}

// A move from the middle of the list, for practice games with a learner.
static std::optional<int> MiddleMove(const AiTurn& turn) {
    const int count = int(turn.Moves.size());
    return count == 0 ? std::nullopt : std::optional(count - 1 - count / 2);
}

BotTurn PlayAiTurn(const AiSituation& situation, IRandom& random) {
    Service<ICommonAiConfigService> service;
    const auto config = service->GetConfig(
        situation.userId, situation.botUserId, situation.gameMode, situation.botDifficultyKey);
    const BoardLayout& layout = *situation.layout;
    const GameLocale locale = ToGameLocale(layout.TileBagState->Locale);
    const auto phase =
        service->GetPhases(situation.gameMode)
            .PhaseAt(situation.turnNumber, layout.TileBagState->TilesLeft(), situation.bag->TilesLeft());

    AiTurn turn(layout, *situation.board, situation.rack, situation.opponentRack, config->SettingsOf(phase),
        situation.scoreDelta);
    const bool playsMiddleMove =
        situation.botDifficultyKey == BotDifficultyKey::EDUCATION_FIRST_AVAILABLE_MOVE;
    auto chosen = playsMiddleMove ? MiddleMove(turn) : ChooseMove(turn, config->EnabledStrategies, random);
    if (!chosen) return NoAvailableMove(situation, locale);
    const Move& move = turn.Moves[*chosen];
    return {.turnType = TurnActionType::PlaceWord,
        .move = move,
        .tileSubmissions = MoveToPlayedTiles(situation.rack, move, layout, *situation.board, locale)};
}

}
