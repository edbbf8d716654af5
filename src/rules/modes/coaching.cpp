/*
 * Turns a move into a context and the context into the coach's verdict. Every context passes
 * through MakeContext, which prices the leave; a play first goes through TryCreateContext, which
 * checks the placement, picks the main word and adds up the score. PerformAssessment and
 * RecordMoveStatistics then measure the context against the best suggestion in the shared
 * Education parcel. They must run while the suggestions of the turn are still there, since a move
 * with nothing to compare against counts as praised.
 */
#include "rules/modes/coaching.h"

#include "base/strings.h"
#include "rules/play/api/records/coaching_actions.h"
#include "rules/play/api/records/game_state.h"
#include "rules/play/rack_tiles.h"
#include "rules/play/tile_placement.h"
#include "rules/words/move_classifier.h"

namespace Lexaro {

static bool HasFeature(EducationMoveFeatures features, EducationMoveFeatures feature) {
    return (int(features) & int(feature)) != 0;
}

// ---- The move ----

static std::vector<Text> LeaveAfter(
    GameLocale locale, std::vector<Text> rack, std::span<const Ref<TransferTile>> tiles) {
    // GetTileUsageForMove throws if the rack lacks one of the tiles. From the rack c a t e e e s,
    // laying "cat" leaves e e e s.
    std::vector<Text> leave;
    for (auto& tile : GetTileUsageForMove(locale, std::move(rack), tiles).Leave) {
        leave.push_back(tile->Content.Letter);
    }
    return leave;
}

EducationMoveContext EducationMoveContextBuilder::MakeContext(
    Ref<EducationMoveDto> move, std::vector<Text> leave) const {
    // The score must be set before this call, since the equity is fixed here. A pass or swap keeps
    // the default score, so its equity comes from the leave alone. The leave is priced before it
    // is moved away below.
    move->Equity = move->Score + _education->RackLeaves->GetLeaveValue(leave);
    const GameLocale locale = _dictionary->Locale();
    return {_education, _game->BoardLayout, _game->BoardState, locale,
        EducationRack(locale, std::move(leave)), std::move(move), {}, {}};
}

EducationMoveContext EducationMoveContextBuilder::CreateContext(AssessMoveAction& action) const {
    auto player = PlayerOf(*_game, action.UserId);
    if (!player) throw InvalidOperation(Concat("Player not found ", action.UserId, "."));
    switch (action.MoveKind) {
        case AssessMoveKind::Pass: return CreatePassTurnContext(player->Rack);
        case AssessMoveKind::Swap: return CreateSwapTilesContext(player->Rack, action.Tiles);
        case AssessMoveKind::Play: break;
        default: throw OutOfRange(Concat("Unexpected AssessMoveKind: '", int(action.MoveKind), "'."));
    }
    if (action.Tiles.empty()) throw InvalidOperation("Attempt to assess a move without tiles.");
    auto context = TryCreateContext(action.Tiles, _game->BoardState, player->Rack, &action.WordsPlayed);
    if (!context) throw InvalidOperation("Unable to find a valid move for given tiles.");
    return *context;
}

EducationMoveContext EducationMoveContextBuilder::CreatePassTurnContext(std::vector<Text> rack) const {
    auto move = Make<EducationMoveDto>();
    move->Word = "";
    move->MoveKind = AssessMoveKind::Pass;
    return MakeContext(move, std::move(rack));
}

EducationMoveContext EducationMoveContextBuilder::CreateSwapTilesContext(
    std::vector<Text> rack, std::span<const Ref<TransferTile>> tiles) const {
    auto move = Make<EducationMoveDto>();
    move->Word = "";
    move->MoveKind = AssessMoveKind::Swap;
    // The tiles drawn in return are not known yet, so a swap is judged only by the tiles kept.
    return MakeContext(move, LeaveAfter(_dictionary->Locale(), std::move(rack), tiles));
}

std::optional<EducationMoveContext> EducationMoveContextBuilder::TryCreateContext(
    std::span<const Ref<TransferTile>> tiles, const Ref<BoardState>& board, std::vector<Text> rack,
    std::vector<Ref<PlayedWord>>* words, const Move* preferred) const {
    const BoardLayout& layout = *_game->BoardLayout;
    auto playedTiles = ToTiles(tiles, *_dictionary);
    _dictionary->SetupTiles(board->Tiles());
    auto placement = PlaceTiles(layout, *board, playedTiles, _dictionary.Get(), false);
    // The check for an empty list also protects max_element below, whose result could not be
    // dereferenced without words.
    if (placement.State != BoardSubmitState::OK || placement.ValidWords.empty()) return std::nullopt;

    // Relies on `board` still showing the position before the move: a tile of the word is new if
    // its square is empty there.
    auto countNewTiles = [&](const TilePlacedEventArgs& word) {
        return std::ranges::count_if(
            word.ActivatedTiles, [&](auto& tile) { return !board->HasTileOnIndex(tile->BoardIndex); });
    };
    auto squaresOf = [&](const TilePlacedEventArgs& word) {
        const int column = layout.GetColumn(word.StartIndex);
        return WordSquares{column, layout.GetRow(word.StartIndex), int(word.ActivatedTiles.size()),
            column == layout.GetColumn(word.EndIndex)};
    };
    // The length is not compared, because two words of one play can't start on the same square in
    // the same direction. Without `preferred` no word matches.
    auto isPreferred = [&](auto& word) {
        const WordSquares wordSquares = squaresOf(word);
        return preferred && wordSquares.x == preferred->x && wordSquares.y == preferred->y &&
            wordSquares.isVertical == preferred->isVertical;
    };
    // The main word is the preferred one, or else the word with the most new tiles, then the longest.
    auto& mainWord = *std::ranges::max_element(placement.ValidWords, {}, [&](auto& word) {
        // Tuples compare from left to right, so a preferred word wins whatever its counts. If "ax"
        // also forms "ox" with an O on the board, it has 2 new tiles against 1, so "ax" is the
        // main word.
        return std::tuple(isPreferred(word), countNewTiles(word), word.ActivatedTiles.size());
    });

    auto move = Make<EducationMoveDto>();
    int features = 0;
    for (auto& word : placement.ValidWords) {
        const MoveClassifier classifier(layout, *board);
        // The flags of all words are merged, so what a side word achieves counts for the move too.
        // The second argument is true only if this one word takes in RACK_TILE_MAX new tiles.
        features |= int(
            classifier.GetMoveFeatures(squaresOf(word), countNewTiles(word) == BoardLayout::RACK_TILE_MAX));
        move->Score += word.WordScore;
    }
    for (auto& tile : playedTiles) {
        move->TotalTileScore += tile->Score;
        move->Tiles.push_back(TransferTile::FromTile(*tile));
    }
    const WordSquares mainSquares = squaresOf(mainWord);
    move->Features = EducationMoveFeatures(features);
    move->Word = mainWord.Word;
    move->X = mainSquares.x;
    move->Y = mainSquares.y;
    move->IsVertical = mainSquares.isVertical;

    // The score is complete by now, as MakeContext needs it. A tile missing from the rack throws
    // only here, so invalid words are reported first.
    auto context = MakeContext(move, LeaveAfter(_dictionary->Locale(), std::move(rack), tiles));
    context.Board = board;
    context.Squares = mainSquares;
    for (auto& tile : mainWord.ActivatedTiles) context.Letters.push_back(tile->GetCharacterCode());
    // Done last, so that a play without valid words, or with a tile that the rack lacks, leaves
    // the caller's list untouched.
    if (words) {
        words->clear();
        for (auto& word : placement.ValidWords) words->push_back(word.GetPlayedWord(layout));
    }
    return context;
}

// ---- The verdict ----

Text PraiseKey(const EducationMoveDto& move, float leaveRatio) {
    using enum EducationMoveFeatures;
    // The order of the checks is the ranking: a move that is both Bingo and Hook is praised as
    // "common-bingo".
    if (move.MoveKind == AssessMoveKind::Pass) return "turn-pass";
    if (move.MoveKind == AssessMoveKind::Swap) return "swap-tiles";
    if (HasFeature(move.Features, Bingo)) return "common-bingo";
    if (HasFeature(move.Features, Parallel)) {
        return HasFeature(move.Features, Hook) ? "parallel-hook" : "parallel";
    }
    if (HasFeature(move.Features, Hook)) return "hook";
    if (HasFeature(move.Features, Premium)) return "scoring-spot";
    // For a score of 20 and an equity of 30 the share is 10 / 30 = 0.33, which passes a ratio of
    // 0.3; an equity of 25 gives 0.2 and doesn't. The first condition keeps out leaves that are
    // worth nothing or less.
    const bool isForLeave =
        move.Equity > move.Score && double(move.Equity - move.Score) / move.Equity > leaveRatio;
    return isForLeave ? "generic-good-rack-leave" : "common-word";
}

static void FillPlaceholder(Text& message, std::string_view placeholder, std::string_view value) {
    message = Replace(message, placeholder, value);
}

// The closing bracket is part of the placeholder, so "<move_score>" doesn't match the beginning of
// the longer one.
static void FillScores(Text& message, const EducationMoveDto& move) {
    FillPlaceholder(message, "<move_score>", Concat(move.Score));
    FillPlaceholder(message, "<move_score_difference_with_just_word_score>",
        Concat(std::abs(move.TotalTileScore - move.Score)));
}

static Ref<EducationSuggestedMove> MakePraise(const EducationMoveContext& context) {
    auto praise = Make<EducationSuggestedMove>();
    praise->Key = PraiseKey(*context.Move, context.Education->MoveAssessor->EquityDeriveFromRackLeaveRatio);
    praise->Move = context.Move;
    praise->Message = context.Education->PraiseMessagesForAssessmentKeys.Get(praise->Key, praise->Key);
    praise->Relevancy = 1000;
    praise->TileHighlightType = EducationTileHighlightType::Suggested;
    FillScores(praise->Message, *context.Move);
    return praise;
}

static Ref<EducationSuggestedMove> MakeMissedMove(
    const EducationMoveContext& context, const EducationSuggestedMove& bestSuggestion) {
    auto& education = *context.Education;
    // Works on a copy, so that the suggestion keeps its placeholders for the next attempt.
    auto missed = Make<EducationSuggestedMove>(bestSuggestion);
    if (missed->Message == nullptr) missed->Message = missed->Key;
    if (context.Move->MoveKind != AssessMoveKind::Play) {
        auto& messages = context.Move->MoveKind == AssessMoveKind::Swap ? education.MistakeMessagesForTileSwap
                                                                        : education.MistakeMessagesForTurPass;
        // Looks for a message under the better move's key, then under "common-word", and otherwise
        // keeps the suggestion's own.
        missed->Message = messages.Get(missed->Key, messages.Get("common-word", missed->Message));
    }
    FillPlaceholder(missed->Message, "<move_score_difference_with_attempted>",
        Concat(std::abs(context.Move->Score - missed->Move->Score)));
    FillScores(missed->Message, *context.Move);
    return missed;
}

static std::vector<Ref<EducationMoveAssessmentWarning>> FindWarningsWithMessages(
    const EducationMoveContext& context) {
    auto& messages = context.Education->MessagesForWarningKeys;
    if (messages.Empty()) return {};
    auto warnings = FindWarnings(context);
    for (auto& warning : warnings) {
        const Text* message = messages.Find(warning->Key);
        warning->Message = message ? *message : warning->Key;
        if (!message) continue;
        FillScores(warning->Message, *context.Move);
        for (auto& [placeholder, value] : warning->Parameters) {
            FillPlaceholder(warning->Message, placeholder, value);
        }
    }
    return warnings;
}

bool EducationMoveContext::IsAttemptedMoveEquityGoodEnough() const {
    auto bestSuggestion = Education->MoveAssessor->BestSuggestedMove();
    // The comparison is strict: with a threshold of 5, a move 4 below the best is praised and one
    // 5 below is not. Without a suggestion, or if it has no move, the player is praised.
    return !bestSuggestion || !bestSuggestion->Move ||
        bestSuggestion->Move->Equity - Move->Equity < Education->MoveAssessor->PlayerMoveEquityThreshold;
}

void EducationMoveContext::PerformAssessment() {
    auto assessment = Make<EducationMoveAssessmentForAction>();
    assessment->AssessedMove = Move;
    assessment->IsPraise = IsAttemptedMoveEquityGoodEnough();
    // If the move isn't praised, a best suggestion with a move must exist, so it can be
    // dereferenced here.
    assessment->Assessment = assessment->IsPraise
        ? MakePraise(*this)
        : MakeMissedMove(*this, *Education->MoveAssessor->BestSuggestedMove());
    // Warnings need the main word's squares and letters, which passes and swaps don't have.
    if (!assessment->IsPraise && Move->MoveKind == AssessMoveKind::Play) {
        assessment->Warnings = FindWarningsWithMessages(*this);
    }
    Education->LastAssessment = assessment;
}

void EducationMoveContext::RecordMoveStatistics() {
    auto& statistics = Education->Statistics;
    if (!statistics) statistics = Make<EducationStatistics>();
    if (!statistics->Current) statistics->Current = Make<EducationStatsTracker>();
    statistics->Current->Register(*Move, IsAttemptedMoveEquityGoodEnough());
}

}
