/*
 * Turns a use of the booster into frames on the board and later checks whether the player found an
 * offered word. The controller writes words into the model, whose change signal makes the view
 * rebuild or recolour its frames. Frames hang on the board's nodes rather than on the view, so the
 * view has to remove them itself. The texts of the high-scoring words are kept apart from the
 * model, for the celebration.
 */
#include "match/hud/boosts/word_spy.h"

#include "engine/parts.h"
#include "engine/template.h"
#include "match/board/view/drop_targets.h"
#include "match/core/board_model.h"
#include "match/core/game_boosts.h"
#include "match/core/turn_data.h"
#include "rules/play/api/records/boost_parcels.h"

namespace Lexaro {

void WordSpyModel::UpdateData(WordMoveList highScoring, WordMoveList regular) {
    HighScoringWordMoves = std::move(highScoring);
    WordMoves = std::move(regular);
    RaiseChange();
}

void WordSpyModel::UpdateData(const std::vector<int>& boardIndexes) {
    auto word = Make<WordMove>();
    word->BoardIndexes.assign(boardIndexes.begin(), boardIndexes.end());
    // AddFrame reads the start and the direction from the first two squares, so they must be in
    // ascending order: 48, 18, 33 becomes 18, 33, 48. An empty list clears the frames.
    std::ranges::sort(word->BoardIndexes);
    UpdateData({}, boardIndexes.empty() ? WordMoveList() : WordMoveList{word});
}

void WordSpyModel::SetHighlightState(bool isHighlighted) {
    IsHighlighted = isHighlighted;
    RaiseChange();
}

// ---- Using it ----

WordSpyController::WordSpyController(BoardModel& board) : _board(&board) {
    _connections += board.Boosts.OnReset.Connect([this] { Model->UpdateData({}, {}); });
    // Dirty tiles only dim the frames. The words stay in the model, so the highlight returns when
    // the tiles are taken back.
    _connections +=
        board.Tiles.DirtyTiles.AddListener([this](bool isDirty) { Model->SetHighlightState(!isDirty); });
}

void WordSpyController::UseWordSpy(LexaroBoostModel& boost) {
    auto words = _board->Boosts.PreparedParcel<WordSpyDataParcel>();
    // Hiding comes first, so that a press while frames are showing doesn't count as a use. In the
    // last branch, the words are checked before UseOnce for a similar reason: nothing is used up
    // if no words are prepared.
    if (Model->IsShowing()) {
        Model->UpdateData({}, {});
    } else if (boost.BoostType == BoostType::EducationWordSpyBoost) {
        if (auto use = _board->Boosts.UseOnce(boost)) {
            Model->UpdateData(use->CalculateTileIndicies(WordRequestType::ALL));
        }
    } else if (words && _board->Boosts.UseOnce(boost)) {
        Model->UpdateData(words->HighScoringWordMoves, words->WordMoves);
        // Only a new use of this kind replaces the list. Hiding the frames leaves it alone, so a
        // word found afterwards still counts.
        _celebrationHighScoreWords.clear();
        for (auto& word : words->HighScoringWordMoves) _celebrationHighScoreWords.push_back(word->Word);
    }
    // Read from the model after all branches, so the button is also right when a use was refused.
    boost.ToggleStatus = Model->IsShowing();
    Service<ILexaroGameService>()->Boosts().Refresh();
}

CELEBRATION_STATES WordSpyController::GetCelebrationState(const LexaroTurnData& turn) {
    auto offeredWords = std::exchange(_celebrationHighScoreWords, {});
    // Compares texts, not squares: the same word laid elsewhere on the board counts too.
    bool isFound = std::ranges::any_of(
        turn.Words, [&](auto& word) { return std::ranges::count(offeredWords, word->Word) > 0; });
    return isFound ? CELEBRATION_STATES::BEST_MOVE_FOUND_BOOSTER : CELEBRATION_STATES::NONE;
}

// ---- On the screen ----

void WordSpyVM::Describe(PartFields& f) {
    PART_FIELDS(f, WordSpyVM, _frame);
}

void WordSpyVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    auto words = Model()->WordMoves;
    words.insert(words.end(), Model()->HighScoringWordMoves.begin(), Model()->HighScoringWordMoves.end());
    // A change of highlight also leads here, and it needs no new frames. The loop below runs
    // either way, since new frames need their highlight as well.
    if (words != _framedWords) {
        RemoveFrames();
        for (auto& word : Model()->WordMoves) AddFrame(*word, WordSpyWordType::REGULAR);
        for (auto& word : Model()->HighScoringWordMoves) AddFrame(*word, WordSpyWordType::HIGH_SCORE);
        _framedWords = words;
    }
    for (auto& frame : _frames) {
        if (frame) frame->IsHighlighted.Set(Model()->IsHighlighted);
    }
}

void WordSpyVM::OnModelUnBind() {
    ViewModel::OnModelUnBind();
    RemoveFrames();
}

void WordSpyVM::AddFrame(const WordMove& word, WordSpyWordType type) {
    auto& squares = word.BoardIndexes;
    auto* first = squares.empty() ? nullptr : TileDropManager::GetDropTarget(TileLayer::BOARD, squares[0]);
    if (!first) return;
    // Neighbours in a row differ by 1, so any other step means a column. A single square counts as
    // horizontal, with a reach of 0.
    const bool isVertical = squares.size() > 1 && squares[1] != squares[0] + 1;
    // From the middle of the first square to the middle of the last one.
    const Vec2 frameReach =
        (isVertical ? Vec2{0, -1} : Vec2{1, 0}) * (TileDropTarget::Size * float(squares.size() - 1));

    Node& frame = _frame->Instantiate(&first->NodeAbove());
    // Down is negative, so subtracting y makes the frame taller. For three squares in a column of
    // size S, the reach is (0, -2S), the frame is S by 3S, and its centre lies S below the first
    // square.
    frame.Rect()->sizeDelta = Vec2{TileDropTarget::Size + frameReach.x, TileDropTarget::Size - frameReach.y};
    frame.Rect()->anchoredPosition = frameReach / 2;
    auto& selection = _frames.emplace_back(frame.Get<WordSpySelectionVM>());
    selection->Type.Set(type);
}

void WordSpyVM::RemoveFrames() {
    for (auto& frame : std::exchange(_frames, {})) {
        // A frame may already have gone together with its board node.
        if (frame) frame->node->Destroy();
    }
    // Otherwise, the same words would count as framed already when a model is bound again, and
    // nothing would appear.
    _framedWords.clear();
}

void WordSpySelectionVM::Fields(ObservableBinder& binder) {
    binder.Field("_type", Type);
    binder.Field("_isHighlighted", IsHighlighted);
}

}
