// Finds what the coach warns of: squares that a word opens to the opponent, leftover tiles that will be hard
// to use, and precious tiles that were spent although a move without them scores as much.
#include "base/culture.h"
#include "rules/modes/api/records/coaching_settings.h"
#include "rules/modes/coaching.h"
#include "rules/words/move_risk_evaluator.h"

namespace Lexaro {

using Warning = EducationMoveAssessmentWarning;
using WarningList = std::vector<Ref<Warning>>;

static Warning& Add(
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
    static constexpr int MaximumDistance = 3;
    MoveRiskEvaluator risks(*context.Layout, *context.Board, context.Locale);
    auto add = [&](const char* key, int relevancy, int order, const std::vector<int>& squares) {
        Warning& warning = Add(warnings, key, relevancy, order, EducationTileHighlightType::Dangerous);
        warning.HighlightBoardIndexes = squares;
    };
    if (auto hook = risks.HookOnPremiumSquare(context.Squares).squares; !hook.empty()) {
        switch (GetSquareMultiplier(context.Layout->Squares[hook[0]])) {
            case BoardSquareMultiplier::TL:
                add("move-open-to-dangerous-hook-tl", /*relevancy=*/10, /*order=*/11, hook);
                break;
            case BoardSquareMultiplier::TW:
                add("move-open-to-dangerous-hook-tw", /*relevancy=*/10, /*order=*/12, hook);
                break;
            default: add("move-open-to-dangerous-hook", /*relevancy=*/10, /*order=*/10, hook);
        }
    }
    auto opened = risks.OpensAccessToTripleWordMultiplier(context.Squares, MaximumDistance).squares;
    if (!opened.empty()) {
        add("move-exposes-triple-word-multiplier", /*relevancy=*/10, /*order=*/14, opened);
    }
    auto exposed = risks.VowelExposedToPremiumSquare(context.Squares, context.Letters).squares;
    // If both warnings highlight the same squares on the board, the first one is enough.
    auto highlightsSameSquares = [&](auto& warning) {
        return warning->HasKeyAndBoardIndexes("move-exposes-triple-word-multiplier", exposed);
    };
    const bool isRepeated = context.Education->MoveAssessor->HighlightSuggestionsInBoard &&
        std::ranges::any_of(warnings, highlightsSameSquares);
    if (!exposed.empty() && !isRepeated) {
        add("move-exposes-vowel-to-premium", /*relevancy=*/0, /*order=*/13, exposed);
    }
}

// ---- The rack ----

template <class Configuration>
static Ref<Configuration> SettingOf(const EducationMoveContext& context, const char* key) {
    auto& settings = context.Education->MoveAssessor->WarningsSettings;
    auto setting = std::ranges::find(settings, Text(key), [](auto& setting) { return setting->Key; });
    return setting == settings.end() ? nullptr : (*setting)->Value.template As<Configuration>();
}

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
    auto add = [&](const Text& key, int relevancy, int order, std::span<const Text> letters) -> Warning& {
        Warning& warning = Add(warnings, key, relevancy, order, EducationTileHighlightType::None);
        warning.HighlightRackTiles = RackTiles(context.Locale, letters);
        return warning;
    };

    static constexpr int DefaultMaxSameTiles = 2;
    auto same = SettingOf<TooManySameTileRackLeaveEvaluationConfiguration>(
        context, "too-many-of-same-tile-in-rack-leave");
    const int maxSameTiles = same ? same->MaxAllowed : DefaultMaxSameTiles;
    for (auto& [amount, letter] : leave.FindTilesWithCountBeyondMaxAmount(maxSameTiles)) {
        const Text onTile = Culture::Of(ToIsoString(context.Locale)).ToUpper(letter);
        add("too-many-of-same-tile-in-rack-leave", /*relevancy=*/0, /*order=*/-3,
            std::vector<Text>(size_t(amount), letter))
            .Parameters = {{"<tile>", onTile}, {"<tile_amount>", Concat(amount)}};
    }

    auto isLongEnough = [&](auto setting) {
        return !setting || setting->MinimumRackLength < int(leave.Letters().size());
    };
    if (leave.IsAllVowels() &&
        isLongEnough(
            SettingOf<NoConsonantsLeaveEvaluationConfiguration>(context, "no-consonants-in-rack-leave"))) {
        add("no-consonants-in-rack-leave", /*relevancy=*/9, /*order=*/-5, leave.Letters());
    }
    if (leave.IsAllConsonants() &&
        isLongEnough(SettingOf<NoVowelsLeaveEvaluationConfiguration>(context, "no-vowels-in-rack-leave"))) {
        add("no-vowels-in-rack-leave", /*relevancy=*/9, /*order=*/-4, leave.Letters());
    }

    auto partners =
        SettingOf<ComplementaryTileRackLeaveEvaluationConfiguration>(context, "tile-without-complementary");
    if (!partners) return;
    for (auto& letter : leave.Letters()) {
        auto entry =
            std::ranges::find(partners->Complements, letter, [](auto& entry) { return entry->Tile; });
        if (entry == partners->Complements.end() || leave.ContainsAny((*entry)->Complementaries)) continue;
        add((*entry)->Key, /*relevancy=*/10, (*entry)->FeedbackOrder, std::span(&letter, 1));
    }
}

// ---- Precious tiles ----

static void AddSuggestedMoves(const EducationMoveContext& context, WarningList& warnings) {
    auto advice =
        SettingOf<SuggestedMovesAsWarningsAssessorConfiguration>(context, "suggested-moves-as-warnings");
    if (!advice) return;
    auto& suggestions = context.Education->MoveAssessor->SuggestedMoves;
    for (auto& entry : advice->SuggestedMoveConfiguration) {
        auto found =
            std::ranges::find(suggestions, entry->Key, [](auto& suggestion) { return suggestion->Key; });
        if (found == suggestions.end() || (*found)->Move->Score < context.Move->Score) continue;
        if (context.Leave.ContainsAny(entry->WhenLeaveDoesNotContain)) return;
        Warning& warning = Add(warnings, entry->Key, entry->Relevancy, entry->FeedbackOrder,
            EducationTileHighlightType::Suggested);
        warning.HighlightBoardIndexes = (*found)->HighlightBoardIndexes;
        warning.HighlightRackTiles = (*found)->HighlightRackTiles;
    }
}

WarningList FindWarnings(const EducationMoveContext& context) {
    auto& assessor = *context.Education->MoveAssessor;
    auto isEnabled = [&](EducationPostAssessmentWarnings kind) {
        return (int(assessor.WarningsEnabled) & int(kind)) != 0;
    };
    WarningList warnings;
    if (isEnabled(EducationPostAssessmentWarnings::RackLeave)) {
        AddBoardDangers(context, warnings);
        AddRackLeave(context, warnings);
        for (auto& warning : warnings) {
            if (!assessor.HighlightSuggestionsInBoard) warning->HighlightBoardIndexes.clear();
            if (!assessor.HighlightTilesInRack) warning->HighlightRackTiles.clear();
        }
    }
    if (isEnabled(EducationPostAssessmentWarnings::SuggestedMoveAsWarning)) {
        AddSuggestedMoves(context, warnings);
    }
    std::ranges::stable_sort(warnings, {}, &Warning::Relevancy);
    return warnings;
}

}
