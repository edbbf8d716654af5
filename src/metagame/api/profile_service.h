#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/harbix_response.h"
#include "metagame/api/profile_model.h"

namespace Kindrel {
class NetworkRequest;
struct InventoryTransactionResponse;
}

namespace Lexaro {

enum class LexaroUsernameResultCodes : int32_t { OK, ERROR_UNKNOWN, ERROR_TOOSHORT, ERROR_TOOLONG, ERROR_PROFANITY, ERROR_INVALID };
ENUM_NAMES(LexaroUsernameResultCodes, OK, ERROR_UNKNOWN, ERROR_TOOSHORT, ERROR_TOOLONG, ERROR_PROFANITY, ERROR_INVALID)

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

    const Ref<LexaroProfileModel>& Self() const { return _self; }  // always the same object; empty until it is loaded
    virtual void LoadSelf(Answer<HarbixResponse<>>) {}
    GameLocale PrimaryLanguage() const { return Self()->PrimaryLanguage; }
    const std::vector<GameLocale>& GameLanguages() const { return Self()->GameLanguages; }

    // ---- Anybody's ----

    virtual void GetProfile(int /*userId*/, Answer<ProfileAnswer>) {}  // an empty one for who has no account
    virtual void GetProfiles(const std::vector<int>& /*userIds*/, Answer<std::vector<ProfileAnswer>>) {}  // as they arrive
    virtual Ref<ProfileDTO> TryGetCachedPlayer(int /*userId*/) { return nullptr; }  // however old, and perhaps only what lists know
    virtual void SetDirty(int /*userId*/) {}  // something happened that the server counts
    virtual void ToggleUserBlocked(int /*userId*/, bool /*blocked*/) {}

    // ---- What he owns, as far as this device knows; LocalInventoryEvent changes it, too ----

    virtual int GetInventory(const Text& /*commodityKey*/) const { return 0; }
    virtual bool CreditInventory(const Text& /*commodityKey*/, int /*count*/) { return false; }
    virtual bool DebitInventory(const Text& /*commodityKey*/, int /*count*/) { return false; }  // false, and nothing is taken, without enough
    virtual void ProcessInventoryTransactionResponse(const Ref<InventoryTransactionResponse>&) {}
    virtual void RefreshInventory() {}

    // ---- Edits: they hold here at once, and the server is told ----

    virtual LexaroUsernameResultCodes IsNameValid(const Text& /*displayName*/) const { return LexaroUsernameResultCodes::ERROR_UNKNOWN; }
    // The server has the last word: `isFree` is told whether the name was still to be had. Else he has his old one again.
    virtual LexaroUsernameResultCodes SetDisplayName(const Text& /*displayName*/, Function<void(bool)> /*isFree*/ = nullptr) {
        return LexaroUsernameResultCodes::ERROR_UNKNOWN;
    }
    virtual void SetLanguages(GameLocale /*primary*/, std::vector<GameLocale>) {}
    void SetPrimaryLanguage(GameLocale locale) { SetLanguages(locale, GameLanguages()); }
    virtual void SetGameRoomsLanguage(GameLocale /*locale*/) {}
    virtual void ChangeDefaultGameMode(GameMode, bool /*fromStartingChoice*/, Answer<HarbixResponse<>> = nullptr) {}
    virtual void ChangePlayerSettings(LexaroProfileSettings) {}
    virtual void SetPrivacySettings(PrivacySettings) {}
    virtual void EquipVanity(const Text& /*commodityKey*/) {}
    virtual void UnequipVanity(const Text& /*categoryKey*/) {}
    virtual bool AllowPhotoUpload() const { return false; }
    virtual Ref<NetworkRequest> UploadPicture(Bytes, Answer<HarbixResponse<>>) { return nullptr; }
    virtual void DeletePicture() {}

    // ---- What the server knows already ----

    virtual void UpdateLeagueStatus(int /*trophies*/, int /*tierId*/) {}
    virtual void SetMopubGdprStatus(AdsMopubGdprStatus) {}
    virtual void SetNoAdsPeriod(DateTime /*until*/) {}  // these only ever move it later
    virtual void SetWordPowerMeterExpiration(DateTime /*until*/) {}

protected:
    const Ref<LexaroProfileModel> _self = Make<LexaroProfileModel>();
};

}
