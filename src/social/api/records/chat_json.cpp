#include "social/api/records/chat_json.h"

namespace Lexaro {

const RecordType ChatMessagePlayerMatchSummary::record = RecordType::Of<ChatMessagePlayerMatchSummary>("ChatMessagePlayerMatchSummary", nullptr, {
    {1, "PlayerId", &ChatMessagePlayerMatchSummary::PlayerId},
    {2, "PlayerScore", &ChatMessagePlayerMatchSummary::PlayerScore},
    {3, "PlayerLifetimeWins", &ChatMessagePlayerMatchSummary::PlayerLifetimeWins},
});

const RecordType ChatMessageMatchSummary::record = RecordType::Of<ChatMessageMatchSummary>("ChatMessageMatchSummary", nullptr, {
    {1, "WinnerId", &ChatMessageMatchSummary::WinnerId},
    {2, "GameStatus", &ChatMessageMatchSummary::GameStatus},
    {3, "PlayerSummaries", &ChatMessageMatchSummary::PlayerSummaries},
});

const RecordType LivePVPEventChatMessage::record = RecordType::Of<LivePVPEventChatMessage>("LivePVPEventChatMessage", nullptr, {
    {1, "InformedBy", &LivePVPEventChatMessage::InformedBy},
    {2, "Type", &LivePVPEventChatMessage::Type},
});

const RecordType TournamentSummaryMessageDto::record = RecordType::Of<TournamentSummaryMessageDto>("TournamentSummaryMessageDto", nullptr, {
    {1, "PlayerId", &TournamentSummaryMessageDto::PlayerId},
    {2, "TournamentName", &TournamentSummaryMessageDto::TournamentName},
    {3, "TournamentId", &TournamentSummaryMessageDto::TournamentId},
    {4, "TournamentType", &TournamentSummaryMessageDto::TournamentType},
    {5, "Scores", &TournamentSummaryMessageDto::Scores},
});

const RecordType SpamControlConfig::record = RecordType::Of<SpamControlConfig>("SpamControlConfig", nullptr, {
    {1, "NumMessagesToCheckSpam", &SpamControlConfig::NumMessagesToCheckSpam},
    {2, "SecondsIntervalToCheckSpam", &SpamControlConfig::SecondsIntervalToCheckSpam},
    {3, "CooldownSeconds", &SpamControlConfig::CooldownSeconds},
});

const RecordType ChatAssetConfig::record = RecordType::Of<ChatAssetConfig>("ChatAssetConfig", nullptr, {
    {1, "AssetBundle", &ChatAssetConfig::AssetBundle},
    {2, "AssetName", &ChatAssetConfig::AssetName},
});

const RecordType ChatRoomConfig::record = RecordType::Of<ChatRoomConfig>("ChatRoomConfig", nullptr, {
    {1, "CharacterLimit", &ChatRoomConfig::CharacterLimit},
    {2, "CopyPasteEnabled", &ChatRoomConfig::CopyPasteEnabled},
    {3, "EmojisEnabled", &ChatRoomConfig::EmojisEnabled},
    {4, "IsReadonlyChat", &ChatRoomConfig::IsReadonlyChat},
    {5, "ShowWelcomeMessage", &ChatRoomConfig::ShowWelcomeMessage},
    {6, "UseSpamControl", &ChatRoomConfig::UseSpamControl},
    {7, "MessageLimit", &ChatRoomConfig::MessageLimit},
    {8, "MessageLimitAmount", &ChatRoomConfig::MessageLimitAmount},
    {9, "IdleDelayToForceScroll", &ChatRoomConfig::IdleDelayToForceScroll},
    {10, "SpamConfig", &ChatRoomConfig::SpamConfig},
    {11, "HeaderAssetConfig", &ChatRoomConfig::HeaderAssetConfig},
    {12, "ContentAssetConfig", &ChatRoomConfig::ContentAssetConfig},
    {13, "KeyboardAssetConfig", &ChatRoomConfig::KeyboardAssetConfig},
});

}
