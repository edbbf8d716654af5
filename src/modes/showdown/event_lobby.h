// The model and the controller of the showdown's lobby, where the player chooses a language, pays and enters.
#pragma once
#include "metagame/api/entry_purchase_module.h"
#include "modes/showdown/rewards.h"

namespace Lexaro {

enum class EntryMethodStatus : int32_t {
    HAS_FREE_ENTRY = 0,
    HAS_TICKETS = 1,
    VIDEO_AD_IS_AVAILABLE = 2,
    ONLY_GEM_PURCHASE_AVAILABLE = 3
};
ENUM_NAMES(EntryMethodStatus, HAS_FREE_ENTRY, HAS_TICKETS, VIDEO_AD_IS_AVAILABLE, ONLY_GEM_PURCHASE_AVAILABLE)

struct ShowdownEventLobbyModel : ModelBase {
    Ref<ShowdownEventModel> Event;
    AssetConfig LobbyGraphics, LobbyLogo;
    Text LobbyMusic;
    DateTime VideoAdCutTime;  // from then on, the player can't pay with a video
    int VideoAdEntries = 0;
    int FreeEntries = 0, TicketsAmount = 0, TicketsMax = 0, PlayerGems = 0;
    ::Lexaro::EntryMethodStatus EntryMethodStatus{};
    GameLocale ShowdownSelectedLanguage{};
    bool IsOpen = false;
    bool IsBusy = false;  // the player is paying for the entry
    bool IsJoining = false;  // the entry has been paid, and the stage is about to open
};

class ShowdownEventLobbyController final : public IController,
                                           public Tracked,
                                           private IEntryPurchaseDelegate {
public:
    static constexpr float SECONDS_TO_STAGE = 0.6f;

    // `startTournament` is called when the player has paid and the lobby has faded out.
    explicit ShowdownEventLobbyController(
        Function<void(Ref<LineItemAdjustmentDto> entryCost)> startTournament);
    const Ref<ShowdownEventLobbyModel> Model = Make<ShowdownEventLobbyModel>();

    void RefreshController(Ref<ShowdownEventModel> event, int videoAdEntries);
    void OnLobbyOpened();
    void OnLobbyClosed() { Model->IsOpen = false; }

    void OnPlayPressed();
    void OnShowVideoAdPressed();
    void OnHowToPlayPressed();
    void OnRewardsPressed();
    void OnGemsPressed();
    void OnLanguageConfigPressed();

private:
    void RefreshEntryStatus();
    void VerifyLanguage();
    void SetShowdownLanguage(GameLocale locale);
    void EntryPaidSuccess(Ref<LineItemAdjustmentDto> entryCost);
    void EntryPaidError() { Model->IsBusy = false; }

    // ---- Paying ----
    void ConsumeEntry(const Text& entry);
    void EnterWithVideo();
    std::optional<EntryPurchaseModel> GetEntryPurchaseModel() override;
    void ConsumeFreeEntry() override;
    void OnMainCostPaid() override {
        _entryCost = MakeLineItem(Model->Event->TicketsEntryFee->Key, Model->Event->TicketsEntryFee->Amount);
    }
    void OnFallbackCostPaid() override {
        _entryCost = MakeLineItem(Model->Event->GemsEntryFee->Key, Model->Event->GemsEntryFee->Amount);
    }
    void DoPaidAction() override { EntryPaidSuccess(_entryCost); }
    void OnFallbackUpsellShown() override { EntryPaidError(); }
    void OnNoActionTaken() override { EntryPaidError(); }

    Function<void(Ref<LineItemAdjustmentDto>)> _startTournament;
    EntryPurchaseModule _entryPurchase{*this};
    RewardedVideoPurchaseModule _entryVideo;
    Ref<LineItemAdjustmentDto> _entryCost;
    TickerTimeout _stageTimer;
    Connection _profileChanges;
};

}
