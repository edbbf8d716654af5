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

// The player's own profile and purse, and the whole profiles of others.
class ILexaroProfileService : public virtual IBaseService {
public:
    using ProfileAnswer = HarbixResponse<Ref<LexaroProfileModel>>;

    // always the same object; empty until it is loaded
    const Ref<LexaroProfileModel>& Self() const { return _self; }
    virtual void LoadSelf(Answer<HarbixResponse<>>) = 0;
    GameLocale PrimaryLanguage() const { return Self()->PrimaryLanguage; }
    const std::vector<GameLocale>& GameLanguages() const { return Self()->GameLanguages; }

    // ---- Anybody's ----

    virtual void GetProfile(int userId, Answer<ProfileAnswer>) = 0;  // an empty one for who has no account
    // as they arrive
    virtual void GetProfiles(const std::vector<int>& userIds, Answer<std::vector<ProfileAnswer>>) = 0;
    // however old, and perhaps only what lists know
    virtual Ref<ProfileDTO> TryGetCachedPlayer(int userId) = 0;
    virtual void SetDirty(int userId) = 0;  // something happened that the server counts
    virtual void ToggleUserBlocked(int userId, bool blocked) = 0;

    // ---- What he owns, as far as this device knows; LocalInventoryEvent changes it, too ----

    virtual int GetInventory(const Text& commodityKey) const = 0;
    virtual bool CreditInventory(const Text& commodityKey, int count) = 0;
    // false, and nothing is taken, without enough
    virtual bool DebitInventory(const Text& commodityKey, int count) = 0;
    virtual void ProcessInventoryTransactionResponse(const Ref<InventoryTransactionResponse>&) = 0;
    virtual void RefreshInventory() = 0;

    // ---- Edits: they hold here at once, and the server is told ----

    virtual LexaroUsernameResultCodes IsNameValid(const Text& displayName) const = 0;
    // The server has the last word: `isFree` is told whether the name was still to be had. Else he has his old one again.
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

    // ---- What the server knows already ----

    virtual void UpdateLeagueStatus(int trophies, int tierId) = 0;
    virtual void SetMopubGdprStatus(AdsMopubGdprStatus) = 0;
    virtual void SetNoAdsPeriod(DateTime until) = 0;  // these only ever move it later
    virtual void SetWordPowerMeterExpiration(DateTime until) = 0;

protected:
    const Ref<LexaroProfileModel> _self = Make<LexaroProfileModel>();
};

}
