#pragma once
#include "app/games/cards/game_selection_panel.h"
#include "framework/mvvm/view_model.h"

namespace Lexaro {

// Hands a card of its class on to the view model that shows it.
template <class Card, const char* field>
class HomeLobbyTypedCardVM final : public ViewModel<HomeLobbyBaseGameCardModel> {
    void Fields(ObservableBinder& binder) override {
        binder.Field(field, _card);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        if (auto card = Model()->GameCardModelBase.template As<Card>()) _card.Set(card);
    }

    Observable<Ref<Card>> _card;
};

}
