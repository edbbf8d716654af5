// One square of the board, as it is shown.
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
    OFF = 2,  // after it was on
};
ENUM_NAMES(GlowStates, INIT, ON, OFF)

enum class SquareLayer : int32_t { DEFAULT = 0, HIGHLIGHT = 1 };
ENUM_NAMES(SquareLayer, DEFAULT, HIGHLIGHT)

enum class SquareAnimationType : int32_t { NONE = 0, ACTIVATE = 1, SPIN = 2, FLY = 3 };

struct SquareAnimationModel {
    ::Lexaro::SquareAnimationType SquareAnimationType{};
    float Delay = 0;
    int FlyingFromIndex = -1;
    Action<int> Callback;  // called with the square's index at the end
};

class SquareModel : public ModelBase {
public:
    // A glow around several squares. What each of them draws depends on which of its neighbours glow, too.
    struct Glow {
        GlowStates State = GlowStates::INIT;
        std::vector<int> Squares;

        void Show(std::vector<int> squares);
        bool Hide();  // false if it was off already
    };

    SquareModel(int index, SquareModifier modifier, GameMode mode,
        SquareTemplate forcedTemplate = SquareTemplate::Invalid);

    const int Index;
    SquareModifier Modifier;
    SquareTemplate Template;
    SquareLayer Layer{};
    bool IsTileHovering = false;
    bool IsOccupied = false;  // by a tile; not kept for squares without a modifier
    bool IsDisabled = false;  // no tile can be laid there
    bool IsHidden = false;
    Glow Outline, WordRadar, Highlight;
    Glow EducationFeedback;  // the coach's opinion of a move, in EducationFeedbackColor
    Color EducationFeedbackColor;
    Text FtueGameObjectName;  // the name by which a tutorial finds the view
    Signal<const SquareAnimationModel&> OnSpecialAnimation;

    void SetTileHover(bool hovering) { Set(IsTileHovering, hovering); }
    void SetLayer(SquareLayer layer) { Set(Layer, layer); }
    void SetHidden(bool hidden) { Set(IsHidden, hidden); }
    void SetDisabled(bool disabled) { Set(IsDisabled, disabled); }
    void SetFtueGameObjectName(Text name) { Set(FtueGameObjectName, std::move(name)); }
    void SetOccupied(bool occupied);

    void CalculateOutline(std::vector<int> squares);
    void CalculateHighlight(std::vector<int> squares);
    void CalculateWordRadar(std::vector<int> squares);  // if it's on already, switches it off
    void ResetHighlight();
    void ShowEducationFeedbackHighlight(std::vector<int> squares, Color color);
    void HideEducationFeedbackHighlight();
    void ResetStamp(bool resetOccupied, bool resetWordRadar);

    void SetSpecialAnimation(SquareAnimationType type, float delay, Action<int> callback = {});
    // Changes the modifier, while a premium flies here from another square.
    void Fly(int fromIndex, float delay, SquareModifier modifier, Action<int> callback = {});

private:
    template <class T>
    void Set(T& member, T value) {
        const bool hasChanged = std::exchange(member, value) != value;
        if (hasChanged) RaiseChange();
    }
};

}
