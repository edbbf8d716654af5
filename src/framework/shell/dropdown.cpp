/*
 * Turns a DropdownModel into a list of row models and keeps the list's expanded state and total
 * height in step. A click on a row goes through the row model's OnSelected to DropdownVM::Select,
 * which updates the shown text, collapses the list and then tells the model and the observer. Each
 * model update rebuilds the rows and leaves the list collapsed.
 */
#include "framework/shell/api/dropdown.h"

#include "engine/parts.h"
#include "framework/mvvm/observer.h"
#include "framework/mvvm/view_model.h"
#include "framework/shell/shared_views.h"

namespace Harbix {

namespace {

enum class RowType : int32_t { EVEN = 0, ODD = 1 };
ENUM_NAMES(RowType, EVEN, ODD)

struct DropdownElementModel : ModelBase {
    // The qualified type is needed because the field itself is called Text.
    Base::Text Text;
    int Index = 0;
    bool IsLast = false;
    Action<int> OnSelected;
};

class DropdownElementVM final : public ViewModel<DropdownElementModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _text, _onSelected, _isLast, _rowType);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        _text.Set(Model()->Text);
        _isLast.Set(Model()->IsLast);
        _rowType.Set(Model()->Index % 2 ? RowType::ODD : RowType::EVEN);
    }
    Observable<Text> _text;
    // Looks the model up at the time of the click, so the row reports the index of its current
    // model.
    Observable<Action<>> _onSelected{[this] { Model()->OnSelected(Model()->Index); }};
    Observable<bool> _isLast;
    Observable<RowType> _rowType;
};

class DropdownVM final : public ViewModel<DropdownModel> {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, DropdownVM, _callback, _baseHeight, _dropdownElementHeight);
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _models, _selectedText, _isExpanded, _toggleExpanded, _totalHeight);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        auto& elements = Model()->Elements;
        _models.Clear();
        for (size_t i = 0; i < elements.size(); ++i) {
            auto element = Make<DropdownElementModel>();
            element->Text = elements[i];
            element->Index = int(i);
            element->IsLast = i + 1 == elements.size();
            element->OnSelected = {this, &DropdownVM::Select};
            _models.Add(element);
        }
        // A negative index becomes a huge size_t here, so -1 fails the range check just like an
        // index past the end, and the text stays empty.
        auto selected = size_t(Model()->Selected);
        _selectedText.Set(selected < elements.size() ? elements[selected] : Text());
        SetExpanded(false);
    }
    void Select(int index) {
        // The index comes from a row built out of these same elements, which is why it is not
        // checked.
        _selectedText.Set(Model()->Elements[size_t(index)]);
        SetExpanded(false);
        if (Model()->OnSelected) Model()->OnSelected(index);
        _callback.InvokeAction(index);
    }
    void SetExpanded(bool expanded) {
        _isExpanded.Set(expanded);
        // With a base height of 60 and rows of 40, three rows give 60 + 3 * 40 = 180 when expanded
        // and 60 when collapsed. The rows must be in _models before this runs.
        _totalHeight.Set(_baseHeight + (expanded ? _dropdownElementHeight * float(_models.Count()) : 0));
    }
    ObservableList<Ref<DropdownElementModel>> _models{/*disableSorting=*/true};
    Observable<Text> _selectedText;
    Observable<bool> _isExpanded;
    Observable<Action<>> _toggleExpanded{[this] { SetExpanded(!_isExpanded); }};
    Observable<float> _totalHeight;
    ObserverOf<Action<int>> _callback;  // called with the chosen index, after the model's OnSelected
    float _baseHeight = 0, _dropdownElementHeight = 0;
};

}

void RegisterDropdown() {
    REGISTER_PARTS(DropdownVM, DropdownElementVM);
}

}
