// Tells the type of a data parcel, which is a part of a game's state. Several classes can have the same type,
// so the rules look for parcels by class.
#pragma once
#include "rules/play/api/records/data_parcel.h"
#include "spare/enums.h"

namespace Lexaro {

DataParcelType ParcelTypeOf(const DataParcel& parcel);

// Copies the fields that both records have.
Ref<GameHeaderDataParcel> CreateFromGameRules(const GameRulesDataParcel& rules);
Text ToString(const GameHeaderDataParcel& header);  // "English_US - Random"

}
