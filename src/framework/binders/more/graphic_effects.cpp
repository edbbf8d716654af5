// Components that change the graphic of their node: they move its picture, lay another one over it, or show a
// blurred picture of the screen.
#include "engine/app.h"
#include "engine/blurred_screen.h"
#include "engine/image.h"
#include "engine/particles.h"
#include "engine/random.h"
#include "framework/binders/binder_tables.h"
#include "framework/binders/picture_layers.h"
#include "framework/binders/register.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

namespace {

enum class UVAnimationStartMode : int32_t { Resume = 0, Reset = 1, Randomize = 2, Synchronized = 3 };
ENUM_NAMES(UVAnimationStartMode, Resume, Reset, Randomize, Synchronized)

// Shifts, scales and turns the picture within its graphic. With _animationEnabled, the picture keeps moving.
class UIAnimateUV final : public MeshModifier {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, UIAnimateUV, _offset, _scale, _angle, _animationEnabled, _moveSpeed,
            _animationStartMode, _useUnscaledTime);
    }
    void Modify(VertexBuffer& mesh) override {
        const float angle = _angle * 3.14159265f / 180;
        const float cosine = std::cos(angle);
        const float sine = std::sin(angle);
        auto* graphic = node->Get<Graphic>();
        // The part of the texture that contains the picture.
        auto area = graphic ? graphic->TextureArea() : Engine::Rect{0, 0, 1, 1};
        Vec2 scale{1 / _scale->x, 1 / _scale->y};
        for (auto& vertex : mesh.vertices) {
            Vec2 position{(vertex.uv0.x - area.x) / area.width, (vertex.uv0.y - area.y) / area.height};
            Vec2 rotated{position.x * cosine - position.y * sine, position.x * sine + position.y * cosine};
            position = _animationEnabled ? rotated * scale - _currentOffset : (rotated - _offset) * scale;
            vertex.uv0 = area.Min() + position * area.Size();
        }
    }

private:
    void OnEnabled() override {
        using enum UVAnimationStartMode;
        bool isMoving = *_moveSpeed != Vec2();
        if (!_animationEnabled || _animationStartMode == Reset ||
            (_animationStartMode == Randomize && !isMoving)) {
            _currentOffset = _offset;
        } else if (_animationStartMode == Randomize) {
            _currentOffset = {2 * Random::Value(), 2 * Random::Value()};
        }
        EnsureTextureRepeats();
        MeshModifier::OnEnabled();
    }
    // Gives the graphic a texture that repeats beyond its edges, unless it has one already.
    void EnsureTextureRepeats() {
        constexpr auto repeats = [](const Ref<Texture>& texture) {
            return !texture || texture->wrap == Texture::Wrap::Repeat;
        };
        if (auto* image = node->Get<Image>()) {
            if (*image->sprite && !repeats((*image->sprite)->texture)) {
                image->sprite = MakeRepeating(**image->sprite);
            }
        } else if (auto* raw = node->Get<RawImage>(); raw && !repeats(raw->texture)) {
            raw->texture = MakeRepeating(Sprite(raw->texture))->texture;
        }
    }
    void OnTick() override {
        EnsureTextureRepeats();
        if (!_animationEnabled || *_moveSpeed == Vec2()) return;
        bool isSynchronized = _animationStartMode == UVAnimationStartMode::Synchronized;
        double time = _useUnscaledTime ? Time::Unscaled() : Time::Now();
        float delta = _useUnscaledTime ? Time::UnscaledDelta() : Time::Delta();
        // Keeps the offset small, so that it stays exact.
        auto wrapOffset = [](double offset, float scale) {
            return float(std::fmod(offset, 2 / double(scale)));
        };
        Vec2 start = isSynchronized ? *_offset : _currentOffset;
        double elapsed = isSynchronized ? time : delta;
        _currentOffset = {wrapOffset(start.x + elapsed * _moveSpeed->x, _scale->x),
            wrapOffset(start.y + elapsed * _moveSpeed->y, _scale->y)};
        if (auto* graphic = node->Get<Graphic>()) graphic->MarkDirty();
    }

    Property<Vec2> _offset{this}, _scale{this, {1, 1}};
    Property<float> _angle{this, 0};
    Property<bool> _animationEnabled{this, false};
    Property<Vec2> _moveSpeed{this};  // in widths and heights of the picture, per second
    UVAnimationStartMode _animationStartMode = UVAnimationStartMode::Resume;
    bool _useUnscaledTime = false;
    Vec2 _currentOffset;
};

// Lays a second picture over the picture of its Image.
class UIExtraImage final : public WithTarget<Component, Image> {
public:
    static void Describe(PartFields& f) {
        WithTarget::Describe(f, "_graphic");
        PART_FIELDS(f, UIExtraImage, _sprite, _color, _layerMode, _sizeMode);
    }

private:
    void OnEnabled() override {
        if (!_target) _target = node->Get<Image>();
        if (!_target || !*_target->sprite || !_sprite) return;
        _originalSprite = *_target->sprite;
        _target->sprite =
            MakeLayered(*_originalSprite, *_sprite, _color, _layerMode, _sizeMode == ImageSizeMode::Tiled);
    }
    void OnDisabled() override {
        if (_target && _originalSprite) _target->sprite = std::exchange(_originalSprite, nullptr);
    }
    Ref<Sprite> _sprite;
    Ref<Sprite> _originalSprite;  // the image's own picture, restored when this component is disabled
    Color _color;
    LayerMode _layerMode = LayerMode::Normal;
    ImageSizeMode _sizeMode = ImageSizeMode::Stretch;
};

// The blur takes twice as many passes as the number says.
enum class BlurQuality : int16_t { FAST = 1, NORMAL = 2, BEST = 3 };
ENUM_NAMES(BlurQuality, FAST, NORMAL, BEST)

// When its state is set, it shows a blurred picture of the current screen behind the node's siblings. The
// picture stays the same until the binder has been disabled.
class BlurBinder final : public StateBinderBase {
public:
    static void Describe(PartFields& f) {
        StateBinderBase::Describe(f);
        PART_FIELDS(f, BlurBinder, _blurQuality);
    }

private:
    void OnBind(bool) override {
        if (std::exchange(_isVisible, true)) return;
        node->GetOrAdd<RawImage>().texture = BlurredScreen(2 * int(_blurQuality));
        node->SetSiblingIndex(0);
    }
    void OnDisabled() override { _isVisible = false; }
    BlurQuality _blurQuality = BlurQuality::NORMAL;
    bool _isVisible = false;
};

}

void RegisterGraphicEffects() {
    REGISTER_PARTS(UIAnimateUV, UIExtraImage, BlurBinder);
}

}
