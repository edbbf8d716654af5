// Makes a tile's way. The model says where it belongs and by which kind of movement; the tile then hangs in that cell at
// once, and what is seen catches up. A new movement begins wherever the last one had got to.
#pragma once
#include "engine/component.h"
#include "framework/binders/tween_equation.h"
#include "match/board/tiles/tile_effects.h"
#include "match/core/api/enums/tiles.h"

namespace Harbix {
class ColorMultiplier;
}

namespace Lexaro {

class Foreground;
class GridLayout3D;
class TileDropTarget;
class TileModel;
class TileVM;

class TileAnimator final : public Component {
public:
    static void Describe(PartFields& f);

    Weak<GridLayout3D> Grid;  // none: that of the tile's layer
    const Ref<BoardTileFXModel> Effects = Make<BoardTileFXModel>();  // what it does, for those of its style

    void Bind(Ref<TileModel> tile);  // or null
    void FindPlace();  // if its grid was missing
    void Hold(Vec2 world, float size, float alpha);  // in the player's hand
    bool IsLifted() const;  // on its way, above the others

private:
    // As the tile is seen in its cell; at rest unless said.
    struct Pose {
        Vec2 at{};
        Vec2 scale{1, 1};
        float turn = 0;
        Color tint{};
    };
    Pose Current() const;
    void Take(const Pose& pose);
    Routine To(Pose pose, float seconds, EquationEnum equation = EquationEnum::CubicEaseOut, float arc = 0);
    Routine From(Pose pose, float delay, float seconds, EquationEnum equation, Pose end);
    Routine Later(float delay, Pose pose, float seconds, EquationEnum equation);

    void OnMove();
    void OnVisualState(TileVisualState state);
    void TakeStateOfPlace();
    Routine Movement(TileAnimationType type);
    void Play(Routine movement);
    TileDropTarget* Target() const;
    bool Hang();
    void Lift(bool isLifted);
    void TellEffects(bool isLifted);

    Routine Fly(float delay, float seconds, float arc);
    Routine Shuffle();
    Routine Deal();
    Routine Shake();
    Routine Wiggle();
    Routine Drop(float delay);
    Routine Flip();
    Routine Swap();
    Routine Suggest();
    Routine Collect(Vec2 at);
    Routine Vanish(Pose pose, float seconds);
    Routine Dance();
    Routine Hop();
    Routine Sparkle();
    Routine FlyScore();

    Weak<TileVM> _viewModel;
    Weak<ColorMultiplier> _colorMultiplier;
    Weak<Foreground> _foreground;
    Weak<RectTransform> _shadow;
    Ref<TileModel> _tile;
    bool _hasPlace = false;
    double _lastShuffle = -1;
    Connections _connections;
    Routines _routines;  // they go on while the tile is not seen: somebody may wait for them
    RoutineHandle _movement;
};

}
