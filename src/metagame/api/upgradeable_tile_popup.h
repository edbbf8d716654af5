// The base class of popups about a tile that the player can upgrade. They show all steps of the tile, and the
// selected step in detail.
#pragma once
#include "framework/mvvm/observable_list.h"
#include "framework/shell/api/popup_content.h"
#include "metagame/api/vanity_models.h"

namespace Lexaro {

class UpgradeableTilePopupContent : public PopupContent {
protected:
    void Fields(ObservableBinder& binder) override;
    // Derived classes call this in ProcessConfig. If no step has the key, the last one is selected.
    void Show(Ref<UpgradeableTileModel> tile, const Text& selectedKey);

    virtual void OnEarn() = 0;  // the player wants to earn the selected step
    // Called by the button of a step: true for collected, false for equipped.
    virtual void OnCollectOrEquip(bool collects) = 0;

    Observable<Ref<BaseVanityModel>> _model;  // the selected step
    Connections _connections;

private:
    void SelectStep(Ref<BaseVanityModel> step);
    void Refresh();

    Ref<UpgradeableTileModel> _tile;
    ObservableList<Ref<BaseVanityModel>> _tileCards{true};
    Observable<bool> _canEarn;
    Observable<Action<>> _onEarn{{this, &UpgradeableTilePopupContent::OnEarn}};
};

}
