// One square of the board as it is shown.
#pragma once
#include "engine/math.h"
#include "framework/mvvm/model_base.h"
#include "match/core/api/enums/squares.h"
#include "rules/play/api/enums/game.h"

namespace Lexaro {

enum class GlowStates : int32_t {
    INIT = 0,
    ON = 1,
    OFF = 2,  // and was on before
};
ENUM_NAMES(GlowStates, INIT, ON, OFF)

enum class SquareLayer : int32_t { DEFAULT = 0, HIGHLIGHT = 1 };
ENUM_NAMES(SquareLayer, DEFAULT, HIGHLIGHT)

class SquareModel : public ModelBase {
public:
    // A glow around several squares. What a square draws of it follows from its neighbours among them.
    struct Glow {
        GlowStates State = GlowStates::INIT;
        std::vector<int> Squares;

        void Show(std::vector<int> squares);
        bool Hide();  // whether it was on
    };

    SquareModel(int index, SquareModifier modifier, GameMode mode, SquareTemplate forcedTemplate = SquareTemplate::Invalid);

    const int Index;
    SquareModifier Modifier;
    SquareTemplate Template;
    SquareLayer Layer{};
    bool IsTileHovering = false;
    bool IsOccupied = false;  // only of squares that multiply something
    bool IsDisabled = false;  // can't be played
    bool IsHidden = false;
    Glow Outline, WordRadar, Highlight;

    void SetTileHover(bool hovering) { Set(IsTileHovering, hovering); }
    void SetLayer(SquareLayer layer) { Set(Layer, layer); }
    void SetHidden(bool hidden) { Set(IsHidden, hidden); }
    void SetDisabled(bool disabled) { Set(IsDisabled, disabled); }
    void SetOccupied(bool occupied);

    void CalculateOutline(std::vector<int> squares);
    void CalculateHighlight(std::vector<int> squares);
    void CalculateWordRadar(std::vector<int> squares);  // again: off
    void ResetHighlight();
    void ResetStamp(bool resetOccupied, bool resetWordRadar);

private:
    template <class T>
    void Set(T& member, T value) {
        if (std::exchange(member, value) != value) RaiseChange();
    }
};

}
