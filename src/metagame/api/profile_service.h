// The profile and the inventory of the player on this device, and the profiles of all other players.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/harbix_response.h"
#include "metagame/api/profile_model.h"

namespace Kindrel {
class NetworkRequest;
struct InventoryTransactionResponse;
}

namespace Lexaro {

enum class LexaroUsernameResultCodes : int32_t {
    OK,
    ERROR_UNKNOWN,
    ERROR_TOOSHORT,
    ERROR_TOOLONG,
    ERROR_PROFANITY,
    ERROR_INVALID
};
ENUM_NAMES(LexaroUsernameResultCodes, OK, ERROR_UNKNOWN, ERROR_TOOSHORT, ERROR_TOOLONG, ERROR_PROFANITY,
    ERROR_INVALID)

struct PrivacySettings {
    bool AppearOffline = false, HideFromSearches = false, HideFromSocial = false;
    bool HideSensitiveWords = false, ChatGlobalMute = false, RestrictLivePVPGames = false;
};

struct DefaultGameModeChangedEvent : SingletonEvent<DefaultGameModeChangedEvent> {
    bool IsFromInitialChoice = false;
};

class ILexaroProfileService : public virtual IBaseService {
public:
    using ProfileAnswer = HarbixResponse<Ref<LexaroProfileModel>>;

    // Always returns the same object. It is empty until LoadSelf has answered.
    const Ref<LexaroProfileModel>& Self() const { return _self; }
    virtual void LoadSelf(Answer<HarbixResponse<>>) = 0;
    GameLocale PrimaryLanguage() const { return Self()->PrimaryLanguage; }
    const std::vector<GameLocale>& GameLanguages() const { return Self()->GameLanguages; }

    // ---- Profiles of any player ----

    // Answers with an empty profile if the user has no account, such as the tutorial's opponent.
    virtual void GetProfile(int userId, Answer<ProfileAnswer>) = 0;
    // Answers with the profiles in the order in which they have arrived.
    virtual void GetProfiles(const std::vector<int>& userIds, Answer<std::vector<ProfileAnswer>>) = 0;
    // Returns the copy on this device, however old it is. If the player is only known from lists, the copy
    // contains no more than the lists do.
    virtual Ref<ProfileDTO> TryGetCachedPlayer(int userId) = 0;
    virtual void SetDirty(int userId) = 0;  // the player's statistics on the server have changed
    virtual void ToggleUserBlocked(int userId, bool blocked) = 0;  // only updates the copy on this device

    // ---- The player's inventory ----
    // This is what the player owns as far as this device knows. LocalInventoryEvent changes it, too.

    virtual int GetInventory(const Text& commodityKey) const = 0;
    virtual bool CreditInventory(const Text& commodityKey, int count) = 0;
    // Returns false, and takes nothing, if the player doesn't have enough.
    virtual bool DebitInventory(const Text& commodityKey, int count) = 0;
    virtual void ProcessInventoryTransactionResponse(const Ref<InventoryTransactionResponse>&) = 0;
    virtual void RefreshInventory() = 0;

    // ---- Changes that the player makes ----
    // They take effect on this device at once, and are then sent to the server.

    virtual LexaroUsernameResultCodes IsNameValid(const Text& displayName) const = 0;
    // If the name is valid, the server decides whether the player can have it, and `isFree` gets its
    // decision. If that is false, the player has the old name again.
    virtual LexaroUsernameResultCodes SetDisplayName(
        const Text& displayName, Function<void(bool)> isFree = nullptr) = 0;
    virtual void SetLanguages(GameLocale primary, std::vector<GameLocale>) = 0;
    void SetPrimaryLanguage(GameLocale locale) { SetLanguages(locale, GameLanguages()); }
    virtual void SetGameRoomsLanguage(GameLocale locale) = 0;
    virtual void ChangeDefaultGameMode(
        GameMode, bool fromStartingChoice, Answer<HarbixResponse<>> = nullptr) = 0;
    virtual void ChangePlayerSettings(LexaroProfileSettings) = 0;
    virtual void SetPrivacySettings(PrivacySettings) = 0;
    virtual void EquipVanity(const Text& commodityKey) = 0;
    virtual void UnequipVanity(const Text& categoryKey) = 0;
    virtual bool AllowPhotoUpload() const = 0;
    virtual Ref<NetworkRequest> UploadPicture(Bytes, Answer<HarbixResponse<>>) = 0;
    virtual void DeletePicture() = 0;

    // ---- Changes that the server knows already ----

    virtual void UpdateLeagueStatus(int trophies, int tierId) = 0;
    virtual void SetMopubGdprStatus(AdsMopubGdprStatus) = 0;
    // These two never move the date to an earlier one.
    virtual void SetNoAdsPeriod(DateTime until) = 0;
    virtual void SetWordPowerMeterExpiration(DateTime until) = 0;

protected:
    const Ref<LexaroProfileModel> _self = Make<LexaroProfileModel>();
};

}
