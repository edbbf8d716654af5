/*
 * Keeps the lobby's model in step with the profile, the event and the saved language, and turns a
 * payment into the start of a tournament. Play goes through `_entryPurchase` and the video button
 * through `_entryVideo`. Either way the cost is stored in `_entryCost` before DoPaidAction hands
 * it on, and the tournament starts after a short delay. `IsBusy` bars a second payment until the
 * first one fails or the lobby opens again. RefreshController must have set the event before the
 * lobby opens, since the entry status is worked out from it.
 */
#include "modes/showdown/event_lobby.h"

#include "app/games/start/game_language_popup.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/navigation_model.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/commodity_service.h"
#include "metagame/api/profile_service.h"
#include "modes/api/records/settings.h"
#include "modes/showdown/network.h"
#include "modes/showdown/popups.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/services/user_service.h"
#include "rules/board/api/constants/commodity_keys.h"
#include "rules/play/api/store_front_contexts.h"
#include "sdk/ads/api/placement.h"

namespace Lexaro {

using Controller = ShowdownEventLobbyController;

static constexpr const char* SAVED_LANGUAGE_KEY = "showdown-saved-language";
static constexpr const char* UPSELL_SOURCE = "showdown";

Controller::ShowdownEventLobbyController(Function<void(Ref<LineItemAdjustmentDto>)> startTournament)
    : _startTournament(std::move(startTournament)),
      _entryVideo(AdsPlacement::SHOWDOWN_ENTRY_REWARDED, StoreFrontContexts::ShowdownAdEntry,
          CommodityKeys::SHOWDOWN_VIDEOAD_ENTRY) {
    // Before the first RefreshController there is no event, and RefreshEntryStatus would
    // dereference null. While the player is paying, the offered way to pay stays as it is.
    _profileChanges = DomainEvents::RegisterDomainEventHandler<LexaroProfileEvent>([this](auto& changed) {
        if (changed.Model->IsSelf() && Model->Event && !Model->IsBusy) RefreshEntryStatus();
    });
}

void Controller::RefreshController(Ref<ShowdownEventModel> event, int videoAdEntries) {
    // If the event ends at 18:00:00 and the setting is 600, videos are offered until 17:50:00.
    // `EndTime` must be read before `event` is moved into the model.
    Model->VideoAdCutTime = event->EndTime.AddSeconds(-Settings::ShowdownVideoAdCutTime());
    Model->VideoAdEntries = videoAdEntries;
    Model->Event = std::move(event);
    VerifyLanguage();
    RefreshEntryStatus();
}

void Controller::OnLobbyOpened() {
    Model->IsOpen = true;
    // A successful payment leaves both flags set, so they are cleared here for the next entry.
    Model->IsJoining = false;
    Model->IsBusy = false;
    VerifyLanguage();
    RefreshEntryStatus();
}

// ---- The entry ----

void Controller::RefreshEntryStatus() {
    using enum EntryMethodStatus;
    // Copies the amounts into the model and picks the first way to pay that applies: free entry,
    // tickets, video, gems. A player with a free entry and enough tickets is thus offered the free
    // entry.
    Service<ILexaroProfileService> profile;
    const Text tickets = Model->Event->TicketsEntryFee ? Model->Event->TicketsEntryFee->Key
                                                       : Text(CommodityKeys::SHOWDOWN_TICKETS);
    auto commodity = Service<IHarbixCommodityService>()->GetCommodity(tickets, true);
    Model->FreeEntries = profile->GetInventory(CommodityKeys::SHOWDOWN_FREE_ENTRY);
    Model->TicketsAmount = profile->GetInventory(tickets);
    Model->TicketsMax = commodity ? commodity->Capacity.value_or(0) : 0;
    Model->PlayerGems = profile->Self()->Gems;
    const bool isVideoSeen = profile->GetInventory(CommodityKeys::SHOWDOWN_VIDEOAD_ENTRY) > 0;
    // An entry already earned with a video makes up for having none to show now, but the event
    // must still allow video entries and the cut time must not have passed.
    const bool hasVideo = Model->VideoAdEntries > 0 && (isVideoSeen || _entryVideo.IsAvailable()) &&
        ShowdownNow() < Model->VideoAdCutTime;
    if (Model->FreeEntries > 0) {
        Model->EntryMethodStatus = HAS_FREE_ENTRY;
    } else if (_entryPurchase.CheckCanPayMainCurrency()) {
        Model->EntryMethodStatus = HAS_TICKETS;
    } else if (hasVideo) {
        Model->EntryMethodStatus = VIDEO_AD_IS_AVAILABLE;
    } else {
        Model->EntryMethodStatus = ONLY_GEM_PURCHASE_AVAILABLE;
    }
    Model->RaiseChange();
}

std::optional<EntryPurchaseModel> Controller::GetEntryPurchaseModel() {
    // An event may lack either fee. Its line is then an empty model, where reading the cost would
    // dereference null.
    auto line = [](const Ref<CommodityCost>& cost) {
        return cost ? PurchaseCommodityModel{cost->Key, cost->Amount} : PurchaseCommodityModel();
    };
    return EntryPurchaseModel{.HasFreeEntry = Service<ILexaroProfileService>()->GetInventory(
                                                  CommodityKeys::SHOWDOWN_FREE_ENTRY) > 0,
        .MainCost = line(Model->Event->TicketsEntryFee),
        .FallbackCost = line(Model->Event->GemsEntryFee),
        .ShouldShowFallbackUpsell = true,
        .UpsellNavigationFromString = UPSELL_SOURCE};
}

// Records the cost that DoPaidAction will hand on, and announces the debit of one entry on this
// device. It must therefore run before DoPaidAction.
void Controller::ConsumeEntry(const Text& entry) {
    _entryCost = MakeLineItem(entry, 1);
    DomainEvents::Raise(LocalInventoryEvent{.Debits = {{_entryCost->CommodityKey, 1}}});
}

void Controller::ConsumeFreeEntry() {
    ConsumeEntry(CommodityKeys::SHOWDOWN_FREE_ENTRY);
}

void Controller::EnterWithVideo() {
    ConsumeEntry(CommodityKeys::SHOWDOWN_VIDEOAD_ENTRY);
    DoPaidAction();
}

void Controller::OnPlayPressed() {
    // The exchange returns the old value, so a second press does nothing. EntryPaidError lifts the
    // bar; after a success it stays until OnLobbyOpened.
    if (!std::exchange(Model->IsBusy, true)) _entryPurchase.TryToPay();
}

// If the player leaves the lobby while the video is running, the entry stays in the inventory. The player can
// use it when the lobby is open again.
void Controller::OnShowVideoAdPressed() {
    if (std::exchange(Model->IsBusy, true)) return;
    // An entry left over from an earlier video is used first, without showing another.
    if (Service<ILexaroProfileService>()->GetInventory(CommodityKeys::SHOWDOWN_VIDEOAD_ENTRY) > 0) {
        return EnterWithVideo();
    }
    _entryVideo.TryToPayWithAd([self = Weak(this)](bool paid) {
        if (!self) return;
        if (paid && self->Model->IsOpen) {
            self->EnterWithVideo();
        } else {
            self->EntryPaidError();
        }
    });
}

void Controller::EntryPaidSuccess(Ref<LineItemAdjustmentDto> entryCost) {
    Model->IsJoining = true;
    Model->RaiseChange();
    _stageTimer = TickerTimeout(SECONDS_TO_STAGE, [this, entryCost] { _startTournament(entryCost); });
}

// ---- The other buttons ----

void Controller::OnHowToPlayPressed() {
    Service<IPopupsService>()->OpenPopup(Make<PopupConfig>("ShowdownHowToPlay", SHOWDOWN_POPUPS_BUNDLE));
}

void Controller::OnRewardsPressed() {
    Service<IPopupsService>()->OpenPopup(
        Make<ShowdownRewardsPopup::Config>(ShowdownRewardsItemModel::AllOf(*Model->Event)));
}

void Controller::OnGemsPressed() {
    if (auto& fee = Model->Event->GemsEntryFee) {
        Service<ILexaroPurchaseService>()->DisplayUpsell(fee->Key, fee->Amount, NavigationToUpsell::HEADER);
    }
}

// ---- The language ----

// The popup opens even if the player has only one language, because it also names the word lists.
void Controller::OnLanguageConfigPressed() {
    // A saved language that the player doesn't have is replaced first, so that the one preselected
    // in the popup is among those it lists.
    VerifyLanguage();
    auto config = Make<LanguageSelectorPopupContent::Config>();
    config->AvailableLocales = Service<ILexaroProfileService>()->GameLanguages();
    config->PrimaryLocale = Model->ShowdownSelectedLanguage;
    config->OnAcceptHandler = {this, &Controller::SetShowdownLanguage};
    Service<IPopupsService>()->OpenPopup(config);
}

void Controller::VerifyLanguage() {
    Service<ILexaroProfileService> profile;
    Model->ShowdownSelectedLanguage = GameLocale(PlayerPrefsProxy::GetInt(PlayerKey(SAVED_LANGUAGE_KEY)));
    if (!std::ranges::count(profile->GameLanguages(), Model->ShowdownSelectedLanguage)) {
        SetShowdownLanguage(profile->PrimaryLanguage());
    }
}

// The model, the saved setting and the network module change together, so that they agree on the
// language.
void Controller::SetShowdownLanguage(GameLocale locale) {
    Model->ShowdownSelectedLanguage = locale;
    PlayerPrefsProxy::PutInt(PlayerKey(SAVED_LANGUAGE_KEY), int(locale));
    ShowdownNetworkModule::SetDefaultLanguage(locale);
    Model->RaiseChange();
}

}
