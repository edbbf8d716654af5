// Binders for what lies over a node's own picture: opacity, colour, and what is drawn above what.
#include "engine/canvas.h"
#include "engine/image.h"
#include "engine/renderer.h"
#include "framework/binders/binder_tables.h"
#include "framework/binders/color_multiplier.h"
#include "framework/binders/register.h"

namespace Harbix {

namespace {

class CanvasGroupStateBinder final : public Aimed<StateBinderBase, CanvasGroup> {
public:
    static void Describe(PartFields& f) {
        Aimed::Describe(f, "target");
        PART_FIELDS(f, CanvasGroupStateBinder, _activeAlpha, _activeInteractable, _inactiveAlpha, _InactiveInteractable,
            _ignoreAlpha, _ignoreInteractable);
    }

private:
    void OnBind(bool state) override {
        if (!_target) return;
        if (!_ignoreAlpha) _target->alpha = state ? _activeAlpha : _inactiveAlpha;
        if (!_ignoreInteractable) _target->interactable = _target->blocksRaycasts = state ? _activeInteractable : _InactiveInteractable;
    }
    float _activeAlpha = 1, _inactiveAlpha = 0;
    bool _activeInteractable = true, _InactiveInteractable = false;
    bool _ignoreAlpha = false, _ignoreInteractable = false;
};

class ColorMultiplierStateBinder final : public StateBinderBase {
public:
    static void Describe(PartFields& f) {
        StateBinderBase::Describe(f);
        PART_FIELDS(f, ColorMultiplierStateBinder, _control, _activeColor, _inactiveColor, _disableInactiveColor,
            _affectHSV, _activeHSV, _inactiveHSV);
    }

private:
    void OnStart() override {
        if (!_control) _control = &node->GetOrAdd<ColorMultiplier>();
    }
    void OnBind(bool state) override {
        if (!_control || (!state && _disableInactiveColor)) return;
        _control->color = state ? _activeColor : _inactiveColor;
        if (_affectHSV) _control->hsv = state ? _activeHSV : _inactiveHSV;
    }
    Weak<ColorMultiplier> _control;
    Color _activeColor, _inactiveColor;
    bool _disableInactiveColor = false, _affectHSV = false;
    Vec3 _activeHSV{0, 1, 1}, _inactiveHSV{0, 1, 1};
};

// Gives an image the colour that a picture shows most: of points spread over it, neither clear nor nearly white, the one
// of middling brightness.
class DerivateColorBinder final : public Aimed<Component, Image> {
public:
    static void Describe(PartFields& f) {
        Aimed::Describe(f, "_image");
        PART_FIELDS(f, DerivateColorBinder, _sprite, _samples, _alphaTreshold, _whiteTreshold, _medianModifier, _saturation,
            _brightness, _hue);
    }

private:
    void OnStarted() override {
        Aimed::OnStarted();
        _sprite.Bind<Ref<Sprite>>([this](const Ref<Sprite>& sprite) {
            if (!sprite || !_target) return;
            if (auto color = Derive(*sprite)) Show(*color);
        });
    }
    void Show(Color color) {
        _target->color = color;
        if (!*_target->material) return;
        auto& material = **_target->material;
        material.Set("_Sat", _saturation);
        material.Set("_Val", _brightness);
        material.Set("_Hue", _hue);
    }
    std::optional<Color> Derive(const Sprite& sprite) const {
        std::vector<Color> kept;
        int side = int(std::ceil(std::sqrt(float(std::max(_samples, 1)))));
        for (int i = 0; i < side * side; ++i) {
            Vec2 part{(float(i % side) + 0.5f) / float(side), (float(i / side) + 0.5f) / float(side)};
            Color color = sprite.texture->Sample(sprite.OuterUv().Min() + part * sprite.OuterUv().Size());
            float luminance = 0.299f * color.r + 0.587f * color.g + 0.114f * color.b;
            if (color.a > _alphaTreshold && luminance < _whiteTreshold) kept.push_back(color);
        }
        if (kept.empty()) return {};
        std::ranges::stable_sort(kept, {}, [](const Color& c) { return c.r + c.g + c.b; });
        auto index = size_t(std::clamp(_medianModifier, 0.f, 0.999f) * float(kept.size()));
        return kept[index].WithAlpha(1);
    }
    ObserverOf<Ref<Sprite>> _sprite;
    int _samples = 16;
    float _alphaTreshold = 0.1f, _whiteTreshold = 0.9f, _medianModifier = 0.5f;
    float _saturation = 1, _brightness = 1, _hue = 344;  // of the image's material, if it has one
};

// The canvas has an order of its own while the value is one of the states.
class CanvasSortingBinder final : public Aimed<MultipleStatesBinderBase<>, Canvas> {
public:
    static void Describe(PartFields& f) {
        Aimed::Describe(f, "_canvas");
        PART_FIELDS(f, CanvasSortingBinder, _sortingLayer);
    }

private:
    void Bind(int) override { Raise(true); }
    void UnBind() override { Raise(false); }
    void Raise(bool own) {
        if (!_target) return;
        _target->sortingOrder = _sortingLayer;
        _target->overrideSorting = own;
    }
    int _sortingLayer = 10;
};

// Texts and renderers in a scene sort themselves alike.
template <class T>
void Sort(Node& node, Property<T> Graphic::*ofText, Property<T> Renderer::*ofRenderer, T value) {
    if (auto* text = node.Get<Graphic>()) text->*ofText = value;
    else if (auto* renderer = node.Get<Renderer>()) renderer->*ofRenderer = value;
}

}

void RegisterAppearanceBinders() {
    Follows("CanvasGroupAlphaBinder", "_dataSource", "_component",
            [](CanvasGroup& group, float alpha) { group.alpha = alpha; },
            [](CanvasGroup& group, bool shown) { group.alpha = shown; });
    REGISTER_PARTS(CanvasGroupStateBinder);

    Follows("ImageColorBinder", "color", "_control", [](Graphic& graphic, Color color) { graphic.color = color; });
    Chooses("ImageColorStateBinder", {"_target", "_activeColor", "_inactiveColor", "_disableInactiveColor"},
            [](Graphic& graphic, Color color) { graphic.color = color; });
    Chooses("SpriteColorStateBinder", {"_spriteTarget", "_activeColor", "_inactiveColor", "_disableInactiveColor"},
            [](SpriteRenderer& renderer, Color color) { renderer.color = color; });
    REGISTER_PARTS(ColorMultiplier, ColorMultiplierStateBinder, DerivateColorBinder);

    REGISTER_PARTS(CanvasSortingBinder);
    Selects("MultiCanvasSortingStateBinder", "_target",
            Sets{"sortingLayerName", [](Canvas& canvas, SortingLayer layer) { canvas.sortingLayer = layer; }},
            Sets{"sortingOrder", [](Canvas& canvas, int order) { canvas.sortingOrder = order; }},
            Sets{"overrideSorting", [](Canvas& canvas, bool own) { canvas.overrideSorting = own; }});
    Switches("EnableCanvasSortingOverridingBinder", "_target", [](Canvas& canvas, bool own) { canvas.overrideSorting = own; });
    Follows("SortingOrderBinder", "_dataSource", "_control", [](Renderer& renderer, int order) { renderer.sortingOrder = order; });
    Selects("LayerStateBinder", "_target",
            Sets{"Layer", [](Node& node, int layer) { node.layer = layer; }},
            Sets{"SortOrder", [](Node& node, int order) { Sort(node, &Graphic::sortingOrder, &Renderer::sortingOrder, order); }},
            Sets{"SortingLayer", [](Node& node, SortingLayer layer) { Sort(node, &Graphic::sortingLayer, &Renderer::sortingLayer, layer); }});
}

}
