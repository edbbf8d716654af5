// The word spy booster frames the squares where a word can be played, but doesn't show the word. The
// server chooses the words.
#pragma once
#include "framework/assets/api/asset_config.h"
#include "framework/mvvm/view_model.h"
#include "match/core/api/enums/turns.h"
#include "rules/board/api/records/board.h"

namespace Engine {
class Template;
}

namespace Lexaro {

class BoardModel;
class LexaroBoostModel;
struct LexaroTurnData;

class WordSpyModel : public ModelBase {
public:
    using WordMoveList = std::vector<Ref<WordMove>>;

    WordMoveList HighScoringWordMoves, WordMoves;  // the words whose squares are framed
    bool IsHighlighted = true;  // false while tiles of this turn lie on the board

    bool IsShowing() const { return !HighScoringWordMoves.empty() || !WordMoves.empty(); }
    void UpdateData(WordMoveList highScoring, WordMoveList regular);
    void UpdateData(const std::vector<int>& boardIndexes);  // for the single word that a coach suggests
    void SetHighlightState(bool isHighlighted);
};

class WordSpyController {
public:
    explicit WordSpyController(BoardModel& board);

    const Ref<WordSpyModel> Model = Make<WordSpyModel>();

    void UseWordSpy(LexaroBoostModel& boost);  // the second use hides the frames
    // BEST_MOVE_FOUND_BOOSTER if the turn contains a high-scoring word of the last use. Forgets these words,
    // so only the first turn after a use can be celebrated.
    CELEBRATION_STATES GetCelebrationState(const LexaroTurnData& turn);

private:
    Weak<BoardModel> _board;
    std::vector<Text> _celebrationHighScoreWords;
    Connections _connections;
};

// ---- On the screen ----

enum class WordSpyWordType : int32_t { REGULAR = 0, HIGH_SCORE = 1 };
ENUM_NAMES(WordSpyWordType, REGULAR, HIGH_SCORE)

class WordSpyVM final : public ViewModel<WordSpyModel> {
public:
    static AssetConfig Asset() { return {"WordSpy", "globals/prefabs.ab"}; }
    static void Describe(PartFields& f);

private:
    void OnModelUpdate() override;
    void OnModelUnBind() override;
    void AddFrame(const WordMove& word, WordSpyWordType type);
    void RemoveFrames();

    Ref<Template> _frame;
    WordSpyModel::WordMoveList _framedWords;
    std::vector<Weak<class WordSpySelectionVM>> _frames;  // nodes on the board, so they zoom with it
};

class WordSpySelectionVM final : public ObservableBehaviour {
public:
    Observable<WordSpyWordType> Type;
    Observable<bool> IsHighlighted;

private:
    void Fields(ObservableBinder& binder) override;
};

}
