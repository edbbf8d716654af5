/*
 * Gives the player requests and answers their field tables, in which each field has a number, and
 * copies privacy choices into a profile. The table of a type that extends another one holds just
 * the added fields, and these start at 101, as in ImageUploadResponse and EloRequest.
 */
#include "social/api/records/players.h"

#include "rules/board/api/enums/game_locale.h"
#include "rules/play/api/enums/game.h"
#include "rules/play/api/records/game.h"
#include "sdk/ads/api/enums/ads.h"
#include "social/api/enums/players.h"
#include "social/api/records/profile.h"

namespace Lexaro {

RECORD(AdsMopubGdprRequest, Status = 1);
RECORD(FavoritesCountResponse, Count = 1);
RECORD(ImageUploadResponse, Url = 101);
RECORD(PlayerListRequest, UserIds = 1, Skip = 2, Take = 3);
RECORD(PlayerListResponse, Players = 1);
RECORD(PlayerRandomRequest, Rule = 1, SessionTokenUserId = 2, Take = 3);
RECORD(PlayerRequest, UserId = 1);
RECORD(PlayerResponse, Player = 1);
RECORD(PlayerSearchRequest, Query = 1, Skip = 2, Take = 3, GameMode = 4, SkipBots = 5, UseNewQuery = 6);
RECORD(PlayerSettingsRequest, TileTrailEnabled = 1, AudioEnabled = 2);
RECORD(PrivacyRequest, OnlineStatus = 1, HideFromSurfacedMatchs = 2, HideFromSocial = 3, HideSensitiveWords = 4,
    ChatGlobalMute = 5, RestrictLivePvpGames = 6);
RECORD(SetDefaultGameModeRequest, GameMode = 1);

// Written out in full, since this table also names a subtype: 100 leads to EloRequest. It takes
// just the address of that record, so it doesn't matter that EloRequest::record is defined further
// down.
const RecordType LanguageRequest::record = RecordType::Of<LanguageRequest>("LanguageRequest", {
    RECORD_FIELDS(LanguageRequest, Language = 1)
}, {
    {100, &EloRequest::record},
});

RECORD(EloRequest, GameMode = 101, GameType = 102);
RECORD(LanguageUpdateRequest, PrimaryLanguage = 1, PlayedLanguages = 2);
RECORD(SuggestedPlayersRequest, Language = 1, Type = 2, RecommendationSize = 3, Size = 4);

// Overwrites all six settings, also with false, so a request in which just one was filled in puts
// the others back to their defaults. HideFromSurfacedMatchs goes to PrivacyHideFromSearches.
void PrivacyRequest::ApplyTo(ProfileDTO& profile) const {
    profile.PrivacyOnlineStatus = OnlineStatus;
    profile.PrivacyHideFromSearches = HideFromSurfacedMatchs;
    profile.PrivacyHideFromSocial = HideFromSocial;
    profile.PrivacyHideSensitiveWords = HideSensitiveWords;
    profile.PrivacyChatGlobalMute = ChatGlobalMute;
    profile.RestrictLivePVPGames = RestrictLivePvpGames;
}

}
