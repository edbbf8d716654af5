// The coach during a match. If a move could be better, the coach gives advice before it is made; good moves
// are praised.
#pragma once
#include "framework/assets/api/asset_config.h"
#include "framework/mvvm/view_model.h"
#include "match/board/api/move_assessment.h"

namespace Lexaro {

class LexaroBoostModel;

struct EducationBoardMoveAssessmentModel : ModelBase {
    struct Feedback {
        Text Key, Message;
        std::vector<int> HighlightBoardIndexes;
        EducationTileHighlightType HighlightType{};
    };

    ::Lexaro::AssessMoveKind AssessMoveKind{};
    std::vector<Feedback> Feedbacks;
    Action<> Undo, SubmitAnyway;
    Action<const std::vector<int>&, Color> Outline;  // outlines these squares, and no others

    std::vector<Text> Keys() const;
};

// The coach's speech bubble. It has a page for each piece of advice, and buttons to take the move back or to
// make it anyway.
class EducationAssessmentVM final : public ViewModel<EducationBoardMoveAssessmentModel> {
public:
    static AssetConfig Asset() { return {"Lexaro_EducationAssessment", "gamemodes/education.ab"}; }
    static void Describe(PartFields& f);

    Observable<bool> IsVisible;

private:
    void Fields(ObservableBinder& binder) override;
    void OnModelBind() override;
    void ShowPage(int page);
    void NextPage();

    Color _suggestedColor, _dangerousColor;
    int _page = 0;
    Observable<Text> _feedbackMessage, _pageLabel;
    Observable<bool> _hasFeedback, _hasPages;
    Observable<AssessMoveKind> _assessMoveKind;
    Observable<Action<>> _nextPage{[this] { NextPage(); }};
    // Ref keeps the model alive, because the view may get another one while the action runs.
    Observable<Action<>> _undoButton{[this] { Ref(Model())->Undo(); }};
    Observable<Action<>> _submitAnywayButton{[this] { Ref(Model())->SubmitAnyway(); }};
};

Ref<IBoardMoveAssessmentController> MakeEducationBoardMoveAssessmentController();

}
