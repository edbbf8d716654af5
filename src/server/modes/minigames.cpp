/*
 * Creates games of two minigames for a single player, and decides whether an action reported by
 * the client may enter such a game. Rules, boosts and grid shapes come from `minigames.json`,
 * which is checked when it is read, so that `NewMinigame` can rely on it. The new game carries its
 * rules and boosts as parcels in its data. `PayForBoost` later looks there for a free use before
 * it charges the player. `AdmitMinigameAction` returns null if the action is admitted, and
 * otherwise the error.
 */
#include "server/modes/minigames.h"

#include "platform/foundation/random_choices.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/errors.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/modes/new_game.h"
#include "rules/modes/word_find.h"
#include "rules/modes/word_puzzle.h"
#include "rules/play/api/records/boost_actions.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/posted_actions.h"
#include "server/core/content.h"
#include "server/economy/store.h"
#include "server/economy/trade.h"
#include "server/games/boosts.h"
#include "server/games/extensions.h"

namespace Lexaro::Server {

// ---- New games ----

// Reads the shape of a grid: rows from the top left, with '#' for a tile and '.' for a hole.
static std::vector<PremiumTileType> ReadGridShape(const Value& rows) {
    constexpr size_t mostRows = VadiRiveGrid::TILE_COUNT / VadiRiveGrid::TILE_COLLECTION_WIDTH;
    if (rows.As<Value::List>().size() > mostRows) {
        throw FormatError(Concat("a shape has at most ", mostRows, " rows"));
    }
    // The grid is one flat list, row after row. It starts as nothing but holes, so rows that are
    // short or left out need no filling up.
    std::vector layout(VadiRiveGrid::TILE_COUNT, PremiumTileType::DISABLED);
    size_t first = 0;
    for (auto& row : rows.As<Value::List>()) {
        const std::string cells = row.As<Text>().Str();
        for (size_t i = 0; i < cells.size(); ++i) {
            // `first` is the index at which the row starts: 0 for the first row, the width of the
            // grid for the second, twice the width for the third.
            if (cells[i] == '#') layout.at(first + i) = PremiumTileType::NONE;
        }
        first += VadiRiveGrid::TILE_COLLECTION_WIDTH;
    }
    if (!std::ranges::count(layout, PremiumTileType::NONE)) throw FormatError("a shape needs tiles (#)");
    return layout;
}

// The rules that both minigames share, completed or replaced by the minigame's own ones.
template <class Parcel>
static Ref<Parcel> ReadRules(const Value& file, const Value& minigame) {
    // This works on a copy, so the shared rules stay as they are. The minigame's entries replace
    // whole values: {A: 1, B: 2} and {B: 3} give {A: 1, B: 3}. A nested object such as
    // `GeneratorSettings` is replaced as a whole too, not merged.
    auto rules = file["Rules"].As<Value::Map>();
    for (auto& [key, value] : minigame["Rules"].As<Value::Map>()) rules.Set(key, value);
    return FromJson<Parcel>(ToJson(rules), true);
}

// Reports a misspelt name as soon as the file is read, not when a player starts a game.
static void CheckMinigames(Value& file) {
    // Finds names that aren't expected, but not names that are missing. Those that are needed are
    // checked one by one below.
    auto checkMembers = [](const Value& owner, std::initializer_list<std::string_view> members) {
        for (auto& [key, value] : owner.As<Value::Map>()) {
            if (!std::ranges::count(members, key.View())) {
                throw FormatError(Concat("a minigame has no ", key));
            }
        }
    };
    checkMembers(file, {"FreeBoosts", "Rules", "WORD_FIND", "RARADID"});
    // The rules are checked after merging, since `GeneratorSettings` may be in the shared part or
    // in the minigame's own.
    const auto grid = ReadRules<VadiRiveDataParcel>(file, file["WORD_FIND"])->GeneratorSettings;
    const auto reels = ReadRules<RaradidDataParcel>(file, file["RARADID"])->GeneratorSettings;
    if (!grid || !reels) throw FormatError("both minigames need GeneratorSettings");
    for (auto* premiums : {&grid->PremiumWeightsSetup, &grid->PremiumWeightsGameBelowMinimum,
             &grid->PremiumWeightsGameBetweenMinMax, &grid->PremiumWeightsGameAfterMaximum,
             &reels->PremiumWeights}) {
        // When there are enough word premiums, one of the others is drawn.
        const bool hasOthers = std::ranges::any_of(
            *premiums, [](auto& premium) { return !IsWordPremium(premium->PremiumType); });
        // An empty list is refused too, because it has no premium that could be drawn.
        if (!hasOthers) throw FormatError("each list of PremiumWeights needs NONE or a letter premium");
    }
    for (const char* type : {"WORD_FIND", "RARADID"}) {
        checkMembers(file[type], {"Shapes", "Rules", "Boosts"});
        // The result is dropped. The boosts are parsed only so that an error shows up now, and the
        // shapes below are read for the same reason.
        FromJson<BoostsDataParcel>(ToJson(file[type]["Boosts"]), true);
    }
    auto& shapes = file["WORD_FIND"]["Shapes"].As<Value::List>();
    if (shapes.empty()) throw FormatError("WORD_FIND.Shapes: at least one is needed");
    for (auto& shape : shapes) ReadGridShape(shape);
}

static const Content<Value> minigamesFile{"minigames.json", CheckMinigames};

Ref<GameDetailDto> NewMinigame(const Text& id, int userId, GameType type, GameLocale locale) {
    const Value& file = *minigamesFile;
    // The names of the enum are also the names in the file, so renaming one means renaming the
    // other.
    const Value& minigame = file[EnumName(type)];
    auto game = NewGame(id, {userId}, type, GameMode::SIT_N_GO, locale);
    if (type == GameType::WORD_FIND) {
        auto rules = ReadRules<VadiRiveDataParcel>(file, minigame);
        // The weights depend on the language of the game, so they can't come from the file.
        // `rules` was parsed for this game alone and can be changed freely.
        rules->GeneratorSettings->LetterWeights = LettersOfTheBag(locale);
        // `CheckMinigames` has made sure that there is a shape to pick.
        rules->BoardLayout = ReadGridShape(PickRandom(minigame["Shapes"].As<Value::List>()));
        game->Data.push_back(rules);
        game->Config->Modules = {"VadiRiveGameModule", "VadiRiveBoostModule"};
    } else {
        auto rules = ReadRules<RaradidDataParcel>(file, minigame);
        rules->GeneratorSettings->LetterWeights = LettersOfTheBag(locale);
        game->Data.push_back(rules);
        game->Config->Modules = {"RaradidGameModule", "RaradidBoostModule"};
    }

    auto boosts = FromJson<BoostsDataParcel>(ToJson(minigame["Boosts"]), true);
    // The only player may use each boost that the minigame has.
    boosts->BoostsAvailablePerUser.Set(userId, boosts->BoostsAvailable);
    for (BoostType boost : boosts->BoostsAvailable) {
        // The free uses count for each boost separately. If `FreeBoosts` is 2 and there are three
        // boosts, the player has six free uses, two of each.
        boosts->FreebiesLeft[userId].Set(boost, file["FreeBoosts"].To<int>());
    }
    game->Data.push_back(boosts);
    return game;
}

// ---- Reported actions ----

// A word can use each tile only once. In the grid, each tile must be next to the previous one.
static bool IsPossibleSelection(const GameDetailDto& game, const std::vector<int>& tiles) {
    // The range is tested before `NeighboursOf` gets the index, because the indices come from the
    // client.
    const auto areApart = [](int a, int b) {
        return a < 0 || a >= VadiRiveGrid::TILE_COUNT || !std::ranges::count(NeighboursOf(a), b);
    };
    // A set drops duplicates: {4, 5, 4} becomes a set of two, which differs from the three tiles
    // given. `adjacent_find` looks for two consecutive tiles that are apart, and reaching the end
    // means that there are none. Outside the grid game the order of the tiles doesn't matter.
    return std::set(tiles.begin(), tiles.end()).size() == tiles.size() &&
        (game.GameType != GameType::WORD_FIND || std::ranges::adjacent_find(tiles, areApart) == tiles.end());
}

static Ref<Error> PayForBoost(Call& call, const GameDetailDto& game, const BoostUsageAction& use) {
    auto boosts = GetParcelOrFail<BoostsDataParcel>(game.Data);
    // Free uses go first. This only looks at their number and doesn't lower it.
    if (boosts->HasFreebieLeft(use.UserId, use.BoostType())) return nullptr;
    // Without a listing the client counts on a free use, and there is none left.
    if (use.BoostListing.Empty()) return LexaroErrors::Boosts::FreeBoostNotAvailable;
    // The check must come before the payment, so that a refused boost costs nothing.
    if (auto refusal = CheckBoostUse(game, use)) return refusal;
    // The price is looked up in the server's own listings. It can consist of several commodities,
    // and each is taken.
    for (auto& line : Listings().GetListingDebits(use.BoostStorefrontContext, use.BoostListing)) {
        Trade(call).Take(line->CommodityKey, line->Quantity);
    }
    return nullptr;
}

Ref<Error> AdmitMinigameAction(Call& call, GameDetailDto& game, const Ref<ActionBase>& action) {
    // The rules count the bonus themselves, whatever the client says.
    if (auto over = action.As<GameOverAction>()) over->BonusScore = 0;
    auto extension = action.As<ExtendGameAction>();
    if (auto refusal = extension ? SpendExtension(call, game, *extension) : nullptr) return refusal;
    // This must stay ahead of `PayForBoost`, or a player would pay for a boost that the general
    // rules refuse.
    if (auto refusal = WhyRefused(game, *action, call.userId, Posted::InMinigames)) return refusal;
    if (auto use = action.As<BoostUsageAction>()) return PayForBoost(call, game, *use);
    auto submit = action.As<WordSubmitAction>();
    // The tiles are checked last, and only for submitted words. Other actions that have come this
    // far are admitted.
    if (submit && !IsPossibleSelection(game, submit->SelectedIndices)) {
        return Errors::Turns::InvalidStateTransition;
    }
    return nullptr;
}

}
