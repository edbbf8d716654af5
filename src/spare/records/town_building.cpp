/*
 * Builds the field tables that recordType() returns for the town records, with RECORD for the
 * plain structs and a longer form for the one template specialisation.
 */
#include "spare/records/town_building.h"

#include "platform/foundation/api/records/inventory.h"
#include "spare/records/resource_generators.h"

namespace Kindrel {

RECORD(BuildingPositionDto, AreaKey = 1, X = 2, Y = 3);
RECORD(ActiveBuildingDto, Key = 1, Position = 2, ConfigurationKey = 3, Level = 4, LastCollectionDate = 5,
    UpgradeCompletionDate = 6);
RECORD(ActiveBuildingResponse, Buildings = 1, BuilderCount = 2);
RECORD(BuildingAreaDto, Key = 1);
RECORD(UpgradeConfigDto, UpgradeCost = 1, UpgradeTime = 2);
RECORD(BuildingConfigurationDto, Key = 1, Level = 2, ResourceGenerator = 3, UpgradeConfig = 4);
RECORD(CancelBuildingUpgradeResponse, Building = 1, Inventory = 2);
RECORD(CollectBuildingResourcesMultiResponse, Buildings = 1, Inventory = 2);
RECORD(CollectBuildingResourcesRequest, BuildingKeys = 1);
RECORD(CollectBuildingResourcesResponse, Building = 1, Inventory = 2);
RECORD(CompleteBuildingUpgradeResponse, Building = 1);
RECORD(InstantUpgradeBuildingRequest, ExpectedCost = 1);
RECORD(InstantUpgradeBuildingResponse, Building = 1, Inventory = 2);
RECORD(PlaceBuildingRequest, Position = 1, BuildingConfigurationKey = 2, ExpectedCost = 3);
RECORD(PlaceBuildingResponse, Building = 1, Inventory = 2);
// Lists only the member this struct adds; Key comes from BuildingAreaDto, where it is field 1.
// Starting at 101 keeps the added number clear of the base's.
RECORD(SlotBuildingAreaDto, PossibleBuildingTypes = 101);
RECORD(StaticBuildingAreaDto, BuildingType = 101);
RECORD(UpgradeBuildingRequest, ExpectedCost = 1);
RECORD(UpgradeBuildingResponse, Building = 1, Inventory = 2);

// The initialiser is in class scope, so BuildingLevelsDto there means this specialisation. A
// member of an explicit specialisation is defined without a template prefix; adding one would not
// compile.
const RecordType BuildingLevelsDto<BuildingConfigurationDto>::record =
    RecordType::Of<BuildingLevelsDto>("BuildingLevelsDto", {RECORD_FIELDS(BuildingLevelsDto, Levels = 1)});

}
