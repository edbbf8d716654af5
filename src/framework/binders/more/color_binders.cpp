// Binders for colours: they set a ColorMultiplier, derive a colour from a picture, load colours from files,
// or follow a gradient.
#include "engine/canvas.h"
#include "engine/image.h"
#include "engine/particles.h"
#include "engine/renderer.h"
#include "framework/assets/api/asset_service.h"
#include "framework/binders/binder_tables.h"
#include "framework/binders/color_multiplier.h"
#include "framework/binders/gradient_image.h"
#include "framework/binders/register.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

namespace {

// Switches a ColorMultiplier between two colours as the bound state changes and, with _affectHSV,
// between two hsv values as well.
class ColorMultiplierStateBinder final : public StateBinderBase {
public:
    static void Describe(PartFields& f) {
        StateBinderBase::Describe(f);
        PART_FIELDS(f, ColorMultiplierStateBinder, _control, _activeColor, _inactiveColor,
            _disableInactiveColor, _affectHSV, _activeHSV, _inactiveHSV);
    }

private:
    void OnStart() override {
        if (!_control) _control = &node->GetOrAdd<ColorMultiplier>();
    }
    void OnBind(bool state) override {
        // With _disableInactiveColor, a false state changes nothing: after true and then false,
        // the multiplier still has _activeColor.
        if (!_control || (!state && _disableInactiveColor)) return;
        _control->color = state ? _activeColor : _inactiveColor;
        if (_affectHSV) _control->hsv = state ? _activeHSV : _inactiveHSV;
    }
    Weak<ColorMultiplier> _control;
    Color _activeColor, _inactiveColor;
    bool _disableInactiveColor = false, _affectHSV = false;
    // Used only with _affectHSV. Without it, the multiplier keeps the hsv that it has.
    Vec3 _activeHSV{0, 1, 1}, _inactiveHSV{0, 1, 1};
};

// Gives an image a typical colour of a picture. It takes samples from all over the picture, ignores those
// that are transparent or nearly white, and picks the one of medium brightness.
class DerivateColorBinder final : public WithTarget<Component, Image> {
public:
    static void Describe(PartFields& f) {
        WithTarget::Describe(f, "_image");
        PART_FIELDS(f, DerivateColorBinder, _sprite, _samples, _alphaTreshold, _whiteTreshold,
            _medianModifier, _saturation, _brightness, _hue);
    }

private:
    void OnStarted() override {
        WithTarget::OnStarted();
        // A null sprite, or one without a usable sample, leaves the image in the colour that it
        // had.
        _sprite.Bind<Ref<Sprite>>([this](const Ref<Sprite>& sprite) {
            if (!sprite || !_target) return;
            if (auto color = DeriveColor(*sprite)) ApplyColor(*color);
        });
    }
    // The caller must have checked _target. The colour is set in any case, the three numbers only
    // if the image has a material.
    void ApplyColor(Color color) {
        _target->color = color;
        if (!*_target->material) return;
        auto& material = **_target->material;
        material.Set("_Sat", _saturation);
        material.Set("_Val", _brightness);
        material.Set("_Hue", _hue);
    }
    // The result is one of the samples, not an average, so it is a colour that really occurs in
    // the picture. Empty if no sample passes both thresholds.
    std::optional<Color> DeriveColor(const Sprite& sprite) const {
        std::vector<Color> usableColors;
        // Rounds the number of samples up to a full square: 16 gives 4 for each side, and 10 also
        // gives 4, so 16 samples are taken. Zero or less counts as 1.
        int samplesPerSide = int(std::ceil(std::sqrt(float(std::max(_samples, 1)))));
        for (int i = 0; i < samplesPerSide * samplesPerSide; ++i) {
            // Takes the middle of each cell of the grid. With 4 for each side, sample 5 is in
            // column 1 and row 1, at (0.375, 0.375).
            Vec2 position{(float(i % samplesPerSide) + 0.5f) / float(samplesPerSide),
                (float(i / samplesPerSide) + 0.5f) / float(samplesPerSide)};
            // The position runs from 0 to 1 within the sprite, so it is mapped to the sprite's own
            // area of the texture, which may hold other pictures too.
            Color color = sprite.texture->Sample(sprite.OuterUv().Min() + position * sprite.OuterUv().Size());
            float luminance = 0.299f * color.r + 0.587f * color.g + 0.114f * color.b;
            if (color.a > _alphaTreshold && luminance < _whiteTreshold) usableColors.push_back(color);
        }
        if (usableColors.empty()) return {};
        // Sorts by the plain sum of the channels. The weighted luminance above serves only to
        // reject samples that are nearly white.
        std::ranges::stable_sort(usableColors, {}, [](const Color& c) { return c.r + c.g + c.b; });
        // The limit of 0.999 keeps the index inside the list: of 16 colours, 0.5 picks index 8,
        // and 1 picks index 15 instead of 16.
        auto index = size_t(std::clamp(_medianModifier, 0.f, 0.999f) * float(usableColors.size()));
        // A sample may be partly transparent, but the image is always given an opaque colour.
        return usableColors[index].WithAlpha(1);
    }
    ObserverOf<Ref<Sprite>> _sprite;
    int _samples = 16;
    float _alphaTreshold = 0.1f, _whiteTreshold = 0.9f;
    float _medianModifier = 0.5f;  // from 0 for the darkest sample to 1 for the brightest
    float _saturation = 1, _brightness = 1, _hue = 344;  // set in the image's material, if it has one
};

// Shows the colour that a gradient has at the observed number. Raises _onColorChange when this is a different
// colour.
class GradientBinder final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, GradientBinder, _rangeToObserve, _image, _sprite, _colorMultiplier, _gradient,
            _triggerEventOnlyOnLower);
    }

private:
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _onColorChange); }
    void OnStarted() override {
        // Looks at the node only if the file names no target at all. A named _colorMultiplier is
        // therefore not overruled by a Graphic that happens to be on the same node.
        if (!_image && !_sprite && !_colorMultiplier) {
            _image = node->Get<Graphic>();
            _sprite = node->Get<SpriteRenderer>();
        }
        _rangeToObserve.Bind<float>([this](float value) {
            Color color = _gradient.Evaluate(value);
            Paint(color);
            // Stores the new pair and keeps the old one for the comparison. For the first number
            // there is no old pair, so it is painted but not reported.
            auto previous = std::exchange(_lastShown, std::pair(value, color));
            const bool isNewColor = previous && previous->second != color;
            const bool isReported = isNewColor && (value < previous->first || !_triggerEventOnlyOnLower);
            // With _triggerEventOnlyOnLower, a fall from 0.8 to 0.5 is reported if the colour
            // differs, but a rise back to 0.8 is not. A number of 0 or less is painted without the
            // event.
            if (isReported && value > 0) _onColorChange.Raise();
        });
    }
    // Paints one target only: the image comes before the sprite, and the sprite before the
    // multiplier.
    void Paint(Color color) {
        if (_image) {
            _image->color = color;
        } else if (_sprite) {
            _sprite->color = color;
        } else {
            // A ColorMultiplier is added only here, at the first painting, when there is nothing
            // else to paint.
            if (!_colorMultiplier) _colorMultiplier = &node->GetOrAdd<ColorMultiplier>();
            _colorMultiplier->color = color;
        }
    }
    ObserverOf<float> _rangeToObserve;
    // What gets the colour: the first of these that the file names, or else what there is on this node.
    Weak<Graphic> _image;
    Weak<SpriteRenderer> _sprite;
    Weak<ColorMultiplier> _colorMultiplier;
    Gradient _gradient;
    bool _triggerEventOnlyOnLower = true;  // raise _onColorChange only when the number falls
    ObservableEvent _onColorChange;
    std::optional<std::pair<float, Color>> _lastShown;
};

// The type is written as Engine::Color because the field has the same name and would otherwise
// hide it.
struct ColorAsset final : Asset {
    Engine::Color Color;
    static void Describe(PartFields& f) { PART_FIELDS(f, ColorAsset, Color); }
};

struct StringAsset final : Asset {
    Text String;
    static void Describe(PartFields& f) { PART_FIELDS(f, StringAsset, String); }
};

struct Vector3Asset final : Asset {
    Vec3 Vector3;
    static void Describe(PartFields& f) { PART_FIELDS(f, Vector3Asset, Vector3); }
};

// Gives a graphic the colour of an asset, either its own _colorAsset or one that
// GraphicColorBinder passes to UpdateColor.
class GraphicColor final : public WithTarget<Component, Graphic> {
public:
    static void Describe(PartFields& f) {
        WithTarget::Describe(f, "_graphicComponent");
        PART_FIELDS(f, GraphicColor, _colorAsset);
    }
    void UpdateColor(const Ref<ColorAsset>& asset) {
        // UpdateColor is also called from outside, so it looks for the Graphic itself if no target
        // is set yet. A null asset leaves the colour as it is.
        if (!_target) _target = node->Get<Graphic>();
        if (asset && _target) _target->color = asset->Color;
    }

private:
    // Without a _colorAsset this does nothing, so a colour that came from GraphicColorBinder stays
    // when the node is enabled again.
    void OnEnabled() override { UpdateColor(_colorAsset); }
    Ref<ColorAsset> _colorAsset;
};

// Accepts a ColorAsset directly, or an AssetConfig from which the ColorAsset is loaded first. Both
// ways end in UpdateColor of the GraphicColor on the same node.
class GraphicColorBinder final : public Component {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, GraphicColorBinder, _graphicColorAsset); }

private:
    void OnCreated() override {
        auto& color = node->GetOrAdd<GraphicColor>();
        _graphicColorAsset.Bind<Ref<ColorAsset>>(
            [&color](const Ref<ColorAsset>& asset) { color.UpdateColor(asset); });
        _graphicColorAsset.Bind<Ref<AssetConfig>>([this, &color](const Ref<AssetConfig>& config) {
            // Gives up the connection of the previous load before a new one starts, and also when
            // the config is null. The graphic keeps its colour until another asset arrives.
            _load = {};
            if (config) {
                _load = _assets->LoadAsset<ColorAsset>(
                    *config, [&color](auto& asset) { color.UpdateColor(asset); });
            }
        });
    }
    ObserverOf<Ref<ColorAsset>, Ref<AssetConfig>> _graphicColorAsset;
    Service<IAssetService> _assets;
    Connection _load;
};

}

void RegisterColorBinders() {
    REGISTER_PARTS(
        ColorMultiplierStateBinder, DerivateColorBinder, GradientBinder, GraphicColor, GraphicColorBinder);
    // The source can be a number or a bool. A bool is converted to the alpha, so true gives 1 and
    // false gives 0.
    Follows(
        "CanvasGroupAlphaBinder", "_dataSource", "_component",
        [](CanvasGroup& group, float alpha) { group.alpha = alpha; },
        [](CanvasGroup& group, bool shown) { group.alpha = shown; });
    Chooses("SpriteColorStateBinder",
        {"_spriteTarget", "_activeColor", "_inactiveColor", "_disableInactiveColor"},
        [](SpriteRenderer& renderer, Color color) { renderer.color = color; });
    Selects("MultipleGradientStatesBinder", "_target",
        Sets{"Gradient", [](UIGradient& gradient, const Ref<GradientAsset>& colors) {
                 gradient._gradientAsset = colors;
             }});
    // These types are asset data and not components, so they are registered by name here instead
    // of in REGISTER_PARTS.
    Assets::RegisterData<ColorAsset>("ColorAsset");
    Assets::RegisterData<StringAsset>("StringAsset");
    Assets::RegisterData<Vector3Asset>("Vector3Asset");
}

}
