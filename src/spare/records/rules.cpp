#include "spare/records/rules.h"

#include "platform/foundation/api/enums/game_lists.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/board/api/records/board.h"
#include "rules/modes/api/records/daily_puzzle.h"
#include "rules/modes/api/records/puzzle_tiles.h"
#include "rules/modes/api/records/word_find_and_tumbler.h"
#include "rules/play/api/enums/boosts.h"
#include "rules/play/api/enums/game.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/game_state.h"

namespace Lexaro {

const RecordType AutoRefillTilebagStateWrapper::record = RecordType::Of<AutoRefillTilebagStateWrapper>("AutoRefillTilebagStateWrapper", nullptr, {});

const RecordType ITileBag::record = RecordType::Of<ITileBag>("ITileBag", nullptr, {
    {1, "Locale", &ITileBag::Locale},
});

const RecordType BagLayout::record = RecordType::Of<BagLayout>("BagLayout", nullptr, {
    {1, "CharacterCounts", &BagLayout::CharacterCounts},
});

const RecordType DictionaryEntry::record = RecordType::Of<DictionaryEntry>("DictionaryEntry", nullptr, {
    {1, "id", &DictionaryEntry::id},
    {2, "word", &DictionaryEntry::word},
});

const RecordType DailyPuzzleResponse::record = RecordType::Of<DailyPuzzleResponse>("DailyPuzzleResponse", nullptr, {
    {1, "Puzzles", &DailyPuzzleResponse::Puzzles},
});

const RecordType PowerUpsConfiguration::record = RecordType::Of<PowerUpsConfiguration>("PowerUpsConfiguration", nullptr, {
    {1, "UpgradeSpawnPremiumCount", &PowerUpsConfiguration::UpgradeSpawnPremiumCount},
    {2, "UpgradePremiumWeights", &PowerUpsConfiguration::UpgradePremiumWeights, SkipAbsent},
});

const RecordType EntryFee::record = RecordType::Of<EntryFee>("EntryFee", nullptr, {
    {1, "CommodityKey", &EntryFee::CommodityKey},
    {2, "CommodityQuantity", &EntryFee::CommodityQuantity},
});

const RecordType FtueGameResponse::record = RecordType::Of<FtueGameResponse>("FtueGameResponse", nullptr, {
    {1, "Game", &FtueGameResponse::Game},
    {2, "ScriptedRandomSequence", &FtueGameResponse::ScriptedRandomSequence},
});

const RecordType ValidWordsResponse::record = RecordType::Of<ValidWordsResponse>("ValidWordsResponse", nullptr, {
    {1, "ValidWords", &ValidWordsResponse::ValidWords, SkipAbsent},
});

const RecordType LexaroDotComPlayerInvitationAvailabilityModel::record = RecordType::Of<LexaroDotComPlayerInvitationAvailabilityModel>("LexaroDotComPlayerInvitationAvailabilityModel", nullptr, {
    {1, "UserId", &LexaroDotComPlayerInvitationAvailabilityModel::UserId},
    {2, "IsAvailableToInvite", &LexaroDotComPlayerInvitationAvailabilityModel::IsAvailableToInvite},
    {3, "WebUsername", &LexaroDotComPlayerInvitationAvailabilityModel::WebUsername},
});

const RecordType BoardLayoutCreateRequest::record = RecordType::Of<BoardLayoutCreateRequest>("BoardLayoutCreateRequest", nullptr, {
    {1, "Name", &BoardLayoutCreateRequest::Name},
    {2, "Width", &BoardLayoutCreateRequest::Width},
    {3, "Height", &BoardLayoutCreateRequest::Height},
    {4, "GameType", &BoardLayoutCreateRequest::GameType},
    {5, "GameMode", &BoardLayoutCreateRequest::GameMode},
    {6, "FlagBytes", &BoardLayoutCreateRequest::FlagBytes},
});

const RecordType LexaroGameSummary::record = RecordType::Of<LexaroGameSummary>("LexaroGameSummary", nullptr, {
    {1, "HighestScoring", &LexaroGameSummary::HighestScoring},
    {2, "HighestScoringUserId", &LexaroGameSummary::HighestScoringUserId},
    {3, "Longest", &LexaroGameSummary::Longest},
    {4, "LongestUserId", &LexaroGameSummary::LongestUserId},
    {5, "LowestScoring", &LexaroGameSummary::LowestScoring},
    {6, "LowestScoringUserId", &LexaroGameSummary::LowestScoringUserId},
});

const RecordType TileBagCreateRequest::record = RecordType::Of<TileBagCreateRequest>("TileBagCreateRequest", nullptr, {
    {1, "Name", &TileBagCreateRequest::Name},
    {2, "Locale", &TileBagCreateRequest::Locale},
    {3, "LettersConfig", &TileBagCreateRequest::LettersConfig},
    {4, "GameType", &TileBagCreateRequest::GameType},
    {5, "GameMode", &TileBagCreateRequest::GameMode},
});

const RecordType UseBoostRequest::record = RecordType::Of<UseBoostRequest>("UseBoostRequest", nullptr, {
    {1, "GameId", &UseBoostRequest::GameId},
    {2, "BoostType", &UseBoostRequest::BoostType},
    {3, "Tiles", &UseBoostRequest::Tiles},
    {4, "ListingName", &UseBoostRequest::ListingName},
    {5, "IsFree", &UseBoostRequest::IsFree},
});

const RecordType PagingResponse::record = RecordType::Of<PagingResponse>("PagingResponse", nullptr, {
    {1, "FilteredItemsCount", &PagingResponse::FilteredItemsCount},
    {2, "Items", &PagingResponse::Items, SkipAbsent},
});

}

namespace Lexaro::Veruvov {

const RecordType PowerUpsConfiguration::record = RecordType::Of<PowerUpsConfiguration>("PowerUpsConfiguration", nullptr, {
    {1, "UpgradeSpawnPremiumCount", &PowerUpsConfiguration::UpgradeSpawnPremiumCount},
});

}
