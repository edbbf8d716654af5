// The player's hand on a tile: a press picks it up, it follows the pointer, and where it is let go the model is asked to
// put it down. The board hears of a mouse's click on the rack.
#pragma once
#include "engine/pointer.h"
#include "match/core/api/enums/tiles.h"

namespace Lexaro {

class GridLayout3D;
class TileAnimator;
class TileModel;

class TileTouch final : public Component, public IPointerDown, public IPointerUp, public IDrag {
public:
    static bool IsDragging();  // any tile; there is at most one
    static bool WasByFinger() { return _isFinger; }  // the last one; or else by the mouse
    static void Exchange(TileModel& inHand);  // from the rack to the open panel, or back
    static inline float TILE_DRAG_OFFSET = 30;  // above a finger, which would hide it
    static inline float TILE_RAYCAST_OFFSET = 0;  // where it looks for its square, above its middle

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    // there a click does it
    float Slack(const PointerEvent&) override { return IsInHand() && IsExchanged() ? 2.5f : 1; }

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
    Spot Under(Vec2 point) const;
    Vec2 Aim(Vec2 screen) const;
    float SizeOver(Spot spot) const;
    void Follow(Vec2 screen, float seconds);

    static inline Weak<TileTouch> _dragInstance;
    static inline bool _isFinger = false;

    int _pointer = Input::Mouse;
    double _pointerDownTime = 0;
    bool _wasHeldUp = false;  // by an earlier click
    Vec2 _grip;  // from the pointer to the tile's middle; it eases to where the tile is best seen
    float _size = 0;  // in the world
};

}
