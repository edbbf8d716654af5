/*
 * Keeps one measured holder per model and lets the base scroller build cells from the holders.
 * ApplyModels merges incoming models into _modelHolders, MeasureModel finds the size of each new
 * one, and UpdateCells reloads the scroller, which gets its cells through CellCount, CellSize and
 * CellFor. An index into _modelHolders is also the data index, spacer included. While the
 * component is inactive the holders still change, but the reload waits for OnEnabled. The inverse
 * list puts a spacer first and chooses the scroll position differently.
 */
#include "framework/binders/enhanced_scroller_binder.h"

#include "engine/parts.h"
#include "framework/binders/register.h"
#include "framework/mvvm/view_model.h"
#include "platform/foundation/log.h"

namespace Harbix {

void EnhancedScrollerBinder::OnStarted() {
    SetSource(this);
    _events +=
        scrolling.Connect([this](bool begins) { (begins ? _scrollStarted : _scrollEnded).InvokeAction(); });
    _events +=
        tweening.Connect([this](bool begins) { (begins ? _tweenStarted : _tweenEnded).InvokeAction(); });
    _events += scrolled.Connect([this](Vec2, float) { _scrolling.InvokeAction(); });
    // Shows models that were passed in before the start. The source has to be set first, since the
    // cells come from it.
    UpdateCells(ObservableActionType::CLEAR_AND_ADD_RANGE);
}

void EnhancedScrollerBinder::OnEnabled() {
    CellScroller::OnEnabled();
    // One remembered action is enough: the holders already contain every change, and the action
    // only decides where the list is scrolled to.
    if (auto missedAction = std::exchange(_missedAction, {})) {
        UpdateCells(*missedAction);
        ModelsDrawn.Raise();
    }
}

// ---- Models ----

void EnhancedScrollerBinder::ApplyModels(
    const std::vector<Ref<Object>>& models, ObservableActionType action, const ListElement& element) {
    // Relies on the order of the enum: actions with values below CLEAR are ignored here.
    const bool isAboutOneModel = action < ObservableActionType::CLEAR;
    if (isAboutOneModel) return;
    bool replacesAll =
        action == ObservableActionType::CLEAR || action == ObservableActionType::CLEAR_AND_ADD_RANGE;
    // Keeps the spacer and drops all models, so a full replacement measures every model again.
    if (replacesAll) _modelHolders.resize(_spacerCount);
    size_t insertAt = action == ObservableActionType::INSERT_RANGE ? _spacerCount : _modelHolders.size();
    bool hasNewModels = false;
    for (auto& model : models) {
        if (action == ObservableActionType::CLEAR) break;
        // The test for a model skips the spacer. A model that is merely equal to a held one
        // doesn't replace it; the holder keeps its old object.
        auto existingHolder = std::ranges::find_if(_modelHolders, [&](auto& holder) {
            return holder.Model &&
                (holder.Model == model || (element.equal && element.equal(*holder.Model, *model)));
        });
        if (existingHolder != _modelHolders.end()) {
            // A known model moves the insertion point behind itself. With holders A, C and
            // incoming A, B, C, A sets it to 1, B is inserted there, and C is then found at 2.
            if (action == ObservableActionType::INSERT_RANGE) {
                insertAt = size_t(existingHolder - _modelHolders.begin()) + 1;
            }
        } else if (auto holder = MeasureModel(model)) {
            _modelHolders.insert(_modelHolders.begin() + ptrdiff_t(insertAt), std::move(*holder));
            ++insertAt;
            hasNewModels = true;
        }
    }
    if (hasNewModels) ModelsInserted.Raise();
    // A replaced list is reloaded even without new models, or an emptied list would keep its old
    // cells.
    if (!hasNewModels && !replacesAll) return;
    if (!IsActiveAndEnabled()) {
        _missedAction = action;
        return;
    }
    UpdateCells(action);
    ModelsDrawn.Raise();
}

std::optional<EnhancedScrollerBinder::ModelHolder> EnhancedScrollerBinder::MeasureModel(
    const Ref<Object>& model) {
    int id = ViewTemplateHelper::GetTemplateValue(model);
    auto viewTemplate = std::ranges::find(_templates, id, &ViewTemplate::viewOption);
    if (viewTemplate == _templates.end()) {
        auto* message =
            _templates.empty() ? "No templates defined for EnhancedScrollBinder" : "No template for a model";
        Log::Error(message, {{"game_object", node->Path()}, {"id", id}});
        // A model without a template is logged and gets no holder, so it takes no place in the
        // list.
        return {};
    }
    // _patterns runs parallel to _templates. A copy is made when a model first needs it, and made
    // again if its node has gone.
    _patterns.resize(_templates.size());
    auto& pattern = _patterns[size_t(viewTemplate - _templates.begin())];
    if (!pattern) {
        pattern = &viewTemplate->viewObject->Instantiate(node);
        pattern->SetActive(false);
    }
    auto* measured = pattern->Get<IMeasuredCell>();
    return ModelHolder{model, id, measured ? measured->GetCellSize(model) : pattern->Rect()->Size()};
}

void EnhancedScrollerBinder::UpdateCells(ObservableActionType action) {
    // Read before the reload, then limited to the new scroll size: position 500 becomes 300 if
    // only 300 can still be scrolled.
    float position = action == ObservableActionType::CLEAR_AND_ADD_RANGE ? 0 : Position();
    Reload();
    SetPosition(std::min(position, ScrollSize()));
}

ScrollerCell& EnhancedScrollerBinder::CellFor(int dataIndex) {
    auto& holder = _modelHolders[size_t(dataIndex)];
    if (!holder.Model) {
        static const auto spacer = Template::Parse(R"({"name": "Spacer"})");
        return ProvideCell(*spacer, std::numeric_limits<int>::max());
    }
    // The result isn't compared with the end, because holders are made only for ids found in
    // _templates. Entries in use must therefore stay there.
    auto viewTemplate = std::ranges::find(_templates, holder.TemplateId, &ViewTemplate::viewOption);
    auto& cell = ProvideCell(*viewTemplate->viewObject, holder.TemplateId);
    if (auto* measured = cell.node->Get<IMeasuredCell>()) measured->CellSize = holder.CellSize;
    if (auto* view = cell.node->Get<ViewModel<>>()) view->Bind(holder.Model);
    return cell;
}

// ---- Finding models, and jumping to them ----

Ref<Object> EnhancedScrollerBinder::ModelAt(int dataIndex) const {
    return dataIndex >= 0 && dataIndex < int(_modelHolders.size()) ? _modelHolders[size_t(dataIndex)].Model
                                                                   : nullptr;
}

int EnhancedScrollerBinder::GetDataIndex(const Ref<Object>& model) const {
    auto found = std::ranges::find(_modelHolders, model, &ModelHolder::Model);
    // The null test matters because the spacer's model is null, and a search for null would find
    // it.
    return model && found != _modelHolders.end() ? int(found - _modelHolders.begin()) : -1;
}

bool EnhancedScrollerBinder::IsAboveView(const Ref<Object>& model) const {
    int index = GetDataIndex(model);
    return index >= 0 && index < FirstVisible();
}

void EnhancedScrollerBinder::JumpToCell(
    const Ref<Object>& model, float viewOffset, float cellOffset, Ease ease, float seconds, Answer<> done) {
    // For an unknown model, done is dropped along with the jump.
    if (int index = GetDataIndex(model); index >= 0) {
        JumpToIndex(index, viewOffset, cellOffset, /*useSpacing=*/true, ease, seconds, std::move(done));
    }
}

void EnhancedScrollerBinder::Describe(PartFields& f) {
    CellScroller::Describe(f);
    PART_FIELDS(f, EnhancedScrollerBinder, _scrollStarted, _scrollEnded, _scrolling, _tweenStarted,
        _tweenEnded, _templates);
}

// ---- The newest at the bottom ----

// The first cell is empty. It fills the space that is left above the models when there are only a few.
InverseDirectionEnhancedScrollerBinder::InverseDirectionEnhancedScrollerBinder() {
    _modelHolders.emplace_back();
    _spacerCount = 1;
}

void InverseDirectionEnhancedScrollerBinder::UpdateCells(ObservableActionType action) {
    // These values describe the old layout and must be read before Reload.
    float position = Position();
    float size = ScrollSize();
    Vec2 velocity = Velocity();
    float usedSize =
        *direction == Direction::Vertical ? padding->top + padding->bottom : padding->left + padding->right;
    // Adds one spacing per model, which includes the gap after the spacer. With a view of 1000,
    // padding of 20, two cells of 100 and spacing of 10, 240 is used and the spacer gets 760.
    for (size_t i = 1; i < _modelHolders.size(); ++i) {
        usedSize += LengthOf(_modelHolders[i].CellSize) + spacing;
    }
    float freeSize = std::max(ViewSize() - usedSize, 0.f);
    _modelHolders[0].CellSize = {freeSize, freeSize};

    Reload(1);
    // INSERT_RANGE keeps the distance to the end: if the scroll size grows from 1000 to 1200,
    // position 400 becomes 600. ADD_RANGE keeps the distance to the start. Other actions stay
    // where Reload(1) leaves the list, which ScrollToEndImmediately relies on.
    if (action == ObservableActionType::INSERT_RANGE) {
        SetPosition(std::max(ScrollSize() - size + position, 0.f));
    } else if (action == ObservableActionType::ADD_RANGE) {
        SetPosition(std::min(position, ScrollSize()));
    }
    SetVelocity(velocity);
}

void InverseDirectionEnhancedScrollerBinder::OnLateTick() {
    // On the first tick the old size is 0, so the position isn't shifted, but the spacer is still
    // computed.
    const float oldViewSize = std::exchange(_viewSize, ViewSize());
    if (oldViewSize != _viewSize) {
        // What is at the bottom of the view stays there.
        if (oldViewSize > 0) SetPosition(Position() + oldViewSize - _viewSize);
        // No models have changed; this action is used because it resizes the spacer and keeps the
        // distance to the end.
        UpdateCells(ObservableActionType::INSERT_RANGE);
    }
    EnhancedScrollerBinder::OnLateTick();
}

void RegisterEnhancedScrollers() {
    REGISTER_PARTS(EnhancedScrollerBinder, InverseDirectionEnhancedScrollerBinder);
}

}
