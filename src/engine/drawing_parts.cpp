/*
 * Tells the engine which fields of the drawing types can be described from outside, and makes
 * those types known to it. Each Describe function hands its fields to the PartFields it is given;
 * a type built on Graphic or Renderer first passes the same object to its base, so that one pass
 * collects both sets. RegisterDrawing then registers the assets and the components. A new
 * component needs both steps: a Describe that reaches its fields and an entry in the list at the
 * end.
 */
#include "engine/drawing_parts.h"

#include "engine/canvas.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/particles.h"
#include "engine/parts.h"
#include "engine/video_player.h"

namespace Engine {

// Gradient lists only its keys, so what a single key consists of is described here, separately.
// Curve is split in the same way.
void Gradient::Key::Describe(PartFields& f) {
    PART_FIELDS(f, Gradient::Key, time, color);
}

void Gradient::Describe(PartFields& f) {
    PART_FIELDS(f, Gradient, keys);
}

void Curve::Key::Describe(PartFields& f) {
    PART_FIELDS(f, Curve::Key, time, value, in, out);
}

void Curve::Describe(PartFields& f) {
    PART_FIELDS(f, Curve, keys);
}

void Span::Describe(PartFields& f) {
    PART_FIELDS(f, Span, min, max);
}

void CornerColors::Describe(PartFields& f) {
    PART_FIELDS(f, CornerColors, topLeft, topRight, bottomLeft, bottomRight);
}

void GradientPreset::Describe(PartFields& f) {
    PART_FIELDS(f, GradientPreset, colors);
}

void SpriteSet::Describe(PartFields& f) {
    PART_FIELDS(f, SpriteSet, sprites, scale);
}

void Camera::Describe(PartFields& f) {
    PART_FIELDS(f, Camera, size, depth, mask, viewport, clear, background, target);
}

void Canvas::Describe(PartFields& f) {
    PART_FIELDS(f, Canvas, overrideSorting, sortingOrder, sortingLayer, camera, inWorld);
}

void CanvasGroup::Describe(PartFields& f) {
    PART_FIELDS(f, CanvasGroup, alpha, interactable, blocksRaycasts, ignoreParentGroups);
}

void RectMask::Describe(PartFields& f) {
    PART_FIELDS(f, RectMask, padding);
}

void Mask::Describe(PartFields& f) {
    PART_FIELDS(f, Mask, showMaskGraphic);
}

// These fields are shared by Image, RawImage and Label, which call this function before adding
// their own. A field added here reaches all three.
void Graphic::Describe(PartFields& f) {
    PART_FIELDS(f, Graphic, color, material, raycastTarget, sortingOrder, sortingLayer);
}

void Image::Describe(PartFields& f) {
    Graphic::Describe(f);
    PART_FIELDS(f, Image, sprite, type, preserveAspect, pixelsPerUnitMultiplier, fillCenter, fillAmount,
        fillMethod, fillOrigin, fillClockwise);
}

void RawImage::Describe(PartFields& f) {
    Graphic::Describe(f);
    PART_FIELDS(f, RawImage, texture, uvRect, preserveAspect);
}

void Label::Describe(PartFields& f) {
    Graphic::Describe(f);
    PART_FIELDS(f, Label, text, font, fontSize, autoSize, minFontSize, maxFontSize, fontStyle, alignment,
        wrap, overflow, richText, characterSpacing, lineSpacing, margin, maxVisibleCharacters, useGradient,
        gradient, gradientPreset, spriteSet);
    // Passes the address of the check instead of calling it, so PartFields decides when it runs.
    // By now the fields of Graphic and Label have both been listed.
    f.Check(&Label::CheckFont);
}

void Renderer::Describe(PartFields& f) {
    PART_FIELDS(f, Renderer, material, sortingOrder, sortingLayer);
}

void SpriteRenderer::Describe(PartFields& f) {
    Renderer::Describe(f);
    PART_FIELDS(f, SpriteRenderer, sprite, color, drawMode, size, flipX, flipY);
}

// Has no fields to offer, but is still registered below like the other components.
void MeshFilter::Describe(PartFields&) {}

void MeshRenderer::Describe(PartFields& f) {
    // Adds nothing of its own; material and sorting come from Renderer.
    Renderer::Describe(f);
}

void TrailRenderer::Describe(PartFields& f) {
    Renderer::Describe(f);
    PART_FIELDS(f, TrailRenderer, time, width, widthCurve, gradient, emitting);
}

void Particles::Describe(PartFields& f) {
    Renderer::Describe(f);
    PART_FIELDS(f, Particles, sprite, playOnAwake, loop, duration, rate, burst, maxParticles, lifetime, speed,
        direction, startSize, startRotation, spin, area, gravity, startColor, colorOverLife, sizeOverLife);
}

void VideoPlayer::Describe(PartFields& f) {
    PART_FIELDS(f, VideoPlayer, url, audioTarget);
}

void RegisterDrawing() {
    Assets::Register<Texture>("Texture", &Texture::LoadFrom);
    Assets::Register<Atlas>("Atlas", &Atlas::LoadFrom);
    Assets::Register<Sprite>("Sprite", &Sprite::LoadFrom);
    Assets::Register<Material>("Material", &Material::LoadFrom);
    // These two name no loading function, unlike the four assets above. Their content is the plain
    // fields listed in their Describe functions.
    Assets::RegisterData<SpriteSet>("SpriteSet");
    Assets::RegisterData<GradientPreset>("GradientPreset");

    REGISTER_PARTS(Camera, Canvas, CanvasGroup, RectMask, Mask, Image, RawImage, Label, SpriteRenderer,
        MeshFilter, MeshRenderer, TrailRenderer, Particles, UiParticles, VideoPlayer);
}

}
