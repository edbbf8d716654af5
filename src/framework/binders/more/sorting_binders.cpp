// Binders for the order in which things are drawn.
#include "engine/canvas.h"
#include "engine/image.h"
#include "engine/renderer.h"
#include "framework/binders/binder_tables.h"
#include "framework/binders/register.h"

namespace Harbix {

namespace {

// Gives the canvas its own sorting order while the observed value is one of the states.
class CanvasSortingBinder final : public WithTarget<MultipleStatesBinderBase<>, Canvas> {
public:
    static void Describe(PartFields& f) {
        WithTarget::Describe(f, "_canvas");
        PART_FIELDS(f, CanvasSortingBinder, _sortingLayer);
    }

private:
    void Bind(int) override { SetSorting(true); }
    void UnBind() override { SetSorting(false); }
    void SetSorting(bool own) {
        if (!_target) return;
        _target->sortingOrder = _sortingLayer;
        _target->overrideSorting = own;
    }
    int _sortingLayer = 10;
};

// Sets a sorting property of the node's Graphic, or of its Renderer if it has no Graphic.
template <class T>
void SetSortingProperty(
    Node& node, Property<T> Graphic::* ofText, Property<T> Renderer::* ofRenderer, T value) {
    if (auto* text = node.Get<Graphic>()) {
        text->*ofText = value;
    } else if (auto* renderer = node.Get<Renderer>()) {
        renderer->*ofRenderer = value;
    }
}

}

void RegisterSortingBinders() {
    REGISTER_PARTS(CanvasSortingBinder);
    Selects("MultiCanvasSortingStateBinder", "_target",
        Sets{"sortingLayerName", [](Canvas& canvas, SortingLayer layer) { canvas.sortingLayer = layer; }},
        Sets{"sortingOrder", [](Canvas& canvas, int order) { canvas.sortingOrder = order; }},
        Sets{"overrideSorting", [](Canvas& canvas, bool own) { canvas.overrideSorting = own; }});
    Follows("SortingOrderBinder", "_dataSource", "_control",
        [](Renderer& renderer, int order) { renderer.sortingOrder = order; });
    Selects("LayerStateBinder", "_target", Sets{"Layer", [](Node& node, int layer) { node.layer = layer; }},
        Sets{"SortOrder",
            [](Node& node, int order) {
                SetSortingProperty(node, &Graphic::sortingOrder, &Renderer::sortingOrder, order);
            }},
        Sets{"SortingLayer", [](Node& node, SortingLayer layer) {
                 SetSortingProperty(node, &Graphic::sortingLayer, &Renderer::sortingLayer, layer);
             }});
}

}
