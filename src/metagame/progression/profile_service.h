#pragma once
#include "base/routine.h"
#include "framework/mvvm/of_player.h"
#include "metagame/api/local_inventory_event.h"
#include "metagame/api/profile_service.h"
#include "metagame/progression/profile_cache.h"
#include "platform/foundation/api/endpoint.h"
#include "platform/foundation/common_service_factory.h"

namespace Kindrel {
class InventoryService;
}

namespace Lexaro {

class IHarbixCommodityService;
class IMetagameObjectService;
struct LexaroInventoryResponse;
struct RewardsGrantedDomainEvent;

struct ProfileChange {
    Function<void(ProfileDTO&)> edit;
    NetworkRequestConfig request;
    Answer<HarbixResponse<>> answered;
};

struct ProfileListening {
    bool _hasInit = false;
    std::deque<ProfileChange> _changes;  // of which the server is told, one after the other
    int _modeChanges = 0;                // so far
    Text _acceptedName;  // by the server, since he began to choose another
    int _inventoryChanges = 0;  // on this device
    int _listedChanges = 0;     // of these, what the last list that was taken in quiet had for certain
    // the newest state of it that the server has named, and that of the last list
    int64_t _purse = 0, _listedPurse = 0;
    Routines _keeping;
    Connections _connections;
};

class LexaroProfileService : public BaseService,
                             OfPlayer<ProfileListening>,
                             public ILexaroProfileService,
                             public Tracked {
public:
    void LoadSelf(Answer<HarbixResponse<>> callback) override;

    void GetProfile(int userId, Answer<ProfileAnswer> callback) override;
    void GetProfiles(const std::vector<int>& userIds, Answer<std::vector<ProfileAnswer>> callback) override;
    Ref<ProfileDTO> TryGetCachedPlayer(int userId) override { return _cache.TryGetCachedPlayer(userId); }
    void SetDirty(int userId) override { _cache.MarkAsDirty(userId); }
    void ToggleUserBlocked(int userId, bool blocked) override;

    int GetInventory(const Text& commodityKey) const override;
    bool CreditInventory(const Text& commodityKey, int count) override;
    bool DebitInventory(const Text& commodityKey, int count) override;
    void ProcessInventoryTransactionResponse(const Ref<InventoryTransactionResponse>& response) override;
    void RefreshInventory() override { FetchInventory(NetworkRequestPriority::High, nullptr); }

    LexaroUsernameResultCodes IsNameValid(const Text& displayName) const override;
    LexaroUsernameResultCodes SetDisplayName(const Text& displayName, Function<void(bool)> isFree) override;
    void SetLanguages(GameLocale primary, std::vector<GameLocale> languages) override;
    void SetGameRoomsLanguage(GameLocale locale) override;
    void ChangeDefaultGameMode(
        GameMode mode, bool fromStartingChoice, Answer<HarbixResponse<>> callback) override;
    void ChangePlayerSettings(LexaroProfileSettings settings) override;
    void SetPrivacySettings(PrivacySettings settings) override;
    void EquipVanity(const Text& commodityKey) override;
    void UnequipVanity(const Text& categoryKey) override;
    bool AllowPhotoUpload() const override;
    Ref<NetworkRequest> UploadPicture(Bytes picture, Answer<HarbixResponse<>> callback) override;
    void DeletePicture() override;

    void UpdateLeagueStatus(int trophies, int tierId) override;
    void SetMopubGdprStatus(AdsMopubGdprStatus status) override;
    void SetNoAdsPeriod(DateTime until) override;
    void SetWordPowerMeterExpiration(DateTime until) override;

private:
    void Init() override;
    void HydrateSelf(Ref<ProfileDTO> dto);
    void RefreshSelf();

    // ---- profile_inventory.cpp ----
    void LoadInventory(Answer<bool> done);
    void FetchInventory(NetworkRequestPriority priority, Answer<bool> done);
    Routine KeepPurse();
    void TakeInventory(const LexaroInventoryResponse& response);
    void CopyCurrencies();
    void OnInventoryChanged();
    void Apply(const LocalInventoryEvent& change);
    void OnRewardsGranted(const RewardsGrantedDomainEvent& granted);
    PurchaseCommodityModel Line(const Text& commodityKey, int quantity) const;

    // ---- profile_edits.cpp ----
    using Change = Function<void(ProfileDTO&)>;
    void Edit(const Change& change);  // nothing before the profile is loaded
    void EditOther(int userId, const Change& change);
    void EditAndTell(
        Change change, NetworkRequestConfig request, Answer<HarbixResponse<>> callback = nullptr);
    void SendNext();

    ProfileCache _cache;
    Service<InventoryService> _inventory;
    Service<IHarbixCommodityService> _commodities;
    Service<IMetagameObjectService> _metagame;
};

}
