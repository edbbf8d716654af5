// Keeps the lists of game cards, one for each GameCardContext.
#pragma once
#include "app/games/api/game_card_service.h"
#include "app/games/cards/game_card_data_service.h"
#include "framework/mvvm/of_player.h"
#include "sdk/analytics/api/records/client_events.h"

namespace Lexaro {

// Reports to analytics that a card was shown or tapped.
struct GameCardAnalyticsEvent : AnalyticsEvent {
    enum class EventTypes : int32_t { IMPRESSION = 0, INTERACTION = 1 };

    // The kind of card appears twice in the report: in lower case within the event name, and as
    // "card_type" in the spec.
    GameCardTemplates CardType;
    EventTypes EventType;

    GameCardAnalyticsEvent(GameCardTemplates cardType, EventTypes eventType)
        : CardType(cardType), EventType(eventType) {}
    Text GetAnalyticsEventName() const override;
    Value::Map ToEventSpec() const override;
    Value GetDefaultValue() const override;
};
ENUM_NAMES(GameCardAnalyticsEvent::EventTypes, IMPRESSION, INTERACTION)

struct GameCardsOfPlayer {
    // Init puts four contexts here. Get for another context finds no entry and returns an empty
    // list.
    std::map<GameCardContext, GameCardDataService> _lists;
    std::set<GameCardContext> _requestedContexts;  // those for which Get was called
};

class GameCardService final : public BaseService, OfPlayer<GameCardsOfPlayer>, public IGameCardService {
public:
    // Changes state: it marks the context as requested, refreshes its list and removes cards from
    // the cache. Use GetCachedCards to read without these effects.
    GameCards Get(GameCardContext context) override;
    std::optional<GameCards> GetCachedCards(GameCardContext context) const override;
    void Refresh() override;
    void HandleImpression(const Ref<GameCardModelBase>& card) override;
    // Publishes the tap before running the handler, so it is reported whatever the handler does.
    void HandleInteraction(const Ref<GameCardModelBase>& card) override;

private:
    void Init() override;
};

}
