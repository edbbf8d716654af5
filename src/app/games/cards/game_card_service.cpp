/*
 * Keeps a list of cards for each context and passes on what the player does with them. Init
 * creates the lists, starts loading them from the providers in GameCardKinds, and subscribes to
 * events that refresh them all. Get refreshes and prunes one list, then returns it through
 * GetCachedCards, which answers only for contexts that Get has recorded. An impression is
 * published to analytics; a tap is published too, and then goes to the handler for its kind of
 * card.
 */
#include "app/games/cards/game_card_service.h"

#include "app/games/cards/game_card_kinds.h"
#include "base/unicode.h"
#include "education/api/enums/ftue_sequences.h"
#include "education/api/onboarding_service.h"
#include "framework/mvvm/client_events.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/trigger_service.h"
#include "modes/api/live_pvp_service.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/data_event_service.h"

namespace Lexaro {

Text GameCardAnalyticsEvent::GetAnalyticsEventName() const {
    return Concat("game_card_", ToLower(EnumName(CardType)));
}
Value::Map GameCardAnalyticsEvent::ToEventSpec() const {
    return {{"card_type", Value(CardType)}, {"event_type", Value(EventType)}};
}
Value GameCardAnalyticsEvent::GetDefaultValue() const {
    return EventType;
}

void GameCardService::Init() {
    using enum GameCardContext;
    ClearPlayerData();
    _connections += DomainEvents::RegisterDomainEventHandler<LivePVPOnPendingInviteUpdatedEvent>(
        [this](auto&) { Refresh(); });
    _connections += DomainEvents::RegisterDomainEventHandler<LivePVPOnOnlineUsersUpdatedEvent>(
        [this](auto&) { Refresh(); });
    _connections +=
        DomainEvents::RegisterDomainEventHandler<FacebookAttachedEvent>([this](auto&) { Refresh(); });
    _connections += DomainEvents::RegisterDomainEventHandler<ApplicationPauseEvent>([this](auto& e) {
        // The player may have granted a permission meanwhile.
        if (!e.IsPaused) Refresh();
    });
    for (auto context : {LOBBY, GAME, CREATE_GAME, EDUCATION_SUMMARY}) {
        // The list is built inside the map, and std::map doesn't move its elements, so the
        // reference given to MakeProviders stays valid while the other contexts are added.
        auto& list = _lists.try_emplace(context, context).first->second;
        list.Load(Service<GameCardKinds>()->MakeProviders(list), [context](auto loaded) {
            if (loaded.IsSuccess()) Log::Info("Init Complete", {{"cards_context", context}});
        });
    }
    OnInitCallback();
}

GameCards GameCardService::Get(GameCardContext context) {
    // Recorded even for a context that has no list. GetCachedCards then returns a value, an empty
    // list at worst, so the dereference at the end can't meet nullopt.
    _requestedContexts.insert(context);
    if (auto entry = _lists.find(context); entry != _lists.end()) {
        auto& list = entry->second;
        list.Refresh();
        bool onlyPvp = Service<ILexaroOnboardingService>()->IsPlayingOnboardingTurns();
        // The cards are removed from the list's own Cache, so GetCachedCards leaves them out too.
        // ServerTime is read once, so all arenas are measured against the same moment.
        std::erase_if(list.Cache, [&, now = Clock::Instance()->ServerTime()](auto& card) {
            auto arena = card.template As<ArenaGameCard>();
            // An arena without TimerExpire stays; one that expires exactly now is already closed.
            const bool isClosedArena = arena && arena->TimerExpire && *arena->TimerExpire <= now;
            return isClosedArena || (onlyPvp && card->Template != GameCardTemplates::PVP);
        });
    }
    return *GetCachedCards(context);
}

// Returns nullopt if the context isn't recorded as requested, but an empty list if it is recorded
// and has no entry in _lists. It neither refreshes nor prunes.
std::optional<GameCards> GameCardService::GetCachedCards(GameCardContext context) const {
    if (!_requestedContexts.contains(context)) return std::nullopt;
    auto entry = _lists.find(context);
    return entry == _lists.end() ? GameCards() : entry->second.Cache;
}

// Covers all lists, requested or not. The pruning of closed arenas and onboarding cards happens in
// Get alone.
void GameCardService::Refresh() {
    for (auto& [context, list] : _lists) list.Refresh();
}

void GameCardService::HandleImpression(const Ref<GameCardModelBase>& card) {
    Service<IDataEventService>()->Publish(
        GameCardAnalyticsEvent(card->Template, GameCardAnalyticsEvent::EventTypes::IMPRESSION));
}

void GameCardService::HandleInteraction(const Ref<GameCardModelBase>& card) {
    Service<IDataEventService>()->Publish(
        GameCardAnalyticsEvent(card->Template, GameCardAnalyticsEvent::EventTypes::INTERACTION));
    // The scene is checked before HandleTap, as a handler may lead to another scene.
    if (Service<INavigationService>()->CurrentScene() == NavigationRoute::LOBBY) {
        // The player knows now how to open a game, so the lobby's first tutorial isn't needed any more.
        Service<ITriggerService>()->FtueCompleteSequence(FtueSequences::LOBBY_FIRST);
    }
    Service<GameCardKinds>()->HandleTap(card);
}

}
