// A short explanation over the board. The next click or key
// closes it, but not before HideTimeSeconds have passed.
#pragma once
#include "base/enum_names.h"
#include "framework/assets/api/asset_config.h"
#include "framework/mvvm/model_base.h"

namespace Lexaro {

enum class BoardTooltipState : int32_t { HIDE = 0, SHOW = 1 };
ENUM_NAMES(BoardTooltipState, HIDE, SHOW)

class BoardTooltipModel : public ModelBase {
public:
    // The constructor only stores the number of seconds. No timer starts here, so the waiting is
    // up to whoever shows the model.
    BoardTooltipModel(Text title, Text description, Ref<AssetConfig> icon, int hideTimeSeconds)
        : Title(std::move(title)),
          Description(std::move(description)),
          Icon(std::move(icon)),
          HideTimeSeconds(hideTimeSeconds) {}

    const Text Title, Description;
    const Ref<AssetConfig> Icon;
    const int HideTimeSeconds;
    // Change this through Show() and Close(). A direct assignment would raise no change.
    BoardTooltipState State = BoardTooltipState::HIDE;

    void Show() { ChangeState(BoardTooltipState::SHOW); }
    void Close() { ChangeState(BoardTooltipState::HIDE); }

private:
    // The new state is stored before the change is raised, so a listener that reads State sees the
    // new one. Show() on a shown tooltip raises nothing.
    void ChangeState(BoardTooltipState state) {
        const BoardTooltipState oldState = std::exchange(State, state);
        if (oldState != state) RaiseChange();
    }
};

}
