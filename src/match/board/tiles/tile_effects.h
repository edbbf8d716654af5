// The effects of a tile's style, which are drawn behind and in front of the tile: for example a trail while
// the tile moves, and a puff where it lands.
#pragma once
#include "framework/mvvm/view_model.h"

namespace Engine {
class Template;
}

namespace Lexaro {

class BoardTileFXModel : public ModelBase {
public:
    enum class DragType : int32_t { None = 0, Manual = 1, AI = 2 };  // AI: a booster or the opponent moves it
    enum class LandingType : int32_t { None = 0, Board = 1, Rack = 2, SwapRack = 3 };

    DragType DragState{};
    LandingType LandingState{};  // where the tile is about to land

    void Set(DragType drag, LandingType landing);
};
ENUM_NAMES(BoardTileFXModel::DragType, None, Manual, AI)
ENUM_NAMES(BoardTileFXModel::LandingType, None, Board, Rack, SwapRack)

// The root of an effect. Its fields tell the effect what the tile is doing.
class BoardTileFXVM final : public ViewModel<BoardTileFXModel> {
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;

    Observable<BoardTileFXModel::DragType> _dragState;
    Observable<BoardTileFXModel::LandingType> _landingState;
};

// Keeps at most one effect under its node.
class BoardTileFXLoader final : public Component {
public:
    // Replaces the effect, unless it is the same one. Null removes it.
    void Show(const Ref<Template>& effect, const Ref<BoardTileFXModel>& model);

private:
    Ref<Template> _effectTemplate;
    Weak<Node> _effect;
};

}
