// Shows a short explanation over the board.
#pragma once
#include "framework/mvvm/view_model.h"
#include "match/board/board_tooltip.h"

namespace Lexaro {

// The fields are copies that OnModelUpdate refills. ShowTooltip and CloseTooltip don't touch them:
// they call the model, whose State decides what _state holds.
class BoardTooltipVM final : public ViewModel<BoardTooltipModel> {
public:
    void ShowTooltip();
    void CloseTooltip();

private:
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;

    Observable<BoardTooltipState> _state;
    Observable<Text> _title, _description;
    Observable<Ref<AssetConfig>> _icon;
    Observable<Action<>> _onClick;
};

}
