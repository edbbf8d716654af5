/*
 * Shows the steps of an upgradeable tile as cards and keeps one of them selected. Show builds a
 * card from each upgrade and connects its callbacks, then every change of the tile or of the
 * masters' event runs Refresh, which copies the upgrades into the cards and selects the current
 * step again. Show has to come first, because the other methods rely on the tile and cards that it
 * stores.
 */
#include "metagame/api/upgradeable_tile_popup.h"

#include "framework/assets/api/localizable_string.h"
#include "metagame/api/metagame_objects.h"
#include "modes/api/masters_service.h"

namespace Lexaro {

void UpgradeableTilePopupContent::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _model, _tileCards, _canEarn, _onEarn);
    PopupContent::Fields(binder);
}

void UpgradeableTilePopupContent::Show(Ref<UpgradeableTileModel> tile, const Text& selectedKey) {
    _tile = std::move(tile);
    titleString =
        LocalizableString{"COMMODITY_NAME:" + _tile->Collection->Dto->Key, _tile->Collection->Dto->Name}
            .Localize();
    Ref<BaseVanityModel> selected;
    for (auto& step : _tile->Upgrades) {
        auto card = Make<VanityTileModel>(*step);
        card->Selected = {this, &UpgradeableTilePopupContent::SelectStep};
        card->OnCollectedOrEquipped = {this, &UpgradeableTilePopupContent::OnCollectOrEquip};
        card->VanityContextPlace = _tile->VanityContextPlace;
        _tileCards.Add(card);
        // Selects the step with this key, or the last step if there is none.
        if (!selected || selected->CommodityKey != selectedKey) selected = card;
    }
    // Set before the first Refresh, which passes this value on to SelectStep.
    _model.Set(selected);
    _connections += _tile->OnChange([this] { Refresh(); });
    _connections +=
        DomainEvents::RegisterDomainEventHandler<LexaroMastersEvent>([this](auto&) { Refresh(); });
    Refresh();
}

void UpgradeableTilePopupContent::SelectStep(Ref<BaseVanityModel> step) {
    for (auto card : _tileCards) {
        card->IsSelected = card == step;
        card->RaiseChange();
    }
    _model.Set(step);
    // A step that is ready to complete doesn't count as missing, since the player has nothing left
    // to earn for it.
    const bool isMissing = !step->IsComplete() && !step->IsReadyToComplete();
    _canEarn.Set(_tile->IsEventActive() && isMissing);
}

void UpgradeableTilePopupContent::Refresh() {
    // Card i belongs to upgrade i, because Show added one card per upgrade in the same order.
    for (int i = 0; i < _tileCards.Count(); ++i) {
        _tileCards[i]->Update(*_tile->Upgrades[size_t(i)], false);
        _tileCards[i]->IsExpired = !_tile->IsEventActive();
    }
    SelectStep(_model);
}

}
