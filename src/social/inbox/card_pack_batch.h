// The button that opens the card packs in the inbox, as many of them as are allowed at once.
#pragma once
#include "framework/mvvm/observable_behaviour.h"
#include "platform/foundation/common_service_factory.h"
#include "sdk/config/api/config_settings_service.h"
#include "social/api/inbox_model.h"
#include "social/api/inbox_service.h"
#include "social/api/records/settings.h"

namespace Lexaro {

struct CardPackBatch {
    IInboxService::Items Items;
    int Packs = 0;

    // Takes the items in their order, but skips those whose packs would exceed the limit.
    static CardPackBatch ChooseFrom(const IInboxService::Items& inbox, int limit) {
        CardPackBatch batch;
        for (auto& item : inbox) {
            const int packs = CountPacks(*item);
            if (packs < 1 || batch.Packs + packs > limit) continue;
            batch.Items.push_back(item);
            batch.Packs += packs;
        }
        return batch;
    }

private:
    // The number of packs in an item, or 0 if the button leaves it out. That happens if the item contains
    // anything but packs, stars and gems, or is the result of an arena.
    static int CountPacks(const InboxModel& item) {
        int packs = 0;
        for (auto& reward : item.Rewards) {
            if (reward->IsCardPack()) {
                packs += reward->Quantity;
            } else if (reward->Category() != HarbixCategoryEnum::CURRENCY_XP &&
                reward->Category() != HarbixCategoryEnum::CURRENCY_GEMS) {
                return 0;
            }
        }
        return item.CanCollectAll() ? packs : 0;
    }
};

class ClaimInboxCardPacksVM final : public ObservableBehaviour {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _cardPackCount, _isClaimAllCardPacksButtonVisible, _claimAllCardPacks);
    }
    void OnStarted() override {
        _connections +=
            DomainEvents::RegisterDomainEventHandler<InboxUpdatedEvent>([this](auto&) { Refresh(); });
        _connections += DomainEvents::RegisterDomainEventHandler<ConfigSettingsUpdatedEvent>(
            [this](auto&) { Refresh(); });
        Refresh();
    }
    CardPackBatch ChooseBatch() const {
        return CardPackBatch::ChooseFrom(_inbox->GetInbox(), Settings::ClaimInboxCardPacksLimit());
    }
    void Refresh() {
        _cardPackCount.Set(ChooseBatch().Packs);
        _isClaimAllCardPacksButtonVisible.Set(
            _cardPackCount > 0 && Settings::ClaimInboxCardPacksButtonEnabled());
    }

    Service<IInboxService> _inbox;
    Observable<int> _cardPackCount;
    Observable<bool> _isClaimAllCardPacksButtonVisible;
    Observable<Action<>> _claimAllCardPacks{[this] { _inbox->ClaimAll(ChooseBatch().Items, nullptr); }};
    Connections _connections;
};

}
