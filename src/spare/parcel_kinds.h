// What kind of concern a parcel is about. Several classes may be of one kind, so the rules find parcels by class.
#pragma once
#include "rules/play/api/records/data_parcel.h"
#include "spare/enums.h"

namespace Lexaro {

DataParcelType ParcelTypeOf(const DataParcel& parcel);

Ref<GameHeaderDataParcel> CreateFromGameRules(const GameRulesDataParcel& rules);  // what both of them hold
Text ToString(const GameHeaderDataParcel& header);  // "English_US - Random"

}
