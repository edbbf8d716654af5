// Records of platform/ that nothing in this game sends or keeps.
#pragma once
#include "base/record.h"
#include "platform/foundation/api/enums/achievements.h"
#include "platform/foundation/api/enums/commodities.h"
#include "platform/foundation/api/enums/session.h"
#include "platform/foundation/api/enums/sit_and_go.h"
#include "platform/foundation/api/enums/tournaments.h"
#include "platform/foundation/api/enums/users.h"
#include "platform/foundation/api/layers.h"
#include "platform/foundation/api/records/achievements.h"
#include "platform/foundation/api/records/buffs.h"
#include "platform/foundation/api/records/collections.h"
#include "platform/foundation/api/records/commodities.h"
#include "platform/foundation/api/records/gacha.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/messages.h"
#include "platform/foundation/api/records/prize_boxes.h"
#include "platform/foundation/api/records/reward_inbox.h"
#include "platform/foundation/api/records/sit_and_go.h"
#include "platform/foundation/api/records/store.h"
#include "platform/foundation/api/records/tournaments.h"
#include "platform/foundation/api/records/users.h"
#include "platform/foundation/api/server_event_utils.h"
#include "platform/services/api/records/client_storage.h"
#include "rules/play/api/enums/game.h"
#include "wire/api/enums/tournament_seasons.h"

namespace Kindrel {

struct EquippedVanityItems;
struct GrantedLineItemAdjustmentDto;
struct InventoryAdjustmentDto;
struct InventoryTransactionResponse;
struct LineItemAdjustmentDto;
struct PresenceDto;
struct RewardModel;
struct UserBehaviorDto;
struct UserBuffDto;

struct UserAchievementsV4Dto : Record {
    int UserId = 0;
    int Stars = 0;
    OrderedMap<int, int> Progress;
    OrderedMap<AchievementType, int> Pass;
    OrderedMap<int, DateTime> Complete;
    int Version = 0;
    int StarsInInventory = 0;
    int TotalStarsPossible = 0;
    int MetaAchievementProgressPercentage = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DailyAchievementReward : Record {
    Text CommodityKey;
    int Quantity = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AchievementGetResponse : Record {
    OrderedMap<AchievementScope, OrderedMap<AchievementType, std::vector<Ref<AchievementWithProgress>>>> Achievements;
    Ref<UserAchievementsV4Dto> UserAchievements;
    Ref<::Kindrel::DailyAchievementReward> DailyAchievementReward;
    bool UserReceivedDailyAchievementReward = false;
    std::vector<Ref<GrantedLineItemAdjustmentDto>> RewardsReceived;
    std::vector<Ref<GrantedLineItemAdjustmentDto>> DailyRewardsReceived;
    std::vector<Ref<LineItemAdjustmentDto>> DailyAchievementRewards;
    bool CompletedAllDailyAchievements = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AchievementManifestResponse : Record {
    std::vector<Ref<Achievement>> Achievements;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AchievementProgressDto : Record {
    int Id = 0;
    int64_t MetricProgress = 0;
    AchievementStatus Status{};
    std::optional<DateTime> ValidTo;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AchievementProgressResponse : Record {
    OrderedMap<int, Ref<AchievementProgressDto>> Progress;
    Ref<UserAchievementsV4Dto> UserAchievements;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AchievementsProgressEvent : Record {
    using ServerEventData = AchievementsProgressEvent;
    OrderedMap<int, int> NewProgress;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AchievementsReadyToCompleteEvent : Record {
    using ServerEventData = AchievementsReadyToCompleteEvent;
    std::vector<int> AchievementIds;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AchievementUpdateRequest : Record {
    OrderedMap<int, int> Progress;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UserBuffResponse : Record {
    Ref<UserBuffDto> UserBuff;
    DateTime CurrentServerTime;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CollectionsOwnedItemPacksResponse : Record {
    std::vector<Ref<CollectionsOwnedItemPackDto>> OwnedPacks;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CollectionsPlayerAlbumResponse : Record {
    Ref<CollectionsPlayerAlbumDto> Album;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct BaseCommodityDto : Record {
    Text Key;
    Text CategoryKey;
    Text Name;
    Text PluralName;
    bool HardCapped = false;
    std::optional<int> Cap;
    Text CapIncreaseCommodityKey;
    std::optional<int> RechargeAmount;
    std::optional<TimeSpan> RechargeTime;
    bool SoftCapped = false;
    Text DlcKey;
    std::optional<DateTime> RechargeEpoch;
    Text RechargeAmountIncreaseCommodityKey;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct BasicCommodityInfo : Record {
    int CommodityId = 0;
    Text CommodityName;
    Text CommodityMappedType;
    std::optional<int> CommodityMappedValue;
    Text CommodityKey;
    Text CategoryKey;
    bool IsConsumable = false;
    std::optional<int> Cap;
    std::optional<int> RechargeAmount;
    std::optional<TimeSpan> RechargeTime;
    Text DlcKey;
    Text PluralName;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CommoditiesResponse : Record {
    std::vector<Ref<BasicCommodityInfo>> Commodities;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CommodityInfoDto : Record {
    std::optional<int> MappedValue;
    Text MappedType;
    int PriceCategoryId = 0;
    int CommodityPriceId = 0;
    int CommodityId = 0;
    Text CommodityKey;
    Text CategoryKey;
    int CommodityCategoryId = 0;
    Text CommodityCategoryName;
    Text Name;
    int Quantity = 0;
    int SortOrder = 0;
    int DenominationCommodityId = 0;
    Text DenominationCommodityName;
    Text DenominationCommodityKey;
    Text DenominationCommodityCategoryKey;
    Decimal Price;
    Text IAPSku;
    std::optional<int> ABVariantId;
    std::optional<int> BannerType;
    Text BannerText;
    bool IsOnSale = false;
    Text Subtitle;
    CommodityItemType ItemType{};
    std::optional<int> Cap;
    std::optional<int> RechargeAmount;
    std::optional<TimeSpan> RechargeTime;
    bool IsConsumable = false;
    std::optional<int> MaxPurchasesPerUser;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TimeLimitedSaleModel : Record {
    DateTime StartTime;
    int DurationSeconds = 0;
    Text SaleMessage;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CommodityListAllResponse : Record {
    OrderedMap<int, std::vector<Ref<CommodityInfoDto>>> PriceCategories;
    Ref<TimeLimitedSaleModel> ActiveSale;
    OrderedMap<int, int> UserPurchaseCounts;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CommodityListResponse : Record {
    std::vector<Ref<CommodityInfoDto>> Commodities;
    Ref<TimeLimitedSaleModel> ActiveSale;
    OrderedMap<int, int> UserPurchaseCounts;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CommodityManifestV2Response : Record {
    OrderedMap<Text, Ref<BaseCommodityDto>> AllCommodities;
    Text Version;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CommodityMetadata : Record {
    Text Key;
    Text Value;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct IncentiveModel : Record {
    Text CommodityKey;
    Text CategoryKey;
    int Quantity = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PersonalGoalModel : Record {
    Text Title;
    int ThresholdCount = 0;
    int ThresholdBaseQuantity = 0;
    int ThresholdIncreaseQuantity = 0;
    std::vector<Ref<RewardModel>> ThresholdRewards;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CommunityTierModel : Record {
    int EventCurrencyQuantity = 0;
    Text Title;
    Text ImageUrl;
    double DonationAmount = 0;
    std::vector<Ref<RewardModel>> Rewards;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CommunityGoalModel : Record {
    Text Title;
    std::vector<Ref<CommunityTierModel>> Tiers;
    std::vector<Ref<RewardModel>> CompletionRewards;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PropertyGroupApiModel : Record {
    int GroupId = 0;
    Text PropertiesJson;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CommunityEventModel : Record {
    Text Key;
    Text Name;
    DateTime StartDate;
    DateTime EndDate;
    Text CommodityKey;
    int PlayerEventCurrency = 0;
    int CommunityEventCurrency = 0;
    Ref<PersonalGoalModel> PersonalGoalConfig;
    Ref<CommunityGoalModel> CommunityGoalConfig;
    Ref<PropertyGroupApiModel> PropertyGroup;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CommunityEventRewardInfoModel : Record {
    Text CommunityEventKey;
    Text CommodityKey;
    Text CategoryKey;
    Decimal Quantity;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CommunityEventsListModel : Record {
    std::vector<Ref<CommunityEventModel>> Events;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AbTestDto : Record {
    Text TestId;
    Text TestName;
    Text GroupId;
    Text GroupName;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AutoConfigBranchInfo : Record {
    Text Hash;
    std::optional<int64_t> Timestamp;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ClientNetworkDiagnosticsDataRequest : Record {
    Text FileName;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DebugClientLogRequest : Record {
    Text FileName;
    Text LogComments;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SegmentDto : Record {
    Text Id;
    Text Name;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UserQaInfoDto : Record {
    std::vector<Ref<AbTestDto>> AbTests;
    std::vector<Ref<SegmentDto>> Segments;
    bool IsAllowListed = false;
    std::vector<Text> ActiveLifecycleCampaigns;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ClubEvent : Record {
    Text ClubId;
    Text Type;
    Text Base64Data;

    Text ChannelName() const { return ServerEventUtils::GetChannelName("Club", ClubId); }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RawServerEvent : Record {
    Text Channel;
    Text Type;
    Text Base64Data;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct BlockListItem : Record {
    int Id = 0;
    Text Name;
    Text PictureUrlSmall;
    Text PictureUrlMedium;
    DateTime Created;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct BlockListItemsResponse : Record {
    std::vector<Ref<BlockListItem>> Items;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct BuddyListItem : Record {
    int Id = 0;
    Text Name;
    Text DisplayName;
    Text PictureUrlSmall;
    Text PictureUrlMedium;
    Text PictureUrlLarge;
    DateTime LastPlayed;
    DateTime LastPlayedTogether;
    ::Kindrel::PlayerType PlayerType{};
    int Level = 0;
    Ref<::Kindrel::EquippedVanityItems> EquippedVanityItems;
    Ref<PresenceDto> Presence;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct BuddyListItemsResponse : Record {
    std::vector<Ref<BuddyListItem>> Items;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct FriendDto : Record {
    int64_t FacebookUid = 0;
    Text FacebookName;
    std::optional<int> UserId;
    Text Name;
    DateTime AddedDate;
    DateTime LastActiveDate;
    bool HasDevice = false;
    Text PictureUrlLarge;
    std::optional<int> Level;
    Ref<::Kindrel::EquippedVanityItems> EquippedVanityItems;
    Text DisplayName;
    Ref<PresenceDto> Presence;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct FriendListRequest : Record {
    Text FacebookAccessToken;
    bool IncludeInvitableFriends = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct InvitableFriendDto : Record {
    Text InviteToken;
    Text Name;
    Text PictureUrl;
    std::vector<Ref<IncentiveModel>> Incentives;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct FriendListResponse : Record {
    std::vector<Ref<FriendDto>> Friends;
    std::vector<Ref<InvitableFriendDto>> InvitableFriends;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GachaDrawRequest : Record {
    std::vector<Ref<LineItemAdjustmentDto>> ExpectedCost;
    std::optional<int> Times;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GachaEventStateDto : Record {
    OrderedMap<Text, Ref<GachaDrawStateDto>> DrawState;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GachaStateResponse : Record {
    OrderedMap<Text, Ref<GachaEventStateDto>> Events;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GameVersionDto : Record {
    Text GameId;
    uint64_t Version = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GameListRequest : Record {
    int UserId = 0;
    std::vector<Ref<GameVersionDto>> ExistingGames;
    bool IncludeMessageCounts = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ScoreRange : Record {
    int Min = 0;
    int Max = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct InventoryInfo : BasicCommodityInfo {
    int Quantity = 0;
    std::optional<DateTime> RechargeStartTime;
    std::optional<DateTime> ModifiedDate;
    std::optional<DateTime> CreationDate;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct InventoryGetResponse : Record {
    std::vector<Ref<InventoryInfo>> Gifts;
    std::vector<Ref<InventoryInfo>> Items;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RankRewardModel : Record {
    std::vector<Ref<RewardModel>> Rewards;
    int RankThreshold = 0;
    LeaderboardRankMethod RankMethod{};
    Text Title;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RedemptionTokenRequest : Record {
    Text RedemptionTokenCommodityKey;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AttachmentCreateRequest : Record {
    Text Base64Payload;
    Text MimeType;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ChatMessageEvent : Record {
    Ref<::Kindrel::Message> Message;
    int ConversationWithUserId = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct MessageCreateRequest : Record {
    Text ConverationId;
    int RecipientUserId = 0;
    Text Message;
    Ref<AttachmentCreateRequest> Attachment;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PrizeBoxSnapshotDto : Record {
    Text Id;
    Text PrizeBoxTypeId;
    std::vector<Ref<PrizeBoxContentDto>> Contents;
    Text Signature;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PrizeBoxTypeDto : Record {
    Text Id;
    Text Name;
    std::vector<Ref<PrizeBoxLootDto>> Loot;
    Text ClosedImage;
    Text OpenedImage;
    Text PluralName;
    Text Description;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PrizeBoxTypeResponse : Record {
    Ref<PrizeBoxTypeDto> PrizeBoxType;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PrizeBoxTypesResponse : Record {
    std::vector<Ref<PrizeBoxTypeDto>> PrizeBoxTypes;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AddRewardInboxRequest : Record {
    Ref<RewardInboxEntryDto> Entry;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RedeemScratcherResponse : Record {
    Ref<InventoryAdjustmentDto> Adjustments;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RewardInboxResponse : Record {
    std::vector<Ref<RewardInboxEntryDto>> UnclaimedRewards;
    Text Version;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ScratcherManifestResponse : Record {
    OrderedMap<Text, Ref<InventoryAdjustmentDto>> ScratcherInventoryAdjustments;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CorvaneIdentityUpdateRequest : Record {
    Text SsoToken;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GetLoadTestUsersResponse : Record {
    std::vector<int> UserIds;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TokenRequest : Record {
    Text Currency;
    bool IsSandbox = false;
    OrderedMap<Text, Text> CustomParameters;
    Text ReturnUrl;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TokenResponse : Record {
    Text Token;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SitAndGoTierScheduleDto : Record {
    int Id = 0;
    int TierId = 0;
    DateTime StartDate;
    std::optional<DateTime> EndDate;
    bool IsRepeatable = false;
    ::Kindrel::RepeatInterval RepeatInterval{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SitAndGoTierMetadataModel : Record {
    int TierId = 0;
    Text TierName;
    Text TierDescription;
    Text EntryCommodityKey;
    int EntryCommodityQuantity = 0;
    int NumFreeEntries = 0;
    int MaxPlayers = 0;
    int MaxDurationMinutes = 0;
    Text TierIconUrl;
    std::vector<Ref<SitAndGoRankReward>> RankRewards;
    OrderedMap<Text, Text> Metadata;
    int LastEntryMinutes = 0;
    SitAndGoFinalizeStrategy FinalizationStrategy{};
    std::vector<Ref<LineItemAdjustmentDto>> RetryCosts;
    std::vector<Ref<SitAndGoTierScheduleDto>> Schedules;
    int MinJackpotAmount = 0;
    double HouseTake = 0;
    bool RvEntryEnabled = false;
    int RvEntriesAmount = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SitAndGoTierModel : Record {
    Ref<SitAndGoTierMetadataModel> TierMetadata;
    int64_t AverageScore = 0;
    int NumUserEntriesToday = 0;
    Text NextEntryCommodityKey;
    int NextEntryCommodityQuantity = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SitAndGoListModel : Record {
    std::vector<Ref<SitAndGoTierModel>> ActiveTiers;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SitAndGoPlayerModel : Record {
    int UserId = 0;
    Text RoomId;
    DateTime EntryDate;
    SitAndGoStatus Status{};
    std::optional<int> Rank;
    std::optional<int> NumEntries;
    int64_t Score = 0;
    std::vector<Ref<SitAndGoReward>> RewardsWon;
    Ref<SitAndGoTierMetadataModel> SitAndGoTier;
    Text RewardsWonRewardInboxId;
    std::optional<DateTime> CompletionDate;
    int NumPlayerEntries = 0;
    Ref<LineItemAdjustmentDto> RetryCost;
    Ref<SitAndGoReward> JackpotPool;
    Ref<LineItemAdjustmentDto> OverrideRetryCost;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SitAndGoPlayerEntriesModel : Record {
    std::vector<Ref<SitAndGoPlayerModel>> Entries;
    Text Version;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SitAndGoRoom : Record {
    Text RoomId;
    DateTime CreatedDate;
    Text Qualifier;
    int NumEntries = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PvPCustomStatDto : Record {
    std::optional<DateTime> CreationDate;
    int64_t TotalPlayed = 0;

    static const RecordType record;
    const RecordType& recordType() const override = 0;
};

struct BiggestBlowoutStatDto : PvPCustomStatDto {
    int Month = 0;
    int Score = 0;
    int OpponentScore = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CloseGamesStatDto : PvPCustomStatDto {
    int64_t Count = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ClosestGameStatDto : PvPCustomStatDto {
    int Month = 0;
    int Score = 0;
    int OpponentScore = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PlayerSingleGameStats : Record {
    int User = 0;
    bool Winner = false;
    bool Looser = false;
    bool Resigned = false;
    int64_t Score = 0;
    bool GameCompleted = false;
    bool Tie = false;
    OrderedMap<Text, std::vector<int>> AccumulationStats;
    OrderedMap<Text, int> CountStats;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct StatsResponse : Record {
    std::vector<Ref<UserBehaviorDto>> Behaviors;
    OrderedMap<Text, Text> StatsStrings;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UsersStatsResponse : Record {
    OrderedMap<int, Ref<StatsResponse>> StatsResponsesPerUser;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct XpChangedEvent : Record {
    using ServerEventData = XpChangedEvent;
    int64_t CurrentXP = 0;
    int UserId = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct XpResponse : Record {
    OrderedMap<int, int> XpByUser;
    OrderedMap<int, int> LevelByUser;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct BasePurchaseCreateRequest : Record {
    bool IsDebug = false;
    int UserId = 0;
    PlatformStore Store{};
    Text StoreUserId;
    Text StoreReceiptData;
    Text StoreReceiptSignature;
    bool AutoRedeem = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct IAPGetResponse : Record {
    std::vector<Ref<CommodityInfoDto>> Prices;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ProductIdsResponseDto : Record {
    std::vector<Text> ProductIds;
    Text Version;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ProductInfo : Record {
    int Id = 0;
    Text Sku;
    Text Title;
    Text SubTitle;
    Decimal Price;
    int Quantity = 0;
    std::optional<int> BannerType;
    Text BannerText;
    bool IsOnSale = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RestoreRequest : Record {
    Text StoreReceiptData;
    Text StoreReceiptSignature;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RestoreResponse : Record {
    std::vector<Ref<InventoryTransactionResponse>> TransactionResponses;
    std::vector<Ref<StoreListingSkuDto>> RestoredStoreListings;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct StorefrontVariablesRequest : Record {
    OrderedMap<Text, Text> StorefrontVariableValues;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UserSaleAssignment : Record {
    int VariantId = 0;
    DateTime StartTime;
    int DurationSeconds = 0;
    Text SaleMessage;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct V3PurchaseCreateResponse : Record {
    std::vector<Ref<InventoryInfo>> Gifts;
    std::vector<Ref<InventoryInfo>> Inventory;
    std::vector<Ref<CommodityInfoDto>> Purchases;
    std::vector<Ref<CommodityInfoDto>> PurchasedItems;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ActiveTournamentsResponse : Record {
    std::vector<Ref<TournamentDto>> ActiveTournaments;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct FinishedTournamentPlayerDto : Record {
    std::optional<int64_t> Rank;
    std::optional<int64_t> Score;
    std::vector<Ref<TournamentCommodity>> PrizesWon;
    Text PrizesWonRewardInboxId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TournamentEntryRequest : Record {
    Text TournamentId;
    int UserId = 0;
    Text GameId;
    Text ExpectedEntryCommodityKey;
    std::optional<Decimal> ExpectedEntryCost;
    bool IncentivizedVideoOverrideCost = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TournamentHistoryDto : Record {
    Ref<TournamentHeaderDto> TournamentMetadata;
    Ref<FinishedTournamentPlayerDto> TournamentPlayer;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TournamentHistoryResponse : Record {
    std::vector<Ref<TournamentHistoryDto>> TournamentHistory;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TournamentInviteRequest : Record {
    std::vector<int> UserIds;
    Text TournamentId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TournamentsFilter : Record {
    TournamentType Type{};
    std::optional<int> Count;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DemographicInfo : Record {
    std::optional<double> Lat;
    std::optional<double> Lng;
    Text Gender;
    std::optional<int> Age;
    Text Ethnicity;
    Text Segment;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct FileUpload : Record {
    Bytes Stream;
    Text FileName;
    Text ContentType;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SuggestedNameDto : Record {
    Text SuggestedName;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UserBanStatus : Record {
    bool IsBanned = false;
    std::optional<DateTime> ExpiryDate;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UserGetResponse : Record {
    int UserId = 0;
    Text Name;
    Text DisplayName;
    Text Email;
    Text PictureUrlSmall;
    Text PictureUrlMedium;
    Text PictureUrlLarge;
    std::optional<int64_t> FacebookUid;
    bool FacebookTimelineEnabled = false;
    int BonusRollCount = 0;
    bool IsGuest = false;
    bool IsNameAutoGenerated = false;
    bool PromotedBuddiesEnabled = false;
    std::vector<Ref<UserBehaviorDto>> Behaviors;
    bool PresenceEnabled = false;
    std::optional<DateTime> FirstLoginDate;
    bool PvPWageringInvitesEnabled = false;
    int OnboardingStep = 0;
    bool BanFromChatApplied = false;
    std::optional<DateTime> BanFromChatExpiryDate;
    OrderedMap<Text, Ref<UserBanStatus>> BanStatuses;
    bool HasUserUploadedAvatar = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct V3UserGetResponse : Record {
    int UserId = 0;
    Text Name;
    Text DisplayName;
    Text Email;
    Text PictureUrlSmall;
    Text PictureUrlMedium;
    Text PictureUrlLarge;
    std::optional<int64_t> FacebookUid;
    bool FacebookTimelineEnabled = false;
    bool IsGuest = false;
    bool IsNameAutoGenerated = false;
    std::vector<Ref<InventoryInfo>> Inventory;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LocalGameCommodityDeductions : Record {
    OrderedMap<Text, OrderedMap<Text, int>> CommodityDeductions;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PersistentFeatureOverrideCollection : Record {
    OrderedSet<Text> PersistentFeaturesOverrides;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ResponseVersion : Record {
    Text Value;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct BlobStorePutRequest : Record {
    DateTime CurrentUtcDateTime;
    Text Signature;
    Text Value;
    std::optional<int> Version;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct BlobStoreRequest : Record {
    DateTime CurrentUtcDateTime;
    Text Signature;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct BlobStoreResponse : Record {
    Text Key;
    Text Value;
    std::optional<int> Version;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}

namespace Harbix {

struct DiskLRUCacheEntry : Record {
    DateTime LastAccessed;
    uint64_t Size = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DiskLRUCacheCollection : Record {
    OrderedMap<Text, Ref<DiskLRUCacheEntry>> Entries;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ProfilePictureUrlModel : Record {
    Text Url;
    Text CacheKey;
    std::optional<DateTime> ExpiryDate;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
