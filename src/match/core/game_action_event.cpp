/*
 * Builds the analytics records of an action in a match and of a word that was refused. For an
 * action, Generate() first fills a map with general values and with defaults for the rest. An
 * ActionDescriber then writes into that same map what depends on the mode and on the kind of
 * action, which it reads from the action and from the game's parcels. Where a parcel is absent or
 * no branch applies, the defaults stay. A refused word gets a small map of its own, without a
 * describer.
 */
#include "match/core/game_action_event.h"

#include "base/json.h"
#include "base/strings.h"
#include "modes/api/records/showdown.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/board/api/records/board.h"
#include "rules/board/api/records/board_layout.h"
#include "rules/board/api/records/tile_bag_state.h"
#include "rules/board/mode_rules.h"
#include "rules/board/tile.h"
#include "rules/modes/api/records/coaching.h"
#include "rules/modes/daily_puzzle.h"
#include "rules/play/api/player_services.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/coaching_actions.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/ladder_parcels.h"
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/api/records/showdown_parcels.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/api/store_front_contexts.h"

namespace Lexaro {

namespace {

using Multiplier = BoardSquareMultiplier;

// Factors other than 2 and 3 count as None, so a plain square with factor 1 does too.
Multiplier MultiplierOf(int factor, Multiplier twice, Multiplier threeTimes) {
    if (factor == 2) return twice;
    return factor == 3 ? threeTimes : Multiplier::None;
}

// The tiles of a submitted word name their premium by type, whereas the squares of a board give
// factors.
Multiplier MultiplierOf(PremiumTileType type) {
    switch (type) {
        case PremiumTileType::DOUBLE_LETTER: return Multiplier::DL;
        case PremiumTileType::DOUBLE_WORD: return Multiplier::DW;
        case PremiumTileType::TRIPLE_LETTER: return Multiplier::TL;
        case PremiumTileType::TRIPLE_WORD: return Multiplier::TW;
        default: return Multiplier::None;
    }
}

// Fills in the values that depend on the kind of game or of action.
struct ActionDescriber {
    using enum BoardSquareMultiplier;
    // Both are references: the describer writes straight into the event's map, and must not
    // outlive the game or the event.
    const GameDetailDto& game;
    Value::Map& values;
    // None is counted along with the others, which saves the callers a check, but it isn't
    // reported.
    std::map<BoardSquareMultiplier, int> premiumCounts = {};

    template <class P>
    Ref<P> Parcel() const {
        // Null if the game has no such parcel, so callers test the result before they use it.
        return GetParcel<P>(game.Data);
    }
    void Set(const char* key, Value value) { values.Set(key, std::move(value)); }

    // Absent texts become "". An order of -1 says that there is none, as in the defaults of
    // Generate().
    void Level(const Text& metagame, const Text& level, const Text& subLevel, int order, int subOrder) {
        Set("metagame_id", metagame.Or(""));
        Set("level_id", level.Or(""));
        Set("level_order", order);
        Set("sub_level_id", subLevel.Or(""));
        Set("sub_level_order", subOrder);
    }
    // A branch needs both the mode's kind of progress and its parcel. If the parcel is absent, no
    // other branch fits and the defaults stay. Adventures are the exception, as their branch is
    // also taken without a parcel.
    void Position(int userId) {
        const auto progress = ModeRules::Progress(game.GameMode);
        if (auto puzzle = Parcel<DailyPuzzleDataParcel>(); puzzle && progress == ModeProgress::PUZZLE) {
            Level(puzzle->CalendarKey, puzzle->DailyPuzzleKey, /*subLevel=*/"", puzzle->CalendarPuzzleIndex,
                /*subOrder=*/-1);
        } else if (auto run = Parcel<GauntletDataParcel>(); run && progress == ModeProgress::GAUNTLET) {
            // CurrentLevel counts from 0 and is reported from 1, while BoardsPlayed is passed on
            // as it is.
            Level(run->TreeClimbKey, Concat(run->BoardDistributionConfigId), /*subLevel=*/"",
                run->CurrentLevel + 1, run->BoardsPlayed);
        } else if (auto climb = Parcel<AdventureDataParcel>(); progress == ModeProgress::ADVENTURE) {
            if (climb) {
                Level(climb->TreeClimbKey, Concat("stage_", climb->StageNumber), climb->LevelId,
                    climb->StageNumber, climb->Level);
            } else {
                // Only the bare prefix, where stage 3 would give "stage_3".
                Set("level_id", "stage_");
            }
        } else if (auto showdown = Parcel<ShowdownDataParcel>();
            showdown && showdown->Round && progress == ModeProgress::SHOWDOWN) {
            auto& round = *showdown->Round;
            // RoundIndex 0 is reported as 1. A round without a level gets an empty key.
            Level(Concat(showdown->EventId), round.Level ? round.Level->Key : "", /*subLevel=*/"",
                round.RoundIndex + 1, /*subOrder=*/-1);
        } else if (auto clocks = Parcel<BlitzTimerDataParcel>(); clocks && progress == ModeProgress::CLOCKS) {
            // A player without an entry is given the whole time limit. Fractions are cut off, so
            // 59.9 seconds become 59.
            auto* timeLeft = clocks->UserTimeLeft.Find(userId);
            Set("time_left", std::trunc(timeLeft ? *timeLeft : clocks->TimeLimitSeconds));
        }
    }

    void Words(const std::vector<Ref<TransferTile>>& tiles, const std::vector<Ref<PlayedWord>>& words) {
        const auto blanks =
            std::ranges::count_if(tiles, [](auto& tile) { return Tile::IsBlankTile(tile->Flags); });
        Set("blank_tiles_used", int(blanks));
        Set("tiles_used", int(tiles.size()));
        Set("total_words", int(words.size()));
        // The longest word is the one with the most tiles, and the first of them on a tie: of
        // words with 3, 5 and 5 tiles, the second. Without words, word_played keeps its default.
        if (!words.empty()) {
            auto& longest =
                *std::ranges::max_element(words, {}, [](auto& word) { return word->Tiles.size(); });
            Set("word_played", longest->Word);
        }
    }
    // Counts one letter and one word multiplier for each covered square, so a plain square adds
    // two to None. The indices must lie on the board, because at() throws otherwise.
    void CountPremiums(const BoardLayout& board, const std::vector<int>& covered) {
        for (int index : covered) {
            auto& square = board.Squares.at(size_t(index));
            auto letter = MultiplierOf(square.TileMultiplier, DL, TL);
            auto word = MultiplierOf(square.WordMultiplier, DW, TW);
            // A changed multiplier takes the place of the square's own. A square with DL that has
            // changed to TW is counted as one TW and no DL. If the square has no letter
            // multiplier, the change replaces the word multiplier, even if that is None.
            if (auto* changed = board.Extra ? board.Extra->ChangingMultipliers.Find(index) : nullptr) {
                if (letter != None) {
                    letter = *changed;
                } else {
                    word = *changed;
                }
            }
            ++premiumCounts[letter];
            ++premiumCounts[word];
            // A floating multiplier comes on top of the square's own: DL with a floating DW adds
            // one to each. The list may be shorter than the board, hence the check of its size.
            if (board.Extra && size_t(index) < board.Extra->FloatingMultipliers.size()) {
                ++premiumCounts[board.Extra->FloatingMultipliers[size_t(index)]];
            }
        }
    }
    // Lists just the kinds that at least one tile has covered. If there are none, the value is an
    // empty list in JSON and no longer the default "".
    void DescribePowerTiles(const std::vector<int>& covered) {
        Value::List usedKinds;
        auto add = [&](const char* kind, auto isOne) {
            if (auto count = std::ranges::count_if(covered, isOne)) {
                usedKinds.push_back(Value::Map{{"pt", kind}, {"qty_used", int(count)}});
            }
        };
        if (auto p = Parcel<PremiumSquareGeneratorDataParcel>()) {
            // The count serves as a yes or no for count_if, so a covered square adds one even if
            // the parcel lists it twice. With tiles on 10, 11 and 12 and BoardIndexes of 11 and
            // 40, qty_used is 1.
            add("premium_square_generator", [&](int i) { return std::ranges::count(p->BoardIndexes, i); });
        }
        if (auto p = Parcel<GoldenTileDataParcel>()) {
            add("golden_tile", [&](int i) { return std::ranges::count(p->BoardIndexes, i); });
        }
        if (auto p = Parcel<RandomPremiumSquareDataParcel>()) {
            add("random_premium_square", [&](int i) { return p->PremiumSquares.Contains(i); });
        }
        Set("powertiles_used", ToJson(Value(usedKinds)));
    }
    void Play(const PlayTilesAction& play, const ClassicLexaroDataParcel& classic) {
        std::vector<int> covered;
        // A tile without a place on the board is left out here, though Words() below counts it
        // among the tiles used.
        for (auto& tile : play.Tiles) {
            if (tile->BoardIndex) covered.push_back(*tile->BoardIndex);
        }
        // The minimum and maximum below need at least one index. Without any, the event keeps its
        // defaults.
        if (covered.empty()) return;
        Words(play.Tiles, play.WordsPlayed);
        Set("tile_letters_played", play.TilesPlayed);
        Set("tile_letters_received", Join(play.TilesReceived, ""));
        // The lowest and highest index, whatever the order of the tiles: 112, 97 and 127 give 97
        // and 127.
        Set("board_index_start", std::ranges::min(covered));
        Set("board_index_end", std::ranges::max(covered));
        Set("tiles_left_in_bag", classic.TileBag->TilesLeft());
        CountPremiums(*classic.BoardLayout, covered);
        DescribePowerTiles(covered);
    }
    void DescribePuzzleWord(const WordSubmissionResult& word) {
        // Counted before the mode is checked, so words in other modes report their premiums too,
        // but nothing else from this method.
        for (auto& tile : word.Tiles) ++premiumCounts[MultiplierOf(tile->Type)];
        auto puzzle = Parcel<DailyPuzzleDataParcel>();
        if (ModeRules::Progress(game.GameMode) != ModeProgress::PUZZLE) return;
        Set("word_played", word.Word);
        // Any word is reported as word_played, but only a required one has progress to show.
        if (!puzzle || !puzzle->Progress || !puzzle->Progress->IsRequiredWord(word.Word)) return;
        auto& progress = *puzzle->Progress;
        // Progress is told among the required words of the same length. With four of five letters
        // and one of them remaining, the result is "3/4".
        const size_t length = progress.ToWord(word.Word).size();
        auto requiredCount =
            std::ranges::count(progress.RequiredWords, length, &DailyPuzzleProgress::Word::size);
        // No entry for this length means that none of these words remain, which gives "4/4" in
        // that example.
        auto missing = progress.RemainingWords.find(int(length));
        const auto leftCount = missing == progress.RemainingWords.end() ? 0 : std::ssize(missing->second);
        Set("game_progress", Concat(requiredCount - leftCount, '/', requiredCount));
    }

    void Cost(const Text& commodityKey, int amount) {
        Set("cost_type", commodityKey.Or(""));
        Set("cost_amount", amount);
    }
    void DescribePurchase(const Text& context, const Text& listing) {
        // An empty listing means that nothing was bought, as with a free use of a booster, so the
        // cost keeps its defaults.
        if (listing.Empty()) return;
        auto debits = Service<ICommonStorefrontService>()->GetListingDebits(context, listing);
        // Only the first debit is reported, even if the listing takes several.
        if (!debits.empty()) Cost(debits[0]->CommodityKey, debits[0]->Quantity);
    }
    void DescribeBoost(const Ref<BoostUsageAction>& boost) {
        Set("boost_type_used", EnumName(boost->BoostType()));
        // This hint knows its own price, so the store isn't asked. A free one is reported as
        // "Free" with amount 0, which differs from the empty default for an unknown cost.
        if (auto hint = boost.As<DailyPuzzleHintBoostAction>()) {
            if (hint->IsFreebie) {
                Cost("Free", 0);
            } else if (hint->Price) {
                Cost(hint->Price->CommodityKey, hint->Price->Price);
            }
            return;
        }
        // The context that came with the action goes first. The one derived from the game's type
        // and mode is only a fallback.
        const Text context = boost->BoostStorefrontContext.OrIfEmpty(
            StoreFrontContexts::GameBoosts(game.GameType, game.GameMode));
        DescribePurchase(context, boost->BoostListing);
        if (auto swap = boost.As<SwapTilesBaseBoostAction>()) {
            Set("tile_letters_played", swap->TilesPlayed);
            Set("tile_letters_received", swap->TilesReceived);
        }
    }

    // The first branch that fits is the only one taken, and some need a parcel besides the right
    // type of action. Whether the play was forced is set apart from them, since it applies to any
    // action that completes a turn.
    void Action(const Ref<ActionBase>& action) {
        auto classic = Parcel<ClassicLexaroDataParcel>();
        if (auto turn = action.As<CompleteTurnActionBase>()) Set("is_forced_play", turn->ForcedAction);
        if (auto play = action.As<PlayTilesAction>(); play && classic) {
            Play(*play, *classic);
        } else if (auto assessed = action.As<AssessMoveAction>();
            assessed && classic && Parcel<EducationDataParcel>()) {
            // Replaces the type that Generate() has set, along with its prefix.
            Set("action_type", assessed->WasPraised ? "AssessGoodAction" : "AssessWrongAction");
            Words(assessed->Tiles, assessed->WordsPlayed);
        } else if (auto submit = action.As<WordSubmitAction>(); submit && submit->PlayedWord) {
            DescribePuzzleWord(*submit->PlayedWord);
        } else if (auto boost = action.As<BoostUsageAction>()) {
            DescribeBoost(boost);
        } else if (auto extension = action.As<ExtendGameAction>()) {
            const Text context = extension->PurchasedStorefrontContext.OrIfEmpty(
                StoreFrontContexts::OvertimeUpsell(game.GameType, game.GameMode));
            DescribePurchase(context, extension->PurchasedListing);
        }
        // Has to follow the branches above, which do the counting. A kind that wasn't counted is
        // reported as 0, because looking it up in the map creates it with that value.
        for (auto [key, kind] :
            {std::pair{"d_l_used", DL}, {"d_w_used", DW}, {"t_l_used", TL}, {"t_w_used", TW}}) {
            Set(key, premiumCounts[kind]);
        }
        // Adds up the four kinds without None: two DL and one TW make 3.
        Set("premium_spaces_used",
            premiumCounts[DL] + premiumCounts[DW] + premiumCounts[TL] + premiumCounts[TW]);
    }
};

// One value for each player, by seat: [{"P": 1, "V": …}, …]
std::string ValuesBySeat(const GameDetailDto& game, int PlayerStateBase::* attribute) {
    // The seat number comes from the size of the list before the entry is added, so it starts at
    // 1. Scores of 30 and 25 give {"P": 1, "V": 30} and {"P": 2, "V": 25}.
    Value::List seats;
    for (auto& player : game.Players) {
        seats.push_back(Value::Map{{"P", int(seats.size()) + 1}, {"V", (*player).*attribute}});
    }
    return ToJson(Value(seats));
}

}

// Returns null without an action or if the game lacks its header or rules, so callers have to
// check the result.
Ref<GameActionDataEvent> GameActionDataEvent::Generate(
    const GameDetailDto& game, const Ref<ActionBase>& action, const Circumstances& circumstances) {
    auto header = GetParcel<GameHeaderDataParcel>(game.Data);
    auto rules = GetParcel<GameRulesDataParcel>(game.Data);
    if (!action || !header || !rules) return nullptr;
    const int userId = action->UserId;
    Service<ICommonInventoryService> inventory;
    auto tier = GetParcel<SitNGoDataParcel>(game.Data);
    auto gauntlet = GetParcel<GauntletDataParcel>(game.Data);
    auto player = game.Player(userId);
    // The first player who isn't the one acting. In a match of three the opponent's values
    // describe just this one, while the lists by seat cover everybody. Alone in a game, the player
    // has no opponent and the values are -1.
    auto other = std::ranges::find_if(game.Players, [&](auto& seat) { return seat->UserId != userId; });
    auto opponent = other == game.Players.end() ? nullptr : *other;

    auto event = Make<GameActionDataEvent>();
    event->UserId = userId;
    event->Timestamp = action->TurnDate;
    // The describer's keys are entered here as well, so that they are present for every kind of
    // action. The score of the player is taken back to what it was before the action: a total of
    // 50 after an action worth 12 is reported as 38. If the acting user has no seat, it is -1.
    event->Values = {
        {"game_id", game.GameId},
        {"action_id", action->Id},
        {"action_type", Concat(circumstances.ActionPrefix, action->GetActionType())},
        {"game_type", EnumName(game.GameType)},
        {"game_mode", EnumName(game.GameMode)},
        {"game_locale", EnumName(header->Locale)},
        {"game_configuration_id", game.Config ? game.Config->Id : 0},
        {"sit_and_go_tier_id", tier ? tier->TierId : 0},
        {"start_context", EnumName(game.StartContext)},
        {"turn_count", rules->TurnCount()},
        {"blank_tiles_used", 0},
        {"word_played", nullptr},
        {"total_words", 0},
        {"board_index_start", 0},
        {"board_index_end", 0},
        {"d_l_used", 0},
        {"d_w_used", 0},
        {"t_l_used", 0},
        {"t_w_used", 0},
        {"premium_spaces_used", 0},
        {"tiles_used", 0},
        {"tiles_left_in_bag", 0},
        {"score_earned", action->Score()},
        {"word_power_meter_enabled", false},
        {"boost_type_used", ""},
        {"cost_type", ""},
        {"cost_amount", 0},
        {"boost_usage", nullptr},
        {"tile_letters_played", ""},
        {"tile_letters_received", ""},
        {"player_id", userId},
        {"player_level", circumstances.PlayerLevel},
        {"player_elo", int(Service<IPlayerStatsService>()->GetStat(userId, "Elo"))},
        {"player_hc_balance", inventory->CommodityCount(userId, "Gems")},
        {"player_sc_balance", 0},
        {"player_board_key", nullptr},
        {"player_tile_key", inventory->GetEquippedItem(userId, "Tiles").Or("Tile.Global")},
        {"photo_uploaded", circumstances.PhotoUploaded},
        {"facebook_connected", circumstances.FacebookConnected},
        {"player_score", player ? player->Score - action->Score() : -1},
        {"opponent_score", opponent ? opponent->Score : -1},
        {"opponent_id", opponent ? opponent->UserId : -1},
        {"opponent_is_bot", opponent && opponent->PlayerType != PlayerType::Human},
        {"is_bot_action", false},
        {"is_forced_play", false},
        {"is_landscape", circumstances.IsLandscape},
        {"metagame_id", ""},
        {"board_id", gauntlet ? gauntlet->CurrentBoardId : -1},
        {"level_id", ""},
        {"level_order", -1},
        {"sub_level_id", ""},
        {"sub_level_order", -1},
        {"powertiles_used", ""},
        {"game_progress", ""},
        {"is_live_action", false},
        {"time_left", nullptr},
        {"players_id", ValuesBySeat(game, &PlayerStateBase::UserId)},
        {"players_score", ValuesBySeat(game, &PlayerStateBase::Score)},
    };
    // Only after the assignment above, which replaces the whole map and would wipe out what the
    // describer has set.
    ActionDescriber describer{game, event->Values};
    describer.Position(userId);
    describer.Action(action);
    return event;
}

// Unlike the method above, this one treats a missing header as a failure and doesn't return null
// for it.
Ref<GameInvalidWordSubmitted> GameInvalidWordSubmitted::Generate(
    const GameDetailDto& game, const ActionBase& action, const Text& invalidWord) {
    auto event = Make<GameInvalidWordSubmitted>();
    event->Timestamp = action.TurnDate;
    event->Values = {
        {"game_id", game.GameId},
        {"action_id", action.Id},
        {"game_type", EnumName(game.GameType)},
        {"game_mode", EnumName(game.GameMode)},
        {"game_locale", EnumName(GetParcelOrFail<GameHeaderDataParcel>(game.Data)->Locale)},
        {"game_configuration_id", game.Config ? game.Config->Id : 0},
        {"player_id", action.UserId},
        {"word", invalidWord},
    };
    return event;
}

}
