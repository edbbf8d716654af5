// Shows one square of the board: its premium, and the marks that the match puts on it.
#pragma once
#include "engine/sprite.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/view_model.h"
#include "match/core/square_model.h"

namespace Engine {
class Image;
class Label;
}
namespace Harbix {
class ColorMultiplier;
}

namespace Lexaro {

class BoardTiles;
class StampImage;

// How squares with a certain premium look.
struct BoardSquareItem {
    static void Describe(PartFields& f);

    SquareModifier state{};
    Ref<Sprite> image;
    Color color;
    LocalizableString label;
    Color labelColor;
};

// How a group of squares is marked.
struct SquareOutlineData {
    static void Describe(PartFields& f);

    Ref<Sprite> stamp;
    Color color;
};

class BoardSquareConfig final : public Asset {
public:
    static void Describe(PartFields& f);

    const BoardSquareItem& GetItem(SquareModifier modifier) const;  // the first item if there is no other
    Ref<Sprite> Changing;  // for a square whose premium changes with each turn
    SquareOutlineData Hover, Outline, WordRadar, RadarFrame, Highlight;

private:
    std::vector<BoardSquareItem> _squares;
};

class SquareVM final : public ViewModel<SquareModel> {
public:
    static void Describe(PartFields& f);

    // Places the view on the cell of the board's grid that has the square's index.
    void Show(Ref<SquareModel> square, BoardTiles& board);
    void SetLight(Color light);

protected:
    void OnModelBind() override;
    void OnModelUpdate() override;
    void OnModelUnBind() override;

private:
    // A mark above the tiles or on the square itself. Its node is created when it is first shown.
    struct Mark {
        Weak<StampImage> image;
        Color color{1, 1, 1, 0};  // the colour to which it is fading
        RoutineHandle fading;
    };
    void ShowMark(Mark& mark, const SquareOutlineData& look, bool isOn, std::span<const int> group,
        Node* parent = nullptr);
    void MoveToCell();
    Routine Animate(SquareAnimationModel animation);
    void FollowBoardState(bool follows);
    Routine PulseUntilCovered();

    Ref<BoardSquareConfig> _config;
    Weak<Image> _image;
    Weak<Label> _label;
    Weak<ColorMultiplier> _light;
    Weak<BoardTiles> _board;
    Mark _hover, _outline, _wordRadar, _radarFrame, _highlight, _feedback;
    Connection _animated, _boardState;
    Routines _routines;
    RoutineHandle _pulsing;
};

}
