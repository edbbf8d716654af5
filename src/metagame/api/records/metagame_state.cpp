#include "metagame/api/records/metagame_state.h"

namespace Lexaro {

const RecordType SwitchMetaViewAction::record = RecordType::Of<SwitchMetaViewAction>("SwitchMetaViewAction", &ActionBase::record, {
    {101, "MetaView", &SwitchMetaViewAction::MetaView},
});

const RecordType LexaroPlayerMetagameState::record = RecordType::Of<LexaroPlayerMetagameState>("LexaroPlayerMetagameState", nullptr, {
    {1, "UserId", &LexaroPlayerMetagameState::UserId},
    {2, "EquippedBoard", &LexaroPlayerMetagameState::EquippedBoard},
    {3, "ViewingSelf", &LexaroPlayerMetagameState::ViewingSelf},
});

const RecordType MetagameDataParcel::record = RecordType::Of<MetagameDataParcel>("MetagameDataParcel", &DataParcel::record, {
    {101, "Players", &MetagameDataParcel::Players},
    {102, "IsRandomGame", &MetagameDataParcel::IsRandomGame},
});

const RecordType BaseUserState::record = RecordType::Of<BaseUserState>("BaseUserState", nullptr, {}, {
    {10, &UserBoardState::record},
    {11, &UserCollectibleState::record},
});

const RecordType UserBoardState::record = RecordType::Of<UserBoardState>("UserBoardState", &BaseUserState::record, {
    {101, "EquippedTileKey", &UserBoardState::EquippedTileKey},
});

const RecordType UserCollectibleState::record = RecordType::Of<UserCollectibleState>("UserCollectibleState", &BaseUserState::record, {
    {101, "EquippedSkinKey", &UserCollectibleState::EquippedSkinKey},
});

}
