/*
 * Applies the actions of a classic game to its shared data: racks, tile bag, board and player
 * status. BeforeAction turns an action away quietly by returning false, while ProcessAction throws
 * for one that breaks the rules. ProcessAction returns a follow-up action when the game has to
 * end, and null otherwise. With the Simulate flag, plays and swaps are only checked, and the other
 * actions change nothing. Init has to run first, because the other methods use the data parcels
 * that it stores.
 */
#include "rules/modes/classic_game_module.h"

#include "platform/foundation/common_service_factory.h"
#include "rules/board/api/common_exception.h"
#include "rules/board/api/constants/user_ids.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/play/api/player_services.h"
#include "rules/play/api/records/boost_actions.h"
#include "rules/play/api/records/boost_parcels.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/ladder_parcels.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/rack_refill.h"
#include "rules/play/rack_tiles.h"

namespace Lexaro {

using Flags = GameModuleProcessFlags;

// The game and its header are required. Boosts may be absent, so _boosts needs a null check before
// use, and golden tiles matter only by the presence of their parcel.
void ClassicLexaroGameModule::Init(const DataParcels& parcels, const GameModuleParameters& parameters) {
    BaseGameModule::Init(parcels, parameters);
    _game = GetParcelOrFail<ClassicLexaroDataParcel>(parcels);
    _header = GetParcelOrFail<GameHeaderDataParcel>(parcels);
    _boosts = GetParcel<BoostsDataParcel>(parcels);
    _hasGoldenTiles = bool(GetParcel<GoldenTileDataParcel>(parcels));
    _dictionary = parameters.DictionaryManager;
    _random = parameters.Random;
    _gameMode = parameters.GameMode;
}

// The vector is new, but its elements refer to the players of the game, so a change made through
// them reaches the game.
std::vector<Ref<LexaroPlayerStateDataParcel>> ClassicLexaroGameModule::LexaroPlayers() const {
    std::vector<Ref<Player>> players;
    for (auto& player : _game->Players) players.push_back(player.As<Player>());
    return players;
}

// ---- Actions ----

bool ClassicLexaroGameModule::BeforeAction(const Ref<ActionBase>& action, Flags) {
    // A game ends once: a second GameOverAction gets false here instead of an exception.
    if (action.Is<GameOverAction>()) return !_game->IsGameOver();
    // Only the actions that use tiles from a rack need a player with tiles. The rest go on to
    // ProcessAction.
    if (!IsAny<PlayTilesAction, SwapTilesAction, SwapTilesBoostAction, SwapTilesV2BoostAction,
            QuickWordV3Action>(action)) {
        return true;
    }
    auto player = PlayerOf(*_game, action->UserId);
    return player && !player->Rack.empty();
}

Ref<ActionBase> ClassicLexaroGameModule::ProcessAction(const Ref<ActionBase>& action, Flags flags) {
    const bool isPreview = HasFlag(flags, Flags::Simulate);
    // Actions outside this list, such as ExtendGameAction, still work after the end. The check
    // comes before any change, so a late turn leaves the game as it was.
    bool needsRunningGame = IsAny<CompleteTurnActionBase, RackReshuffleAction, PlayerLeaveAction,
        AcceptGameAction, PlayerReadyAction, CheckOverTimeAction>(action);
    if (needsRunningGame && _game->IsGameOver()) throw CommonException(LexaroErrors::HarbixGame::GameOver);

    // This is null for a user who doesn't take part. Play and SwapTiles get a reference without
    // another check, so they rely on BeforeAction having returned true.
    auto player = PlayerOf(*_game, action->UserId);
    if (auto play = action.As<PlayTilesAction>()) {
        Play(*play, *player, flags);
    } else if (auto swap = action.As<SwapTilesAction>()) {
        SwapTiles(*swap, *player, isPreview);
    }
    if (isPreview) return nullptr;

    if (auto start = action.As<StartGameAction>()) {
        StartGame(*start, flags);
    } else if (auto gameOver = action.As<GameOverAction>()) {
        FinishGame(*gameOver);
    } else if (player &&
        (action.Is<AcceptGameAction>() || (action.Is<PassTurnAction>() && !action.Is<AutoPassAction>()))) {
        // An automatic pass doesn't count as taking part, so a player who has done nothing yet
        // stays Pending.
        player->Status = LexaroPlayerStatus::Play;
    } else if (player && action.Is<PlayerLeaveAction>() && flags == Flags::None) {
        // With any flag set, for example in a replay, the status and rack stay as they are, but
        // the check for the last player below still runs.
        RemovePlayer(*player);
    } else if (auto reshuffle = action.As<RackReshuffleAction>(); reshuffle && player) {
        ReshuffleRack(*reshuffle, *player);
    }
    // This comes before the check for turns, so an action that makes a player leave doesn't reach
    // CheckEndConditions.
    if (auto leave = action.As<PlayerLeaveAction>()) return CheckLastPlayer(*leave);
    auto turn = action.As<CompleteTurnActionBase>();
    return turn ? CheckEndConditions(*turn) : nullptr;
}

void ClassicLexaroGameModule::StartGame(const StartGameAction& start, Flags flags) {
    Service<IPlayerStatsService> stats;
    // A replay keeps the players as they are in the record.
    for (size_t seat = 0; seat < start.Players.size() && !HasFlag(flags, Flags::Replay); ++seat) {
        // Existing seats are reused and missing ones added. With two seats and three users, the
        // first two are overwritten and the third is appended.
        if (seat == _game->Players.size()) _game->Players.push_back(Make<Player>());
        auto& player = *_game->Players[seat];
        player.UserId = start.Players[seat];
        if (Constants::UserConstants::IsRealUser(player.UserId)) {
            player.AvgTurnScore =
                int(stats->GetStat(player.UserId, "Words.AverageScore.LEXARO.NON_TOURNAMENT_STYLE"));
        }
    }
    if (_boosts && _game->IsMultiplayer()) {
        _boosts->BoostStorefrontContext = "GameBoosts_LEXARO_MODERN_MULTIPLAYER";
    }
    // The first racks are dealt last, when all players have their seats and user ids.
    RefillRacks(false);
}

// ---- Turns ----

void ClassicLexaroGameModule::Play(PlayTilesAction& play, Player& player, Flags flags) {
    const bool isPreview = HasFlag(flags, Flags::Simulate);
    // Recorded words stay valid, even if the word list has lost them since.
    const bool checksWords = !_game->DoNotValidateWords && !HasFlag(flags, Flags::Replay);
    // The results are reset before the first check that can throw, so a refused word doesn't leave
    // the results of an earlier one behind.
    LastSuccessfulWords.clear();
    LastFailedWords.clear();
    LastSubmitState = BoardSubmitState::OK;
    // When the server or a mode has replaced the board, its tiles have no letters and scores yet.
    if (_preparedBoard != _game->BoardState) _dictionary->SetupTiles(_game->BoardState->Tiles());
    _preparedBoard = _game->BoardState;

    for (auto& tile : play.Tiles) {
        if (!tile->BoardIndex) throw CommonException(LexaroErrors::LexaroGame::InvalidWordPlacement);
        // This changes the action itself, so the score that a client sent is gone from the
        // placement and from the action alike.
        if (!_hasGoldenTiles) tile->ScoreOverride = std::nullopt;
    }
    auto tiles = ToTiles(play.Tiles, *_dictionary);
    // The tiles are taken from a copy, which replaces the player's rack only after the placement
    // has succeeded. A preview skips this, so it can judge a word even if the rack lacks its
    // tiles.
    auto rack = player.Rack;
    if (!isPreview) RemoveFromRack(rack, tiles);
    auto placement = PlaceTiles(
        *_game->BoardLayout, *_preparedBoard, tiles, checksWords ? _dictionary.Get() : nullptr, !isPreview);
    // The results are stored before the exception below, so a caller can still read which words
    // failed.
    LastSuccessfulWords = std::move(placement.ValidWords);
    LastFailedWords = std::move(placement.InvalidWords);
    LastSubmitState = placement.State;
    if (isPreview) return;
    if (LastSubmitState != BoardSubmitState::OK) {
        throw CommonException(Ref<Error>(LexaroErrors::LexaroGame::InvalidWordPlacement)
                ->WithMessage(EnumName(LastSubmitState)));
    }

    player.Status = LexaroPlayerStatus::Play;
    player.Rack = std::move(rack);
    for (auto& action : play.SubActions) {
        auto clearBlanks = action.As<ClearSpecialBlankTileSubAction>();
        if (!clearBlanks) continue;
        // The inner max ignores a negative count, which would otherwise add blanks, and the outer
        // one stops at zero. With 2 blanks, a count of 3 gives 0 and a count of -4 leaves 2. Only
        // the first such sub-action counts.
        player.SpecialBlankTiles =
            std::max(0, player.SpecialBlankTiles - std::max(0, clearBlanks->BlankTilesPlayed));
        break;
    }
    // New tiles are appended, so everything behind the kept ones has just been drawn. After three
    // of seven tiles are played, 4 are kept, and the received ones begin at index 4.
    const size_t keptCount = player.Rack.size();
    RefillRacks(true);
    play.TilesReceived.assign(player.Rack.begin() + ptrdiff_t(keptCount), player.Rack.end());
    std::ranges::sort(play.TilesReceived);
    play.WordsPlayed.clear();
    for (auto& word : LastSuccessfulWords) {
        play.WordsPlayed.push_back(word.GetPlayedWord(*_game->BoardLayout));
    }
    std::vector<Text> letters;
    for (auto& tile : tiles) letters.push_back(tile->Content.Letter);
    play.TilesPlayed = SortedLetters(letters);
}

void ClassicLexaroGameModule::SwapTiles(SwapTilesAction& swap, Player& player, bool isPreview) {
    auto tiles = ToTiles(swap.Tiles, *_dictionary);
    if (isPreview) {
        auto rack = player.Rack;
        RemoveFromRack(rack, tiles);  // throws if the rack lacks one of the tiles
        return;
    }
    // If there is no exchange, the lists of played and received tiles in the action stay as they
    // came.
    if (auto exchanged = ExchangeTiles(player.Rack, tiles, *_game->TileBag, *_random)) {
        swap.TilesPlayed = exchanged->Played;
        swap.TilesReceived = exchanged->Received;
    }
    // The exchange counts as a turn even if the bag had too few tiles.
    player.Status = LexaroPlayerStatus::Play;
}

void ClassicLexaroGameModule::ReshuffleRack(RackReshuffleAction& reshuffle, Player& player) {
    // With a delegated refill, RefillRacks would deal nothing, so clearing the rack here would
    // leave the player short of tiles.
    if (_game->DelegateRackRefill || player.Status == LexaroPlayerStatus::Left) return;
    ClearRack(*_game, player, _header->Locale);
    // ClearRack keeps the blanks, so the count is taken after it, not before.
    const size_t keptCount = player.Rack.size();
    RefillRacks(true);
    reshuffle.TilesReceived.assign(player.Rack.begin() + ptrdiff_t(keptCount), player.Rack.end());
}

// In a game of three or more, the others may play on, so the player's tiles go back into the bag.
void ClassicLexaroGameModule::RemovePlayer(Player& player) {
    player.SeenGameResults = true;
    player.Status = LexaroPlayerStatus::Left;
    if (!_game->IsMultiplayer()) return;
    for (auto& letter : player.Rack) _game->TileBag->ReturnLetter({_header->Locale, letter});
    player.Rack.clear();
}

// The mode matters only for the first racks: in some modes, only real users get tiles then (see
// ModeRules::OnlyPeopleDraw).
void ClassicLexaroGameModule::RefillRacks(bool inTurn) {
    // When the refill is delegated, no tiles are dealt here, neither at the start nor after a
    // turn, and Play then reports no received tiles.
    if (_game->DelegateRackRefill) return;
    auto mode = inTurn ? std::nullopt : std::optional(_gameMode);
    auto constraints = GetRackConstraints(*_game, _header->Locale, mode, *_random, inTurn);
    CommonRackRefill(*_game, mode, *_random, std::move(constraints));
}

}
