#include "server/modes/minigames.h"

#include "platform/foundation/random_choices.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/errors.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/modes/new_game.h"
#include "rules/modes/word_find.h"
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

static constexpr size_t GridWidth = VadiRiveGrid::TILE_COLLECTION_WIDTH;
static constexpr size_t GridHeight = VadiRiveGrid::TILE_COUNT / GridWidth;

// Reads the shape of a grid: rows from the top left, with '#' for a tile and '.' for a hole.
static std::vector<PremiumTileType> ReadGridShape(const Value& rows) {
    if (rows.As<Value::List>().size() > GridHeight) {
        throw FormatError(Concat("a shape can have only ", GridHeight, " rows"));
    }
    std::vector layout(VadiRiveGrid::TILE_COUNT, PremiumTileType::DISABLED);
    size_t first = 0;
    for (auto& row : rows.As<Value::List>()) {
        const std::string cells = row.As<Text>().Str();
        for (size_t i = 0; i < cells.size(); ++i) {
            if (cells[i] == '#') layout.at(first + i) = PremiumTileType::NONE;
        }
        first += VadiRiveGrid::TILE_COLLECTION_WIDTH;
    }
    return layout;
}

// The rules that both minigames share, completed or replaced by the minigame's own ones.
template <class Parcel>
static Ref<Parcel> ReadRules(const Value& file, const Value& minigame) {
    auto rules = file["Rules"].As<Value::Map>();
    for (auto& [key, value] : minigame["Rules"].As<Value::Map>()) rules.Set(key, value);
    return FromJson<Parcel>(ToJson(rules), true);
}

// Reports a misspelt name as soon as the file is read, not when a player starts a game.
static void CheckMinigames(Value& file) {
    auto checkMembers = [](const Value& owner, std::initializer_list<std::string_view> members) {
        for (auto& [key, value] : owner.As<Value::Map>()) {
            if (!std::ranges::count(members, key.View())) {
                throw FormatError(Concat("a minigame has no ", key));
            }
        }
    };
    checkMembers(file, {"FreeBoosts", "Rules", "WORD_FIND", "RARADID"});
    ReadRules<VadiRiveDataParcel>(file, file["WORD_FIND"]);
    ReadRules<RaradidDataParcel>(file, file["RARADID"]);
    for (const char* type : {"WORD_FIND", "RARADID"}) {
        checkMembers(file[type], {"Shapes", "Rules", "Boosts"});
        FromJson<BoostsDataParcel>(ToJson(file[type]["Boosts"]), true);
    }
    for (auto& shape : file["WORD_FIND"]["Shapes"].As<Value::List>()) ReadGridShape(shape);
}

// ---- The check of the build ----

static void FindShapeFaults(const Value::List& shapes, ContentFaults& faults) {
    if (shapes.empty()) faults.Add("WORD_FIND.Shapes", "there must be at least one shape");
    for (int index = 0; auto& shape : shapes) {
        const std::string place = Concat("WORD_FIND.Shapes[", index, ']');
        ++index;
        std::string cells;
        for (auto& row : shape.As<Value::List>()) {
            const std::string cellsOfRow = row.As<Text>().Str();
            if (cellsOfRow.size() > GridWidth) {
                faults.Add(place, Concat("the row ", cellsOfRow, " has more than ", GridWidth, " cells"));
            }
            const size_t width = shape.As<Value::List>().front().As<Text>().Size();
            if (cellsOfRow.size() != width) {
                faults.Add(place,
                    Concat("the row ", cellsOfRow, " isn't as long as the first one. Write holes as ."));
            }
            cells += cellsOfRow;
        }
        if (cells.find_first_not_of("#.") != cells.npos) {
            faults.Add(place, "a shape can only have tiles (#) and holes (.)");
        }
        if (std::ranges::count(cells, '#') < 2) faults.Add(place, "a shape needs tiles (#)");
    }
}

// Checks a list from which premiums are drawn. When there are enough word premiums, the others must suffice.
static void FindWeightFaults(
    const std::vector<Ref<PremiumTypeWeightData>>& weights, const std::string& place, ContentFaults& faults) {
    if (std::ranges::all_of(weights, [](auto& weight) { return IsWordPremium(weight->PremiumType); })) {
        faults.Add(place, "add DOUBLE_LETTER or NONE, for when there are enough DOUBLE_WORD and TRIPLE_WORD");
    }
    if (std::ranges::any_of(weights, [](auto& weight) { return weight->Weight < 0; })) {
        faults.Add(place, "a Weight can't be less than 0");
    }
}

// The names of a minigame's boosts begin with `prefix`.
static void FindBoostFaults(
    const Value& minigame, const char* prefix, const std::string& place, ContentFaults& faults) {
    const auto boosts = FromJson<BoostsDataParcel>(ToJson(minigame["Boosts"]), true);
    for (BoostType boost : boosts->BoostsAvailable) {
        if (std::string_view(EnumName(boost)).starts_with(prefix)) continue;
        faults.Add(place + ".Boosts.BoostsAvailable",
            Concat(
                "this minigame has no boost called ", EnumName(boost), ". Its boosts begin with ", prefix));
    }
}

static void FindMinigameFaults(const Value& file, ContentFaults& faults) {
    const Value& wordFind = file["WORD_FIND"];
    FindShapeFaults(wordFind["Shapes"].As<Value::List>(), faults);
    FindBoostFaults(wordFind, "VadiRive", "WORD_FIND", faults);
    const auto grid = ReadRules<VadiRiveDataParcel>(file, wordFind)->GeneratorSettings;
    const std::string gridPlace = "WORD_FIND.Rules.GeneratorSettings";
    if (grid) {
        FindWeightFaults(grid->PremiumWeightsSetup, gridPlace + ".PremiumWeightsSetup", faults);
        FindWeightFaults(
            grid->PremiumWeightsGameBelowMinimum, gridPlace + ".PremiumWeightsGameBelowMinimum", faults);
        FindWeightFaults(
            grid->PremiumWeightsGameBetweenMinMax, gridPlace + ".PremiumWeightsGameBetweenMinMax", faults);
        FindWeightFaults(
            grid->PremiumWeightsGameAfterMaximum, gridPlace + ".PremiumWeightsGameAfterMaximum", faults);
    } else {
        faults.Add(gridPlace, "is missing");
    }
    const auto gridBoosts = FromJson<BoostsDataParcel>(ToJson(wordFind["Boosts"]), true);
    FindWeightFaults(gridBoosts->UpgradePremiumWeights, "WORD_FIND.Boosts.UpgradePremiumWeights", faults);

    const Value& tumbler = file["RARADID"];
    FindBoostFaults(tumbler, "Raradid", "RARADID", faults);
    const auto rules = ReadRules<RaradidDataParcel>(file, tumbler);
    if (!rules->GeneratorSettings || !rules->BoardSettings) {
        return faults.Add("RARADID.Rules", "GeneratorSettings and BoardSettings are needed");
    }
    auto& reels = *rules->GeneratorSettings;
    FindWeightFaults(reels.PremiumWeights, "RARADID.Rules.GeneratorSettings.PremiumWeights", faults);
    static constexpr int VisibleTiles = 3;  // on each reel
    if (rules->BoardSettings->ReelLength < VisibleTiles) {
        faults.Add("RARADID.Rules.BoardSettings.ReelLength",
            Concat("a reel needs at least ", VisibleTiles, " tiles, because so many can be seen"));
    }
    if (rules->BoardSettings->ReelCount < 2) {
        faults.Add("RARADID.Rules.BoardSettings.ReelCount", "a word needs at least two reels");
    }
}

static const Content<Value> minigamesFile{"minigames.json", CheckMinigames, FindMinigameFaults};

Ref<GameDetailDto> NewMinigame(const Text& id, int userId, GameType type, GameLocale locale) {
    const Value& file = *minigamesFile;
    const Value& minigame = file[EnumName(type)];
    auto game = NewGame(id, {userId}, type, GameMode::SIT_N_GO, locale);
    if (type == GameType::WORD_FIND) {
        auto rules = ReadRules<VadiRiveDataParcel>(file, minigame);
        rules->GeneratorSettings->LetterWeights = LettersOfTheBag(locale);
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
    boosts->BoostsAvailablePerUser.Set(userId, boosts->BoostsAvailable);
    for (BoostType boost : boosts->BoostsAvailable) {
        boosts->FreebiesLeft[userId].Set(boost, file["FreeBoosts"].To<int>());
    }
    game->Data.push_back(boosts);
    return game;
}

// ---- Reported actions ----

// A word can use each tile only once. In the grid, each tile must be next to the previous one.
static bool IsPossibleSelection(const GameDetailDto& game, const std::vector<int>& tiles) {
    const auto areApart = [](int a, int b) {
        return a < 0 || a >= VadiRiveGrid::TILE_COUNT || !std::ranges::count(NeighboursOf(a), b);
    };
    return std::set(tiles.begin(), tiles.end()).size() == tiles.size() &&
        (game.GameType != GameType::WORD_FIND || std::ranges::adjacent_find(tiles, areApart) == tiles.end());
}

static Ref<Error> PayForBoost(Call& call, const GameDetailDto& game, const BoostUsageAction& use) {
    auto boosts = GetParcelOrFail<BoostsDataParcel>(game.Data);
    if (boosts->HasFreebieLeft(use.UserId, use.BoostType())) return nullptr;
    if (use.BoostListing.Empty()) return LexaroErrors::Boosts::FreeBoostNotAvailable;
    if (auto refusal = CheckBoostUse(game, use)) return refusal;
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
    if (auto refusal = WhyRefused(game, *action, call.userId, Posted::InMinigames)) return refusal;
    if (auto use = action.As<BoostUsageAction>()) return PayForBoost(call, game, *use);
    auto submit = action.As<WordSubmitAction>();
    if (submit && !IsPossibleSelection(game, submit->SelectedIndices)) {
        return Errors::Turns::InvalidStateTransition;
    }
    return nullptr;
}

}
