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
    Show(ObservableActionType::CLEAR_AND_ADD_RANGE);
}

void EnhancedScrollerBinder::OnEnabled() {
    CellScroller::OnEnabled();
    if (auto missed = std::exchange(_missed, {})) {
        Show(*missed);
        ModelsDrawn.Raise();
    }
}

// ---- Models ----

void EnhancedScrollerBinder::ApplyModels(
    const std::vector<Ref<Object>>& models, ObservableActionType action, const ListElement& element) {
    const bool isAboutOneModel = action < ObservableActionType::CLEAR;
    if (isAboutOneModel) return;
    bool clears =
        action == ObservableActionType::CLEAR || action == ObservableActionType::CLEAR_AND_ADD_RANGE;
    if (clears) _modelHolders.resize(_spacers);
    size_t place = action == ObservableActionType::INSERT_RANGE ? _spacers : _modelHolders.size();
    bool added = false;
    for (auto& model : models) {
        if (action == ObservableActionType::CLEAR) break;
        auto held = std::ranges::find_if(_modelHolders, [&](auto& holder) {
            return holder.Model &&
                (holder.Model == model || (element.equal && element.equal(*holder.Model, *model)));
        });
        if (held != _modelHolders.end()) {
            if (action == ObservableActionType::INSERT_RANGE) {
                place = size_t(held - _modelHolders.begin()) + 1;
            }
        } else if (auto holder = Measure(model)) {
            _modelHolders.insert(_modelHolders.begin() + ptrdiff_t(place), std::move(*holder));
            ++place;
            added = true;
        }
    }
    if (added) ModelsInserted.Raise();
    if (!added && !clears) return;
    if (!IsActiveAndEnabled()) {
        _missed = action;
        return;
    }
    Show(action);
    ModelsDrawn.Raise();
}

std::optional<EnhancedScrollerBinder::ModelHolder> EnhancedScrollerBinder::Measure(const Ref<Object>& model) {
    int id = ViewTemplateHelper::GetTemplateValue(model);
    auto found = std::ranges::find(_templates, id, &ViewTemplate::viewOption);
    if (found == _templates.end()) {
        auto* fault =
            _templates.empty() ? "No templates defined for EnhancedScrollBinder" : "No template for a model";
        Log::Error(fault, {{"game_object", node->Path()}, {"id", id}});
        return {};
    }
    _patterns.resize(_templates.size());
    auto& pattern = _patterns[size_t(found - _templates.begin())];
    if (!pattern) {
        pattern = &found->viewObject->Instantiate(node);
        pattern->SetActive(false);
    }
    auto* measured = pattern->Get<IMeasuredCell>();
    return ModelHolder{model, id, measured ? measured->GetCellSize(model) : pattern->Rect()->Size()};
}

void EnhancedScrollerBinder::Show(ObservableActionType action) {
    float position = action == ObservableActionType::CLEAR_AND_ADD_RANGE ? 0 : Position();
    Reload();
    SetPosition(std::min(position, ScrollSize()));
}

ScrollerCell& EnhancedScrollerBinder::CellFor(int dataIndex) {
    auto& holder = _modelHolders[size_t(dataIndex)];
    if (!holder.Model) {
        static const auto spacer = Template::Parse(R"({"name": "Spacer"})");
        return Cell(*spacer, std::numeric_limits<int>::max());
    }
    auto found = std::ranges::find(_templates, holder.TemplateId, &ViewTemplate::viewOption);
    auto& cell = Cell(*found->viewObject, holder.TemplateId);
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
    return model && found != _modelHolders.end() ? int(found - _modelHolders.begin()) : -1;
}

bool EnhancedScrollerBinder::IsAboveView(const Ref<Object>& model) const {
    int index = GetDataIndex(model);
    return index >= 0 && index < FirstVisible();
}

void EnhancedScrollerBinder::JumpToCell(
    const Ref<Object>& model, float viewOffset, float cellOffset, Ease ease, float seconds, Answer<> done) {
    if (int index = GetDataIndex(model); index >= 0) {
        Jump(index, viewOffset, cellOffset, /*useSpacing=*/true, ease, seconds, std::move(done));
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
    _spacers = 1;
}

void InverseDirectionEnhancedScrollerBinder::Show(ObservableActionType action) {
    float position = Position();
    float size = ScrollSize();
    Vec2 velocity = Velocity();
    float used =
        *direction == Direction::Vertical ? padding->top + padding->bottom : padding->left + padding->right;
    for (size_t i = 1; i < _modelHolders.size(); ++i) used += Along(_modelHolders[i].CellSize) + spacing;
    float free = std::max(ViewSize() - used, 0.f);
    _modelHolders[0].CellSize = {free, free};

    Reload(1);
    if (action == ObservableActionType::INSERT_RANGE) {
        SetPosition(std::max(ScrollSize() - size + position, 0.f));
    } else if (action == ObservableActionType::ADD_RANGE) {
        SetPosition(std::min(position, ScrollSize()));
    }
    SetVelocity(velocity);
}

void InverseDirectionEnhancedScrollerBinder::OnLateTick() {
    const float before = std::exchange(_viewSize, ViewSize());
    if (before != _viewSize) {
        // What is at the bottom of the view stays there.
        if (before > 0) SetPosition(Position() + before - _viewSize);
        Show(ObservableActionType::INSERT_RANGE);
    }
    EnhancedScrollerBinder::OnLateTick();
}

void RegisterEnhancedScrollers() {
    REGISTER_PARTS(EnhancedScrollerBinder, InverseDirectionEnhancedScrollerBinder);
}

}
