// Records for what players have equipped: boards, tiles and skins.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "rules/play/api/records/action.h"
#include "rules/play/api/records/data_parcel.h"

namespace Lexaro {

struct SwitchMetaViewAction : ActionBase {
    Text MetaView;

    static const RecordType record;
    // Code that holds only a base pointer gets the record of the object's real type through this
    // override, so each type that can be created needs its own.
    const RecordType& recordType() const override { return record; }
};

struct LexaroPlayerMetagameState : Record {
    int UserId = 0;
    Text EquippedBoard;
    bool ViewingSelf = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct MetagameDataParcel : DataParcel {
    std::vector<Ref<LexaroPlayerMetagameState>> Players;
    bool IsRandomGame = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Abstract, because recordType() is pure: only subtypes can be created, and a new one has to
// override it. The .cpp also lists the subtypes by number, so a new one needs a number there other
// than 10 and 11.
struct BaseUserState : Record {
    static const RecordType record;
    const RecordType& recordType() const override = 0;
};

struct UserBoardState : BaseUserState {
    Text EquippedTileKey;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UserCollectibleState : BaseUserState {
    Text EquippedSkinKey;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
