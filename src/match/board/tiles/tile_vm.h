// One tile on the screen. It shows its model and never changes its place by itself: who wants a tile moved or marked
// tells the model. TileAnimator, on the same node, makes the way; TileTouch hears the player.
//
//   auto letter = Make<TileModel>("q", 10, locale, false, 0, TileLayer::CUSTOM);
//   TileVM::Show(letter, grid);
//   letter->SetAnimationState(TileAnimationType::INTRO_SHOW, true);
#pragma once
#include "framework/mvvm/view_model.h"
#include "match/core/tile_model.h"

namespace Engine {
class Image;
class Label;
}

namespace Lexaro {

class BoardSquareConfig;
class BoardTileFXLoader;
class GridLayout3D;
class StampImage;
class TileAnimator;
struct StampCalculateData;

class TileVM final : public ViewModel<TileModel> {
public:
    static void Describe(PartFields& f);

    // in the cell with its index; it goes with the grid
    static TileVM& Show(Ref<TileModel> tile, GridLayout3D& grid);
    // on the grid of its layer; waits unseen while there is none
    static TileVM& Show(Ref<TileModel> tile, Node& home);
    void FindPlace();  // if it waits
    void Remove();

    // ---- Played tiles are drawn as one shape ----
    bool IsStampable() const;
    bool IsStamped() const;
    void SetStamp(const std::optional<StampCalculateData>& shape);

    void SetLight(Color light);
    void SetFaceDown(bool isFaceDown);

protected:
    void OnModelBind() override;
    void OnModelUnBind() override;
    void OnModelUpdate() override;

private:
    static TileVM& Create(Node& parent);
    void OnVisualState(TileVisualState state);
    void Paint();
    void PaintPremium();

    Weak<TileAnimator> _animator;
    Weak<Image> _shadow, _body, _topper, _premium;
    Ref<BoardSquareConfig> _squares;
    Weak<StampImage> _stamp;
    Weak<Label> _letter, _score;
    Weak<BoardTileFXLoader> _behindFXLoader, _frontFXLoader;
    Color _light;
    bool _isFaceDown = false;
    Connections _connections;
};

}
