// Requests and answers about players and their settings.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/records/response.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/play/api/enums/game.h"
#include "sdk/ads/api/enums/ads.h"
#include "social/api/enums/players.h"

namespace Lexaro {

// Declared without their contents, which is enough for the Refs and the reference below. Code that
// reads a player or a profile has to include the full type as well.
struct BasePlayer;
struct ProfileDTO;

struct AdsMopubGdprRequest : Record {
    AdsMopubGdprStatus Status{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct FavoritesCountResponse : Record {
    int Count = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Extends Response instead of Record, so it also carries what Response has. That is why its own
// field is numbered from 101 in the table.
struct ImageUploadResponse : Response {
    Text Url;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PlayerListRequest : Record {
    std::vector<int> UserIds;
    // Both numbers start at 0, so a sender that wants a certain page has to set them.
    int Skip = 0;
    int Take = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PlayerListResponse : Record {
    std::vector<Ref<BasePlayer>> Players;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PlayerRandomRequest : Record {
    PlayerSearchRule Rule{};
    // A Text, whereas PlayerRequest and PlayerListRequest have their ids as int. Comparing the two
    // needs a conversion.
    Text SessionTokenUserId;
    int Take = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PlayerRequest : Record {
    int UserId = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PlayerResponse : Record {
    Ref<BasePlayer> Player;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PlayerSearchRequest : Record {
    Text Query;
    int Skip = 0;
    int Take = 0;
    // The full name is needed because the field hides the enum of the same name inside this
    // struct. An empty optional means that no mode was given, which differs from each value of the
    // enum.
    std::optional<::Lexaro::GameMode> GameMode;
    bool SkipBots = false;
    bool UseNewQuery = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Plain flags can't tell "switched off" from "not given". A sender that changes one of them has to
// fill in the other with its current value.
struct PlayerSettingsRequest : Record {
    bool TileTrailEnabled = false;
    bool AudioEnabled = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// A full set of privacy choices, not a list of changes: a flag that was never set looks the same
// as one that was switched off.
struct PrivacyRequest : Record {
    ::Lexaro::OnlineStatus OnlineStatus{};
    bool HideFromSurfacedMatchs = false;
    bool HideFromSocial = false;
    bool HideSensitiveWords = false;
    bool ChatGlobalMute = false;
    bool RestrictLivePvpGames = false;

    // Changes the profile in place and leaves this request as it was. Saving the profile isn't
    // part of it.
    void ApplyTo(ProfileDTO& profile) const;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// A new request starts with MODERN, unlike the modes in EloRequest and PlayerSearchRequest, which
// start as the zero value and as empty.
struct SetDefaultGameModeRequest : Record {
    ::Lexaro::GameMode GameMode = ::Lexaro::GameMode::MODERN;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LanguageRequest : Record {
    GameLocale Language{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Inherits Language, so a complete request has three values. It must stay listed as a subtype in
// the table of LanguageRequest, where its number is 100.
struct EloRequest : LanguageRequest {
    ::Lexaro::GameMode GameMode{};
    ::Lexaro::GameType GameType{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The two fields are independent: nothing here adds PrimaryLanguage to PlayedLanguages, or removes
// duplicates from the list.
struct LanguageUpdateRequest : Record {
    GameLocale PrimaryLanguage{};
    std::vector<GameLocale> PlayedLanguages;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SuggestedPlayersRequest : Record {
    GameLocale Language{};
    SuggestedPlayersType Type{};
    int RecommendationSize = 0;
    int Size = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
