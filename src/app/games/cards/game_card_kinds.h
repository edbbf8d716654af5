// Where the cards of each kind come from, and what a tap on one does. A feature enters its own when it is registered:
//
//   Service<GameCardKinds> kinds;
//   kinds->AddOneCard({.kind = GameCardTemplates::DUELS, .section = HomeLobbyCards::DUELS});
//   kinds->AddHandler(GameCardTemplates::DUELS, [](auto& card) { … });
#pragma once
#include "app/games/cards/game_card_data_service.h"

namespace Lexaro {

// A kind of which a list has one card, if its sort config shows it.
struct OneCard {
    GameCardTemplates kind;
    HomeLobbyCards section{};
    bool needsNetwork = true;
    bool (*belongs)() = nullptr;  // a further condition
    Ref<GameCardModelBase> (*make)() = nullptr;  // none: a StaticGameCard. Asked at every refresh.
    Connection (*changes)(Function<void()>) = nullptr;  // tells when it may have come or gone
};

template <class Event>
Connection ChangesWith(Function<void()> changed) {
    return DomainEvents::RegisterDomainEventHandler<Event>(
        [changed = std::move(changed)](auto&) { changed(); });
}

class GameCardKinds {
public:
    using Provider = Function<std::unique_ptr<BaseGameCardData>(GameCardDataService&)>;
    using Handler = Function<void(const Ref<GameCardModelBase>&)>;

    GameCardKinds();  // with those that need no other feature

    // A later entry for a kind replaces the earlier one.
    void AddProvider(GameCardTemplates kind, Provider provider) { _providers[kind] = std::move(provider); }
    void AddOneCard(OneCard card);
    void AddHandler(GameCardTemplates kind, Handler handler) { _handlers[kind] = std::move(handler); }

    GameCardDataService::Providers MakeProviders(GameCardDataService& list) const;
    void Handle(const Ref<GameCardModelBase>& card) const;

private:
    void AddGames();
    void AddWaysToStart();
    void AddWaysToConnect();

    std::map<GameCardTemplates, Provider> _providers;
    std::map<GameCardTemplates, Handler> _handlers;
};

void AddMatchOfTheDay(GameCardKinds& kinds);

}
