#include "engine/drawing_parts.h"

#include "engine/canvas.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/particles.h"
#include "engine/parts.h"
#include "engine/video_player.h"

namespace Engine {

void Gradient::Key::Describe(PartFields& f) {
    f.Field("time", &Gradient::Key::time);
    f.Field("color", &Gradient::Key::color);
}

void Gradient::Describe(PartFields& f) {
    f.Field("keys", &Gradient::keys);
}

void Curve::Key::Describe(PartFields& f) {
    f.Field("time", &Curve::Key::time);
    f.Field("value", &Curve::Key::value);
    f.Field("in", &Curve::Key::in);
    f.Field("out", &Curve::Key::out);
}

void Curve::Describe(PartFields& f) {
    f.Field("keys", &Curve::keys);
}

void Span::Describe(PartFields& f) {
    f.Field("min", &Span::min);
    f.Field("max", &Span::max);
}

void CornerColors::Describe(PartFields& f) {
    f.Field("topLeft", &CornerColors::topLeft);
    f.Field("topRight", &CornerColors::topRight);
    f.Field("bottomLeft", &CornerColors::bottomLeft);
    f.Field("bottomRight", &CornerColors::bottomRight);
}

void GradientPreset::Describe(PartFields& f) {
    f.Field("colors", &GradientPreset::colors);
}

void SpriteSet::Describe(PartFields& f) {
    f.Field("sprites", &SpriteSet::sprites);
    f.Field("scale", &SpriteSet::scale);
}

void Camera::Describe(PartFields& f) {
    f.Field("size", &Camera::size);
    f.Field("depth", &Camera::depth);
    f.Field("mask", &Camera::mask);
    f.Field("viewport", &Camera::viewport);
    f.Field("clear", &Camera::clear);
    f.Field("background", &Camera::background);
    f.Field("target", &Camera::target);
}

void Canvas::Describe(PartFields& f) {
    f.Field("overrideSorting", &Canvas::overrideSorting);
    f.Field("sortingOrder", &Canvas::sortingOrder);
    f.Field("sortingLayer", &Canvas::sortingLayer);
    f.Field("camera", &Canvas::camera);
    f.Field("inWorld", &Canvas::inWorld);
}

void CanvasGroup::Describe(PartFields& f) {
    f.Field("alpha", &CanvasGroup::alpha);
    f.Field("interactable", &CanvasGroup::interactable);
    f.Field("blocksRaycasts", &CanvasGroup::blocksRaycasts);
    f.Field("ignoreParentGroups", &CanvasGroup::ignoreParentGroups);
}

void RectMask::Describe(PartFields& f) {
    f.Field("padding", &RectMask::padding);
}

void Mask::Describe(PartFields& f) {
    f.Field("showMaskGraphic", &Mask::showMaskGraphic);
}

void Graphic::Describe(PartFields& f) {
    f.Field("color", &Graphic::color);
    f.Field("material", &Graphic::material);
    f.Field("raycastTarget", &Graphic::raycastTarget);
    f.Field("sortingOrder", &Graphic::sortingOrder);
    f.Field("sortingLayer", &Graphic::sortingLayer);
}

void Image::Describe(PartFields& f) {
    Graphic::Describe(f);
    f.Field("sprite", &Image::sprite);
    f.Field("type", &Image::type);
    f.Field("preserveAspect", &Image::preserveAspect);
    f.Field("pixelsPerUnitMultiplier", &Image::pixelsPerUnitMultiplier);
    f.Field("fillCenter", &Image::fillCenter);
    f.Field("fillAmount", &Image::fillAmount);
    f.Field("fillMethod", &Image::fillMethod);
    f.Field("fillOrigin", &Image::fillOrigin);
    f.Field("fillClockwise", &Image::fillClockwise);
}

void RawImage::Describe(PartFields& f) {
    Graphic::Describe(f);
    f.Field("texture", &RawImage::texture);
    f.Field("uvRect", &RawImage::uvRect);
}

void Label::Describe(PartFields& f) {
    Graphic::Describe(f);
    f.Field("text", &Label::text);
    f.Field("font", &Label::font);
    f.Field("fontSize", &Label::fontSize);
    f.Field("autoSize", &Label::autoSize);
    f.Field("minFontSize", &Label::minFontSize);
    f.Field("maxFontSize", &Label::maxFontSize);
    f.Field("fontStyle", &Label::fontStyle);
    f.Field("alignment", &Label::alignment);
    f.Field("wrap", &Label::wrap);
    f.Field("overflow", &Label::overflow);
    f.Field("richText", &Label::richText);
    f.Field("characterSpacing", &Label::characterSpacing);
    f.Field("lineSpacing", &Label::lineSpacing);
    f.Field("margin", &Label::margin);
    f.Field("maxVisibleCharacters", &Label::maxVisibleCharacters);
    f.Field("useGradient", &Label::useGradient);
    f.Field("gradient", &Label::gradient);
    f.Field("gradientPreset", &Label::gradientPreset);
    f.Field("spriteSet", &Label::spriteSet);
}

void Renderer::Describe(PartFields& f) {
    f.Field("material", &Renderer::material);
    f.Field("sortingOrder", &Renderer::sortingOrder);
    f.Field("sortingLayer", &Renderer::sortingLayer);
}

void SpriteRenderer::Describe(PartFields& f) {
    Renderer::Describe(f);
    f.Field("sprite", &SpriteRenderer::sprite);
    f.Field("color", &SpriteRenderer::color);
    f.Field("drawMode", &SpriteRenderer::drawMode);
    f.Field("size", &SpriteRenderer::size);
    f.Field("flipX", &SpriteRenderer::flipX);
    f.Field("flipY", &SpriteRenderer::flipY);
}

void MeshFilter::Describe(PartFields&) {}

void MeshRenderer::Describe(PartFields& f) {
    Renderer::Describe(f);
}

void TrailRenderer::Describe(PartFields& f) {
    Renderer::Describe(f);
    f.Field("time", &TrailRenderer::time);
    f.Field("width", &TrailRenderer::width);
    f.Field("widthCurve", &TrailRenderer::widthCurve);
    f.Field("gradient", &TrailRenderer::gradient);
    f.Field("emitting", &TrailRenderer::emitting);
}

void Particles::Describe(PartFields& f) {
    Renderer::Describe(f);
    f.Field("sprite", &Particles::sprite);
    f.Field("playOnAwake", &Particles::playOnAwake);
    f.Field("loop", &Particles::loop);
    f.Field("duration", &Particles::duration);
    f.Field("rate", &Particles::rate);
    f.Field("burst", &Particles::burst);
    f.Field("maxParticles", &Particles::maxParticles);
    f.Field("lifetime", &Particles::lifetime);
    f.Field("speed", &Particles::speed);
    f.Field("direction", &Particles::direction);
    f.Field("startSize", &Particles::startSize);
    f.Field("startRotation", &Particles::startRotation);
    f.Field("spin", &Particles::spin);
    f.Field("area", &Particles::area);
    f.Field("gravity", &Particles::gravity);
    f.Field("startColor", &Particles::startColor);
    f.Field("colorOverLife", &Particles::colorOverLife);
    f.Field("sizeOverLife", &Particles::sizeOverLife);
}

void VideoPlayer::Describe(PartFields& f) {
    f.Field("url", &VideoPlayer::url);
    f.Field("audioTarget", &VideoPlayer::audioTarget);
}

void RegisterDrawing() {
    Assets::Register<Texture>("Texture", &Texture::LoadFrom);
    Assets::Register<Atlas>("Atlas", &Atlas::LoadFrom);
    Assets::Register<Sprite>("Sprite", &Sprite::LoadFrom);
    Assets::Register<Material>("Material", &Material::LoadFrom);
    Assets::RegisterData<SpriteSet>("SpriteSet");
    Assets::RegisterData<GradientPreset>("GradientPreset");

    Parts::Register<Camera>("Camera");
    Parts::Register<Canvas>("Canvas");
    Parts::Register<CanvasGroup>("CanvasGroup");
    Parts::Register<RectMask>("RectMask");
    Parts::Register<Mask>("Mask");
    Parts::Register<Image>("Image");
    Parts::Register<RawImage>("RawImage");
    Parts::Register<Label>("Label");
    Parts::Register<SpriteRenderer>("SpriteRenderer");
    Parts::Register<MeshFilter>("MeshFilter");
    Parts::Register<MeshRenderer>("MeshRenderer");
    Parts::Register<TrailRenderer>("TrailRenderer");
    Parts::Register<Particles>("Particles");
    Parts::Register<UiParticles>("UiParticles");
    Parts::Register<VideoPlayer>("VideoPlayer");
}

}
