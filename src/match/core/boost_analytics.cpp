/*
 * Turns one game action into JSON, using the parcels stored with the game and its list of actions.
 * A boost is described by what it offered. An action that completes a turn is described by walking
 * back through the list to the end of the turn before, with one object for each word spy or quick
 * word use on the way. The helpers rely on BoostUsageData to treat a wheel without words as no
 * wheel at all.
 */
#include "match/core/boost_analytics.h"

#include "base/json.h"
#include "rules/board/api/records/board.h"
#include "rules/board/tile.h"
#include "rules/play/api/records/game_state.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/boost_module.h"

namespace Lexaro {

using Map = Value::Map;

static std::string Json(Map members) {
    return ToJson(Value(std::move(members)));
}

// The wheel must have at least one word, or the clamp has no valid range. With three words, 0
// spins give the score of the first and 5 spins that of the third.
static float ScoreOfSpin(const QuickWordV2DataParcel& wheel, int spins) {
    const int spin = std::clamp(spins, 1, int(wheel.SortedWordMoves.size()));
    return wheel.SortedWordMoves[size_t(spin) - 1]->Score;
}

static std::string DescribeQuickWordOffer(const QuickWordV2DataParcel& wheel, int spins) {
    Value::List scores;
    for (auto& word : wheel.SortedWordMoves) scores.emplace_back(word->Score);
    // The number of tries is reported as it is, while the score stops at the last word: 4 spins on
    // a wheel of three give a try_count of 4 and the third score.
    return Json(
        {{"offer", Map{{"score_list", scores}, {"score", ScoreOfSpin(wheel, spins)}, {"try_count", spins}}}});
}

static std::string DescribeSwapAdvice(
    const SwapTilesV2UserContext& advice, const SwapTilesBaseBoostAction& swap, GameLocale locale) {
    std::string suggested;
    for (auto& tile : advice.RecommendedTiles) {
        suggested += Tile::GetLetterForFlag(locale, tile->Flags).value_or("");
    }
    auto followedCount = std::ranges::count_if(swap.Tiles, [&](auto& tile) {
        return std::ranges::any_of(
            advice.RecommendedTiles, [&](auto& recommended) { return recommended->Flags == tile->Flags; });
    });
    return Json({{"offer", Map{{"suggested_tiles", Text(suggested)}}}, {"result", int(followedCount)}});
}

// Whether the player has played a word exactly where the booster had drawn a frame, whatever its letters.
static std::string DescribeWordSpyResult(const WordSpyDataParcel& spy, const Ref<PlayTilesAction>& play) {
    // Only the first and last squares are compared. Without a play, as after a turn that laid no
    // word, nothing matches. The check for empty squares has to come before front() is called.
    auto isPlayed = [&](const Ref<WordMove>& framed) {
        return play && !framed->BoardIndexes.empty() &&
            std::ranges::any_of(play->WordsPlayed, [&](auto& word) {
                return word->Tiles.front()->BoardIndex == framed->BoardIndexes.front() &&
                    word->Tiles.back()->BoardIndex == framed->BoardIndexes.back();
            });
    };
    const bool isHighest = std::ranges::any_of(spy.HighScoringWordMoves, isPlayed);
    const bool isRegular = std::ranges::any_of(spy.WordMoves, isPlayed);
    const char* result = "none";
    // A word that fits frames of both kinds is reported as the highest.
    if (isHighest) {
        result = "highest_score";
    } else if (isRegular) {
        result = "regular_score";
    }
    return Json({{"boost_type", "WordSpyBoost"}, {"result", result}});
}

// How often the player has spun the wheel of words for this turn. An exchange of tiles starts a new wheel.
static int CountSpinsBefore(const GameRulesDataParcel& rules, const Ref<ActionBase>& turn) {
    int spins = 0;
    // The walk goes from the newest action to the oldest and starts just before the turn itself. A
    // turn that isn't in the list gives 0. For spin, swap, spin, spin, word, it counts two and
    // stops at the swap.
    auto action = std::ranges::find(std::views::reverse(rules.Actions), turn);
    if (action != rules.Actions.rend()) ++action;
    for (; action != rules.Actions.rend() && !action->Is<CompleteTurnActionBase>(); ++action) {
        auto use = action->As<BoostUsageAction>();
        if (use && ChangesRack(use->BoostType())) break;
        spins += action->Is<QuickWordV2Action>();
    }
    return spins;
}

std::string BoostUsageData(const GameDetailDto& game, const Ref<ActionBase>& action) {
    auto rules = GetParcelOrFail<GameRulesDataParcel>(game.Data);
    auto wheel = GetParcel<QuickWordV2DataParcel>(game.Data);
    auto spy = GetParcel<WordSpyDataParcel>(game.Data);
    // From here on, a wheel that isn't null has a word, which ScoreOfSpin needs.
    if (wheel && wheel->SortedWordMoves.empty()) wheel = nullptr;

    // The action is already in the list, so the count includes it: the second spin reports a
    // try_count of 2.
    if (wheel && action.Is<QuickWordV2Action>()) {
        return DescribeQuickWordOffer(*wheel, CountUsesOnRack(*rules, BoostType::QuickWordV2Boost));
    }
    if (spy && action.Is<WordSpyAction>()) {
        return Json({{"offer",
            Map{{"highest_score", int(spy->HighScoringWordMoves.size())},
                {"regular_score", int(spy->WordMoves.size())}}}});
    }
    if (auto swap = action.As<SwapTilesV2BoostAction>()) {
        auto advice = GetParcel<SwapTilesV2DataParcel>(game.Data);
        auto ownAdvice = advice ? advice->UserContexts.Get(swap->UserId) : nullptr;
        // Advice is kept per user. Without any for the one who swaps, there is nothing to compare,
        // and the result is empty.
        return ownAdvice ? DescribeSwapAdvice(*ownAdvice, *swap, rules->Locale) : "";
    }
    if (!action.Is<CompleteTurnActionBase>()) return "";

    // One object for each boost used in this turn, the newest first.
    const int spins = CountSpinsBefore(*rules, action);
    std::string results;
    auto earlierAction = std::ranges::find(std::views::reverse(rules->Actions), action);
    if (earlierAction != rules->Actions.rend()) ++earlierAction;
    for (; earlierAction != rules->Actions.rend() && !earlierAction->Is<CompleteTurnActionBase>();
        ++earlierAction) {
        if (spy && earlierAction->Is<WordSpyAction>()) {
            // For a turn that isn't a PlayTilesAction the cast gives null, and the result becomes
            // "none".
            results += DescribeWordSpyResult(*spy, action.As<PlayTilesAction>());
        }
        if (wheel && earlierAction->Is<QuickWordV2Action>()) {
            results += Json({{"boost_type", "QuickWordBoostV2"}, {"score", ScoreOfSpin(*wheel, spins)}});
        }
    }
    return results;
}

}
