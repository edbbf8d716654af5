// Moves a tile on the screen. The model says to which cell the tile belongs, and how it gets there. The
// tile's node becomes a child of that cell at once, and an animation makes up for the distance. A new
// movement starts where the last one has got to.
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

    Weak<GridLayout3D> Grid;  // null: the grid of the tile's layer
    // What the tile is doing, for the effects of its style.
    const Ref<BoardTileFXModel> Effects = Make<BoardTileFXModel>();

    void Bind(Ref<TileModel> tile);  // null: unbinds
    void RetryPlacement();  // tries again if the tile's grid didn't exist yet
    void DrawInHand(Vec2 world, float size, float alpha);  // draws the tile in the player's hand
    bool IsLifted() const;  // the tile is moving, and is drawn above the others

private:
    // How the tile is drawn, relative to its cell. The default values are those of a tile at rest.
    struct Pose {
        Vec2 at{};
        Vec2 scale{1, 1};
        float turn = 0;
        Color tint{};
    };
    Pose CurrentPose() const;
    void ApplyPose(const Pose& pose);
    Routine AnimateTo(
        Pose pose, float seconds, EquationEnum equation = EquationEnum::CubicEaseOut, float arc = 0);
    Routine AnimateFrom(Pose pose, float delay, float seconds, EquationEnum equation, Pose end);
    Routine AnimateLater(float delay, Pose pose, float seconds, EquationEnum equation);

    void OnMove();
    void OnVisualState(TileVisualState state);
    void ApplyStateOfPlace();
    Routine MovementFor(TileAnimationType type);
    void PlayMovement(Routine movement);
    TileDropTarget* FindCell() const;
    bool MoveToCell();
    void SetLifted(bool isLifted);
    void UpdateEffects(bool isLifted);

    struct Flight {
        float delay = 0;
        float seconds;
        float arc = 0;  // the height of the path above the straight line, at its middle
    };
    Routine Fly(Flight flight);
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
    bool _hasCell = false;
    double _lastShuffleTime = -1;
    Connections _connections;
    Routines _routines;  // go on while the tile is hidden, because others may wait for them
    RoutineHandle _movement;
};

}
