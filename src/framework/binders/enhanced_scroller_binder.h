// A list for very many models whose cells differ in size. It measures each model once, and only the cells in
// view exist. The owner of the models passes them to the list:
//
//   _scroller->OnData(messages, ObservableActionType::ADD_RANGE);
#pragma once
#include "engine/cell_scroller.h"
#include "framework/mvvm/observer.h"
#include "framework/mvvm/view_template.h"

namespace Harbix {

// Implemented by the view model of a cell whose size depends on the model.
class IMeasuredCell {
public:
    virtual ~IMeasuredCell() = default;
    virtual Vec2 GetCellSize(const Ref<Object>& model) = 0;  // called on an inactive copy of the cell
    Vec2 CellSize;  // what GetCellSize has returned for the model; set before the model is bound
};

class EnhancedScrollerBinder : public CellScroller, private CellScroller::ISource {
public:
    // The action says what `models` contains:
    // ADD_RANGE: models to be added at the end.
    // INSERT_RANGE: all models; new ones may stand anywhere among them.
    // CLEAR_AND_ADD_RANGE: all models, which replace the old ones.
    // Models that the list already contains are neither added nor measured again.
    template <class M>
    void OnData(const std::vector<Ref<M>>& models, ObservableActionType action) {
        ApplyModels(std::vector<Ref<Object>>(models.begin(), models.end()), action, ListElementOf<Ref<M>>);
    }
    Signal<> ModelsInserted, ModelsDrawn;

    int GetDataIndex(const Ref<Object>& model) const;  // −1 if the list doesn't contain the model
    Ref<Object> FirstModel() const { return ModelAt(FirstIndex()); }
    Ref<Object> MostTopVisibleModel() const { return ModelAt(FirstVisible()); }
    Ref<Object> MostBottomVisibleModel() const { return ModelAt(LastVisible()); }
    bool IsAboveView(const Ref<Object>& model) const;

    // Like CellScroller::Jump. If the list doesn't contain the model, it doesn't move.
    void JumpToCell(const Ref<Object>& model, float viewOffset = 0, float cellOffset = 0,
        Ease ease = Ease::Immediate, float seconds = 0, Answer<> done = {});

    static void Describe(PartFields& f);

protected:
    struct ModelHolder {
        Ref<Object> Model;
        int TemplateId = 0;
        Vec2 CellSize;
    };
    float LengthOf(Vec2 size) const { return *direction == Direction::Vertical ? size.y : size.x; }
    virtual void UpdateCells(ObservableActionType action);  // called when the models have changed
    virtual int FirstIndex() const { return 0; }
    void OnStarted() override;
    void OnEnabled() override;

    std::vector<ModelHolder> _modelHolders;
    size_t _spacerCount = 0;  // number of empty cells before the first model

private:
    void ApplyModels(
        const std::vector<Ref<Object>>& models, ObservableActionType action, const ListElement& element);
    std::optional<ModelHolder> MeasureModel(const Ref<Object>& model);
    Ref<Object> ModelAt(int dataIndex) const;
    int CellCount() override { return int(_modelHolders.size()); }
    float CellSize(int dataIndex) override { return LengthOf(_modelHolders[size_t(dataIndex)].CellSize); }
    ScrollerCell& CellFor(int dataIndex) override;

    ActionObserver _scrollStarted, _scrollEnded, _scrolling, _tweenStarted, _tweenEnded;
    std::vector<ViewTemplate> _templates;
    std::vector<Weak<Node>> _patterns;  // an inactive copy of each template, for measuring
    std::optional<ObservableActionType> _missedAction;  // the last action while this component was disabled
    Connections _events;
};

// For chats: the newest message is at the bottom, even if there are only a few. The messages that the player
// is reading stay in place when others are added above or below.
class InverseDirectionEnhancedScrollerBinder final : public EnhancedScrollerBinder {
public:
    InverseDirectionEnhancedScrollerBinder();
    void ScrollToEndImmediately() { UpdateCells(ObservableActionType::CLEAR_AND_ADD_RANGE); }

protected:
    void UpdateCells(ObservableActionType action) override;
    int FirstIndex() const override { return int(_modelHolders.size()) - 1; }
    void OnLateTick() override;

private:
    float _viewSize = 0;
};

}
