// The boxes that wait for the player, a row for each kind.
#pragma once
#include "framework/mvvm/observable_list.h"
#include "framework/mvvm/view_model.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/purchase_item.h"
#include "metagame/prize_boxes/prize_box_model.h"
#include "metagame/prize_boxes/prize_box_service.h"

namespace Lexaro {

// One row of the list. OnModelUpdate copies the model into observables, so the row follows later
// changes of its model.
class UnopenedBoxVM final : public ViewModel<HarbixRewardModel> {
    void Fields(ObservableBinder& binder) override {
        FIELDS(binder, _commodityKey, _name, _quantity, _icon, _open);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        _commodityKey.Set(Model()->CommodityKey);
        // The name is that of a single box, whatever the quantity, because the count has a field
        // of its own.
        _name.Set(CommodityName(Model()->CommodityKey, 1));
        _quantity.Set(Model()->Quantity);
        _icon.Set(Model()->GetIcon());
    }
    void Open() { Service<PrizeBoxService>()->OpenOne(_commodityKey); }

    Observable<Text> _commodityKey, _name;
    Observable<int> _quantity;
    Observable<Ref<AssetConfig>> _icon;
    Observable<Action<>> _open{{this, &UnopenedBoxVM::Open}};
};

class UnopenedBoxesVM final : public ObservableBehaviour {
    void Fields(ObservableBinder& binder) override {
        FIELDS(binder, _boxes, _hasBoxes);
    }
    void OnEnabled() override {
        // Registers before the first Refresh, which also catches up on changes made while the view
        // was disabled.
        _changes = DomainEvents::RegisterDomainEventHandler<LexaroProfileEvent>([this](auto&) { Refresh(); });
        Refresh();
    }
    // Dropping the connection ends the registration. The handler holds `this`, so it must not
    // outlive the view.
    void OnDisabled() override { _changes = {}; }
    void Refresh() {
        _boxes.Clear();
        _boxes.AddRange(PrizeBoxService::Unopened());
        // Comes after the refill, since it is derived from the new content of the list.
        _hasBoxes.Set(_boxes.Any());
    }

    ObservableList<Ref<HarbixRewardModel>> _boxes{true};
    Observable<bool> _hasBoxes;
    Connection _changes;
};

}
