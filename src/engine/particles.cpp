#include "engine/particles.h"

#include "engine/app.h"
#include "engine/first_look.h"
#include "engine/node.h"
#include "engine/painter.h"
#include "engine/random.h"

namespace Engine {

static constexpr float radians = 3.14159265f / 180;
static float Within(Span span) {
    return span.min == span.max ? span.min : Random::Range(span.min, span.max);
}

void Particles::Play() {
    if (std::exchange(_playing, true)) return;
    _began = Time::Unscaled();
    _since = Time::Now();
    _due = 0;
    Emit(burst);
}
void Particles::Stop() {
    _playing = false;
}
void Particles::Clear() {
    _all.clear();
    App::PictureChanged();
}

void Particles::OnEnabled() {
    if (*playOnAwake) Play();
}
void Particles::OnDisabled() {
    Stop();
    Clear();
}

void Particles::Emit(int count) {
    for (; count > 0 && int(_all.size()) < *maxParticles; --count) {
        const float angle = Within(direction) * radians;
        const float fast = Within(speed);
        Vec2 half = *area / 2;
        _all.push_back({.place = {Within({-half.x, half.x}), Within({-half.y, half.y})},
            .velocity = {std::cos(angle) * fast, std::sin(angle) * fast},
            .age = 0,
            .life = std::max(0.01f, Within(lifetime)),
            .size = Within(startSize),
            .turn = Within(startRotation),
            .spin = Within(spin)});
    }
}

void Particles::OnTick() {
    float delta = Time::Delta();
    // A loop pauses when nobody seems to look at the screen.
    const bool rests = _playing && *loop && !IsLookedAt(_began);
    if (rests) _since += delta;
    if ((rests || !_playing) && _all.empty()) return;
    App::PictureChanged();
    for (auto& p : _all) {
        p.age += delta;
        p.velocity = p.velocity + *gravity * delta;
        p.place = p.place + p.velocity * delta;
        p.turn += p.spin * delta;
    }
    std::erase_if(_all, [](auto& p) { return p.age >= p.life; });
    if (rests || !_playing) return;
    if (Time::Now() - _since >= *duration) {
        if (!*loop) return Stop();
        _since += std::max(0.01f, *duration);
        Emit(burst);
    }
    _due += rate * delta;
    Emit(int(_due));
    _due -= std::floor(_due);
}

void Particles::OnDraw(Painter& painter) {
    if (painter.Picking() || _all.empty()) return;
    auto* picture = sprite->Get();
    auto uv = picture ? picture->OuterUv() : Engine::Rect{0, 0, 1, 1};
    auto half = [&](const Particle& p) {
        return p.size / 2 * (sizeOverLife->keys.empty() ? 1 : sizeOverLife->Evaluate(p.age / p.life));
    };
    auto add = [&](const Particle& p, Color color) {
        const Vec2 right = Vec2{std::cos(p.turn * radians), std::sin(p.turn * radians)} * half(p);
        const Vec2 up{-right.y, right.x};
        auto first = _mesh.Count();
        _mesh.AddQuad({}, uv, color);
        Vec2 corners[] = {
            p.place - right - up, p.place - right + up, p.place + right + up, p.place + right - up};
        for (size_t i = 0; i < 4; ++i) _mesh.vertices[first + i].position = corners[i];
    };
    _mesh.Clear();
    // The painter chooses the texture's size by the first quad, which must not be a tiny one. So the
    // largest particle is drawn first, too, invisibly.
    add(*std::ranges::max_element(_all, {}, half), {0, 0, 0, 0});
    for (auto& p : _all) add(p, startColor * colorOverLife->Evaluate(p.age / p.life));
    painter.Draw(_mesh, *Place(),
        {.texture = picture ? picture->texture : nullptr,
            .uv = uv,
            .material = material->Get(),
            .layer = sortingLayer,
            .order = sortingOrder,
            .sorted = true});
}

}
