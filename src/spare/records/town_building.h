// Records for a town in which the player places and upgrades buildings. This game doesn't use them.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Kindrel {

struct InventoryTransactionResponse;
struct LineItemAdjustmentDto;
struct PassiveResourceGenerator;

struct BuildingPositionDto : Record {
    Text AreaKey;
    int X = 0;
    int Y = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Carries a configuration key and a level in place of the configuration itself, so upgrade costs
// and the resource generator have to be looked up elsewhere.
struct ActiveBuildingDto : Record {
    Text Key;
    Ref<BuildingPositionDto> Position;
    Text ConfigurationKey;
    int Level = 0;
    std::optional<DateTime> LastCollectionDate;
    std::optional<DateTime> UpgradeCompletionDate;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ActiveBuildingResponse : Record {
    std::vector<Ref<ActiveBuildingDto>> Buildings;
    std::optional<int> BuilderCount;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Base of SlotBuildingAreaDto and StaticBuildingAreaDto. The virtual recordType() tells the kinds
// apart, so copying one into a plain BuildingAreaDto would drop the added member and report the
// base's table.
struct BuildingAreaDto : Record {
    Text Key;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UpgradeConfigDto : Record {
    std::vector<Ref<LineItemAdjustmentDto>> UpgradeCost;
    // An empty time differs from a TimeSpan of zero, which is a real duration.
    std::optional<TimeSpan> UpgradeTime;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct BuildingConfigurationDto : Record {
    Text Key;
    int Level = 0;
    Ref<PassiveResourceGenerator> ResourceGenerator;
    Ref<UpgradeConfigDto> UpgradeConfig;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CancelBuildingUpgradeResponse : Record {
    Ref<ActiveBuildingDto> Building;
    Ref<InventoryTransactionResponse> Inventory;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// One Inventory result covers the whole list, unlike CollectBuildingResourcesResponse, which pairs
// it with a single building. Field 1 is a list here and one object there, so the two tables can't
// stand in for each other.
struct CollectBuildingResourcesMultiResponse : Record {
    std::vector<Ref<ActiveBuildingDto>> Buildings;
    Ref<InventoryTransactionResponse> Inventory;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CollectBuildingResourcesRequest : Record {
    std::vector<Text> BuildingKeys;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CollectBuildingResourcesResponse : Record {
    Ref<ActiveBuildingDto> Building;
    Ref<InventoryTransactionResponse> Inventory;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Has no Inventory, unlike the responses for placing, cancelling, upgrading and collecting; a
// caller that refreshes its stock from those responses finds nothing to read here.
struct CompleteBuildingUpgradeResponse : Record {
    Ref<ActiveBuildingDto> Building;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Names no building, only the expected cost, so the building has to be identified outside this
// record. The same holds for UpgradeBuildingRequest.
struct InstantUpgradeBuildingRequest : Record {
    std::vector<Ref<LineItemAdjustmentDto>> ExpectedCost;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct InstantUpgradeBuildingResponse : Record {
    Ref<ActiveBuildingDto> Building;
    Ref<InventoryTransactionResponse> Inventory;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PlaceBuildingRequest : Record {
    Ref<BuildingPositionDto> Position;
    Text BuildingConfigurationKey;
    std::vector<Ref<LineItemAdjustmentDto>> ExpectedCost;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PlaceBuildingResponse : Record {
    Ref<ActiveBuildingDto> Building;
    Ref<InventoryTransactionResponse> Inventory;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SlotBuildingAreaDto : BuildingAreaDto {
    std::vector<Text> PossibleBuildingTypes;

    static const RecordType record;
    // Must be overridden again: with the inherited version a slot area would return
    // BuildingAreaDto's table, which lacks PossibleBuildingTypes.
    const RecordType& recordType() const override { return record; }
};

struct StaticBuildingAreaDto : BuildingAreaDto {
    Text BuildingType;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UpgradeBuildingRequest : Record {
    std::vector<Ref<LineItemAdjustmentDto>> ExpectedCost;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UpgradeBuildingResponse : Record {
    Ref<ActiveBuildingDto> Building;
    Ref<InventoryTransactionResponse> Inventory;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Only declared, so with any arguments other than those of the specialisation below it stays an
// incomplete type and no object of it can be made.
template <class...>
struct BuildingLevelsDto;
template <>
struct BuildingLevelsDto<BuildingConfigurationDto> : Record {
    // Maps a level to its configuration. Each BuildingConfigurationDto also carries its own Level,
    // and the map doesn't tie the two together, so set both when adding an entry: level 3 goes in
    // under key 3 with Level set to 3.
    OrderedMap<int, Ref<BuildingConfigurationDto>> Levels;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
