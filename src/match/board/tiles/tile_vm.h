// One tile on the screen. TileVM only shows its model: to move or mark a tile, change the model. TileAnimator
// and TileTouch, on the same node, animate the tile and let the player move it.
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

    // Creates the view of a tile, in the cell with the tile's index. It is destroyed together with the grid.
    static TileVM& Show(Ref<TileModel> tile, GridLayout3D& grid);
    // Creates the view of a tile on the grid of the tile's layer. It stays hidden while there is no such
    // grid.
    static TileVM& Show(Ref<TileModel> tile, Node& parent);
    void RetryPlacement();  // shows a tile that was hidden because its grid didn't exist
    void Remove();

    // ---- Played tiles, which are drawn as one shape ----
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
    bool WaitsToDance() const;  // whether the player's tile keeps its style, because it hasn't jumped yet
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
