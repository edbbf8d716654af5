// Games, lists of games and their players, as the client and the server exchange them.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "base/value.h"
#include "metagame/api/records/dynamic_actions.h"
#include "platform/foundation/api/enums/game_lists.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/play/api/enums/action.h"
#include "rules/play/api/enums/game.h"
#include "wire/api/enums/small_modules.h"

namespace Kindrel {

// These types appear below only inside Ref, so a declaration is enough here. Code that looks into
// a player's state or vanity items has to include the headers that define them.
struct EquippedVanityItems;
struct PlayerStateBase;

}

namespace Lexaro {

struct DataParcel;
struct Trait;

struct GameModuleConfig : Record {
    int Id = 0;
    Text MinClientVersion;
    std::vector<Text> Modules;

    static const RecordType record;
    // Virtual, so that code which holds only a Record reference gets the field list of the actual
    // type. A struct derived from one of these needs its own record and override, or it would be
    // handled as its base and its added fields would be missed.
    const RecordType& recordType() const override { return record; }
};

// The part that a detailed and a summarised game have in common; the two derived structs add their
// own lists of parcels. CurrentPlayerId is looked up among Players by Player(), so it is a user id
// and not a position in that list.
struct BaseGameDto : Record {
    Text GameId;
    int Version = 0;
    ::Lexaro::GameType GameType{};
    ::Lexaro::GameMode GameMode{};
    GameStatus Status{};
    int CurrentPlayerId = 0;
    int WinningPlayerId = 0;
    int ResigningPlayerId = 0;
    ::Lexaro::GameOverReason GameOverReason{};
    std::vector<Ref<PlayerStateBase>> Players;
    DateTime StartDate;
    std::optional<DateTime> NextNudgeDate;
    std::optional<DateTime> LastTurnDate;
    Ref<GameModuleConfig> Config;
    ::Kindrel::StartContext StartContext{};
    bool IsAutoForfeit = false;
    Text GameCreateFunnel;
    int DisconnectedPlayerId = 0;

    Ref<PlayerStateBase> Player(int userId) const;  // or null
    // Null if no entry of Players has this id, for example in a new record, where the id is 0 and
    // the list is empty. Check the result before use.
    Ref<PlayerStateBase> CurrentPlayer() const { return Player(CurrentPlayerId); }
    bool IsMultiplayer() const;  // more than two players
    bool IsGameOver() const;
    bool IsActiveGame() const;  // a game that was won or tied stays active
    bool IsBlitzGame() const;
    OrderedMap<Text, Value> InstrumentationData() const;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ClientCreateGameUpdateDto : DynamicActionBaseDto {
    // Type belongs to the base, so it is set in the body. A new instance has the right type
    // without help from its creator.
    ClientCreateGameUpdateDto() { Type = DynamicActionType::AUTO_INVITE; }
    Text GameId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GameDetailDto : BaseGameDto {
    std::vector<Ref<DataParcel>> Data;
    std::optional<DateTime> Expires;
    int PlayerElo = 0;  // neither stored nor sent

    // The method has the same name as the enum, so inside this struct the enum must be written
    // with its namespace. The result can be absent, so test it before use.
    std::optional<::Lexaro::GameLocale> GameLocale() const;
    Text ChatRoomId() const;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GameSummaryDto : BaseGameDto {
    std::vector<Ref<DataParcel>> SummaryData;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct HarbixGameHistory : Record {
    std::vector<Ref<GameSummaryDto>> Games;
    std::vector<Text> RemovedGameIds;
    // Starts as the time of construction in UTC, not as an empty date. A history that was just
    // created therefore looks freshly refreshed until a stored date replaces this one.
    DateTime LastRefresh = DateTime::UtcNow();

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct HarbixGamesListResponse : Record {
    std::vector<Ref<GameDetailDto>> Games;
    std::vector<Text> RemovedGameIds;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GameNudgeDomainEvent : Record {
    using ServerEventData = GameNudgeDomainEvent;

    int SenderId = 0;
    Text GameId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GameUpdateDomainEvent : Record {
    using ServerEventData = GameUpdateDomainEvent;

    int SenderId = 0;
    Text GameId;
    bool NextTurn = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Two records stand for the same player if their user ids are equal.
struct BasePlayer : Record {
    int UserId = 0;
    Text Name;
    Text DisplayName;
    Text PictureUrl;
    int Level = 0;
    ::Kindrel::PlayerType PlayerType{};
    std::vector<Ref<Trait>> Traits;
    Ref<EquippedVanityItems> VanityItems;
    std::optional<DateTime> LastSeen;
    PresenceStatus OnlineStatus{};
    Text FacebookId;
    GameLocale PrimaryLanguage{};
    std::vector<GameLocale> PlayedLanguages;
    int Xp = 0;
    Text SpiritAnimal;
    Text InviteToken;
    bool IsBlocked = false;
    bool HasBlockedMe = false;
    std::optional<DateTime> Created;
    bool IsFavorite = false;
    bool ProfilePictureApproved = false;
    OrderedMap<Text, Text> PlayerAttributes;
    int LeagueTierId = 0;
    bool IsFbFriend = false;
    // Starts as the time of construction, as in HarbixGameHistory, so a player record that was
    // never filled doesn't look outdated.
    DateTime LastRefresh = DateTime::UtcNow();
    bool IsAddressBookConnected = false;
    bool IsAddressBookFriend = false;
    GameMode DefaultGameMode{};
    bool IsPhoneNumberVerified = false;
    Text HighestClientVersion;
    bool IsAvailableToLexaroDotComInvite = false;
    Text PictureSmallUrl;
    Text WebUsername;

    // Compares by order, so each status with a value above None counts as online. Keep this in
    // mind when values are added to PresenceStatus or reordered.
    bool IsOnline() const { return OnlineStatus > PresenceStatus::None; }
    // Tests for exactly one type, as does IsBot. If PlayerType holds some third value, both return
    // false, so a player who isn't a bot is not thereby human.
    bool IsHuman() const { return PlayerType == ::Kindrel::PlayerType::Human; }
    bool IsBot() const { return PlayerType == ::Kindrel::PlayerType::Bot; }
    // Copies the data of a player from a list of players. Such lists don't have DefaultGameMode,
    // HighestClientVersion, PictureSmallUrl and WebUsername, so these keep their values.
    void ImportProperties(const BasePlayer& player);

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct Prize : Record {
    Text CommodityKey;
    int Quantity = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
