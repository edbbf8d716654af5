/*
 * Gives the fields of the equipment records their numbers and registers the subtypes that
 * BaseUserState can stand for.
 */
#include "metagame/api/records/metagame_state.h"

namespace Lexaro {

RECORD(SwitchMetaViewAction, MetaView = 101);
RECORD(LexaroPlayerMetagameState, UserId = 1, EquippedBoard = 2, ViewingSelf = 3);
RECORD(MetagameDataParcel, Players = 101, IsRandomGame = 102);

// Passes only addresses, because both subtype records are defined further down; 10 and 11 tell
// them apart.
const RecordType BaseUserState::record = RecordType::Of<BaseUserState>("BaseUserState", {}, {
    {10, &UserBoardState::record},
    {11, &UserCollectibleState::record},
});

RECORD(UserBoardState, EquippedTileKey = 101);
RECORD(UserCollectibleState, EquippedSkinKey = 101);

}
