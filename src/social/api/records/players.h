#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/records/response.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/play/api/enums/game.h"
#include "sdk/ads/api/enums/ads.h"
#include "social/api/enums/players.h"

namespace Lexaro {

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

struct FriendsListRequest : Record {
    Text FacebookAccessToken;
    bool IncludeInvitableFriends = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct FriendsListResponse : Record {
    std::vector<Ref<BasePlayer>> Friends;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct FtueTutorialStateRequest : Record {
    std::vector<Text> CurrentFtueTutorial;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ImageUploadResponse : Response {
    Text Url;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ListFacebookConnectedPlayersRequest : Record {
    int Take = 20;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ListFacebookConnectedPlayersResponse : Record {
    std::vector<Ref<BasePlayer>> Profiles;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PlayerListRequest : Record {
    std::vector<int> UserIds;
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
    std::optional<::Lexaro::GameMode> GameMode;
    bool SkipBots = false;
    bool UseNewQuery = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PlayerSettingsRequest : Record {
    bool TileTrailEnabled = false;
    bool AudioEnabled = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PlayerSettingsResponse : Record {
    bool TileTrailEnabled = false;
    bool AudioEnabled = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PrivacyRequest : Record {
    ::Lexaro::OnlineStatus OnlineStatus{};
    bool HideFromSurfacedMatchs = false;
    bool HideFromSocial = false;
    bool HideSensitiveWords = false;
    bool ChatGlobalMute = false;
    bool RestrictLivePvpGames = false;

    void ApplyTo(ProfileDTO& profile) const;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PrivacyResponse : Record {
    ::Lexaro::OnlineStatus OnlineStatus{};
    bool HideFromSurfacedMatchs = false;
    bool HideFromSocial = false;
    bool HideSensitiveWords = false;
    bool GlobalMuteChat = false;
    bool RestrictLivePvpGames = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SetDefaultGameModeRequest : Record {
    ::Lexaro::GameMode GameMode = ::Lexaro::GameMode::MODERN;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AddInterstitialAdsCounterResponse : Record {
    int64_t Counter = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LanguageRequest : Record {
    GameLocale Language{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct EloRequest : LanguageRequest {
    ::Lexaro::GameMode GameMode{};
    ::Lexaro::GameType GameType{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct EloResponse : Record {
    int Rank = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LanguageUpdateRequest : Record {
    GameLocale PrimaryLanguage{};
    std::vector<GameLocale> PlayedLanguages;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PlayerAdsDataRequest : Record {
    int UserId = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PlayerAdsDataResponse : Record {
    int64_t TurnsWithoutAdsCounter = 0;
    int64_t InterstitialAdsCounter = 0;
    std::optional<DateTime> InterstitialAdsFreeEndDate;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CountryRestrictionResponse : Record {
    bool IsRestricted = false;
    Text CountryCode;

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
