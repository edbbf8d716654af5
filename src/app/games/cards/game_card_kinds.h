// For each kind of card: the provider that makes the cards, and the handler of a tap. The kinds themselves
// are in app/games/api/card_kinds.h. Features add theirs when they are registered:
//
//   Service<GameCardKinds> kinds;
//   kinds->AddSingleCardKind({.kind = GameCardTemplates::DUELS, .section = HomeLobbyCards::DUELS});
//   kinds->AddHandler(GameCardTemplates::DUELS, [](auto& card) { … });
#pragma once
#include "app/games/cards/game_card_data_service.h"

namespace Lexaro {

// A kind of which a list has at most one card. The list's GameCardSortConfig decides whether it is shown.
struct SingleCardKind {
    GameCardTemplates kind;
    HomeLobbyCards section{};
    bool needsNetwork = true;
    bool (*isAvailable)() = nullptr;  // a further condition for showing the card
    // Makes the card, at every refresh. Null: the card is a StaticGameCard.
    Ref<GameCardModelBase> (*makeCard)() = nullptr;
    // Subscribes to whatever may show or hide the card.
    Connection (*subscribe)(Function<void()>) = nullptr;
};

// For SingleCardKind::subscribe: calls `changed` whenever the event is raised.
template <class Event>
Connection SubscribeTo(Function<void()> changed) {
    return DomainEvents::RegisterDomainEventHandler<Event>(
        [changed = std::move(changed)](auto&) { changed(); });
}

class GameCardKinds {
public:
    using Provider = Function<std::unique_ptr<BaseGameCardData>(GameCardDataService&)>;
    using Handler = Function<void(const Ref<GameCardModelBase>&)>;

    GameCardKinds();  // adds the kinds that belong to no other feature

    // A later entry for a kind replaces the earlier one.
    void AddProvider(GameCardTemplates kind, Provider provider) { _providers[kind] = std::move(provider); }
    void AddSingleCardKind(SingleCardKind card);
    void AddHandler(GameCardTemplates kind, Handler handler) { _handlers[kind] = std::move(handler); }

    GameCardDataService::Providers MakeProviders(GameCardDataService& list) const;
    void HandleTap(const Ref<GameCardModelBase>& card) const;

private:
    void AddGames();
    void AddWaysToStart();
    void AddWaysToConnect();

    std::map<GameCardTemplates, Provider> _providers;
    std::map<GameCardTemplates, Handler> _handlers;
};

void AddMatchOfTheDayCard(GameCardKinds& kinds);

}
