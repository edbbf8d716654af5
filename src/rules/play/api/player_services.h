// What the rules ask about players and the store. Whoever keeps such things registers services of his own; without them,
// players have nothing and nothing is for sale.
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
    virtual int64_t GetStat(int /*userId*/, const Text& /*key*/) { return 0; }
};

// Why a player's possessions change, for the server's ledger.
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
    virtual int CommodityCount(int /*userId*/, const Text& /*key*/) { return 0; }
    virtual bool DebitCommodity(int /*userId*/, const Text& /*key*/, int /*count*/, const LedgerEntry&) { return false; }
    virtual bool CreditCommodity(int /*userId*/, const Text& /*key*/, int /*count*/, const LedgerEntry&) { return false; }
    virtual Text GetEquippedItem(int /*userId*/, std::string_view /*category*/) { return nullptr; }  // its key
};

// What a listing of the store takes and gives; nothing for an unknown one.
struct MetagameObjectDto;
enum class MetagameObjectType : int32_t;

class ICommonMetagameObjectService {
public:
    virtual ~ICommonMetagameObjectService() = default;
    virtual Ref<MetagameObjectDto> GetObjectByKey(const Text&) { return nullptr; }
    virtual std::vector<Ref<MetagameObjectDto>> GetObjectsByType(int /*userId*/, MetagameObjectType) { return {}; }
};

class ICommonStorefrontService {
public:
    using Lines = std::vector<Ref<LineItemAdjustmentDto>>;
    virtual ~ICommonStorefrontService() = default;
    virtual Lines GetListingDebits(const Text& /*context*/, const Text& /*listing*/) { return {}; }
    virtual Lines GetListingCredits(const Text& /*context*/, const Text& /*listing*/) { return {}; }
};

class ICommonCommodityService {
public:
    virtual ~ICommonCommodityService() = default;
    virtual bool CommodityKeyIsOfCategory(const Text& /*key*/, std::string_view /*category*/) { return false; }
};

class ICommonLeagueService {
public:
    virtual ~ICommonLeagueService() = default;
    virtual Ref<LeagueProgressionDto> GetCurrentTier(int /*userId*/) { return nullptr; }  // or null
    virtual OrderedMap<int, Ref<LexaroLeagueTierDto>> GetAllTiers() { return {}; }
};

}
