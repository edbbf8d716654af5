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
    void Show(Ref<UpgradeableTileModel> tile, const Text& selectedKey);

    virtual void OnEarn() = 0;
    virtual void OnCollectOrEquip(bool collects) = 0;

    Observable<Ref<BaseVanityModel>> _model;  // the selected step
    Connections _connections;

private:
    void Select(Ref<BaseVanityModel> chosen);
    void Refresh();

    Ref<UpgradeableTileModel> _tile;
    ObservableList<Ref<BaseVanityModel>> _tileCards{true};
    Observable<bool> _canEarn;
    Observable<Action<>> _onEarn{{this, &UpgradeableTilePopupContent::OnEarn}};
};

}
