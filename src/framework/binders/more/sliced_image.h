// A picture cut into nine cells along its borders, for frames and bars. It can do more than Image's own
// sliced type: cells can be left out, one side can show the mirrored picture of the other, and fillAmount
// fills one cell after the other.
#pragma once
#include "engine/image.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

class SlicedImage final : public Image {
public:
    enum class FillDirection : int32_t { Right = 0, Left = 1, Up = 2, Down = 3 };
    enum class Mirroring : int32_t {
        None = 0,
        LeftOnRight = 1,
        RightOnLeft = 2,
        TopOnBottom = 3,
        BottomOnTop = 4
    };

    Property<FillDirection> _fillDirection{this, FillDirection::Right};
    Property<Mirroring> _mirrorOption{this, Mirroring::None};
    Property<bool> _topLeftEnabled{this, true}, _topCenterEnabled{this, true}, _topRightEnabled{this, true};
    Property<bool> _midLeftEnabled{this, true}, _midCenterEnabled{this, false}, _midRightEnabled{this, true};
    Property<bool> _bottomLeftEnabled{this, true}, _bottomCenterEnabled{this, true},
        _bottomRightEnabled{this, true};
    Property<bool> _enableOverrideBorders{this, false};
    // In pixels of the texture. They replace the picture's own borders if _enableOverrideBorders is set.
    Property<Edges> _overrideBorders{this};

    Signal<float> OnFillAmountUpdate;

    static void Describe(PartFields& f);

protected:
    void BuildMesh(VertexBuffer& mesh) override;
    void OnPropertyChanged(const void* property) override;

private:
    struct Cell {
        Engine::Rect place, uv;
        float filledPart = 0;  // the filled part of the cell; 1 or more: all of it
    };
    Edges Borders() const;
    void MirrorCells(Cell (&cells)[3][3], const Edges& border) const;
    void DrawCell(VertexBuffer& mesh, Cell cell) const;
};
ENUM_NAMES(SlicedImage::FillDirection, Right, Left, Up, Down)
ENUM_NAMES(SlicedImage::Mirroring, None, LeftOnRight, RightOnLeft, TopOnBottom, BottomOnTop)

}
