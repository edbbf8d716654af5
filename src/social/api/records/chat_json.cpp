/*
 * Ties the fields of the chat records to numbers, for the messages with structured content and for
 * the settings of a chat room. The numbers start again at 1 in each record.
 */
#include "social/api/records/chat_json.h"

namespace Lexaro {

RECORD(ChatMessagePlayerMatchSummary, PlayerId = 1, PlayerScore = 2, PlayerLifetimeWins = 3);
RECORD(ChatMessageMatchSummary, WinnerId = 1, GameStatus = 2, PlayerSummaries = 3);
RECORD(LivePVPEventChatMessage, InformedBy = 1, Type = 2);
RECORD(TournamentSummaryMessageDto, PlayerId = 1, TournamentName = 2, TournamentId = 3, TournamentType = 4, Scores = 5);
RECORD(SpamControlConfig, NumMessagesToCheckSpam = 1, SecondsIntervalToCheckSpam = 2, CooldownSeconds = 3);
RECORD(ChatAssetConfig, AssetBundle = 1, AssetName = 2);
// A new field needs a number that this record doesn't use yet, which would be 14.
RECORD(ChatRoomConfig, CharacterLimit = 1, CopyPasteEnabled = 2, EmojisEnabled = 3, IsReadonlyChat = 4, ShowWelcomeMessage = 5,
    UseSpamControl = 6, MessageLimit = 7, MessageLimitAmount = 8, IdleDelayToForceScroll = 9, SpamConfig = 10,
    HeaderAssetConfig = 11, ContentAssetConfig = 12, KeyboardAssetConfig = 13);

}
