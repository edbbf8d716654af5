#include "spare/records/town_building.h"

#include "platform/foundation/api/records/inventory.h"
#include "spare/records/resource_generators.h"

namespace Kindrel {

const RecordType BuildingPositionDto::record = RecordType::Of<BuildingPositionDto>("BuildingPositionDto", nullptr, {
    {1, "AreaKey", &BuildingPositionDto::AreaKey},
    {2, "X", &BuildingPositionDto::X},
    {3, "Y", &BuildingPositionDto::Y},
});

const RecordType ActiveBuildingDto::record = RecordType::Of<ActiveBuildingDto>("ActiveBuildingDto", nullptr, {
    {1, "Key", &ActiveBuildingDto::Key},
    {2, "Position", &ActiveBuildingDto::Position},
    {3, "ConfigurationKey", &ActiveBuildingDto::ConfigurationKey},
    {4, "Level", &ActiveBuildingDto::Level},
    {5, "LastCollectionDate", &ActiveBuildingDto::LastCollectionDate},
    {6, "UpgradeCompletionDate", &ActiveBuildingDto::UpgradeCompletionDate},
});

const RecordType ActiveBuildingResponse::record = RecordType::Of<ActiveBuildingResponse>("ActiveBuildingResponse", nullptr, {
    {1, "Buildings", &ActiveBuildingResponse::Buildings},
    {2, "BuilderCount", &ActiveBuildingResponse::BuilderCount},
});

const RecordType BuildingAreaDto::record = RecordType::Of<BuildingAreaDto>("BuildingAreaDto", nullptr, {
    {1, "Key", &BuildingAreaDto::Key},
});

const RecordType UpgradeConfigDto::record = RecordType::Of<UpgradeConfigDto>("UpgradeConfigDto", nullptr, {
    {1, "UpgradeCost", &UpgradeConfigDto::UpgradeCost},
    {2, "UpgradeTime", &UpgradeConfigDto::UpgradeTime},
});

const RecordType BuildingConfigurationDto::record = RecordType::Of<BuildingConfigurationDto>("BuildingConfigurationDto", nullptr, {
    {1, "Key", &BuildingConfigurationDto::Key},
    {2, "Level", &BuildingConfigurationDto::Level},
    {3, "ResourceGenerator", &BuildingConfigurationDto::ResourceGenerator},
    {4, "UpgradeConfig", &BuildingConfigurationDto::UpgradeConfig},
});

const RecordType CancelBuildingUpgradeResponse::record = RecordType::Of<CancelBuildingUpgradeResponse>("CancelBuildingUpgradeResponse", nullptr, {
    {1, "Building", &CancelBuildingUpgradeResponse::Building},
    {2, "Inventory", &CancelBuildingUpgradeResponse::Inventory},
});

const RecordType CollectBuildingResourcesMultiResponse::record = RecordType::Of<CollectBuildingResourcesMultiResponse>("CollectBuildingResourcesMultiResponse", nullptr, {
    {1, "Buildings", &CollectBuildingResourcesMultiResponse::Buildings},
    {2, "Inventory", &CollectBuildingResourcesMultiResponse::Inventory},
});

const RecordType CollectBuildingResourcesRequest::record = RecordType::Of<CollectBuildingResourcesRequest>("CollectBuildingResourcesRequest", nullptr, {
    {1, "BuildingKeys", &CollectBuildingResourcesRequest::BuildingKeys},
});

const RecordType CollectBuildingResourcesResponse::record = RecordType::Of<CollectBuildingResourcesResponse>("CollectBuildingResourcesResponse", nullptr, {
    {1, "Building", &CollectBuildingResourcesResponse::Building},
    {2, "Inventory", &CollectBuildingResourcesResponse::Inventory},
});

const RecordType CompleteBuildingUpgradeResponse::record = RecordType::Of<CompleteBuildingUpgradeResponse>("CompleteBuildingUpgradeResponse", nullptr, {
    {1, "Building", &CompleteBuildingUpgradeResponse::Building},
});

const RecordType InstantUpgradeBuildingRequest::record = RecordType::Of<InstantUpgradeBuildingRequest>("InstantUpgradeBuildingRequest", nullptr, {
    {1, "ExpectedCost", &InstantUpgradeBuildingRequest::ExpectedCost},
});

const RecordType InstantUpgradeBuildingResponse::record = RecordType::Of<InstantUpgradeBuildingResponse>("InstantUpgradeBuildingResponse", nullptr, {
    {1, "Building", &InstantUpgradeBuildingResponse::Building},
    {2, "Inventory", &InstantUpgradeBuildingResponse::Inventory},
});

const RecordType PlaceBuildingRequest::record = RecordType::Of<PlaceBuildingRequest>("PlaceBuildingRequest", nullptr, {
    {1, "Position", &PlaceBuildingRequest::Position},
    {2, "BuildingConfigurationKey", &PlaceBuildingRequest::BuildingConfigurationKey},
    {3, "ExpectedCost", &PlaceBuildingRequest::ExpectedCost},
});

const RecordType PlaceBuildingResponse::record = RecordType::Of<PlaceBuildingResponse>("PlaceBuildingResponse", nullptr, {
    {1, "Building", &PlaceBuildingResponse::Building},
    {2, "Inventory", &PlaceBuildingResponse::Inventory},
});

const RecordType SlotBuildingAreaDto::record = RecordType::Of<SlotBuildingAreaDto>("SlotBuildingAreaDto", &BuildingAreaDto::record, {
    {101, "PossibleBuildingTypes", &SlotBuildingAreaDto::PossibleBuildingTypes},
});

const RecordType StaticBuildingAreaDto::record = RecordType::Of<StaticBuildingAreaDto>("StaticBuildingAreaDto", &BuildingAreaDto::record, {
    {101, "BuildingType", &StaticBuildingAreaDto::BuildingType},
});

const RecordType UpgradeBuildingRequest::record = RecordType::Of<UpgradeBuildingRequest>("UpgradeBuildingRequest", nullptr, {
    {1, "ExpectedCost", &UpgradeBuildingRequest::ExpectedCost},
});

const RecordType UpgradeBuildingResponse::record = RecordType::Of<UpgradeBuildingResponse>("UpgradeBuildingResponse", nullptr, {
    {1, "Building", &UpgradeBuildingResponse::Building},
    {2, "Inventory", &UpgradeBuildingResponse::Inventory},
});

const RecordType BuildingLevelsDto<BuildingConfigurationDto>::record = RecordType::Of<BuildingLevelsDto<BuildingConfigurationDto>>("BuildingLevelsDto", nullptr, {
    {1, "Levels", &BuildingLevelsDto<BuildingConfigurationDto>::Levels},
});

}
