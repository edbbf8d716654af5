// What a coach says about a move of the player, measured against the best suggestion of the turn: praise when it comes
// close, else the move that was missed and, for a play, what is dangerous or wasteful about it.
#pragma once
#include "rules/modes/api/records/coaching.h"
#include "rules/modes/api/records/coaching_assessment.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/dictionary_manager.h"
#include "rules/words/found_move.h"
#include "rules/words/rack_use.h"

namespace Lexaro {

struct AssessMoveAction;

// A move, the board before it, and what the rack keeps after it.
struct EducationMoveContext {
    Ref<EducationDataParcel> Education;
    Ref<BoardLayout> Layout;
    Ref<BoardState> Board;
    GameLocale Locale{};
    EducationRack Leave;
    Ref<EducationMoveDto> Move;
    WordSquares Squares{};  // of the main word of a play
    std::vector<uint8_t> Letters;  // its letter ids

    bool IsAttemptedMoveEquityGoodEnough() const;
    void PerformAssessment() const;  // leaves it in LastAssessment
    void RecordMoveStatistics() const;
};

Text PraiseKey(const EducationMoveDto& move, float leaveRatio);  // what is best about it

// Sorted by relevancy, without messages.
std::vector<Ref<EducationMoveAssessmentWarning>> FindWarnings(const EducationMoveContext& context);

class EducationMoveContextBuilder {
public:
    EducationMoveContextBuilder() = default;
    EducationMoveContextBuilder(Ref<ClassicLexaroDataParcel> classic, Ref<EducationDataParcel> education,
        Ref<DictionaryManager> dictionary)
        : _classic(std::move(classic)),
          _education(std::move(education)),
          _dictionary(std::move(dictionary)) {}

    // These throw for tiles that the player does not have, and where no leave values are known.
    // tells a play its words; throws when it forms none
    EducationMoveContext CreateContext(AssessMoveAction& action) const;
    EducationMoveContext CreatePassTurnContext(std::vector<Text> rack) const;
    EducationMoveContext CreateSwapTilesContext(
        std::vector<Text> rack, std::span<const Ref<TransferTile>> tiles) const;
    // The context of a play on a board where it does not lie yet; none when it forms no valid words. `preferred` says which of these is meant.
    std::optional<EducationMoveContext> TryCreateContext(std::span<const Ref<TransferTile>> tiles,
        const Ref<BoardState>& board, std::vector<Text> rack, std::vector<Ref<PlayedWord>>* words = nullptr,
        const Move* preferred = nullptr) const;

private:
    EducationMoveContext ContextOf(Ref<EducationMoveDto> move, std::vector<Text> leave) const;

    Ref<ClassicLexaroDataParcel> _classic;
    Ref<EducationDataParcel> _education;
    Ref<DictionaryManager> _dictionary;
};

}
