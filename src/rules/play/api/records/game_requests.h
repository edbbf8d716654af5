// Requests about games and the answers to them.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/validation_result.h"
#include "platform/foundation/api/enums/game_lists.h"
#include "platform/foundation/api/records/response.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/play/api/enums/boosts.h"
#include "rules/play/api/enums/bots.h"
#include "rules/play/api/enums/game.h"

namespace Kindrel {

struct LineItemAdjustmentDto;

}

namespace Lexaro {

// Used below only inside Ref, so the full definitions aren't needed here.
struct ActionBase;
struct GameDetailDto;

struct ProcessEventsRequest : Record {
    // The entries can be of different derived types. Each one reports its own through
    // recordType(), and their order is that of the list.
    std::vector<Ref<ActionBase>> Actions;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GameLocaleResponse : Record {
    GameLocale Language{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GetOrCreateGameResponse : Record {
    Ref<GameDetailDto> Game;
    bool IsNew = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct WordDefinition : Record {
    Text Word;
    Text Definition;
    Text Function;
    bool Censured = false;
    bool Exists = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct WordDefinitionResponse : Record {
    std::vector<Ref<WordDefinition>> Definitions;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TransportBot : Record {
    int UserId = 0;
    ::Lexaro::Difficulty Difficulty{};
    BotIdentity Identity{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct BotGetResponse : Response {
    std::vector<Ref<TransportBot>> Bots;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CommandEvent : Record {
    Text Key;
    std::vector<Text> Arguments;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CommandInfo : Record {
    Text Key;
    Text Description;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CommandInfoList : Record {
    std::vector<Ref<CommandInfo>> Commands;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CommandResponse : Record {
    Text Message;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LexaroGameCreateOpponent : Record {
    Text OpponentName;
    Text OpponentGameCenterPlayerName;
    // Optional, so that an absent id differs from an id of 0.
    std::optional<int> OpponentUserId;

    // True only if all three are absent. An OpponentUserId that holds 0 counts as present, since
    // the test is whether there is a value, not which one.
    bool IsEmpty() const {
        return OpponentName == nullptr && OpponentGameCenterPlayerName == nullptr && !OpponentUserId;
    }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LexaroGameCreateRequest : Record {
    ::Kindrel::StartContext StartContext{};
    GameLocale Locale{};
    Text TournamentId;
    // The member has the same name as its type, so the type is written with its namespace. Being
    // optional, it keeps a mode that wasn't chosen apart from the enum's zero value.
    std::optional<::Lexaro::GameMode> GameMode;
    int SitAndGoTierId = 0;
    ::Lexaro::GameType GameType{};
    int GameConfigOverrideId = 0;
    Text GameIdToRematch;
    Text GameCreationFunnel;
    Text SitAndGoRoomId;
    Ref<LineItemAdjustmentDto> ExpectedEntryCost;
    Text TreeClimbKey;
    std::vector<Text> PreGameBoostListings;
    Text ExpressKey;
    Text DifficultyKey;
    Text DailyPuzzleKey;
    int ShowdownEventId = 0;
    OrderedMap<Text, Text> Metadata;
    std::optional<::Lexaro::BotDifficultyKey> BotDifficultyKey;

    // SetOpponents leaves out duplicates, and opponents without a name or an id.
    using OpponentList = std::vector<Ref<LexaroGameCreateOpponent>>;
    // Read-only, so that entries can be added or removed only through the setters, which keep the
    // rules for the list.
    const OpponentList& Opponents() const { return _opponents; }
    void SetOpponents(OpponentList opponents);

    // These refer to a single opponent. The getters return an absent value unless there is exactly one
    // opponent. The setters add an opponent if there is none, and throw if there are several.
    Text OpponentName() const { return OfSingle(&LexaroGameCreateOpponent::OpponentName); }
    Text OpponentGameCenterPlayerName() const {
        return OfSingle(&LexaroGameCreateOpponent::OpponentGameCenterPlayerName);
    }
    std::optional<int> OpponentUserId() const { return OfSingle(&LexaroGameCreateOpponent::OpponentUserId); }
    void SetOpponentName(Text name) { SetOfSingle(&LexaroGameCreateOpponent::OpponentName, std::move(name)); }
    void SetOpponentGameCenterPlayerName(Text name) {
        SetOfSingle(&LexaroGameCreateOpponent::OpponentGameCenterPlayerName, std::move(name));
    }
    // The parameter has exactly the type of the field. SetOfSingle deduces T from both the member
    // and the value, and a plain int beside an optional field wouldn't compile.
    void SetOpponentUserId(std::optional<int> userId) {
        SetOfSingle(&LexaroGameCreateOpponent::OpponentUserId, userId);
    }

    // The list leaves out the player who makes the request. Two opponents therefore mean three
    // players, which agrees with the rule of more than two in BaseGameDto.
    bool IsMultiplayer() const { return _opponents.size() > 1; }
    ValidationResult IsValid() const;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }

private:
    // T comes from the member pointer, so one template serves the text fields and the optional id.
    template <class T>
    T OfSingle(T LexaroGameCreateOpponent::* member) const {
        // Lists of size 0 and 2 both give T(), so an absent result doesn't tell whether there are
        // no opponents or several. The single entry is dereferenced without a test and must not be
        // null.
        return _opponents.size() == 1 ? (*_opponents[0]).*member : T();
    }
    template <class T>
    void SetOfSingle(T LexaroGameCreateOpponent::* member, T value) {
        // An absent value matters only if there is exactly one opponent, where it clears the
        // field. With none it must not create an empty opponent, and with two it must not throw,
        // as happens when the fields of a game with several opponents are read back. A real value
        // goes on to GetOrAddSingle: an id of 7 adds an opponent to an empty list, and throws if
        // there are two.
        if (value != T() || _opponents.size() == 1) GetOrAddSingle().*member = std::move(value);
    }
    LexaroGameCreateOpponent& GetOrAddSingle();

    OpponentList _opponents;
};

struct LexaroGameListRequest : Record {
    OrderedMap<Text, int> ExistingGames;
    std::optional<DateTime> LastDateTime;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Inherits ExistingGames and LastDateTime, so a request for a page can carry these as well as its
// filters.
struct LexaroGameListPaginationRequest : LexaroGameListRequest {
    std::vector<GameStatus> GameStatusFilter;
    std::optional<int> OpponentUserIdFilter;
    // Has three states: unset, true and false. Test for a value first, since an unset order isn't
    // the same as a request for ascending order.
    std::optional<bool> Descending;
    int PageNumber = 0;
    // A request that leaves this alone asks for a single game, so set it for longer pages.
    int Take = 1;  // games per page
    std::vector<GameMode> GameModeFilter;
    std::vector<GameType> GameTypeFilter;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
