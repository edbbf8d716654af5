/*
 * Describes the resource generators by the number, name and member of each field. The base lists
 * its subtypes by number, and each subtype points back to the base.
 */
#include "wire/api/records/resource_generators.h"

namespace Kindrel {

// The base isn't abstract, so a subtype number that isn't listed is no error: the reader skips
// that part and returns a plain PassiveResourceGenerator with its Interval and Capacity.
const RecordType PassiveResourceGenerator::record = RecordType::Of<PassiveResourceGenerator>("PassiveResourceGenerator", nullptr, {
    {1, "Interval", &PassiveResourceGenerator::Interval},
    {2, "Capacity", &PassiveResourceGenerator::Capacity},
}, {
    {100000, &UnknownPassiveResourceGenerator::record},
    {100001, &LinearCommodityResourceGenerator::record},
});

const RecordType LinearCommodityResourceGenerator::record = RecordType::Of<LinearCommodityResourceGenerator>("LinearCommodityResourceGenerator", &PassiveResourceGenerator::record, {
    {101, "CommodityKey", &LinearCommodityResourceGenerator::CommodityKey},
    {102, "Rate", &LinearCommodityResourceGenerator::Rate},
});

const RecordType UnknownPassiveResourceGenerator::record = RecordType::Of<UnknownPassiveResourceGenerator>("UnknownPassiveResourceGenerator", &PassiveResourceGenerator::record, {});

}
