// A player as screens show them: an opponent, a friend, a name in a ranking. Hydrate tells the views that the
// model has changed. Code that sets single members must call RaiseChange itself.
#pragma once
#include "base/date_time.h"
#include "base/ordered_map.h"
#include "framework/mvvm/model_base.h"
#include "framework/mvvm/singleton_event.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/play/api/enums/game.h"

namespace Kindrel {
class IClock;
}

namespace Lexaro {

struct BasePlayer;
struct HarbixCommodityModel;

// What this player is to the player on this device.
enum class LexaroPlayerFlags : uint16_t {
    NONE = 0,
    BUDDY = 2,
    FB_FRIEND = 4,
    INVITE = 8,
    SELF = 16,
    SUGGESTED = 32,
    MATCH_OF_THE_DAY = 64,
    FAVORITE = 128,
    ADDRESS_BOOK_FRIEND = 256,
};
constexpr LexaroPlayerFlags operator|(LexaroPlayerFlags a, LexaroPlayerFlags b) {
    return LexaroPlayerFlags(uint16_t(a) | uint16_t(b));
}

enum class PlayerSocialState : int32_t {
    FB_FRIEND = 0,
    FAVORITE = 1,
    OTHER_PLAYER = 2,
    ADDRESS_BOOK_FRIEND = 3
};
ENUM_NAMES(PlayerSocialState, FB_FRIEND, FAVORITE, OTHER_PLAYER, ADDRESS_BOOK_FRIEND)

struct LexaroPlayerModel : ModelBase {
    static constexpr const char* DEFAULT_SEARCHING_NAME = "Searching";
    static constexpr const char* DEFAULT_DISPLAY_NAME = "Lexaror";  // until the name is known
    static constexpr const char* DEFAULT_YOU = "You";

    int UserId = 0;
    Text UserName, FacebookId, PictureUrl, SpiritAnimal, InviteToken, HighestClientVersion;
    LexaroPlayerFlags Flags{};
    ::Kindrel::PlayerType PlayerType{};
    bool IsVisibleBot = false;  // a practice opponent
    bool IsBlocked = false, HasBlockedMe = false;
    bool IsAddressBookConnected = false, IsPhoneNumberVerified = false;

    int Xp = 0, Level = 0, Trophies = 0, LeagueTierId = 0;
    std::vector<Ref<HarbixCommodityModel>> EquippedItems;  // at most one of each category
    ::Lexaro::GameMode DefaultGameMode{};
    GameLocale PrimaryLanguage{};
    std::vector<GameLocale> GameLanguages;
    OrderedMap<Text, Text> PlayerAttributes;

    std::optional<DateTime> LastSeen, AccountCreated;
    DateTime LastDatePlayed;
    DateTime CacheTime;  // when the server sent this data

    LexaroPlayerModel() = default;
    LexaroPlayerModel(int id, Text name) : UserId(id), _displayProfileName(std::move(name)) {}
    explicit LexaroPlayerModel(const BasePlayer& dto) { Hydrate(dto); }
    void Hydrate(const BasePlayer& dto);  // also replaces Flags

    // ---- Names ----

    // The name in the address book if the player is a contact. Otherwise DisplayProfileName().
    Text DisplayName() const;
    Text DisplayProfileName() const;  // a stranger's surname is shortened: "Ann M."
    Text DisplayNameOrYou() const { return IsSelf() ? DisplayNameYou() : DisplayName(); }
    static Text DisplayNameYou();
    Text DisplayAddressBookFriendName() const;
    Text DisplayAddressBookName() const { return _displayAddressBookName.OrIfEmpty(DisplayProfileName()); }
    void SetDisplayAddressBookName(Text name) { _displayAddressBookName = std::move(name); }

    // ---- What kind of player this is ----

    bool HasFlag(LexaroPlayerFlags flag) const { return (Flags | flag) == Flags; }
    void AddFlag(LexaroPlayerFlags flag) { Flags = Flags | flag; }
    void RemoveFlag(LexaroPlayerFlags flag) { Flags = LexaroPlayerFlags(uint16_t(Flags) & ~uint16_t(flag)); }
    void SetFlag(LexaroPlayerFlags flag, bool isSet) {
        if (isSet) {
            AddFlag(flag);
        } else {
            RemoveFlag(flag);
        }
    }
    bool IsFavorite() const { return HasFlag(LexaroPlayerFlags::FAVORITE); }
    bool IsFBFriend() const { return HasFlag(LexaroPlayerFlags::FB_FRIEND); }
    bool IsAddressBookFriend() const { return HasFlag(LexaroPlayerFlags::ADDRESS_BOOK_FRIEND); }
    PlayerSocialState SocialState() const;

    bool IsSelf() const;
    bool IsSearchingPlayer() const;  // a placeholder while the server looks for an opponent
    bool IsRealPlayer() const { return !IsSearchingPlayer(); }
    bool IsHiddenBot() const { return PlayerType == ::Kindrel::PlayerType::Bot; }
    bool IsFacebookConnected() const;
    bool HasUploadedPhoto() const;
    bool GetOnlineStatus() const;  // whether the player was seen recently
    bool IsTheSameDayAsAccountCreation(IClock& clock) const;
    // The progress from this level to the next, 0 to 1. It is more than 1 while a reached level is unclaimed.
    float XpPercent() const;

    Ref<HarbixCommodityModel> GetEquipped(const Text& categoryKey) const;
    bool IsEquipped(const Text& commodityKey) const;

    // Friends come first, then players who were seen more recently. The rest is sorted by name.
    // Not a strict weak order, so it can't be used with std::sort.
    int CompareTo(const LexaroPlayerModel& other) const;
    bool Equals(const LexaroPlayerModel& other) const;
    size_t Hash() const { return size_t(UserId); }

private:
    Text _displayProfileName;  // as the server sends it
    Text _displayAddressBookName;
};

struct LexaroEquippedEvent : SingletonEvent<LexaroEquippedEvent> {
    Ref<HarbixCommodityModel> Commodity;
};
struct LexaroUnequippedEvent : SingletonEvent<LexaroUnequippedEvent> {
    Ref<HarbixCommodityModel> Commodity;
};

namespace LexaroPlayerServiceHelper {
bool IsSearchingUser(int userId);
bool GetIsSelf(int userId);
// Returns the text for "Searching" if the user is a placeholder or has no name.
Text TryGetLocalizedSearching(int userId, const Text& name);
int GetLevelByXp(int xp);
float GetInbetweenXPPercent(int xp, int level);
}

}
