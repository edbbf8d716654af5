/*
 * Loads the chests offered for a video and decides when the store's tab shows its dot. Loading
 * starts in Init if ads are ready, and again at each AdsReadyEvent. OnChestsChanged then compares
 * whether a chest is ready with the previous result and updates a stored flag. The dot needs both
 * a ready chest and this flag.
 */
#include "metagame/store/free_chests.h"

#include "app/lobby/api/lobby_events.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "rules/play/api/store_front_contexts.h"
#include "sdk/ads/api/ads_service.h"

namespace Lexaro {

static constexpr const char* ShowPipKey = "DisplayRewardedVideoPip";

void FreeChests::Init() {
    _connections += DomainEvents::RegisterDomainEventHandler<AdsReadyEvent>([this](auto&) { LoadChests(); });
    Service<IHomeLobbyService>()->SetPipCounter(TopLevelRoute::GEM_STORE, Weak(this));
    // The ads may have been ready before the handler above was registered.
    if (Service<IAdsService>()->IsReady()) LoadChests();
}

void FreeChests::LoadChests() {
    Service<ILexaroPurchaseService>()->GetProducts(
        StoreFrontContexts::FreeOffers, [self = Weak(this)](const ILexaroPurchaseService::Products& offers) {
            if (!self) return;
            // Each load makes new models, so the connections to the old ones go with them.
            self->_chestConnections.Clear();
            self->_chests.clear();
            for (auto& offer : offers) {
                if (!offer->IsVideoAd() || !offer->IsAPrizeBox()) continue;
                self->_chests.push_back(Make<StoreItemModel>(offer));
                self->_chestConnections +=
                    self->_chests.back()->OnChange([self] { self->OnChestsChanged(); });
            }
            self->OnChestsChanged();
        });
}

// Called when the chests have been loaded or one of them has changed.
void FreeChests::OnChestsChanged() {
    const bool isAnyReady =
        std::ranges::any_of(_chests, [](auto& chest) { return chest->State() == ProductState::READY; });
    const auto wasAnyReady = std::exchange(_isAnyReady, isAnyReady);
    // An empty previous value equals neither true nor false, so the first load gets past this
    // line. Later, the flag is also set when the last ready chest goes away. The dot stays hidden
    // then, and appears once a chest is ready again.
    if (wasAnyReady == isAnyReady) return;
    // Right after the start, the dot stays as the player has left it. Later changes bring it back.
    SetHasNewChests(wasAnyReady.has_value() || PlayerPrefsProxy::GetBool(ShowPipKey, true));
}

bool FreeChests::HasNewChests() const {
    return _isAnyReady.value_or(false) && PlayerPrefsProxy::GetBool(ShowPipKey, true);
}

void FreeChests::SetHasNewChests(bool areNew) {
    // Stored before the count is read for the event, since GetLobbyPipCount depends on it.
    PlayerPrefsProxy::PutBool(ShowPipKey, areNew);
    LobbyFooterCounterChangeEvent::Raise(
        FooterTab::STORE, Service<IHomeLobbyService>()->GetPipCount(TopLevelRoute::GEM_STORE));
}

}
