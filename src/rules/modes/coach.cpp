#include "rules/modes/coach.h"

#include "platform/foundation/api/records/game_lists.h"
#include "rules/board/character_mappings.h"
#include "rules/modes/api/records/coaching_settings.h"
#include "rules/modes/coaching.h"
#include "rules/play/api/records/game_state.h"
#include "rules/word_filter/all_language_bad_word_filter.h"
#include "rules/words/bots/bot_move_helper.h"
#include "rules/words/bots/laid_tiles.h"
#include "rules/words/move_filters.h"
#include "rules/words/rack_use.h"

namespace Lexaro {

RECORD(CoachTexts, Language = 1, Praise = 2, Missed = 3, MissedBySwap = 4, MissedByPass = 5, Warnings = 6);

// Letters worth keeping when a move without them scores just as much, with the key of that advice.
static constexpr std::pair<const char*, const char*> SparedLetters[] = {
    {" ", "spare-the-blank"}, {"s", "spare-the-s"}};

// ---- The game ----

// Adds a warning to the assessor and returns the warning's configuration.
template <class Configuration>
static Configuration& AddWarningSetting(EducationMoveAssessor& assessor, const char* key) {
    auto setting = assessor.WarningsSettings.emplace_back(Make<EducationMoveWarningsSetting>());
    auto value = Make<Configuration>();
    setting->Key = key;
    setting->Value = value;
    return *value;
}

static Ref<EducationMoveAssessor> MakeAssessor(int tolerance) {
    auto assessor = Make<EducationMoveAssessor>();
    assessor->PlayerMoveEquityThreshold = tolerance;
    assessor->EquityDeriveFromRackLeaveRatio = 0.3f;
    assessor->WarningsEnabled = EducationPostAssessmentWarnings::All;
    assessor->LeaveWarningsEnabled = EducationLeaveAssessmentWarnings::All;
    assessor->HighlightTilesInRack = true;
    assessor->HighlightSuggestionsInBoard = true;
    auto& onlyVowels =
        AddWarningSetting<NoConsonantsLeaveEvaluationConfiguration>(*assessor, "no-consonants-in-rack-leave");
    onlyVowels.MinimumRackLength = 2;
    auto& onlyConsonants =
        AddWarningSetting<NoVowelsLeaveEvaluationConfiguration>(*assessor, "no-vowels-in-rack-leave");
    onlyConsonants.MinimumRackLength = 2;

    auto& partners = AddWarningSetting<ComplementaryTileRackLeaveEvaluationConfiguration>(
        *assessor, "tile-without-complementary")
                         .Complements;
    auto& q = *partners.emplace_back(Make<ComplementaryTileWarning>());
    q.Key = "q-without-u";
    q.Tile = "q";
    q.Complementaries = {"u", " "};
    q.FeedbackOrder = -2;

    auto& advice = AddWarningSetting<SuggestedMovesAsWarningsAssessorConfiguration>(
        *assessor, "suggested-moves-as-warnings")
                       .SuggestedMoveConfiguration;
    for (auto [letter, key] : SparedLetters) {
        auto& entry = *advice.emplace_back(Make<SuggestedMovesAsWarningsConfiguration>());
        entry.Key = key;
        entry.WhenLeaveDoesNotContain = {letter};
        entry.FeedbackOrder = 5;
        entry.Relevancy = 5;
    }
    return assessor;
}

void AddCoach(GameDetailDto& game, const CoachTexts& texts, int tolerance) {
    auto education = Make<EducationDataParcel>();
    education->TeacherUserId = game.Players.at(1)->UserId;
    education->ShouldUseCommonDictionary = true;
    education->MoveAssessor = MakeAssessor(tolerance);
    education->MessagesLanguage = texts.Language;
    education->PraiseMessagesForAssessmentKeys = texts.Praise;
    education->MistakeMessagesForTileSwap = texts.MissedBySwap;
    education->MistakeMessagesForTurPass = texts.MissedByPass;
    education->MessagesForWarningKeys = texts.Warnings;
    game.Data.push_back(education);
    game.Config->Modules.push_back("EducationGameModule");
}

// ---- A turn ----

// How many points the player gains on the opponent by laying the last tile of the match: the player gets the
// points of the opponent's tiles, and the opponent loses them. This is 0 while the bag still has tiles.
static int GainByFinishing(const ClassicLexaroDataParcel& classic, GameLocale locale) {
    if (classic.TileBag->TilesLeft() > 0) return 0;
    int points = 0;
    for (auto& letter : classic.Players.at(1).As<LexaroPlayerStateDataParcel>()->Rack) {
        points += CharacterMappings::GetScoreForLetter(locale, letter);
    }
    return 2 * points;
}

static Ref<CalculatedRackLeaves> CalculateLeaves(
    const ClassicLexaroDataParcel& classic, GameLocale locale, const std::vector<Text>& rack) {
    static constexpr int MinValue = -255;  // the lowest that CalculatedRackLeaves can store
    const int tilesInBag = classic.TileBag->TilesLeft();
    const int gainByFinishing = GainByFinishing(classic, locale);
    std::vector<std::pair<std::vector<Text>, int>> values;
    for (auto& leave : CalculatedRackLeaves::GetAllPossibleLeaves(rack)) {
        // A move that leaves tiles doesn't finish the match.
        const int value = LeaveValue(locale, leave, tilesInBag) - gainByFinishing;
        values.emplace_back(leave, std::max(value, MinValue));
    }
    auto leaves = Make<CalculatedRackLeaves>();
    leaves->AddLeaves(rack, values);
    return leaves;
}

namespace {

// The valid moves on a board, without offensive words.
struct DecentMoves {
    AllValidMovesFilter ValidMoves;  // sorted by score, the highest first
    // For each precious letter on the rack: the key of the advice to keep it, and the best move that does.
    std::deque<std::pair<const char*, MaxValidMoveWithoutUndesiredTileFilter>> SparingMoves;

    DecentMoves(const ClassicLexaroDataParcel& classic, GameLocale locale, const std::vector<Text>& letters,
        Rack rack, bool withCommonWords)
        : ValidMoves(*classic.BoardLayout) {
        struct : CompositeDawgScannerMoveFilter {
            void Add(const FoundMove& move) override {
                if (IsOffensiveWord(move.dawg.Locale(), move.Word())) return;
                CompositeDawgScannerMoveFilter::Add(move);
            }
        } decentFilter;
        decentFilter.AddFilter(ValidMoves);
        // When the bag is empty, the player should get rid of all tiles.
        const bool isKeepingUseful = classic.TileBag->TilesLeft() > 0;
        for (auto [letter, key] : SparedLetters) {
            const auto id = CharacterMappings::LetterId(locale, letter);
            const bool isOnRack = std::ranges::count(letters, Text(letter)) > 0;
            if (!isKeepingUseful || !id || !IsPrecious(locale, letter) || !isOnRack) continue;
            // Letter ids begin with 0 for the blank. Word graphs number only the other letters from 0.
            const int tile = *id == 0 ? int(Dawg::Blank) : *id - 1;
            SparingMoves.emplace_back(std::piecewise_construct, std::tuple(key),
                std::tuple(std::cref(*classic.BoardLayout), std::cref(*classic.BoardState), locale, tile));
            decentFilter.AddFilter(SparingMoves.back().second);
        }
        ScanOptions options = ActualScores;
        options.AvoidsOffensiveCrossings = true;
        auto searchMoves = [&](DawgType type) {
            DawgBoardScanner(DawgFile{locale, type})
                .Scan(*classic.BoardLayout, *classic.BoardState, rack, decentFilter, options);
        };
        if (withCommonWords) searchMoves(DawgType::Common);
        // The last tiles of a game may form only rare words.
        if (ValidMoves.Moves.empty()) searchMoves(DawgType::Full);
        SortByScore(ValidMoves.Moves);
    }
};

}

void SuggestMoves(GameDetailDto& game, const CoachTexts& texts) {
    auto classic = GetParcelOrFail<ClassicLexaroDataParcel>(game.Data);
    auto education = GetParcelOrFail<EducationDataParcel>(game.Data);
    auto& assessor = *education->MoveAssessor;
    const GameLocale locale = *game.GameLocale();
    const BoardLayout& layout = *classic->BoardLayout;
    const auto& letters = classic->Players.at(0).As<LexaroPlayerStateDataParcel>()->Rack;
    const auto rack = BotMoveHelper::CreateRack(locale, letters);
    education->RackLeaves = CalculateLeaves(*classic, locale, letters);
    education->Status = EducationDataStatus::Ready;
    assessor.SuggestedMoves.clear();

    const DecentMoves moves(*classic, locale, letters, rack, education->ShouldUseCommonDictionary);

    struct Candidate {
        const Move* move;
        int equity;
    };
    std::vector<Candidate> candidates;  // sorted by score, the highest first
    for (auto& move : moves.ValidMoves.Moves) {
        auto leave = letters;
        for (auto& laid : FindLaidTiles(rack, move, layout, *classic->BoardState, locale)) {
            leave[size_t(laid.slot)] = nullptr;
        }
        std::erase(leave, Text());
        candidates.push_back({&move, int(move.score) + education->RackLeaves->GetLeaveValue(leave)});
    }
    if (candidates.empty()) return;

    const EducationMoveContextBuilder contexts(classic, education, DictionaryManager::ForLocale(locale));
    auto addSuggestion = [&](const Move& move, const Text& key = nullptr) {
        auto tiles = BotMoveHelper::ToTransferTiles(
            MoveToPlayedTiles(rack, move, layout, *classic->BoardState, locale));
        auto context = contexts.TryCreateContext(tiles, classic->BoardState, letters, nullptr, &move);
        // The list of common words may have words that the full list lacks.
        if (!context) return;
        auto& suggestion = *assessor.SuggestedMoves.emplace_back(Make<EducationSuggestedMove>());
        suggestion.Move = context->Move;
        const bool finishesMatch = classic->TileBag->TilesLeft() == 0 && context->Leave.Letters().empty();
        if (!key.Empty()) {
            suggestion.Key = key;
        } else if (finishesMatch) {
            suggestion.Key = "finish";
        } else {
            suggestion.Key = PraiseKey(*context->Move, assessor.EquityDeriveFromRackLeaveRatio);
        }
        suggestion.Message = texts.Missed.Get(suggestion.Key);
        suggestion.Relevancy = context->Move->Equity;
        suggestion.TileHighlightType = EducationTileHighlightType::Suggested;
        suggestion.HighlightRackTiles = tiles;
        for (auto& tile : tiles) suggestion.HighlightBoardIndexes.push_back(*tile->BoardIndex);
    };
    const Candidate bestCandidate = *std::ranges::max_element(candidates, {}, &Candidate::equity);
    // A bingo leaves no tiles. When the bag is empty, the tiles left only cost points.
    const bool hasUsefulLeave = !bestCandidate.move->isBingo && classic->TileBag->TilesLeft() > 0;
    const bool anotherScoresMore = candidates.front().move->score > bestCandidate.move->score;
    const bool isBestForLeave = hasUsefulLeave && anotherScoresMore;
    addSuggestion(*bestCandidate.move, isBestForLeave ? "generic-good-rack-leave" : nullptr);
    for (auto& [key, filter] : moves.SparingMoves) {
        if (filter.Move) addSuggestion(*filter.Move, key);
    }
    // The quick word boost offers a move of medium strength that the coach would still praise. The best move
    // always stays among the candidates.
    std::erase_if(candidates, [&](auto& candidate) {
        return bestCandidate.equity - candidate.equity >= std::max(assessor.PlayerMoveEquityThreshold, 1);
    });
    addSuggestion(*candidates[candidates.size() / 2].move);
}

}
