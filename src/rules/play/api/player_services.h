// The services that answer the rules' questions about players and the store. The client registers its own
// implementations, and so does the server.
#pragma once
#include "base/value.h"
#include "platform/foundation/api/layers.h"

namespace Kindrel {
struct LedgerEntryType;
struct LineItemAdjustmentDto;
struct ReferenceType;
}

namespace Lexaro {

struct LeagueProgressionDto;
struct LexaroLeagueTierDto;

class IPlayerStatsService {
public:
    virtual ~IPlayerStatsService() = default;
    virtual int64_t GetStat(int userId, const Text& key) = 0;
};

// Says why a player's possessions change. The server keeps this in its ledger.
struct LedgerEntry {
    Ref<LedgerEntryType> Type;
    Ref<ReferenceType> Reference;
    Text ReferenceId;
    OrderedMap<Text, Value> TransactionData;
    Text Memo;
};

class ICommonInventoryService {
public:
    virtual ~ICommonInventoryService() = default;
    virtual int CommodityCount(int userId, const Text& key) = 0;
    virtual bool DebitCommodity(int userId, const Text& key, int count, const LedgerEntry&) = 0;
    virtual bool CreditCommodity(int userId, const Text& key, int count, const LedgerEntry&) = 0;
    virtual Text GetEquippedItem(int userId, std::string_view category) = 0;  // returns the item's key
};

struct MetagameObjectDto;
enum class MetagameObjectType : int32_t;

class ICommonMetagameObjectService {
public:
    virtual ~ICommonMetagameObjectService() = default;
    virtual Ref<MetagameObjectDto> GetObjectByKey(const Text&) = 0;
    virtual std::vector<Ref<MetagameObjectDto>> GetObjectsByType(int userId, MetagameObjectType) = 0;
};

// What a store listing takes from the player (debits) and gives (credits). Both are empty for an unknown one.
class ICommonStorefrontService {
public:
    using LineItems = std::vector<Ref<LineItemAdjustmentDto>>;
    virtual ~ICommonStorefrontService() = default;
    virtual LineItems GetListingDebits(const Text& context, const Text& listing) = 0;
    virtual LineItems GetListingCredits(const Text& context, const Text& listing) = 0;
};

class ICommonCommodityService {
public:
    virtual ~ICommonCommodityService() = default;
    virtual bool CommodityKeyIsOfCategory(const Text& key, std::string_view category) = 0;
};

class ICommonLeagueService {
public:
    virtual ~ICommonLeagueService() = default;
    virtual Ref<LeagueProgressionDto> GetCurrentTier(int userId) = 0;  // or null
    virtual OrderedMap<int, Ref<LexaroLeagueTierDto>> GetAllTiers() = 0;
};

}
