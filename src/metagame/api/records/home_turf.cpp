#include "metagame/api/records/home_turf.h"

#include "base/strings.h"
#include "metagame/api/enums/charms.h"

namespace Lexaro {

const RecordType CharmFilterDto::record = RecordType::Of<CharmFilterDto>("CharmFilterDto", nullptr, {
    {1, "FilterType", &CharmFilterDto::FilterType},
    {2, "FilterValues", &CharmFilterDto::FilterValues, SkipAbsent},
});

const RecordType CharmDto::record = RecordType::Of<CharmDto>("CharmDto", nullptr, {
    {1, "Id", &CharmDto::Id},
    {2, "Name", &CharmDto::Name},
    {3, "Description", &CharmDto::Description},
    {4, "CharmEffect", &CharmDto::CharmEffect},
    {5, "EffectAmount", &CharmDto::EffectAmount},
    {6, "Filters", &CharmDto::Filters, SkipAbsent},
});

const RecordType CharmsManifestResponse::record = RecordType::Of<CharmsManifestResponse>("CharmsManifestResponse", nullptr, {
    {1, "Charms", &CharmsManifestResponse::Charms},
    {2, "Version", &CharmsManifestResponse::Version},
});

Text HomeTurfCommodityMetadata::RequiredCommodityKeysString() const { return Join(RequiredCommodityKeys, ","); }

const RecordType HomeTurfCommodityMetadata::record = RecordType::Of<HomeTurfCommodityMetadata>("HomeTurfCommodityMetadata", &LexaroCommodityMetadata::record, {
    {101, "Description", &HomeTurfCommodityMetadata::Description},
    {102, "CharmId", &HomeTurfCommodityMetadata::CharmId},
    {103, "BaseCharge", &HomeTurfCommodityMetadata::BaseCharge},
    {104, "Rows", &HomeTurfCommodityMetadata::Rows},
    {105, "Cols", &HomeTurfCommodityMetadata::Cols},
    {106, "MinPlayerLevel", &HomeTurfCommodityMetadata::MinPlayerLevel},
    {107, "MinTurfLevel", &HomeTurfCommodityMetadata::MinTurfLevel},
    {108, "RequiredCommodityKeys", &HomeTurfCommodityMetadata::RequiredCommodityKeys},
    {109, "ConsumeType", &HomeTurfCommodityMetadata::ConsumeType},
    {110, "RechargeType", &HomeTurfCommodityMetadata::RechargeType},
    {111, "CategoryItemEquipCap", &HomeTurfCommodityMetadata::CategoryItemEquipCap},
});

const RecordType HomeTurfConsumeRequest::record = RecordType::Of<HomeTurfConsumeRequest>("HomeTurfConsumeRequest", nullptr, {
    {1, "ConsumeItems", &HomeTurfConsumeRequest::ConsumeItems},
});

const RecordType HomeTurfEquipRequest::record = RecordType::Of<HomeTurfEquipRequest>("HomeTurfEquipRequest", nullptr, {
    {1, "EquipCommodityKeys", &HomeTurfEquipRequest::EquipCommodityKeys},
    {2, "UnequipCommodityKeys", &HomeTurfEquipRequest::UnequipCommodityKeys},
});

}
