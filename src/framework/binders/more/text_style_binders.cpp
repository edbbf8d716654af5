// Binders for the look of texts, and components whose size or position follows a text.
#include "engine/app.h"
#include "engine/gradient.h"
#include "engine/label.h"
#include "engine/layout.h"
#include "framework/assets/api/asset_service.h"
#include "framework/binders/binder_tables.h"
#include "framework/binders/register.h"
#include "framework/binders/tweener.h"
#include "framework/mvvm/geometry.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

namespace {

// ---- Colours and pictures ----

class TextGradientBinder final : public WithTarget<Component, Label> {
public:
    static void Describe(PartFields& f) {
        WithTarget::Describe(f, "_component");
        PART_FIELDS(f, TextGradientBinder, _topLeft, _topRight, _bottomLeft, _bottomRight);
    }

private:
    void OnStarted() override {
        WithTarget::OnStarted();
        if (!_target) return;
        _target->useGradient = true;
        for (auto& [source, corner] :
            {std::pair{&_topLeft, &CornerColors::topLeft}, {&_topRight, &CornerColors::topRight},
                {&_bottomLeft, &CornerColors::bottomLeft}, {&_bottomRight, &CornerColors::bottomRight}}) {
            source->Bind<Color>([this, corner](Color color) {
                CornerColors colors = _target->gradient;
                colors.*corner = color;
                _target->gradient = colors;
            });
        }
    }
    ObserverOf<Color> _topLeft, _topRight, _bottomLeft, _bottomRight;
};

// Loads the set of pictures that the text can contain.
class TextSpriteAssetConfigBinder final : public WithTarget<Component, Label> {
public:
    static void Describe(PartFields& f) {
        WithTarget::Describe(f, "_target");
        PART_FIELDS(f, TextSpriteAssetConfigBinder, _spriteAssetConfig);
    }

private:
    void OnStarted() override {
        WithTarget::OnStarted();
        _spriteAssetConfig.Bind<Ref<AssetConfig>>([this](const Ref<AssetConfig>& config) {
            if (!config || !config->IsValid()) return;
            _load = _assets->LoadAsset<SpriteSet>(
                *config,
                [this](auto& sprites) {
                    if (sprites && _target) _target->spriteSet = sprites;
                },
                AssetContext::GetParentContext(*this));
        });
    }
    ObserverOf<Ref<AssetConfig>> _spriteAssetConfig;
    Service<IAssetService> _assets;
    Connection _load;
};

// ---- Sizes and positions that follow a text, updated late in each frame ----

// Makes its node, such as a background, as wide as the text of another one, within limits.
class TextBackgroundBinder final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, TextBackgroundBinder, _text, _extraWidth, _minWidth, _fitInside);
    }

private:
    void OnLateTick() override {
        if (!_text) return;
        float width = std::max(_text->RenderedSize().x + _extraWidth, _minWidth);
        if (_fitInside) width = std::min(width, _fitInside->Size().x);
        if (width != Rect()->Size().x) Rect()->SetSizeKeepingAnchors(0, width);
    }
    Weak<Label> _text;
    float _extraWidth = 0, _minWidth = 0;
    Weak<RectTransform> _fitInside;  // its width is the upper limit
};

// Gives a label's own rectangle the size of the text.
class TextAffectRectTransformSize final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, TextAffectRectTransformSize, _affectWidth, _minWidth, _maxWidth, _affectHeight);
    }

private:
    void OnLateTick() override {
        auto* label = node->Get<Label>();
        if (!label) return;
        if (_affectWidth) {
            float width =
                _maxWidth > 0 ? std::min(_maxWidth, label->PreferredSize().x) : label->RenderedSize().x;
            ResizeAxis(0, std::max(width, _minWidth));
        }
        if (_affectHeight) ResizeAxis(1, label->RenderedSize().y);
    }
    void ResizeAxis(int axis, float size) {
        Vec2 now = Rect()->Size();
        if (std::abs(size - (axis == 0 ? now.x : now.y)) >= 0.1f) Rect()->SetSizeKeepingAnchors(axis, size);
    }
    bool _affectWidth = false, _affectHeight = false;
    float _minWidth = 0;
    float _maxWidth = 0;  // longer lines are wrapped; 0: no limit
};

// Places its node, such as an icon, beside a text: to the right if the node's pivot is at its left edge, and
// otherwise to the left.
class PositionNextToText final : public Component {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, PositionNextToText, _text, _margin); }

private:
    void OnLateTick() override {
        if (!_text) return;
        auto bounds = _text->TextBounds();
        float direction = Rect()->pivot->x != 0 ? -1 : 1;
        float x = _text->Place()->position->x + bounds.Center().x + direction * (bounds.width / 2 + _margin);
        if (Rect()->anchoredPosition->x != x) SetAxis(Rect()->anchoredPosition, &Vec2::x, x);
    }
    Weak<Label> _text;
    float _margin = 0;
};

// ---- Animated letters ----

// Makes the letters of a label appear one after the other. Each letter grows from its middle, and for a
// moment becomes larger than it is in the end.
class TMPTextScaler final : public MeshModifier {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, TMPTextScaler, _delay, _interval, _animationDurationPerChar, _strenght,
            _useCustomCurve, _customCurve, _reset);
        f.Check(&TMPTextScaler::CheckLabel);
    }

private:
    void OnCreated() override {
        _reset.Bind([this] { PlayAnimation(); });
        _reset.BindEnum([this](int) { PlayAnimation(); });
    }
    void OnEnabled() override { PlayAnimation(); }
    void PlayAnimation() {
        _elapsed = -_delay;
        _isPlaying = true;
        RedrawLabel();
    }
    void OnTick() override {
        if (!_isPlaying || Time::SmoothDelta() >= Tweener::MaxFrameSeconds) return;
        _elapsed += Time::SmoothDelta();
        float lastLetterStart = _interval * std::max(0.f, float(OwnLabel().Characters().size()) - 1);
        _isPlaying = _elapsed < lastLetterStart + _animationDurationPerChar;
        RedrawLabel();
    }
    void Modify(VertexBuffer& mesh) override {
        if (!_isPlaying) return;
        // If the text changes during the animation, the new one appears from the beginning.
        if (OwnLabel().text != _animatedText) _elapsed = -_delay;
        _animatedText = OwnLabel().text;
        float letterStart = 0;
        for (auto& character : OwnLabel().Characters()) {
            float scale =
                LetterScale(std::clamp((_elapsed - letterStart) / _animationDurationPerChar, 0.f, 1.f));
            letterStart += _interval;
            if (!character.visible) continue;
            std::span corners(&mesh.vertices.at(character.firstVertex), 4);
            Vec3 middle = Lerp(corners[0].position, corners[2].position, 0.5f);
            for (auto& corner : corners) corner.position = Lerp(middle, corner.position, scale);
        }
    }
    // The scale of a letter after this part of its animation.
    float LetterScale(float part) const {
        if (_useCustomCurve) return _customCurve.Evaluate(part);
        float x = part - 1;
        return x * x * ((_strenght + 1) * x + _strenght) + 1;
    }
    void RedrawLabel() { OwnLabel().MarkDirty(); }
    Label& OwnLabel() const { return *node->Get<Label>(); }
    void CheckLabel() const {
        if (!node->Get<Label>()) throw FormatError("its node has no Label");
    }

    float _delay = 0;         // seconds before the first letter
    float _interval = 0.06f;  // seconds from one letter to the next
    float _animationDurationPerChar = 0.3f;  // seconds
    float _strenght = 3.5f;                  // how much too large a letter becomes
    bool _useCustomCurve = false;
    Curve _customCurve;                           // a letter's scale; the time goes from 0 to 1
    ObserverOf<ObservableEvent, AnyEnum> _reset;  // restarts the animation
    Text _animatedText;
    float _elapsed = 0;
    bool _isPlaying = false;
};

// Gives a label's node the size of its text, within limits. _rectTransformToFit gets the same size, with
// _padding around it.
class TMPContextSizeFitter final : public SizeFitter {
public:
    static void Describe(PartFields& f) {
        SizeFitter::Describe(f);
        PART_FIELDS(f, TMPContextSizeFitter, _rectTransformToFit, _padding, _maxWidth, _maxHeight);
    }
    Vec2 SetTextAndFit(const Text& text) {
        if (auto* label = node->Get<Label>()) label->text = text;
        for (int axis : {0, 1}) LayoutAxis(axis);
        return _rectTransformToFit ? _rectTransformToFit->Size() : Rect()->Size();
    }
    void LayoutAxis(int axis) override {
        SizeFitter::LayoutAxis(axis);
        auto sizeOnAxis = [axis](Vec2 size) { return axis == 0 ? size.x : size.y; };
        const float maxSize = axis == 0 ? _maxWidth : _maxHeight;
        float size = sizeOnAxis(Rect()->Size());
        if (maxSize > 0 && size > maxSize) {
            size = maxSize;
            Rect()->SetSizeKeepingAnchors(axis, size);
        }
        if (!_rectTransformToFit) return;
        const float padding = axis == 0 ? _padding.left + _padding.right : _padding.bottom + _padding.top;
        _rectTransformToFit->SetSizeKeepingAnchors(axis, size + padding);
    }

private:
    Weak<RectTransform> _rectTransformToFit;
    Edges _padding;
    float _maxWidth = -1, _maxHeight = -1;  // 0 or less: no limit
};

}

void RegisterTextStyleBinders() {
    Follows("TextMeshBinder", "_text", "_control", [](Label& label, const Text& text) { label.text = text; });
    Follows("TextAlphaBinder", "_dataSource", "_component",
        [](Label& label, float alpha) { label.color = label.color->WithAlpha(alpha); });
    REGISTER_PARTS(TextGradientBinder, TextSpriteAssetConfigBinder, TextBackgroundBinder,
        TextAffectRectTransformSize, PositionNextToText, TMPTextScaler, TMPContextSizeFitter);
}

}
