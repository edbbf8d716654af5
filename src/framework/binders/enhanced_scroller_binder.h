// Very long lists whose cells differ in size: each model is measured once, only the cells in view exist. The owner hands
// over what there is:
//
//   _scroller->OnData(messages, ObservableActionType::ADD_RANGE);
#pragma once
#include "engine/cell_scroller.h"
#include "framework/mvvm/observer.h"
#include "framework/mvvm/view_template.h"

namespace Harbix {

// A cell's view model that knows how much room a model needs.
class IMeasuredCell {
public:
    virtual ~IMeasuredCell() = default;
    virtual Vec2 GetCellSize(const Ref<Object>& model) = 0;  // asked of an idle copy
    Vec2 CellSize;  // that answer, before the model is bound
};

class EnhancedScrollerBinder : public CellScroller, private CellScroller::ISource {
public:
    // ADD_RANGE: new models behind the others. INSERT_RANGE: all models, among which new ones have come anywhere.
    // CLEAR_AND_ADD_RANGE: these instead. Models that are shown already stay as they are.
    template <class M>
    void OnData(const std::vector<Ref<M>>& models, ObservableActionType action) {
        OnData(std::vector<Ref<Object>>(models.begin(), models.end()), action, listElement<Ref<M>>);
    }
    Signal<> ModelsInserted, ModelsDrawn;

    int GetDataIndex(const Ref<Object>& model) const;  // −1 when it is not there
    Ref<Object> FirstModel() const { return ModelAt(FirstIndex()); }
    Ref<Object> MostTopVisibleModel() const { return ModelAt(FirstVisible()); }
    Ref<Object> MostBottomVisibleModel() const { return ModelAt(LastVisible()); }
    bool IsAboveView(const Ref<Object>& model) const;

    // See CellScroller::Jump. Nothing happens for a model that is not there.
    void JumpToCell(const Ref<Object>& model, float viewOffset = 0, float cellOffset = 0,
        Ease ease = Ease::Immediate, float seconds = 0, Answer<> done = {});

    static void Describe(PartFields& f);

protected:
    struct ModelHolder {
        Ref<Object> Model;
        int TemplateId = 0;
        Vec2 CellSize;
    };
    float Along(Vec2 size) const { return *direction == Direction::Vertical ? size.y : size.x; }
    virtual void Show(ObservableActionType action);  // what OnData brought
    virtual int FirstIndex() const { return 0; }
    void OnStarted() override;
    void OnEnabled() override;

    std::vector<ModelHolder> _modelHolders;
    size_t _spacers = 0;  // before the first model

private:
    void OnData(
        const std::vector<Ref<Object>>& models, ObservableActionType action, const ListElement& element);
    std::optional<ModelHolder> Measure(const Ref<Object>& model);
    Ref<Object> ModelAt(int dataIndex) const;
    int CellCount() override { return int(_modelHolders.size()); }
    float CellSize(int dataIndex) override { return Along(_modelHolders[size_t(dataIndex)].CellSize); }
    ScrollerCell& CellFor(int dataIndex) override;

    ActionObserver _scrollStarted, _scrollEnded, _scrolling, _tweenStarted, _tweenEnded;
    std::vector<ViewTemplate> _templates;
    std::vector<Weak<Node>> _patterns;  // an idle copy of each
    std::optional<ObservableActionType> _missed;  // while this was disabled
    Connections _events;
};

// The newest at the bottom, also when there are few: a chat. What is read stays in place when others come above or below.
class InverseDirectionEnhancedScrollerBinder final : public EnhancedScrollerBinder {
public:
    InverseDirectionEnhancedScrollerBinder();
    void ScrollToEndImmediately() { Show(ObservableActionType::CLEAR_AND_ADD_RANGE); }

protected:
    void Show(ObservableActionType action) override;
    int FirstIndex() const override { return int(_modelHolders.size()) - 1; }
    void OnLateTick() override;

private:
    float _viewSize = 0;
};

}
