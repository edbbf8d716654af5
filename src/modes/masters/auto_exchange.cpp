/*
 * Finds collections of finished events in which the player can still afford a tile, and asks the
 * server to exchange them. Start gathers the ids, removes those whose tile already waits in the
 * inbox, and only then sends the request; a success refreshes the inbox. AutoClaimUpgradeableTile
 * later claims the message for a tile that is owned by then, but only after Start has found
 * something to exchange.
 */
#include "modes/masters/auto_exchange.h"

#include "metagame/api/commodity_model.h"
#include "metagame/api/metagame_objects.h"
#include "metagame/api/profile_model.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/records/inbox_routes.h"
#include "modes/api/records/arena_routes.h"
#include "platform/foundation/api/records/community_events.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/network/harbix_network_request_factory.h"
#include "social/api/inbox_model.h"
#include "social/api/inbox_service.h"

namespace Lexaro {

// Nothing is checked for null here, so the player's own profile must be loaded before any call.
static MetagameObjectInventory& OwnMetagameObjects() {
    return *Service<ILexaroProfileService>()->Self()->MetagameInventory;
}

// Whether the event is over, and the player could still collect one of its tiles.
static bool HasUncollectedTile(const MetagameUpgradeableCollectionModel& collection) {
    const auto currency = collection.GetCurrency();
    if (!currency || !currency->Dto->Active || currency->Amount < 1) return false;
    // Measured by the server's time, so a wrong device clock doesn't matter. The exact moment of
    // DateEnd already counts as over.
    const bool isEventOver = currency->Dto->DateEnd <= Clock::Instance()->ServerTime();
    // With an amount of 50, an owned tile for 20 and an open one for 40 give true. If the open one
    // costs 60, the result is false.
    return isEventOver && std::ranges::any_of(collection.GetTiles(), [&](auto& step) {
        return step->CurrencyToComplete() <= currency->Amount &&
            step->Status() != MetagameObjectStatus::OWNED;
    });
}

// Looks only at the first reward of the message. The result is null if there is none or the
// inventory doesn't know its key.
static Ref<MetagameObjectBase> RewardOf(const InboxModel& item) {
    return item.Rewards.empty() ? nullptr
                                : OwnMetagameObjects().TryGetMetagameObject(item.Rewards[0]->CommodityKey);
}

void MastersAutoExchange::Start() {
    auto request = Make<AutoExchangeRequest>();
    for (auto& object : OwnMetagameObjects().GetMetagameObjects()) {
        auto collection = object.As<MetagameUpgradeableCollectionModel>();
        if (collection && HasUncollectedTile(*collection)) {
            request->UpgradeableCollectionIds.push_back(collection->Dto->Id);
        }
    }
    if (request->UpgradeableCollectionIds.empty()) return;
    // Set before the inbox is read, so claiming is also enabled when all the tiles already wait
    // there and no request is sent.
    _hasExchanged = true;
    // Tiles that already wait in the inbox aren't requested again.
    Service<IInboxService>()->Refresh(/*force=*/false, [request](const IInboxService::Items& inbox) {
        for (auto& item : inbox) {
            auto step =
                item->TemplateType == InboxTemplateType::LEXARO_MASTERS_TILE ? RewardOf(*item) : nullptr;
            // ParentId is the id of the collection, so one waiting tile takes its whole collection
            // out of the request.
            if (step) std::erase(request->UpgradeableCollectionIds, step->Dto->ParentId);
        }
        if (request->UpgradeableCollectionIds.empty()) return;
        Service<INetworkRequestService>()->SendNetworkRequest(
            Api::ExchangeMastersTiles(request), [](const Ref<Response>& answer) {
                if (answer->IsSuccess) {
                    // Forced, to fetch the messages that the exchange has just created.
                    Service<IInboxService>()->Refresh(/*force=*/true);
                } else if (answer->Error) {
                    Log::Error(answer->Error->Message);
                }
            });
    });
}

void MastersAutoExchange::AutoClaimUpgradeableTile(const Text& key) {
    const auto step = OwnMetagameObjects().Get(key).As<MetagameUpgradeableTileModel>();
    if (!_hasExchanged || !step || step->Status() != MetagameObjectStatus::OWNED) return;
    for (auto& item : Service<IInboxService>()->GetInbox()) {
        // Both sides come from the same inventory, so comparing the references is enough to
        // recognise the tile. The first match ends the search, and a call claims at most one
        // message.
        if (RewardOf(*item) != step) continue;
        return Service<INetworkRequestService>()->SendNetworkRequest(
            Api::ClaimInboxItem(item->Id), [](const auto& answer) {
                if (answer->IsSuccess) Service<IInboxService>()->Refresh(/*force=*/true);
            });
    }
}

}
