// The sections in which the home lobby shows game cards. The server's settings define them.
#pragma once
#include "app/games/api/card_kinds.h"
#include "base/record.h"
#include "platform/foundation/api/setting.h"

namespace Lexaro {

struct HomeLobbyCardsSectionConfig : Record {
    Text HeaderText;       // the key of the title; empty: no title
    int CollapsedCap = 0;  // most cards while collapsed; below 1: all cards, and nothing to expand
    int ExpandedCap = 0;   // most cards while expanded; below 1: all cards
    std::vector<HomeLobbyCards> Cards;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct HomeLobbyCardsConfig : Record {
    std::vector<Ref<HomeLobbyCardsSectionConfig>> Sections;

    static Ref<HomeLobbyCardsConfig> Default();

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

namespace Settings {
inline const Setting<Ref<HomeLobbyCardsConfig>> LobbyCards{
    "home-lobby-active-games-cards-config", HomeLobbyCardsConfig::Default};
inline const Setting<Ref<HomeLobbyCardsConfig>> NextGameCards{
    "home-lobby-eott-game-cards-config", HomeLobbyCardsConfig::Default};
inline const Setting<Ref<HomeLobbyCardsConfig>> NewGameCards{
    "home-lobby-new-game-popup", HomeLobbyCardsConfig::Default};
inline const Setting<Ref<HomeLobbyCardsConfig>> UserSearchCards{"home-lobby-user-search-connect-section"};
}

}
