// Finds what the coach warns of: squares that a word opens to the opponent, leftover tiles that will be hard
// to use, and precious tiles that were spent although a move without them scores as much.
#include "base/culture.h"
#include "rules/modes/api/records/coaching_settings.h"
#include "rules/modes/coaching.h"
#include "rules/words/move_risk_evaluator.h"

namespace Lexaro {

using Warning = EducationMoveAssessmentWarning;
using WarningList = std::vector<Ref<Warning>>;

// The list keeps its own handle to the new warning, so the returned reference stays valid when the
// vector grows. Callers use it to fill in highlights and parameters.
static Warning& AddWarning(
    WarningList& warnings, const Text& key, int relevancy, int order, EducationTileHighlightType highlight) {
    auto warning = warnings.emplace_back(Make<Warning>());
    warning->Key = key;
    warning->Relevancy = relevancy;
    warning->FeedbackOrder = order;
    warning->TileHighlightType = highlight;
    return *warning;
}

// ---- The board ----

static void AddBoardDangers(const EducationMoveContext& context, WarningList& warnings) {
    static constexpr int MaxDistance = 3;
    MoveRiskEvaluator risks(*context.Layout, *context.Board, context.Locale);
    auto addWarning = [&](const char* key, int relevancy, int order, const std::vector<int>& squares) {
        Warning& warning = AddWarning(warnings, key, relevancy, order, EducationTileHighlightType::Dangerous);
        warning.HighlightBoardIndexes = squares;
    };
    // The first square alone picks the key, while the whole list is highlighted. The emptiness
    // test is what makes hookSquares[0] valid.
    if (auto hookSquares = risks.HookOnPremiumSquare(context.Squares).squares; !hookSquares.empty()) {
        switch (GetSquareMultiplier(context.Layout->Squares[hookSquares[0]])) {
            case BoardSquareMultiplier::TL:
                addWarning("move-open-to-dangerous-hook-tl", /*relevancy=*/10, /*order=*/11, hookSquares);
                break;
            case BoardSquareMultiplier::TW:
                addWarning("move-open-to-dangerous-hook-tw", /*relevancy=*/10, /*order=*/12, hookSquares);
                break;
            default: addWarning("move-open-to-dangerous-hook", /*relevancy=*/10, /*order=*/10, hookSquares);
        }
    }
    auto openedSquares = risks.OpensAccessToTripleWordMultiplier(context.Squares, MaxDistance).squares;
    if (!openedSquares.empty()) {
        addWarning("move-exposes-triple-word-multiplier", /*relevancy=*/10, /*order=*/14, openedSquares);
    }
    auto exposedSquares = risks.VowelExposedToPremiumSquare(context.Squares, context.Letters).squares;
    // If both warnings highlight the same squares on the board, the first one is enough.
    auto highlightsSameSquares = [&](auto& warning) {
        return warning->HasKeyAndBoardIndexes("move-exposes-triple-word-multiplier", exposedSquares);
    };
    // Equal squares matter only while the board shows highlights. With them off, FindWarnings
    // clears the squares later and both warnings stay in the list. The search works because the
    // triple-word warning was added above with its squares still in place.
    const bool isRepeated = context.Education->MoveAssessor->HighlightSuggestionsInBoard &&
        std::ranges::any_of(warnings, highlightsSameSquares);
    if (!exposedSquares.empty() && !isRepeated) {
        addWarning("move-exposes-vowel-to-premium", /*relevancy=*/0, /*order=*/13, exposedSquares);
    }
}

// ---- The rack ----

template <class Configuration>
static Ref<Configuration> FindSetting(const EducationMoveContext& context, const char* key) {
    // Gives null when no setting has this key. Callers decide what that means: a default limit, no
    // length limit, or skipping the check.
    auto& settings = context.Education->MoveAssessor->WarningsSettings;
    auto setting = std::ranges::find(settings, Text(key), [](auto& setting) { return setting->Key; });
    return setting == settings.end() ? nullptr : (*setting)->Value.template As<Configuration>();
}

// Makes one tile per letter in the same order, so repeated letters give repeated tiles. Only Flags
// is filled in, taken from the locale's tile for the letter.
static std::vector<Ref<TransferTile>> RackTiles(GameLocale locale, std::span<const Text> letters) {
    std::vector<Ref<TransferTile>> tiles;
    for (auto& letter : letters) {
        const auto flags = Tile::CreateFromLocaleLetter({locale, letter})->Flags();
        tiles.emplace_back(Make<TransferTile>())->Flags = flags;
    }
    return tiles;
}

static void AddRackLeave(const EducationMoveContext& context, WarningList& warnings) {
    const EducationRack& leave = context.Leave;
    auto addWarning = [&](const Text& key, int relevancy, int order,
                          std::span<const Text> letters) -> Warning& {
        Warning& warning = AddWarning(warnings, key, relevancy, order, EducationTileHighlightType::None);
        warning.HighlightRackTiles = RackTiles(context.Locale, letters);
        return warning;
    };

    static constexpr int DefaultMaxSameTiles = 2;
    auto sameTileSetting = FindSetting<TooManySameTileRackLeaveEvaluationConfiguration>(
        context, "too-many-of-same-tile-in-rack-leave");
    const int maxSameTiles = sameTileSetting ? sameTileSetting->MaxAllowed : DefaultMaxSameTiles;
    for (auto& [amount, letter] : leave.FindTilesWithCountBeyondMaxAmount(maxSameTiles)) {
        // Upper case follows the game's language, because case rules differ: Turkish turns i into
        // a dotted capital, English does not.
        const Text capitalLetter = Culture::Of(ToIsoString(context.Locale)).ToUpper(letter);
        // For an amount of 3 and the letter e, three e tiles are highlighted and the parameters
        // become E and 3. The key is the same for every letter, so the parameters tell such
        // warnings apart.
        addWarning("too-many-of-same-tile-in-rack-leave", /*relevancy=*/0, /*order=*/-3,
            std::vector<Text>(size_t(amount), letter))
            .Parameters = {{"<tile>", capitalLetter}, {"<tile_amount>", Concat(amount)}};
    }

    // The leave has to be longer than the setting: with MinimumRackLength 3, four letters qualify
    // and three do not. Without a setting any length qualifies.
    auto isLongEnough = [&](auto setting) {
        return !setting || setting->MinimumRackLength < int(leave.Letters().size());
    };
    if (leave.IsAllVowels() &&
        isLongEnough(
            FindSetting<NoConsonantsLeaveEvaluationConfiguration>(context, "no-consonants-in-rack-leave"))) {
        addWarning("no-consonants-in-rack-leave", /*relevancy=*/9, /*order=*/-5, leave.Letters());
    }
    if (leave.IsAllConsonants() &&
        isLongEnough(FindSetting<NoVowelsLeaveEvaluationConfiguration>(context, "no-vowels-in-rack-leave"))) {
        addWarning("no-vowels-in-rack-leave", /*relevancy=*/9, /*order=*/-4, leave.Letters());
    }

    auto partnerSetting =
        FindSetting<ComplementaryTileRackLeaveEvaluationConfiguration>(context, "tile-without-complementary");
    // There is no default list of partners. The return leaves the whole function, so checks that
    // don't depend on this setting belong above it.
    if (!partnerSetting) return;
    for (auto& letter : leave.Letters()) {
        auto entry =
            std::ranges::find(partnerSetting->Complements, letter, [](auto& entry) { return entry->Tile; });
        // One partner in the leave is enough to stay silent. With an entry for Q whose only
        // partner is U, the leave Q, U, T passes, while Q, T gets the entry's own key and order.
        if (entry == partnerSetting->Complements.end() || leave.ContainsAny((*entry)->Complementaries)) {
            continue;
        }
        addWarning((*entry)->Key, /*relevancy=*/10, (*entry)->FeedbackOrder, std::span(&letter, 1));
    }
}

// ---- Precious tiles ----

static void AddSuggestedMoves(const EducationMoveContext& context, WarningList& warnings) {
    auto advice =
        FindSetting<SuggestedMovesAsWarningsAssessorConfiguration>(context, "suggested-moves-as-warnings");
    if (!advice) return;
    auto& suggestions = context.Education->MoveAssessor->SuggestedMoves;
    for (auto& entry : advice->SuggestedMoveConfiguration) {
        auto suggestedMove =
            std::ranges::find(suggestions, entry->Key, [](auto& suggestion) { return suggestion->Key; });
        // A suggestion that ties with the played move still counts: against a move of 24 points,
        // one of 24 goes on and one of 23 is skipped.
        if (suggestedMove == suggestions.end() || (*suggestedMove)->Move->Score < context.Move->Score) {
            continue;
        }
        if (context.Leave.ContainsAny(entry->WhenLeaveDoesNotContain)) return;
        Warning& warning = AddWarning(warnings, entry->Key, entry->Relevancy, entry->FeedbackOrder,
            EducationTileHighlightType::Suggested);
        warning.HighlightBoardIndexes = (*suggestedMove)->HighlightBoardIndexes;
        warning.HighlightRackTiles = (*suggestedMove)->HighlightRackTiles;
    }
}

WarningList FindWarnings(const EducationMoveContext& context) {
    auto& assessor = *context.Education->MoveAssessor;
    // WarningsEnabled is a set of bits, so several kinds can be on together.
    auto isEnabled = [&](EducationPostAssessmentWarnings kind) {
        return (int(assessor.WarningsEnabled) & int(kind)) != 0;
    };
    WarningList warnings;
    // This one switch covers the board dangers as well as the rack.
    if (isEnabled(EducationPostAssessmentWarnings::RackLeave)) {
        AddBoardDangers(context, warnings);
        AddRackLeave(context, warnings);
        // Must run after AddBoardDangers, which compares squares to drop repeats, and before
        // AddSuggestedMoves, whose highlights are kept whatever these two settings say.
        for (auto& warning : warnings) {
            if (!assessor.HighlightSuggestionsInBoard) warning->HighlightBoardIndexes.clear();
            if (!assessor.HighlightTilesInRack) warning->HighlightRackTiles.clear();
        }
    }
    if (isEnabled(EducationPostAssessmentWarnings::SuggestedMoveAsWarning)) {
        AddSuggestedMoves(context, warnings);
    }
    // Lowest relevancy comes first: an exposed vowel (0), then a leave of vowels only (9), then a
    // hook (10). Stability keeps equal values in the order they were added, board before rack
    // before suggestions.
    std::ranges::stable_sort(warnings, {}, &Warning::Relevancy);
    return warnings;
}

}
