// The service of the Tile Masters, which the code calls "LexaroMasters". While such an event is running,
// chests hold its medals. With enough medals, the player earns the next of several tiles.
#pragma once
#include "framework/mvvm/of_player.h"
#include "metagame/api/dynamic_configs.h"
#include "framework/shell/api/popup_config.h"
#include "metagame/api/metagame_objects.h"
#include "metagame/api/vanity_models.h"
#include "modes/api/lobby_event.h"
#include "modes/api/masters_service.h"
#include "modes/masters/auto_exchange.h"
#include "platform/foundation/clock.h"

namespace Lexaro {

struct LocalInventoryEvent;

// The server's configuration for the event of one currency. Its texts can be keys of texts.
struct LexaroMastersDynConEventDTO : DynamicConfigModel {
    Text EventName, CurrentyCommodityKey;
    Text Description, Disclaimer;
    Text DLCDataAssetName, DLCDataAssetBundleName;
    Text EventStartText, EventEndSoonText;  // for the reminders

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The event's pictures and colours.
class LexaroMastersDLCData final : public DLCDataCommon {
public:
    static void Describe(PartFields& f);

    AssetConfig CurrencySprite, CurrencyPrefab;
    // The backgrounds of the event's card among the games, and of its tile in the events lobby.
    AssetConfig CardBGSprite, EventLobbyCardBGSprite;
    AssetConfig EventPopupBGSprite;
    Color HomeLobbyBackgroundColor;  // used while the event's card is in the middle
};

Text LocalizedNameOf(const MetagameObjectBase& object);  // in the player's language
inline Ref<AssetConfig> PictureOf(const MetagameUpgradeableTileModel& step) {
    return Make<AssetConfig>(VanityTileModel::GetAssetConfig("Tile", step.Dto->Key));
}

// An event with everything that its views need.
struct MastersEventModel {
    Ref<MetagameLexaroMastersCurrencyModel> Currency;
    Ref<HarbixCommodityModel> Commodity;
    Ref<UpgradeableTileModel> Tile;  // always has at least one step in Upgrades
    Ref<LexaroMastersDynConEventDTO> Texts;
    Ref<LexaroMastersDLCData> Art;

    // The first step that the player hasn't collected yet, or the last one if all have been collected.
    Ref<MetagameUpgradeableTileModel> FirstPendingUpgrade() const;
    int PendingRewardCount() const;  // the number of steps that can be collected now
    Text BadgeId() const { return Concat(Tile->Collection->Dto->Id); }
};

struct MastersOfPlayer {
    Ref<MastersEventModel> _event;  // the running event, or the last one that ran
    // What AnnounceChanges has last told: whether an event is running, the player's progress, the id of
    // the next step, and the number of pending rewards.
    std::tuple<bool, int, int, int> _announcedState;
    TickerTimeout _eventChangeTimer;  // calls UpdateEvent when an event starts or ends
    Connection _eventArtLoad;
    Connections _currencyArtLoads;
};

class LexaroMastersService final : public BaseService,
                                   OfPlayer<MastersOfPlayer>,
                                   public ILexaroMastersService,
                                   public ILobbyEvent {
public:
    static constexpr const char* BADGE_CATEGORY = "masters";

    void Init() override;

    Ref<const MastersEventModel> CurrentEvent() const { return IsReady() ? _event : nullptr; }
    // Also returns an event that is over. Null if none has run since the client started.
    Ref<const MastersEventModel> LastEvent() const { return _event; }
    void OpenOutOfCurrencyPopup(const Text& source, int requiredAmount);
    void OpenInfoPopup();

    bool IsReady() const override { return IsEnabled() && ExistsModel(); }
    int CurrentProgress() const override;
    Ref<HarbixCommodityModel> CurrencyCommodity() const override {
        return _event ? _event->Commodity : nullptr;
    }
    std::optional<DateTime> EndsOn() const override {
        return _event ? std::optional(_event->Currency->Dto->DateEnd) : std::nullopt;
    }
    Ref<AssetConfig> FinalTilePicture() const override {
        return IsReady() ? PictureOf(*_event->Tile->Upgrades.back()) : nullptr;
    }
    void LoadLexaroMastersDLCData(
        const Text& commodityKey, Function<void(const CurrencyArt&)> ifAny) override;
    bool HasPrizeBoxLexaroMasterCurrencyReward(const Text& commodityKey) const override;
    void OpenMastersPopup() override;
    void ReportInteraction(MastersInteraction interaction) override;

    EventFeatureModel GetEventFeatureModel() const override;
    FeatureLocks FeatureLock() const override { return FeatureLocks::LEXARO_MASTERS; }
    bool IsConfigEnabled() const override;
    bool IsLocked() const override;
    bool ExistsModel() const override {
        return _event && MetagameObjectInventory::IsActive(*_event->Currency);
    }
    Ref<EventConfigModel> GetEventConfigModel() override;
    Ref<EventInfoModel> GetEventInfoModel() const override { return _dlc.InfoModel; }
    Text GetDescriptionText() const override;
    bool GetIsNew() const override;
    int NumberOfPendingRewards() const override { return IsReady() ? _event->PendingRewardCount() : 0; }
    void OnActiveClicked(EventsLobbyContainerId) override { OpenMastersPopup(); }

private:
    bool IsEnabled() const;
    void SubscribeToEvents();
    void UpdateEvent();
    void LoadEvent(const Ref<MetagameLexaroMastersCurrencyModel>& currency);
    void BeginEvent(const Ref<MastersEventModel>& event);
    void AnnounceChanges();
    void OnCredits(const LocalInventoryEvent& change);
    void ShowToast(const MetagameUpgradeableTileModel& step);
    void ScheduleNotifications();

    DlcController _dlc;
    MastersAutoExchange _autoExchange;
};

// Opens instead of the event's other popups when no event is running.
inline constexpr const char* ExpiredMastersEventPopup = "LexaroMastersExpiredEventPopupContent";
Ref<PopupConfig> MastersPopupConfig(const char* asset);

}
