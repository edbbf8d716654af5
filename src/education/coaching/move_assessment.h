// The coach at the board: he holds back a move that could be better, and praises a good one.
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
    Action<const std::vector<int>&, Color> Outline;  // these squares, and no others

    std::vector<Text> Keys() const;
};

// His speech bubble, with a page for each piece of advice, and the two things that the player can do about it.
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
    Observable<Action<>> _undoButton{[this] { Ref(Model())->Undo(); }},
        _submitAnywayButton{[this] { Ref(Model())->SubmitAnyway(); }};
};

Ref<IBoardMoveAssessmentController> MakeEducationBoardMoveAssessmentController();

}
