// What changes how the graphic beside it looks: a picture that moves within it, one laid over it, a glint, a colour or a
// material's values from data.
#include "engine/app.h"
#include "engine/blurred_screen.h"
#include "engine/image.h"
#include "engine/painter.h"
#include "engine/particles.h"
#include "engine/random.h"
#include "framework/assets/api/asset_service.h"
#include "framework/binders/binder_tables.h"
#include "framework/binders/picture_layers.h"
#include "framework/binders/register.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

namespace {

// ---- A picture that moves ----

enum class UVAnimationStartMode : int32_t { Resume = 0, Reset = 1, Randomize = 2, Synchronized = 3 };
ENUM_NAMES(UVAnimationStartMode, Resume, Reset, Randomize, Synchronized)

// Shifts, scales and turns the picture within its graphic, also on and on.
class UIAnimateUV final : public MeshModifier {
public:
    static void Describe(PartFields& f) {
        // _currentOffset isn't listed, as it is the state of the running animation and not a
        // setting.
        PART_FIELDS(f, UIAnimateUV, _offset, _scale, _angle, _animationEnabled, _moveSpeed, _animationStartMode, _useUnscaledTime);
    }
    // The texture coordinates are first brought into the picture's own range of 0 to 1, then
    // turned about its origin, scaled and shifted, and at last put back into the picture's area of
    // the texture. Dividing by _scale makes the picture larger: with a scale of 2, the graphic's
    // far edge shows the picture's middle, 1 / 2 = 0.5.
    void Modify(VertexBuffer& mesh) override {
        float angle = _angle * 3.14159265f / 180, c = std::cos(angle), s = std::sin(angle);
        auto* graphic = node->Get<Graphic>();
        auto area = graphic ? graphic->TextureArea() : Engine::Rect{0, 0, 1, 1};  // of a picture among others
        Vec2 scale{1 / _scale->x, 1 / _scale->y};
        for (auto& vertex : mesh.vertices) {
            Vec2 at{(vertex.uv0.x - area.x) / area.width, (vertex.uv0.y - area.y) / area.height};
            Vec2 turned{at.x * c - at.y * s, at.x * s + at.y * c};
            // The moving offset is subtracted after the scaling, the fixed one before it, so the
            // same number shifts differently. At x = 1 with a scale of 2 and an offset of 0.5, the
            // animated result is 1 / 2 - 0.5 = 0 and the other one (1 - 0.5) / 2 = 0.25.
            at = _animationEnabled ? turned * scale - _currentOffset : (turned - _offset) * scale;
            vertex.uv0 = area.Min() + at * area.Size();
        }
    }

private:
    void OnEnabled() override {
        using enum UVAnimationStartMode;
        bool moves = *_moveSpeed != Vec2();
        // With the animation on, Resume keeps the offset it had when the part was switched off,
        // and Synchronized computes its own in OnTick. Randomize without a speed takes _offset, so
        // that a picture that stands still is where the settings put it.
        if (!_animationEnabled || _animationStartMode == Reset || (_animationStartMode == Randomize && !moves)) _currentOffset = _offset;
        else if (_animationStartMode == Randomize) _currentOffset = {2 * Random::Value(), 2 * Random::Value()};
        Repeat();
        MeshModifier::OnEnabled();
    }
    // Beyond its edge the picture begins again.
    void Repeat() {
        // A missing texture counts as repeating, so nothing is exchanged for it.
        constexpr auto repeats = [](const Ref<Texture>& texture) { return !texture || texture->wrap == Texture::Wrap::Repeat; };
        if (auto* image = node->Get<Image>()) {
            if (*image->sprite && !repeats((*image->sprite)->texture)) image->sprite = Repeating(**image->sprite);
        } else if (auto* raw = node->Get<RawImage>(); raw && !repeats(raw->texture)) {
            raw->texture = Repeating(Sprite(raw->texture))->texture;
        }
    }
    void OnTick() override {
        // This comes before the return below because a picture that stands still can also reach
        // beyond its edge, through its offset or scale, and because another sprite may have been
        // set since the last tick.
        Repeat();
        if (!_animationEnabled || *_moveSpeed == Vec2()) return;
        bool together = _animationStartMode == UVAnimationStartMode::Synchronized;
        double time = _useUnscaledTime ? Time::Unscaled() : Time::Now();
        float delta = _useUnscaledTime ? Time::UnscaledDelta() : Time::Delta();
        // The place stays a double until the remainder is taken, so that a large clock time
        // doesn't swallow the small steps between frames. fmod keeps the sign: with a negative
        // speed and a scale of 1, the offset runs from 0 towards -2.
        auto wrap = [](double at, float scale) { return float(std::fmod(at, 2 / double(scale))); };  // two rounds are as none
        // Synchronized computes the place from the clock alone, so parts with the same settings
        // agree no matter when they were enabled. With a speed of 0.5, a scale of 1 and no offset,
        // a time of 5 gives 2.5, wrapped to 0.5. The other modes add the frame's delta to the
        // place they had.
        Vec2 from = together ? *_offset : _currentOffset;
        double elapsed = together ? time : delta;
        _currentOffset = {wrap(from.x + elapsed * _moveSpeed->x, _scale->x), wrap(from.y + elapsed * _moveSpeed->y, _scale->y)};
        // The offset takes effect in Modify, so the mesh has to be built again.
        if (auto* graphic = node->Get<Graphic>()) graphic->MarkDirty();
    }

    Property<Vec2> _offset{this}, _scale{this, {1, 1}};
    Property<float> _angle{this, 0};
    Property<bool> _animationEnabled{this, false};
    Property<Vec2> _moveSpeed{this};  // whole pictures a second
    UVAnimationStartMode _animationStartMode = UVAnimationStartMode::Resume;
    bool _useUnscaledTime = false;
    Vec2 _currentOffset;
};

// ---- A picture over another ----

// Lays a second picture over that of its image.
class UIExtraImage final : public Aimed<Component, Image> {
public:
    static void Describe(PartFields& f) {
        Aimed::Describe(f, "_graphic");
        PART_FIELDS(f, UIExtraImage, _sprite, _color, _layerMode, _sizeMode);
    }

private:
    void OnEnabled() override {
        if (!_target) _target = node->Get<Image>();
        // If a sprite is missing, _plain stays empty, which tells OnDisabled that there is nothing
        // to put back.
        if (!_target || !*_target->sprite || !_sprite) return;
        _plain = *_target->sprite;
        _target->sprite = Layered(*_plain, *_sprite, _color, _layerMode, _sizeMode == ImageSizeMode::Tiled);
    }
    void OnDisabled() override {
        // The exchange empties _plain, so an old sprite can't be put back a second time.
        if (_target && _plain) _target->sprite = std::exchange(_plain, nullptr);
    }
    Ref<Sprite> _sprite, _plain;
    Color _color;
    LayerMode _layerMode = LayerMode::Normal;
    ImageSizeMode _sizeMode = ImageSizeMode::Stretch;
};

// ---- A glint ----

// A band of light runs across the image once each time it appears, within its shape.
class FastUIGlint final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, FastUIGlint, _glintDuration, _glintDelay, _glintColor, _glintWidth);
    }

private:
    void OnEnabled() override { Start(Sweep()); }
    void OnDisabled() override { _clip = 1; }
    // _clip runs from 0 to 1 while the band crosses, and at 1 OnDraw leaves the band out. So it is
    // 1 during the delay, and it is set to 1 after the loop, which ends short of it, with one more
    // redraw to remove the last band. With a duration of 0 the loop doesn't run, so nothing is
    // divided by 0.
    Routine Sweep() {
        _clip = 1;
        co_await Seconds(_glintDelay);
        for (float t = 0; t < _glintDuration; t += Time::Delta()) {
            _clip = t / _glintDuration;
            App::PictureChanged();
            co_await NextFrame();
        }
        _clip = 1;
        App::PictureChanged();
    }
    // The image's own picture once more, lit where the band crosses it: leaning a little, and fading to both sides.
    void OnDraw(Painter& painter) override {
        auto* image = node->Get<Image>();
        if (_clip >= 1 || painter.Picking() || !image || !*image->sprite) return;
        // One material serves all glints. It is made at the first draw that needs it.
        static const auto light = Make<Material>(Text(Material::Additive));
        constexpr float strips = 12, lean = 0.4f;
        auto area = Rect()->LocalRect();
        // At a _clip of 0 the band lies wholly to the left of the image, at 1 wholly to the right.
        // For an image from x = 0 with a width of 200 and a height of 100, and a band of 120, the
        // tilt is 40 and `from` goes from -160 to 200.
        float tilt = lean * area.height, from = area.x - _glintWidth - tilt + (area.width + _glintWidth + tilt) * _clip;
        auto lit = [&](Vec2 at) {
            // `place` goes from 0 to 1 across the band, whose edge moves right by 0.4 for each
            // unit up. The strength is 1 in the middle and 0 at the edges, and the last line
            // smooths it: a place of 0.125 gives a strength of 0.25, and 0.0625 * 2.5 = 0.156 of
            // the colour's alpha.
            float place = (at.x - from - lean * (at.y - area.y)) / _glintWidth, strength = std::max(0.f, 1 - std::abs(2 * place - 1));
            return Color32(_glintColor.WithAlpha(_glintColor.a * strength * strength * (3 - 2 * strength)));
        };
        _mesh.Clear();
        auto& whole = image->Mesh();
        for (size_t i = 0; i + 3 < whole.Count(); i += 4) {  // quads, as images have them
            // Vertices 0 and 2 of a quad are taken as opposite corners, which is enough to get its
            // rectangle.
            auto &low = whole.vertices[i], &high = whole.vertices[i + 2];
            auto place = Engine::Rect::Between(low.position.Flat(), high.position.Flat());
            auto uv = Engine::Rect::Between(low.uv0, high.uv0);
            // Colours are set at corners and blended between them, so a single quad couldn't show
            // how the light swells and fades. With a band of 120 and a tilt of 40, each strip is
            // 160 / 12 = 13.3 wide.
            for (float x = from, step = (_glintWidth + tilt) / strips; x < from + _glintWidth + tilt; x += step) {
                float left = std::max(place.x, x), right = std::min(place.x + place.width, x + step);
                if (right <= left || place.width <= 0) continue;
                // The texture coordinates are cut in the same proportion as the strip, so that it
                // shows the part of the picture that it covers.
                _mesh.AddQuad({left, place.y, right - left, place.height},
                              {uv.x + uv.width * (left - place.x) / place.width, uv.y, uv.width * (right - left) / place.width, uv.height}, _glintColor);
                // AddQuad takes one colour, so the corners it has just appended are coloured again
                // by their own positions. Upper and lower corners differ, and so the light leans
                // although the strips are upright.
                for (auto& corner : std::span(_mesh.vertices).last(4)) corner.color = lit(corner.position.Flat());
            }
        }
        painter.Draw(_mesh, *Place(), {image->MainTexture(), image->TextureArea(), light.Get(), image->sortingLayer, image->sortingOrder});
    }

    float _glintDuration = 1, _glintDelay = 0;  // seconds
    Color _glintColor{1, 1, 1, 0.35f};
    float _glintWidth = 120;
    float _clip = 1;  // how far the band has come
    VertexBuffer _mesh;
};

// ---- What lies behind ----

enum class BlurQuality : int16_t { FAST = 1, NORMAL = 2, BEST = 3 };  // twice so many passes
ENUM_NAMES(BlurQuality, FAST, NORMAL, BEST)

// When its state changes, the screen as it then is stands blurred behind the node's siblings, until it is switched off.
class BlurBinder final : public StateBinderBase {
public:
    static void Describe(PartFields& f) {
        StateBinderBase::Describe(f);
        PART_FIELDS(f, BlurBinder, _blurQuality);
    }

private:
    void OnBind(bool) override {
        // The state itself doesn't matter. The first call since the part was switched off takes
        // the picture of the screen, and later ones keep it.
        if (std::exchange(_isVisible, true)) return;
        node->GetOrAdd<RawImage>().texture = BlurredScreen(2 * int(_blurQuality));
        node->SetSiblingIndex(0);
    }
    void OnDisabled() override { _isVisible = false; }
    BlurQuality _blurQuality = BlurQuality::NORMAL;
    bool _isVisible = false;
};

// ---- A colour from data ----

struct ColorAsset final : Asset {
    // The type needs its namespace because the field has the same name.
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

class GraphicColor final : public Aimed<Component, Graphic> {
public:
    static void Describe(PartFields& f) {
        Aimed::Describe(f, "_graphicComponent");
        PART_FIELDS(f, GraphicColor, _colorAsset);
    }
    // GraphicColorBinder can call this before OnEnabled has run, so the target is looked up here.
    // A null asset leaves the colour as it is. The asset isn't stored: the next enabling applies
    // _colorAsset again.
    void UpdateColor(const Ref<ColorAsset>& asset) {
        if (!_target) _target = node->Get<Graphic>();
        if (asset && _target) _target->color = asset->Color;
    }

private:
    void OnEnabled() override { UpdateColor(_colorAsset); }
    Ref<ColorAsset> _colorAsset;
};

class GraphicColorBinder final : public Component {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, GraphicColorBinder, _graphicColorAsset); }

private:
    void OnCreated() override {
        auto& color = node->GetOrAdd<GraphicColor>();
        _graphicColorAsset.Bind<Ref<ColorAsset>>([&color](const Ref<ColorAsset>& asset) { color.UpdateColor(asset); });
        _graphicColorAsset.Bind<Ref<AssetConfig>>([this, &color](const Ref<AssetConfig>& config) {
            // The previous load is dropped first, also for a null config, so that its late result
            // can't replace a newer colour.
            _load = {};
            if (config) _load = _assets->LoadAsset<ColorAsset>(*config, [&color](auto& asset) { color.UpdateColor(asset); });
        });
    }
    ObserverOf<Ref<ColorAsset>, Ref<AssetConfig>> _graphicColorAsset;
    Service<IAssetService> _assets;
    Connection _load;
};

// ---- A material's values, for clips to move ----

enum class SupportedPropertyType : int32_t { Color = 0, Float = 1, Vector = 2 };
ENUM_NAMES(SupportedPropertyType, Color, Float, Vector)

class UIMaterialExposer final : public Aimed<Component, Graphic> {
public:
    struct PropertyValue {
        Text _name;
        Engine::Color _value;  // of a number only the first part counts
        SupportedPropertyType _type = SupportedPropertyType::Float;
        static void Describe(PartFields& f) { PART_FIELDS(f, PropertyValue, _name, _value, _type); }
        friend bool operator==(const PropertyValue&, const PropertyValue&) = default;
    };
    static void Describe(PartFields& f) {
        Aimed::Describe(f, "_graphic");
        PART_FIELDS(f, UIMaterialExposer, _prop0, _prop1, _prop2, _prop3);
    }

private:
    void OnEnabled() override { OnLateTick(); }
    // _lastAssigned has to be cleared as well. Otherwise OnLateTick would find unchanged values
    // after the next enabling, return early and leave the graphic with its plain material.
    void OnDisabled() override {
        if (_target && _base) _target->material = std::exchange(*_base, nullptr);
        _base.reset();
        _lastAssigned.clear();
    }
    void OnLateTick() override {
        if (!_target) _target = node->Get<Graphic>();
        std::vector<PropertyValue> values;
        for (auto& value : {_prop0, _prop1, _prop2, _prop3}) {
            // A slot without a name is unused. If no slot has one from the start, the list equals
            // the empty _lastAssigned, and the graphic keeps its material without a copy.
            if (!value._name.Empty()) values.push_back(value);
        }
        if (!_target || values == _lastAssigned) return;
        // This must happen before the copy is assigned below. An optional that holds null means
        // that the graphic had no material, an empty one that nothing has been taken yet.
        if (!_base) _base = *_target->material;
        // The copy is made from the base and not from the last copy, so a value whose slot has
        // lost its name returns to that of the base.
        auto own = *_base ? (*_base)->Copy() : Make<Material>();
        for (auto& value : values) {
            if (value._type == SupportedPropertyType::Float) own->Set(value._name, value._value.r);
            else own->Set(value._name, value._value);
        }
        _target->material = own;
        _lastAssigned = std::move(values);
    }
    PropertyValue _prop0, _prop1, _prop2, _prop3;
    std::vector<PropertyValue> _lastAssigned;
    std::optional<Ref<Material>> _base;  // what the graphic had
};

// Particles that show one picture over another.
class ParticleSystemOverlayMaterialBinder final : public Aimed<Component, Particles> {
public:
    static void Describe(PartFields& f) {
        Aimed::Describe(f, "_system");
        PART_FIELDS(f, ParticleSystemOverlayMaterialBinder, _foregroundSource, _backgroundSource, _background, _foreground,
            _adjustX, _adjustY, _adjustScale);
    }

private:
    void OnStarted() override {
        Aimed::OnStarted();
        // The sprites from the fields are shown first, and bound ones replace them when they come.
        Show();
        _foregroundSource.Bind<Ref<Sprite>>([this](const Ref<Sprite>& sprite) { Take(_foreground, sprite); });
        _backgroundSource.Bind<Ref<Sprite>>([this](const Ref<Sprite>& sprite) { Take(_background, sprite); });
    }
    void Take(Ref<Sprite>& layer, const Ref<Sprite>& sprite) {
        // An empty sprite leaves the layer as it was.
        if (!sprite) return;
        layer = sprite;
        Show();
    }
    void Show() {
        // A foreground alone changes nothing, while a background alone is shown as it is.
        if (!_target || !_background) return;
        _target->sprite = _foreground ? Layered(*_background, *_foreground, {}, LayerMode::Normal, false, {_adjustX, _adjustY}, _adjustScale) : _background;
    }
    ObserverOf<Ref<Sprite>> _foregroundSource, _backgroundSource;
    Ref<Sprite> _background, _foreground;
    float _adjustX = 0, _adjustY = 0, _adjustScale = 1;  // of the upper one, in parts of the lower one's size
};

}

void RegisterGraphicEffects() {
    Assets::RegisterData<ColorAsset>("ColorAsset");
    Assets::RegisterData<StringAsset>("StringAsset");
    Assets::RegisterData<Vector3Asset>("Vector3Asset");
    REGISTER_PARTS(UIAnimateUV, UIExtraImage, FastUIGlint, BlurBinder, GraphicColor, GraphicColorBinder, UIMaterialExposer,
        ParticleSystemOverlayMaterialBinder);
}

}
