/*
 * Fills player models from the server's records and derives from them what views show: names,
 * level, online status and sort order. Hydrate copies a record and then notifies the listeners.
 * The other methods of the model store nothing, so their results can change as soon as a service
 * appears or another user signs in. The id and Flags decide how much of a name is shown and who
 * comes first in a list.
 */
#include "metagame/api/player_model.h"

#include "base/culture.h"
#include "base/order.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "framework/assets/api/localizable_string.h"
#include "metagame/api/bot_service.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/commodity_service.h"
#include "metagame/api/level_up_service.h"
#include "platform/foundation/api/records/users.h"
#include "platform/foundation/clock.h"
#include "platform/services/user_service.h"
#include "rules/board/api/constants/user_ids.h"
#include "rules/play/api/records/game.h"
#include "social/api/contacts.h"

namespace Lexaro {

// Models may be made before any service exists, so they look services up with GetServiceIfExists.
using Services = CommonServiceFactory;
using enum LexaroPlayerFlags;

namespace LexaroPlayerServiceHelper {

bool IsSearchingUser(int userId) {
    return std::ranges::count(Constants::UserConstants::SEARCHING_USERS, userId) > 0;
}

bool GetIsSelf(int userId) {
    auto users = Services::GetServiceIfExists<UserService>();
    // Without a signed-in user the id is compared with 0, so a player with a real id isn't taken
    // for the user.
    return userId == (users && users->User ? users->User->Id : 0);
}

Text TryGetLocalizedSearching(int userId, const Text& name) {
    return IsSearchingUser(userId) || name.Empty() ? "GAMECARD_STATUS_SEARCHING"_text.Localize() : name;
}

int GetLevelByXp(int xp) {
    auto levels = Services::GetServiceIfExists<ILevelUpService>();
    // The lowest level is 1, even without the service. A Level of 0 therefore means that it hasn't
    // been set yet.
    return levels && xp > 1 ? levels->GetLevelByXp(xp) : 1;
}

float GetInbetweenXPPercent(int xp, int level) {
    auto levels = Services::GetServiceIfExists<ILevelUpService>();
    if (!levels) return 0;
    auto [min, max] = levels->GetMinMaxXP(level);
    const bool isTopLevel = min == max;
    // Only the lower end is clamped. With a level from 100 to 300, 50 points give 0, 150 give 0.25
    // and 350 give 1.25. The top level has an empty range, and returning 1 for it avoids a
    // division by zero.
    return isTopLevel ? 1 : float(std::max(xp, min) - min) / float(max - min);
}

}

using namespace LexaroPlayerServiceHelper;

static std::vector<Ref<HarbixCommodityModel>> HydrateCommodities(const BasePlayer& dto) {
    std::vector<Ref<HarbixCommodityModel>> items;
    auto commodities = Services::GetServiceIfExists<IHarbixCommodityService>();
    if (!commodities || !dto.VanityItems) return items;
    for (auto& [category, key] : dto.VanityItems->Items) {
        // Items that the commodity service doesn't know are left out, so the list never contains
        // null and GetEquipped and IsEquipped needn't check for it.
        if (auto item = commodities->GetCommodity(key)) items.push_back(item);
    }
    return items;
}

void LexaroPlayerModel::Hydrate(const BasePlayer& dto) {
    // The id must be set first, because IsSelf and the check for practice bots below depend on it.
    UserId = dto.UserId;
    FacebookId = dto.FacebookId;
    _displayProfileName = dto.DisplayName;
    UserName = dto.Name;
    InviteToken = dto.InviteToken;
    DefaultGameMode = dto.DefaultGameMode;
    LastSeen = dto.LastSeen;
    AccountCreated = dto.Created;
    PictureUrl = dto.PictureUrl;
    IsBlocked = dto.IsBlocked;
    HasBlockedMe = dto.HasBlockedMe;
    // Stores the new points and compares the old ones with them in one step.
    const bool hasXpChanged = std::exchange(Xp, dto.Xp) != dto.Xp;
    // A first record with 0 points changes nothing in Xp, but the level must still go from 0 to 1.
    const bool isLevelOutdated = hasXpChanged || Level == 0;
    // The player's own level follows from the experience at once, although its rewards are claimed later.
    if (!IsSelf()) {
        Level = dto.Level;
    } else if (isLevelOutdated) {
        Level = GetLevelByXp(Xp);
    }
    LeagueTierId = dto.LeagueTierId;
    EquippedItems = HydrateCommodities(dto);
    GameLanguages = dto.PlayedLanguages;
    PrimaryLanguage = dto.PrimaryLanguage;
    SpiritAnimal = dto.SpiritAnimal;
    PlayerType = dto.PlayerType;
    CacheTime = dto.LastRefresh;
    auto bots = Services::GetServiceIfExists<IBotService>();
    IsVisibleBot = bots && bots->IsPracticeBot(UserId);
    const auto favorite = dto.IsFavorite ? FAVORITE : NONE;
    const auto fbFriend = dto.IsFbFriend ? FB_FRIEND : NONE;
    const auto addressBookFriend = dto.IsAddressBookFriend ? ADDRESS_BOOK_FRIEND : NONE;
    // Flags that aren't in the record, such as SUGGESTED or MATCH_OF_THE_DAY, are lost here and
    // must be set again after each Hydrate.
    Flags = favorite | fbFriend | addressBookFriend;
    IsAddressBookConnected = dto.IsAddressBookConnected;
    IsPhoneNumberVerified = dto.IsPhoneNumberVerified;
    PlayerAttributes = dto.PlayerAttributes;
    HighestClientVersion = dto.HighestClientVersion;
    // Must stay last, so that listeners see the complete record.
    RaiseChange();
}

// ---- Names ----

Text LexaroPlayerModel::DisplayProfileName() const {
    // The views below point into this text, so it has to live until the method returns.
    const Text wholeName = TryGetLocalizedSearching(UserId, _displayProfileName);
    const std::string_view name = Trim(wholeName);
    const size_t space = name.find(' ');
    // Favourites and contacts aren't exempt: unless they are also Facebook friends, their surnames
    // are shortened, too.
    if (space == name.npos || IsSearchingPlayer() || IsVisibleBot || IsFBFriend() || IsSelf()) return name;
    // Skips further spaces, so that "Ann  Berg" gives the initial "B" and not a space.
    const std::string_view rest = TrimStart(name.substr(space));
    const std::string_view initial = FirstCharacter(rest);
    return initial == rest ? Text(name) : Text(Concat(name.substr(0, space + 1), initial, "."));
}

// Returns an empty text if the player isn't a contact or no name is found. DisplayName relies on
// this to fall back on the profile's name.
Text LexaroPlayerModel::DisplayAddressBookFriendName() const {
    auto contacts = Services::GetServiceIfExists<IAddressBookService>();
    return contacts && IsAddressBookFriend() ? contacts->ContactName(UserId).Or("") : "";
}

Text LexaroPlayerModel::DisplayName() const {
    // For a Facebook friend who is also a contact, the full profile name wins over the name in the
    // address book.
    if (IsFBFriend()) return DisplayProfileName();
    return DisplayAddressBookFriendName().OrIfEmpty(DisplayProfileName());
}

Text LexaroPlayerModel::DisplayNameYou() {
    return "YOU"_text.Localize();
}

// ---- What kind of player this is ----

PlayerSocialState LexaroPlayerModel::SocialState() const {
    // A player can have several of these flags, and the first match wins: a favourite who is also
    // a Facebook friend is shown as a favourite.
    if (IsFavorite()) return PlayerSocialState::FAVORITE;
    if (IsFBFriend()) return PlayerSocialState::FB_FRIEND;
    return IsAddressBookFriend() ? PlayerSocialState::ADDRESS_BOOK_FRIEND : PlayerSocialState::OTHER_PLAYER;
}

bool LexaroPlayerModel::IsSelf() const {
    return GetIsSelf(UserId);
}
bool LexaroPlayerModel::IsSearchingPlayer() const {
    return IsSearchingUser(UserId);
}
float LexaroPlayerModel::XpPercent() const {
    return GetInbetweenXPPercent(Xp, Level);
}

bool LexaroPlayerModel::IsFacebookConnected() const {
    auto network = Services::GetServiceIfExists<IFacebookService>();
    // An id of nothing but spaces counts as none. The user of this device must be connected, too.
    return !Trim(FacebookId).empty() && network && network->IsConnected();
}

bool LexaroPlayerModel::HasUploadedPhoto() const {
    return IsFacebookConnected() || !Trim(PictureUrl).empty();
}

bool LexaroPlayerModel::GetOnlineStatus() const {
    if (!LastSeen) return false;
    const DateTime now = Clock::Instance()->ServerTime();
    auto friends = Services::GetServiceIfExists<IFriendsPageService>();
    auto recently = TimeSpan::FromHours(
        friends ? friends->RecentlyOnlineMaxAgeHours() : IFriendsPageService::DefaultOnlineHours);
    // While the server's time is still on the minimum date, the difference would be negative and
    // everyone would seem to be online.
    return now.Date() != DateTime::Min() && now - *LastSeen < recently;
}

bool LexaroPlayerModel::IsTheSameDayAsAccountCreation(IClock& clock) const {
    // This means less than 24 hours in either direction, not the same calendar day: an account
    // created at 23:00 still counts at 22:00 the next day.
    return AccountCreated && std::abs((clock.ServerTime() - *AccountCreated).TotalDays()) < 1;
}

Ref<HarbixCommodityModel> LexaroPlayerModel::GetEquipped(const Text& categoryKey) const {
    auto found =
        std::ranges::find_if(EquippedItems, [&](auto& item) { return item->CategoryKey == categoryKey; });
    return found == EquippedItems.end() ? nullptr : *found;
}

bool LexaroPlayerModel::IsEquipped(const Text& commodityKey) const {
    return std::ranges::any_of(EquippedItems, [&](auto& item) { return item->CommodityKey == commodityKey; });
}

int LexaroPlayerModel::CompareTo(const LexaroPlayerModel& other) const {
    if (Flags != other.Flags) {
        // Looks only at this player's flags. A favourite and a Facebook friend therefore each come
        // before the other, depending on which one is asked.
        return IsFBFriend() || IsFavorite() || IsAddressBookFriend() || HasFlag(MATCH_OF_THE_DAY) ? -1 : 1;
    }
    // The operands are swapped to put the later time first. Names only matter if neither player
    // has a time.
    if (LastSeen || other.LastSeen) return Sign(other.LastSeen <=> LastSeen);
    return Sign(Culture::Current().Compare(DisplayProfileName(), other.DisplayProfileName()));
}

bool LexaroPlayerModel::Equals(const LexaroPlayerModel& other) const {
    // Id 0 doesn't identify a player, so the displayed names are compared instead.
    return UserId != 0 ? UserId == other.UserId : DisplayProfileName() == other.DisplayProfileName();
}

}
