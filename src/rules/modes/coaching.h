// How a coach judges a move of the player. The coach compares the move with the best suggestion of the turn
// and praises the player if the move comes close to it. If not, the coach shows the better move and, if the
// player laid a word, warns of what is dangerous or wasteful about it.
//
// The "leave" of a move is the tiles that stay on the rack. The "equity" is the score plus the leave's value.
#pragma once
#include "rules/modes/api/records/coaching.h"
#include "rules/modes/api/records/coaching_assessment.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/dictionary_manager.h"
#include "rules/words/found_move.h"
#include "rules/words/rack_use.h"

namespace Lexaro {

struct AssessMoveAction;

// A move and what the coach needs to judge it. `Board` is the board before the move, and `Leave` is the tiles
// left on the rack after it.
struct EducationMoveContext {
    Ref<EducationDataParcel> Education;
    Ref<BoardLayout> Layout;
    Ref<BoardState> Board;
    GameLocale Locale{};
    EducationRack Leave;
    Ref<EducationMoveDto> Move;
    WordSquares Squares{};  // of the main word, if the move lays tiles
    std::vector<uint8_t> Letters;  // ids of the main word's letters

    bool IsAttemptedMoveEquityGoodEnough() const;
    void PerformAssessment();  // stores the result in Education->LastAssessment
    void RecordMoveStatistics();
};

// The key of what is best about a move, such as "hook". A move is praised for its leave only if the leave's
// share of the equity is greater than `leaveRatio`.
Text PraiseKey(const EducationMoveDto& move, float leaveRatio);

// Returns the coach's warnings about a move in ascending order of relevancy, without their messages.
std::vector<Ref<EducationMoveAssessmentWarning>> FindWarnings(const EducationMoveContext& context);

// Creates the contexts of moves in one game.
class EducationMoveContextBuilder {
public:
    EducationMoveContextBuilder() = default;
    EducationMoveContextBuilder(Ref<ClassicLexaroDataParcel> classic, Ref<EducationDataParcel> education,
        Ref<DictionaryManager> dictionary)
        : _game(std::move(classic)), _education(std::move(education)), _dictionary(std::move(dictionary)) {}

    // All these functions throw if the player lacks one of the tiles, or if the values of leaves are unknown.

    // Also throws if the tiles form no valid words. Otherwise stores these words in the action.
    EducationMoveContext CreateContext(AssessMoveAction& action) const;
    EducationMoveContext CreatePassTurnContext(std::vector<Text> rack) const;
    EducationMoveContext CreateSwapTilesContext(
        std::vector<Text> rack, std::span<const Ref<TransferTile>> tiles) const;
    // Returns the context of a play whose tiles are not on the board yet, or nothing if they form no valid
    // words. `words` receives all words of the play. `preferred` tells which of them is the main word.
    std::optional<EducationMoveContext> TryCreateContext(std::span<const Ref<TransferTile>> tiles,
        const Ref<BoardState>& board, std::vector<Text> rack, std::vector<Ref<PlayedWord>>* words = nullptr,
        const Move* preferred = nullptr) const;

private:
    EducationMoveContext MakeContext(Ref<EducationMoveDto> move, std::vector<Text> leave) const;

    Ref<ClassicLexaroDataParcel> _game;
    Ref<EducationDataParcel> _education;
    Ref<DictionaryManager> _dictionary;
};

}
