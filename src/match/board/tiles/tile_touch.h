// Lets the player move a tile with a finger or the mouse. A press picks the tile up, and it follows the
// pointer. When the player lets go, the model is asked to put it down there. A mouse click on a tile of the
// rack is also reported to the board.
#pragma once
#include "engine/pointer.h"
#include "match/core/api/enums/tiles.h"

namespace Lexaro {

class GridLayout3D;
class TileAnimator;
class TileModel;

class TileTouch final : public Component, public IPointerDown, public IPointerUp, public IDrag {
public:
    static bool IsDragging();  // whether the player holds any tile
    static bool WasLastDragByFinger() { return _isFinger; }  // false: the mouse moved the last tile
    static void ToggleExchanged(TileModel& tile);  // moves a tile from the rack to the open panel, or back
    static inline float TILE_DRAG_OFFSET = 30;  // how far above the finger a tile is drawn, to be seen
    static inline float TILE_RAYCAST_OFFSET = 0;  // how far above its middle a tile looks for its square

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    // While tiles are exchanged, a click moves a tile. So the pointer may move farther before a drag begins.
    float DragSlack(const PointerEvent&) override { return IsInHand() && IsExchanged() ? 2.5f : 1; }

private:
    void OnDraw(Painter& painter) override;
    void OnLateTick() override;
    void OnDisabled() override;

    TileModel& Model() const;
    bool CanPickUp() const;
    bool IsInHand() const;
    bool IsExchanged() const;

    struct Spot {
        TileLayer layer = TileLayer::VOID;
        int index = -1;
    };
    Spot FindSpot(Vec2 point) const;
    Vec2 TilePosition(Vec2 screen) const;
    float SizeOver(Spot spot) const;
    void FollowPointer(Vec2 screen, float seconds);

    static inline Weak<TileTouch> _dragInstance;
    static inline bool _isFinger = false;

    int _pointer = Input::Mouse;
    double _pointerDownTime = 0;
    bool _wasHeldUp = false;  // an earlier click had already raised the tile
    Vec2 _grip;  // from the pointer to the tile's middle
    float _size = 0;  // in world units
};

}
