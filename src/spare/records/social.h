// Records of social/ that this game doesn't use.
#pragma once
#include "base/record.h"
#include "platform/foundation/api/layers.h"
#include "platform/foundation/api/records/response.h"
#include "rules/play/api/enums/game.h"
#include "rules/play/api/records/game.h"
#include "social/api/enums/friends.h"
#include "social/api/enums/invites.h"
#include "social/api/enums/players.h"
#include "social/api/records/profile.h"

namespace Kindrel {
// Declared in Kindrel, where these types belong. The same declarations inside Lexaro would
// introduce new, unrelated types.
struct LineItemAdjustmentDto;
struct Message;
}

namespace Lexaro {

struct BasePlayer;
struct ProfileDTO;

struct LexarogramItemDefinition : Record {
    int Column = 0;
    int Row = 0;
    Text Answer;
    Text Messy;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Each item carries its own Column and Row, so its place in the grid doesn't depend on its index
// in Down or Across.
struct LexarogramWordResponse : Record {
    std::vector<Ref<LexarogramItemDefinition>> Down;
    std::vector<Ref<LexarogramItemDefinition>> Across;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LexarogramResponse : Record {
    Text Name;
    Ref<LexarogramWordResponse> Words;
    // A span and not a point in time, so a countdown has to remember when the value came in: 90
    // received at 12:00:00 runs out at 12:01:30.
    int TimeLeftInSeconds = 0;
    int MinimumSwaps = 0;
    Text Key;
    Text Date;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The payload travels as text beside a textual Type, so the compiler can't check that the two fit
// together.
struct ChatRoomServerEvent : Record {
    Text RoomId;
    Text Type;
    Text Base64Data;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ChatGetRequest : Record {
    int RecipientUserId = 0;
    // Both bounds are optional, so an unset one differs from message id 0. Test each before
    // reading it, since dereferencing an empty optional is undefined behaviour.
    std::optional<int> BeforeMessageId;
    std::optional<int> AfterMessageId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Bundles several chat requests into one, each with its own recipient and its own message bounds.
struct ChatsListRequest : Record {
    std::vector<Ref<ChatGetRequest>> Requests;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Derives from Response and so has its members too. That is why its own fields are numbered from
// 101 in the .cpp.
struct ChatsListResponse : Response {
    OrderedMap<int, std::vector<Ref<Message>>> Chats;
    // Independent of Chats: nothing here makes the two maps hold the same keys, so look a key up
    // in each of them separately.
    OrderedMap<int, int> UnreadCounts;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct FavoriteListRequest : Record {
    std::vector<int> UserIds;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RecentlyJoinedFriendsRequest : Record {
    // Starts at 20 and not 0, so a request that leaves it alone still asks for some friends.
    int PrefferedNumberOfFriends = 20;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RecentlyJoinedFriendsResponse : Response {
    std::vector<Ref<ProfileDTO>> Friends;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct FriendsV2ModuleRequest : Record {
    std::vector<FriendReason> Reasons;
    FriendsV2SortOrder SortOrder{};
    int From = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Pairs a player with a reason, which the plain player lists, such as the one in
// FriendsListResponse, don't carry.
struct FriendsV2ModuleUser : Record {
    Ref<BasePlayer> User;
    FriendReason Reason{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct FriendsV2ModuleResponse : Record {
    std::vector<Ref<FriendsV2ModuleUser>> Friends;
    DateTime LastRefresh;
    int From = 0;
    // Stored apart from the list, so it need not equal Friends.size().
    int TotalCount = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Has the same layout as ChatRoomServerEvent, down to the numbers 1 to 3, but shares no base with
// it except Record. Code that handles both has to treat them as separate types.
struct GameRoomServerEvent : Record {
    Text GameRoomId;
    Text Type;
    Text Base64Data;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GameRoomKickRequest : Record {
    int UserId = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct BragEntryDTO : Record {
    Text Name;
    Text Description;
    Text ImageURL;
    ::Lexaro::GameBrand GameBrand{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct BragCreatedResponse : Record {
    Ref<BragEntryDTO> Entry;
    Text URI;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct BragCreateRequest : Record {
    ::Lexaro::BragOpportunity BragOpportunity{};
    // The plain enum name works here because the member is called Brand. BragOpportunity above is
    // named like its type and needs the ::Lexaro:: prefix.
    GameBrand Brand{};
    OrderedMap<Text, Text> Tokens;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Names itself as its ServerEventData, so a template can get the data type from the event type.
// The two room events with Base64Data have no such alias.
struct GiftReceivedEvent : Record {
    using ServerEventData = GiftReceivedEvent;
    int SenderId = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct MatchOfTheDayResponse : Record {
    Ref<BasePlayer> MatchOfTheDay;
    std::vector<Ref<LineItemAdjustmentDto>> Rewards;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PlayAFriendResponse : Record {
    std::vector<Ref<BasePlayer>> ProposedOpponents;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct FriendsListRequest : Record {
    // Holds a credential, so keep it out of logs and error messages.
    Text FacebookAccessToken;
    bool IncludeInvitableFriends = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct FriendsListResponse : Record {
    std::vector<Ref<BasePlayer>> Friends;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct FtueTutorialStateRequest : Record {
    std::vector<Text> CurrentFtueTutorial;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ListFacebookConnectedPlayersRequest : Record {
    // The same starting value as PrefferedNumberOfFriends, though the two are set independently.
    int Take = 20;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ListFacebookConnectedPlayersResponse : Record {
    std::vector<Ref<BasePlayer>> Profiles;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Both settings start as false, so an object that was never filled looks just like a player who
// has turned both off.
struct PlayerSettingsResponse : Record {
    bool TileTrailEnabled = false;
    bool AudioEnabled = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The switches start as false, so an unfilled response reads as a player without restrictions.
// Make sure it has been filled before relying on it.
struct PrivacyResponse : Record {
    ::Lexaro::OnlineStatus OnlineStatus{};
    bool HideFromSurfacedMatchs = false;
    bool HideFromSocial = false;
    bool HideSensitiveWords = false;
    bool GlobalMuteChat = false;
    bool RestrictLivePvpGames = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AddInterstitialAdsCounterResponse : Record {
    int64_t Counter = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct EloResponse : Record {
    int Rank = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PlayerAdsDataRequest : Record {
    int UserId = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PlayerAdsDataResponse : Record {
    int64_t TurnsWithoutAdsCounter = 0;
    int64_t InterstitialAdsCounter = 0;
    // Check that a date is present before comparing it with the current time: an empty optional
    // compares as less than any date, just like a period that is over.
    std::optional<DateTime> InterstitialAdsFreeEndDate;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CountryRestrictionResponse : Record {
    bool IsRestricted = false;
    Text CountryCode;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ProfileRequest : Record {
    int UserId = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct WebUsernameDTO : Record {
    Text WebUsername;
    bool ChangeLimitPast = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct WebProfileResponse : Record {
    Ref<ProfileDTO> Profile;
    // An object here, but plain text in WebUsernameResponse. The name itself is one level deeper,
    // in the WebUsername member of the DTO.
    Ref<WebUsernameDTO> WebUsername;
    // Evaluated anew for each object, so an object whose LastRefresh is never set shows its own
    // creation time. In FriendsV2ModuleResponse the field has no such starting value.
    DateTime LastRefresh = DateTime::UtcNow();

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Holds the two fields of WebUsernameDTO directly, next to a user id, and with different numbers:
// WebUsername is 1 there and 2 here.
struct WebUsernameResponse : Record {
    int UserId = 0;
    Text WebUsername;
    bool ChangeLimitPast = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct WebUsernameUpdateRequest : Record {
    int UserId = 0;
    Text WebUsername;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Carries no data, so the type alone is the message.
struct LexaroScoreRequest : Record {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct QuickReactionMarkSeenRequest : Record {
    Text GameId;
    int SenderId = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct QuickReactionModel : Record {
    int SenderId = 0;
    Text QuickReaction;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The three quick reaction requests share a layout: GameId has the number 1 and a user id the
// number 2, whether it is called SenderId, OpponentId or RecipientId.
struct QuickReactionRequest : Record {
    Text GameId;
    int OpponentId = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct QuickReactionResponse : Response {
    Text GameId;
    std::vector<Ref<QuickReactionModel>> QuickReactions;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct QuickReactionSendRequest : Record {
    Text GameId;
    int RecipientId = 0;
    Text QuickReaction;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LexaroUserStats : Record {
    // Totals have 64 bits although updates come as int, so a sum can grow past the range of a
    // single update.
    OrderedMap<Text, int64_t> Stats;

    // Only reads. What a missing key gives is decided by OrderedMap::Get.
    int64_t GetStat(const Text& stat) const { return Stats.Get(stat); }
    // Adds the updates to the statistics, and counts the games won in a row.
    void UpdateStats(const OrderedMap<Text, int>& updates);

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Statistics that belong to one day. The inherited methods don't look at Date, so a caller has to
// ask Valid() whether the numbers are still those of today.
struct LexaroUserDailyStats : LexaroUserStats {
    // Set when the object is created, to the day by the shifted clock and not by UTC.
    DateTime Date = Today();

    // Subtracts a fixed 8 hours all year round, without daylight saving time.
    static DateTime ConvertToPst(DateTime utc) { return utc - TimeSpan::FromHours(8); }
    // Shifts first and then cuts off the time, so the day changes at 08:00 UTC: 07:30 UTC on 2
    // March still belongs to 1 March. Cutting first would leave 16:00 of the day before.
    static DateTime Today() { return ConvertToPst(DateTime::UtcNow()).Date(); }
    // Works out today afresh on each call, so the same object turns invalid once the day changes.
    // Date must hold a bare date, since a time of day in it would make the comparison fail.
    bool Valid() const { return Date == Today(); }

    static const RecordType record;
    // Has to be overridden again: the inherited version would return the record of
    // LexaroUserStats, which doesn't list Date.
    const RecordType& recordType() const override { return record; }
};

}
