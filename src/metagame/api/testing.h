// For tests: stand-ins for services of the metagame. They know nothing about the player, and do nothing.
#pragma once
#include "metagame/api/bot_service.h"
#include "metagame/api/daily_point_chest_service.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/player_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/quest_service.h"

namespace Lexaro {

// Collect and UnlockChallengeViaAd drop their callbacks without calling them, so code that goes on
// only in the answer stops there. A test that needs the answer has to override the method.
struct QuietChest : IDailyPointChestService {
    bool IsBusy() const override { return false; }
    void Collect(Answer<bool> /*collected*/) override {}
    bool DPCAdsEnabled() const override { return false; }
    bool CheckAdLock(const Text& /*challengeId*/) const override { return false; }
    void UnlockChallengeViaAd(const Text& /*challengeId*/, Answer<bool> /*unlocked*/) override {}
};

// Apart from BoostRewards, the methods with a callback call it before they return. Whatever the
// callback uses must therefore be ready before the call.
struct QuietLevels : ILevelUpService {
    // Reports success although nothing was loaded, so that code waiting for the manifest can go
    // on.
    void LoadManifest(Answer<bool> callback) override { callback(true); }
    // The level doesn't depend on the points: 0 and 5000 both give level 1. GetMinMaxXP ignores
    // its level too, so the two can't be used to check each other.
    int GetLevelByXp(int /*xp*/) const override { return 1; }
    XpRange GetMinMaxXP(int /*level*/) const override { return {}; }
    bool CheckLevelup() override { return false; }
    int CountUnclaimedLevels() const override { return 0; }
    // The callback has already run when the caller gets the return value. NOLEVEL and false agree
    // with CheckLevelup, which never finds a new level.
    bool ShowLevelup(Answer<LevelUpResult> callback) override {
        callback(LevelUpResult::NOLEVEL);
        return false;
    }
    // The answer never comes, not even with an empty list of rewards.
    void BoostRewards(int /*levelRewardedAdAchievementId*/,
        Answer<std::vector<Ref<GrantedRewardDto>>> /*callback*/) override {}
    bool ReadyToCheck() const override { return true; }
    // No feature is locked. GetLevelToUnlock fits this: it asks for level 0, and GetLevelByXp
    // gives 1 to everyone.
    bool CheckFeatureLocked(FeatureLocks) const override { return false; }
    Text GetLockedMessage(FeatureLocks) const override { return ""; }
    int GetLevelToUnlock(FeatureLocks) const override { return 0; }
    FeatureLocks GetLockFromMetagameObject(const Text& /*commodityKey*/) const override {
        return FeatureLocks::NONE;
    }
    bool TryQueueFeatureUnlock(const Text& /*commodityKey*/) override { return false; }
    // Gives the same answer twice, first to the callback and then as the return value.
    bool PostFeature(Answer<bool> callback) override {
        callback(false);
        return false;
    }
};

// Derives from BaseService as well, while the other structs here derive from their interface
// alone.
struct QuietBots : BaseService, IBotService {
    // Finishes at once, whatever the priority, so a chain of refreshes isn't held up here.
    void Refresh(Answer<> done, NetworkRequestPriority) override { done(); }
    bool IsPracticeBot(int) const override { return false; }
    bool IsComputer(int) const override { return false; }
    bool IsAnyBotGameActive() const override { return false; }
    // No identity has a bot: this list is empty, and GetSingleBotByIdentity returns null. Callers
    // under test must cope with both.
    std::vector<Ref<TransportBot>> GetManyBotsByIdentity(BotIdentity) const override { return {}; }
    Ref<TransportBot> GetSingleBotByIdentity(BotIdentity, bool) const override { return nullptr; }
};

// GetPlayer is the only method here that answers. The searches and lists drop their callbacks, so
// they don't even report an empty result.
struct QuietPlayers : ILexaroPlayerService {
    // Each call makes a new model, and passes the same one to the callback and to the caller. Two
    // calls with the id 7 give two separate objects, so changes to one don't show in the other.
    // The name is the default one, which PlayerAvatar treats as not known yet.
    Player GetPlayer(int userId, Answer<Player> callback) override {
        auto player = Make<LexaroPlayerModel>(userId, LexaroPlayerModel::DEFAULT_DISPLAY_NAME);
        callback(player);
        return player;
    }
    void GetPlayers(const std::vector<int>& /*userIds*/, Answer<Players>) override {}
    void SearchPlayers(const Text& /*query*/, int /*take*/, Answer<Players>) override {}
    void RandomPlayer(int /*count*/, PlayerSearchRule, Answer<Players>) override {}
    void GetBySecret(const Text& /*code*/, Answer<Player, Ref<Error>>) override {}
    void ShowPlayerProfile(int /*userId*/, Engine::Node* /*sourceButton*/) override {}
    void FavoritePlayer(
        Player, bool /*isFavorite*/, Answer<HarbixResponse<>>, bool /*fromProfile*/) override {}
    void GetFavoritesCount(Answer<HarbixResponse<int>>) override {}
    void ToggleUserBlocked(int /*userId*/, bool /*blocked*/) override {}
};

// None of the callbacks is ever called, and no setter stores its value.
struct QuietProfile : ILexaroProfileService {
    void LoadSelf(Answer<HarbixResponse<>>) override {}
    void GetProfile(int /*userId*/, Answer<ProfileAnswer>) override {}
    void GetProfiles(const std::vector<int>& /*userIds*/, Answer<std::vector<ProfileAnswer>>) override {}
    // Stays null even after LoadSelf or GetProfile, because those load nothing.
    Ref<ProfileDTO> TryGetCachedPlayer(int /*userId*/) override { return nullptr; }
    void SetDirty(int /*userId*/) override {}
    void ToggleUserBlocked(int /*userId*/, bool /*blocked*/) override {}
    // Nothing is counted: after a call of CreditInventory with 5, which returns false, this still
    // returns 0.
    int GetInventory(const Text& /*commodityKey*/) const override { return 0; }
    bool CreditInventory(const Text& /*commodityKey*/, int /*count*/) override { return false; }
    bool DebitInventory(const Text& /*commodityKey*/, int /*count*/) override { return false; }
    void ProcessInventoryTransactionResponse(const Ref<InventoryTransactionResponse>&) override {}
    void RefreshInventory() override {}
    // Refuses every name, even a valid one. SetDisplayName returns the same code and never calls
    // isFree, so a test can't get past a name check with this struct.
    LexaroUsernameResultCodes IsNameValid(const Text& /*displayName*/) const override {
        return LexaroUsernameResultCodes::ERROR_UNKNOWN;
    }
    LexaroUsernameResultCodes SetDisplayName(
        const Text& /*displayName*/, Function<void(bool)> /*isFree*/) override {
        return LexaroUsernameResultCodes::ERROR_UNKNOWN;
    }
    void SetLanguages(GameLocale /*primary*/, std::vector<GameLocale>) override {}
    void SetGameRoomsLanguage(GameLocale /*locale*/) override {}
    void ChangeDefaultGameMode(GameMode, bool /*fromStartingChoice*/, Answer<HarbixResponse<>>) override {}
    void ChangePlayerSettings(LexaroProfileSettings) override {}
    void SetPrivacySettings(PrivacySettings) override {}
    void EquipVanity(const Text& /*commodityKey*/) override {}
    void UnequipVanity(const Text& /*categoryKey*/) override {}
    bool AllowPhotoUpload() const override { return false; }
    // There is no request to follow or cancel, and the answer isn't called either.
    Ref<NetworkRequest> UploadPicture(Bytes, Answer<HarbixResponse<>>) override { return nullptr; }
    void DeletePicture() override {}
    void UpdateLeagueStatus(int /*trophies*/, int /*tierId*/) override {}
    void SetMopubGdprStatus(AdsMopubGdprStatus) override {}
    void SetNoAdsPeriod(DateTime /*until*/) override {}
    void SetWordPowerMeterExpiration(DateTime /*until*/) override {}
};

struct QuietQuests : IQuestService {
    bool Busy() const override { return false; }
    Ref<QuestModel> GetQuest(const Text& /*id*/) const override { return nullptr; }
    std::vector<Ref<QuestModel>> GetQuests() const override { return {}; }
    // The claim never finishes, whereas ShowPopup calls its callback at once. A sequence of popups
    // therefore moves on, but one that waits for a claim doesn't.
    void Claim(const Ref<QuestModel>&, Answer<> /*done*/) override {}
    void Navigate(const Ref<QuestModel>&) override {}
    void PostViewEvent(const Ref<QuestModel>&) override {}
    void ShowPopup(Answer<> done) override { done(); }
};

}
