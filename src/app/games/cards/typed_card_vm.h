// The outer view models of the cards in the home lobby's sections.
#pragma once
#include "app/games/cards/game_selection_panel.h"
#include "framework/mvvm/view_model.h"

namespace Lexaro {

// Passes on a card, as its own class, to the view model that shows it. Screen files bind that to `field`.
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
