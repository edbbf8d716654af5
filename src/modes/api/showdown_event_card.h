// The card of the showdown in the home lobby's carousel. The service of the showdown creates it.
#pragma once
#include "framework/shell/event_branding.h"
#include "modes/api/event_card.h"
#include "modes/api/showdown_home_card_model.h"

namespace Lexaro {

struct ShowdownEventCardModel : EventCardBase {
    const Ref<::Lexaro::ShowdownHomeCardModel> ShowdownHomeCardModel;
    AssetConfig ShowdownEventCardBackgroundGradient, ShowdownEventCardShadow, ShowdownEventCardChin,
        ShowdownEventCardLobbyBackgroundColor;
    Ref<BannerModel> Banner;
    bool RewardsCanHaveMasterPoints = false;

    ShowdownEventCardModel(Ref<::Lexaro::ShowdownHomeCardModel> homeCard, int sort)
        : EventCardBase(
              "Showdown", GameMode::MODERN, ::Lexaro::GameType::UNDEFINED, sort, ViewTemplate::SHOWDOWN),
          ShowdownHomeCardModel(std::move(homeCard)) {
        ListenTo(*ShowdownHomeCardModel);
    }
};

}
