/*
 * Shows what the coach thinks of a move, as a speech bubble with advice before the move is made or
 * as a chat message of praise afterwards. The controller copies the game's last assessment into a
 * model, adds the callbacks for the buttons and the outlines, and binds the model to the view,
 * which pages through the feedback. Praise isn't shown at once but waits in _praise until
 * ShowPraiseAssessment is called. Attach has to come before a move is assessed, since it supplies
 * the board and the parent of the bubble.
 */
#include "education/coaching/move_assessment.h"

#include "education/api/education_service.h"
#include "education/api/enums/ftue_sequences.h"
#include "education/coaching/education_analytics.h"
#include "framework/shell/api/trigger_service.h"
#include "match/board/api/board_manager.h"
#include "match/board/manager/panel.h"
#include "match/board/view/board_vm.h"
#include "match/core/board_model.h"
#include "match/core/board_rules.h"
#include "match/core/boost_model.h"
#include "match/core/game_boosts.h"
#include "match/hud/header_vm.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/clock.h"
#include "rules/modes/api/records/coaching.h"
#include "rules/modes/api/records/coaching_assessment.h"
#include "social/api/chat_message_model.h"

namespace Lexaro {

using Assessment = EducationBoardMoveAssessmentModel;

std::vector<Text> Assessment::Keys() const {
    std::vector<Text> keys;
    for (auto& feedback : Feedbacks) keys.push_back(feedback.Key);
    return keys;
}

// ---- The view ----

void EducationAssessmentVM::Describe(PartFields& f) {
    PART_FIELDS(f, EducationAssessmentVM, _suggestedColor, _dangerousColor);
}

void EducationAssessmentVM::Fields(ObservableBinder& binder) {
    // The public member has no underscore, so the name for the screen is given by hand instead of
    // being taken from the member by SCREEN_FIELDS.
    binder.Field("_isVisible", IsVisible);
    SCREEN_FIELDS(binder, _hasFeedback, _feedbackMessage, _hasPages, _pageLabel, _nextPage, _assessMoveKind,
        _undoButton, _submitAnywayButton);
    ViewModel::Fields(binder);
}

// Runs for each new model. The analytics event is sent once here with the keys of all pages, and
// ShowPage then shows the first.
void EducationAssessmentVM::OnModelBind() {
    ViewModel::OnModelBind();
    _assessMoveKind.Set(Model()->AssessMoveKind);
    _hasFeedback.Set(!Model()->Feedbacks.empty());
    _hasPages.Set(Model()->Feedbacks.size() > 1);
    // Without feedback there is no page 0 to show, and ShowPage would index an empty vector.
    if (!_hasFeedback) return;
    EducationAnalytics::SendCoachTooltipShown(Model()->Keys(), /*isPraise=*/false);
    ShowPage(0);
}

// Pages count from 0 and must be below the number of feedbacks. The label counts from 1, so page 0
// of 3 reads "1/3".
void EducationAssessmentVM::ShowPage(int page) {
    _page = page;
    auto& feedback = Model()->Feedbacks[size_t(page)];
    _feedbackMessage.Set(feedback.Message);
    _pageLabel.Set(Concat(page + 1, '/', Model()->Feedbacks.size()));
    // During an exchange, its panel covers the board.
    if (Model()->AssessMoveKind == AssessMoveKind::Swap) return;
    const bool isDanger = feedback.HighlightType == EducationTileHighlightType::Dangerous;
    // Replaces the outline of the page shown before, as Outline leaves no other squares marked.
    Model()->Outline(feedback.HighlightBoardIndexes, isDanger ? _dangerousColor : _suggestedColor);
}

void EducationAssessmentVM::NextPage() {
    if (!_hasPages) return;
    // Wraps around after the last page: with 3 pages, page 2 leads to (2 + 1) % 3 = 0.
    ShowPage((_page + 1) % int(Model()->Feedbacks.size()));
    // Follows ShowPage, which has updated _page, so the event names the page now visible, counted
    // from 1.
    EducationAnalytics::SendCoachTooltipScroll(Model()->Feedbacks[size_t(_page)].Key, _page + 1);
}

// ---- The coach ----

namespace {

class EducationBoardMoveAssessmentController final : public IBoardMoveAssessmentController, public Tracked {
public:
    // Prepares the controller for a match. The old bubble and any praise still waiting belong to
    // the previous board, so both are dropped.
    void Attach(IBoardManager* board, Node* panels) override {
        _view.Destroy();  // the screen stays loaded for the next match
        _praise = nullptr;
        _board = board;
        _panels = panels;
    }

    // Has the intended move assessed and returns true if the coach objects to it. A play is judged
    // by its playable tiles on the board, an exchange by the tiles put aside for it, and a pass
    // without tiles.
    bool ShowObjection(AssessMoveKind kind, Action<> submitAnyway) override {
        auto& board = *_board->BoardModel();
        BoardTiles::TileList tiles;
        if (kind == AssessMoveKind::Play) tiles = board.Tiles.GetBoardPlayableTiles();
        for (auto tile : board.Tiles.Tiles) {
            if (kind == AssessMoveKind::Swap && tile->VisualState == TileVisualState::EXCHANGE_ESCROW) {
                tiles.push_back(tile);
            }
        }
        // Done before the early returns, so that praise for an earlier move can't appear after
        // this one.
        _praise = nullptr;
        // An empty list is normal for a pass, but a play or an exchange without tiles leaves
        // nothing to assess.
        if (kind != AssessMoveKind::Pass && tiles.empty()) return false;
        if (!board.AssessMove(kind, tiles)) return false;
        return ShowLastAssessment(kind, std::move(submitAnyway));
    }

    // Returns true only for advice. Praise is stored for later and gives false, just like a
    // missing assessment, and submitAnyway then goes unused.
    bool ShowLastAssessment(AssessMoveKind kind, Action<> submitAnyway) override {
        auto education = GetParcel<EducationDataParcel>(Game().Data);
        auto lastAssessment = education ? education->LastAssessment : nullptr;
        // There is no assessment if the coach has found no move to compare the player's move with.
        if (!lastAssessment || !lastAssessment->AssessedMove ||
            lastAssessment->AssessedMove->MoveKind != kind) {
            // The kind is compared as well, so that an assessment of an exchange, for example,
            // isn't shown for a play.
            return false;
        }
        auto assessment = Make<Assessment>();
        assessment->AssessMoveKind = kind;
        for (auto& item : lastAssessment->Feedback()) {
            auto& squares = item.HighlightBoardIndexes;
            // Copies everything the bubble needs, so that it doesn't depend on the assessment
            // staying in the game's data.
            assessment->Feedbacks.push_back(
                {item.Key, item.Message, {squares.begin(), squares.end()}, item.TileHighlightType});
        }
        if (lastAssessment->IsPraise) {
            _praise = assessment;
        } else {
            Show(assessment, std::move(submitAnyway));
        }
        return !lastAssessment->IsPraise;
    }

    void ShowPraiseAssessment() override {
        // Takes the praise out of the member, so that a second call finds null and posts nothing.
        auto praise = std::exchange(_praise, nullptr);
        if (!praise || praise->Feedbacks.empty()) return;
        // Only the first feedback becomes a message, while the analytics event below carries the
        // keys of all of them.
        const Text& praiseText = praise->Feedbacks[0].Message;
        auto message = Make<ChatRoomMessageModel>(praiseText, MessageViewTemplate::EDUCATION_COACH_MESSAGE,
            Game().Players.at(1)->UserId, praiseText, Clock::Instance()->ServerTime());
        EducationAnalytics::SendCoachTooltipShown(praise->Keys(), /*isPraise=*/true);
        EducationCoachPraiseMessageEvent::Raise(message, Game().ChatRoomId());
    }

    void OnUndoPressed() override {
        DomainEvents::Raise(EducationUndoEvent{});
        CloseAllVMs();
    }

    // Hides the bubble and undoes what Show did to the board's outlines and buttons. The result
    // says whether a bubble was visible.
    bool CloseAllVMs() override {
        if (!_view || !_view->IsVisible) return false;
        _view->IsVisible.Set(false);
        OutlineSquares({}, {});
        _board->SetUIButtonsDisabled(false);
        return true;
    }

private:
    const GameDetailDto& Game() const { return *_board->BoardModel()->Rules().Game; }

    // An empty list clears the outlines. The board is held weakly, so it is checked before use.
    void OutlineSquares(const std::vector<int>& squares, Color color) {
        if (_board && _board->BoardModel()) {
            _board->BoardModel()->Squares.ShowEducationFeedback(squares, color);
        }
    }

    void Show(const Ref<Assessment>& assessment, Action<> submitAnyway) {
        // The callbacks must be set before the model is bound, because binding shows page 0, which
        // calls Outline straight away.
        assessment->Outline = [this](const std::vector<int>& squares, Color color) {
            OutlineSquares(squares, color);
        };
        assessment->Undo = [this] { TakeMoveBack(); };
        assessment->SubmitAnyway = [this, submitAnyway] {
            // Closing comes first and acts as a guard: a second press finds the bubble hidden,
            // gets false and doesn't submit the move again.
            if (CloseAllVMs()) submitAnyway();
        };
        _view.WhenLoaded(
            *_panels,
            [this, assessment](EducationAssessmentVM& view) {
                // Bound before it becomes visible, so that the advice of an earlier move doesn't
                // show.
                view.Bind(assessment);
                view.IsVisible.Set(true);
                // INT_MAX asks for the last place among the siblings, however many there are.
                view.node->SetSiblingIndex(INT_MAX);
                _board->LexaroBoardVm()->ZoomOut();
                _board->SetUIButtonsDisabled(true);
                // Must follow the line above, which disables the buttons; the player can still
                // leave the match while the bubble is open.
                _board->LexaroHeaderVm()->SetBackButtonDisabled(false);
                Service<ITriggerService>()->CheckTrigger(
                    FtueSequences::EDUCATION_UNDO, /*callback=*/nullptr, /*allowDynamic=*/false);
            },
            submitAnyway);
    }

    // Taking a move back uses a booster. Until the store has sent its price, the booster is disabled, and the
    // tiles go back without it.
    void TakeMoveBack() {
        auto boost = Service<ILexaroGameService>()->Boosts().GetBoostByType(BoostType::EducationUndoBoost);
        // A booster that can't be found is treated like a disabled one.
        if (boost && boost->BoostState != BoostStates::DISABLED) {
            boost->OnButtonPress();
        } else {
            _board->EducationMoveAssessmentUndo();
        }
    }

    // The board and the panels belong to the match, not to this controller, which outlives them.
    Weak<IBoardManager> _board;
    Weak<Node> _panels;
    Panel<EducationAssessmentVM> _view;
    Ref<Assessment> _praise;  // shown when the move has been made
};

}

// The controller returned has no board yet; call Attach before using it.
Ref<IBoardMoveAssessmentController> MakeEducationBoardMoveAssessmentController() {
    return Make<EducationBoardMoveAssessmentController>();
}

}
