// Records that chats use only as JSON: the contents of messages that the server writes, and the settings for
// each kind of chat.
#pragma once
#include "base/enum_names.h"
#include "base/record.h"
#include "modes/api/enums/room_tournaments.h"
#include "platform/foundation/api/enums/game_lists.h"
#include "platform/foundation/api/setting.h"

namespace Lexaro {

// The numbers are fixed by hand, so the order of the names may change but the values may not. A
// value-initialised field holds 0, which is DECLINED and not a neutral state.
enum class LivePVPEventChatType : int32_t {
    DECLINED = 0,
    NO_RESPONSES = 1,
    SUCCESSFUL = 2,
    PENDING_INVITE = 3
};
// Repeats the enumerators by name, so a new one has to be added here as well as in the enum.
ENUM_NAMES(LivePVPEventChatType, DECLINED, NO_RESPONSES, SUCCESSFUL, PENDING_INVITE)

struct ChatMessagePlayerMatchSummary : Record {
    int PlayerId = 0;
    int PlayerScore = 0;
    int PlayerLifetimeWins = 0;

    // Describes the fields of this type. It is static, so one description serves all instances,
    // and the virtual recordType() lets code that holds just a Record reach the description of the
    // actual type.
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ChatMessageMatchSummary : Record {
    // Stays 0 until it is set, so 0 cannot be told apart from a winner who was never filled in.
    int WinnerId = 0;
    ::Kindrel::GameStatus GameStatus{};
    std::vector<Ref<ChatMessagePlayerMatchSummary>> PlayerSummaries;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LivePVPEventChatMessage : Record {
    int InformedBy = 0;
    // Starts as DECLINED, so whoever builds the message must set the other outcomes explicitly.
    LivePVPEventChatType Type{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TournamentSummaryMessageDto : Record {
    int PlayerId = 0;
    Text TournamentName;
    Text TournamentId;
    LexaroTournamentType TournamentType{};
    // Starts empty, so check the size before reading the second score. With {320, 295}, PlayerId
    // is ahead by 25.
    std::vector<int> Scores;  // first that of PlayerId, then that of the opponent

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// ---- Settings ----

enum class MessageLimitType : int32_t { USE_PAGINATION = 0, USE_LIMIT = 1 };
ENUM_NAMES(MessageLimitType, USE_PAGINATION, USE_LIMIT)

// A player who sends NumMessagesToCheckSpam messages within SecondsIntervalToCheckSpam has to wait for
// CooldownSeconds.
struct SpamControlConfig : Record {
    // With 5 messages, 10 seconds and a cooldown of 30, the fifth message within 10 seconds starts
    // a wait of 30 seconds.
    int NumMessagesToCheckSpam = 0;
    float SecondsIntervalToCheckSpam = 0;
    float CooldownSeconds = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ChatAssetConfig : Record {
    Text AssetBundle;
    Text AssetName;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ChatRoomConfig : Record {
    int CharacterLimit = 0;
    bool CopyPasteEnabled = false;
    bool EmojisEnabled = false;
    bool IsReadonlyChat = false;
    bool ShowWelcomeMessage = false;
    // Separate from SpamConfig: nothing in this record makes sure that the limits are present when
    // the flag is set.
    bool UseSpamControl = false;
    // Starts as USE_PAGINATION, the enumerator with value 0. MessageLimitAmount has to be read
    // together with this mode.
    MessageLimitType MessageLimit{};
    int MessageLimitAmount = 0;
    float IdleDelayToForceScroll = 0;
    Ref<SpamControlConfig> SpamConfig;
    Ref<ChatAssetConfig> HeaderAssetConfig;
    Ref<ChatAssetConfig> ContentAssetConfig;
    Ref<ChatAssetConfig> KeyboardAssetConfig;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

namespace Settings {
// If a setting is missing, the chat uses defaults from the code that opens it.
inline const Setting<Ref<ChatRoomConfig>> ChatOfDuels{"chatroom-duel-settings"};
// The key says "modern" where the constant says matches, so look for the key and not the constant
// when tracing a value. Changing the key makes the chat fall back to its defaults.
inline const Setting<Ref<ChatRoomConfig>> ChatOfMatches{"chatroom-modern-settings"};
inline const Setting<Ref<ChatRoomConfig>> ChatOfGroupMatches{"chatroom-modern-multiplayer-settings"};
inline const Setting<Ref<ChatRoomConfig>> ChatOfRooms{"game-rooms-chat-config"};
inline const Setting<Ref<ChatRoomConfig>> ChatOfTournaments{"tournaments-chat-config"};
}

}
