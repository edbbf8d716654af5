#include "platform/foundation/api/records/buffs.h"

#include "platform/foundation/api/records/inventory.h"

namespace Kindrel {

const RecordType BuffDto::record = RecordType::Of<BuffDto>("BuffDto", nullptr, {
    {1, "Id", &BuffDto::Id},
    {2, "CommodityKey", &BuffDto::CommodityKey},
    {3, "Category", &BuffDto::Category},
    {4, "Type", &BuffDto::Type},
    {5, "Name", &BuffDto::Name},
    {6, "Description", &BuffDto::Description},
    {7, "Duration", &BuffDto::Duration},
    {8, "IconName", &BuffDto::IconName},
    {9, "MetaData", &BuffDto::MetaData},
    {10, "PluralName", &BuffDto::PluralName},
    {11, "Group", &BuffDto::Group},
    {12, "Level", &BuffDto::Level},
    {13, "Signature", &BuffDto::Signature},
});

const RecordType BuffsManifest::record = RecordType::Of<BuffsManifest>("BuffsManifest", nullptr, {
    {1, "Buffs", &BuffsManifest::Buffs},
    {2, "Version", &BuffsManifest::Version},
});

const RecordType UserBuffDto::record = RecordType::Of<UserBuffDto>("UserBuffDto", nullptr, {
    {1, "Id", &UserBuffDto::Id},
    {2, "CommodityKey", &UserBuffDto::CommodityKey},
    {3, "Category", &UserBuffDto::Category},
    {4, "Type", &UserBuffDto::Type},
    {5, "LedgerEntryType", &UserBuffDto::LedgerEntryType},
    {6, "Expiry", &UserBuffDto::Expiry},
    {7, "PluralName", &UserBuffDto::PluralName},
});

}
