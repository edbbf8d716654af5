// One square of the board as it is shown.
#pragma once
#include "base/signal.h"
#include "engine/math.h"
#include "framework/mvvm/action.h"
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

enum class SquareAnimationType : int32_t { NONE = 0, ACTIVATE = 1, SPIN = 2, FLY = 3 };

struct SquareAnimationModel {
    ::Lexaro::SquareAnimationType SquareAnimationType{};
    float Delay = 0;
    int FlyingFromIndex = -1;
    Action<int> Callback;  // with the square's index, when it has ended
};

class SquareModel : public ModelBase {
public:
    // A glow around several squares. What a square draws of it follows from its neighbours among them.
    struct Glow {
        GlowStates State = GlowStates::INIT;
        std::vector<int> Squares;

        void Show(std::vector<int> squares);
        bool Hide();  // whether it was on
    };

    SquareModel(int index, SquareModifier modifier, GameMode mode,
        SquareTemplate forcedTemplate = SquareTemplate::Invalid);

    const int Index;
    SquareModifier Modifier;
    SquareTemplate Template;
    SquareLayer Layer{};
    bool IsTileHovering = false;
    bool IsOccupied = false;  // only of squares that multiply something
    bool IsDisabled = false;  // can't be played
    bool IsHidden = false;
    Glow Outline, WordRadar, Highlight;
    Glow EducationFeedback;  // what a coach says of a move, in a colour
    Color EducationFeedbackColor;
    Text FtueGameObjectName;  // by which a tutorial finds its view
    Signal<const SquareAnimationModel&> OnSpecialAnimation;

    void SetTileHover(bool hovering) { Set(IsTileHovering, hovering); }
    void SetLayer(SquareLayer layer) { Set(Layer, layer); }
    void SetHidden(bool hidden) { Set(IsHidden, hidden); }
    void SetDisabled(bool disabled) { Set(IsDisabled, disabled); }
    void SetFtueGameObjectName(Text name) { Set(FtueGameObjectName, std::move(name)); }
    void SetOccupied(bool occupied);

    void CalculateOutline(std::vector<int> squares);
    void CalculateHighlight(std::vector<int> squares);
    void CalculateWordRadar(std::vector<int> squares);  // again: off
    void ResetHighlight();
    void ShowEducationFeedbackHighlight(std::vector<int> squares, Color color);
    void HideEducationFeedbackHighlight();
    void ResetStamp(bool resetOccupied, bool resetWordRadar);

    void SetSpecialAnimation(SquareAnimationType type, float delay, Action<int> callback = {});
    // a premium comes from another square
    void Fly(int fromIndex, float delay, SquareModifier modifier, Action<int> callback = {});

private:
    template <class T>
    void Set(T& member, T value) {
        if (std::exchange(member, value) != value) RaiseChange();
    }
};

}
