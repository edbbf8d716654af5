// The player's own profile and inventory, and the profiles of others. Changes that are made on this device
// take effect before the server has answered.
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

// A change that the player has made to the profile, with the request that tells the server about it.
struct ProfileChange {
    Function<void(ProfileDTO&)> edit;
    NetworkRequestConfig request;
    Answer<HarbixResponse<>> onAnswered;
};

struct ProfileOfPlayer {
    bool _hasInit = false;
    std::deque<ProfileChange> _changesToSend;  // being sent to the server, one after the other
    int _modeChangeCount = 0;                // how often the player has changed the default game mode
    Text _acceptedName;  // the last display name that the server accepted; empty until the player changes it

    int _inventoryChangeCount = 0;  // counts the changes on this device
    int _loadedChangeCount =
        0;  // the value of _inventoryChangeCount when KeepInventoryUpToDate last fetched the inventory
    // The server numbers the states of the player's inventory, and names the current number in each answer.
    int64_t _latestServerState = 0;  // the newest number so far
    int64_t _loadedServerState = 0;  // the number that came with the last inventory
    Routines _inventoryRoutine;
    Routines _fetches;  // apply what FetchInventory has received
};

class LexaroProfileService : public BaseService,
                             OfPlayer<ProfileOfPlayer>,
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
    Routine ApplyFetched(Ref<LexaroInventoryResponse> inventory, int changesBefore,
        NetworkRequestPriority priority, Answer<bool> done);
    Routine KeepInventoryUpToDate();
    void ApplyInventory(const LexaroInventoryResponse& response);
    void CopyCurrencies();
    void OnInventoryChanged();
    void ApplyChange(const LocalInventoryEvent& change);
    void OnRewardsGranted(const RewardsGrantedDomainEvent& granted);
    PurchaseCommodityModel MakeCommodityLine(const Text& commodityKey, int quantity) const;

    // ---- profile_edits.cpp ----
    using ProfileEdit = Function<void(ProfileDTO&)>;
    void EditOwnProfile(const ProfileEdit& change);  // does nothing until the profile is loaded
    void EditOtherProfile(int userId, const ProfileEdit& change);
    void EditAndSend(
        ProfileEdit change, NetworkRequestConfig request, Answer<HarbixResponse<>> callback = nullptr);
    void SendNextChange();

    ProfileCache _cache;
    Service<InventoryService> _inventory;
    Service<IHarbixCommodityService> _commodities;
    Service<IMetagameObjectService> _metagame;
};

}
