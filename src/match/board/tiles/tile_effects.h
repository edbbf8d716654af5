// What a tile's style draws behind it and in front of it: a trail while it is carried, a puff where it lands.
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
    LandingType LandingState{};  // where it is on its way to

    void Set(DragType drag, LandingType landing);
};
ENUM_NAMES(BoardTileFXModel::DragType, None, Manual, AI)
ENUM_NAMES(BoardTileFXModel::LandingType, None, Board, Rack, SwapRack)

// The root of an effect that follows what its tile does.
class BoardTileFXVM final : public ViewModel<BoardTileFXModel> {
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;

    Observable<BoardTileFXModel::DragType> _dragState;
    Observable<BoardTileFXModel::LandingType> _landingState;
};

// Keeps at most one effect under its node.
class BoardTileFXLoader final : public Component {
public:
    // or null; the same again changes nothing
    void Show(const Ref<Template>& effect, const Ref<BoardTileFXModel>& model);

private:
    Ref<Template> _kind;
    Weak<Node> _effect;
};

}
