// For tests of the rules: the services that they need, a clock that stands still, and a game to play.
#pragma once
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/board/api/common_exception.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/board/api/records/board.h"
#include "rules/modes/new_game.h"
#include "rules/modes/set_up_rules.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/api/player_services.h"
#include "rules/play/game_progress_manager.h"

namespace Lexaro {

struct StoppedClock : IClock {
    DateTime Now{2024, 1, 31, 12, 0, 0, 0, DateTimeKind::Utc};
    DateTime ServerTime() override { return Now; }
    DateTime DeviceTime() override { return Now; }
    void Update() override {}
    void Sync() override {}
};

// Answers the rules' questions about players as if they owned nothing and had never played.
struct Newcomers : IPlayerStatsService,
                   ICommonInventoryService,
                   ICommonMetagameObjectService,
                   ICommonStorefrontService,
                   ICommonCommodityService,
                   ICommonLeagueService {
    int64_t GetStat(int /*userId*/, const Text& /*key*/) override { return 0; }
    int CommodityCount(int /*userId*/, const Text& /*key*/) override { return 0; }
    bool DebitCommodity(int /*userId*/, const Text& /*key*/, int /*count*/, const LedgerEntry&) override {
        return true;
    }
    bool CreditCommodity(int /*userId*/, const Text& /*key*/, int /*count*/, const LedgerEntry&) override {
        return true;
    }
    Text GetEquippedItem(int /*userId*/, std::string_view /*category*/) override { return nullptr; }
    Ref<MetagameObjectDto> GetObjectByKey(const Text&) override { return nullptr; }
    std::vector<Ref<MetagameObjectDto>> GetObjectsByType(int /*userId*/, MetagameObjectType) override {
        return {};
    }
    LineItems GetListingDebits(const Text& /*context*/, const Text& /*listing*/) override { return {}; }
    LineItems GetListingCredits(const Text& /*context*/, const Text& /*listing*/) override { return {}; }
    bool CommodityKeyIsOfCategory(const Text& /*key*/, std::string_view /*category*/) override {
        return false;
    }
    Ref<LeagueProgressionDto> GetCurrentTier(int /*userId*/) override { return nullptr; }
    OrderedMap<int, Ref<LexaroLeagueTierDto>> GetAllTiers() override { return {}; }
};

inline void RegisterNewcomers() {
    auto newcomers = Make<Newcomers>();
    CommonServiceFactory::Register<IPlayerStatsService>(newcomers);
    CommonServiceFactory::Register<ICommonInventoryService>(newcomers);
    CommonServiceFactory::Register<ICommonMetagameObjectService>(newcomers);
    CommonServiceFactory::Register<ICommonStorefrontService>(newcomers);
    CommonServiceFactory::Register<ICommonCommodityService>(newcomers);
    CommonServiceFactory::Register<ICommonLeagueService>(newcomers);
}

inline Ref<StoppedClock> RegisterRules() {
    auto clock = Make<StoppedClock>();
    CommonServiceFactory::Register<IClock>(clock);
    RegisterNewcomers();
    SetUpRules("content/rules");
    return clock;
}

inline Ref<BoardLayout> ClassicBoard(GameLocale locale = GameLocale::English_US) {
    return ReadBoard("content/rules/boards/classic.txt", locale);
}

// The code by which tests recognise that an action was refused with this error.
inline std::string RefusalCode(const ErrorRow& error) {
    return Concat(error.ErrorCode);
}

// An English game between the players 11 and 22, unless Start gets other players.
struct TestGame {
    // The additional modules and their parcels come after those of the classic game.
    void Start(
        std::vector<int> players = {11, 22}, std::vector<Text> modules = {}, DataParcels parcels = {}) {
        game = NewClassicGame("g1", players, ClassicBoard(), GameLocale::English_US, 42);
        game->Config->Modules.insert(game->Config->Modules.end(), modules.begin(), modules.end());
        game->Data.insert(game->Data.end(), parcels.begin(), parcels.end());
        manager = std::make_unique<HxGameProgressManager>(game);
        manager->Init(DictionaryManager::ForLocale(GameLocale::English_US));
        manager->ProcessAction(MakeStartAction(*game));
    }
    ClassicLexaroDataParcel& Data() { return *GetParcel<ClassicLexaroDataParcel>(game->Data); }
    LexaroPlayerStateDataParcel& Player(int seat) {
        return *Data().Players[seat].As<LexaroPlayerStateDataParcel>();
    }

    // ---- Actions of the player whose turn it is. Capitals stand for blanks. ----

    Ref<PlayTilesAction> Word(std::string_view letters, int column, int row, bool isVertical = false) {
        auto play = Make<PlayTilesAction>();
        for (int i = 0; i < int(letters.size()); ++i) {
            auto tile = play->Tiles.emplace_back(Tile(letters[i]));
            tile->BoardIndex = uint16_t(isVertical ? (row + i) * 15 + column : row * 15 + column + i);
        }
        return By(game->CurrentPlayerId, play);
    }
    Ref<SwapTilesAction> Swap(std::string_view letters) {
        auto swap = Make<SwapTilesAction>();
        for (char letter : letters) swap->Tiles.push_back(Tile(letter));
        return By(game->CurrentPlayerId, swap);
    }
    static Ref<TransferTile> Tile(char letter) {
        constexpr int Blank = ::Lexaro::Tile::BLANK_TILE_FLAG;
        auto tile = Make<TransferTile>();
        if (letter == ' ') {
            tile->Flags = Blank;
        } else if (letter < 'a') {
            tile->Flags = Blank | (letter - 'A' + 1);
        } else {
            tile->Flags = letter - 'a' + 1;
        }
        return tile;
    }
    template <class A>
    static Ref<A> By(int userId, Ref<A> action) {
        action->UserId = userId;
        return action;
    }

    // Applies an action. Returns "" if the rules accept it, and "false" if they ignore it. If they refuse it
    // with an error, returns its RefusalCode or, if the exception has no error, its message. Complains if the
    // refused action has changed the game.
    std::string TryAction(const Ref<ActionBase>& action) {
        auto before = DeepCopy(game);
        try {
            return manager->ProcessAction(action) ? "" : "false";
        } catch (const CommonException& e) {
            if (!Equal(game, before)) return "it changed the game all the same";
            return e.Error ? Concat(e.Error->ErrorCode) : e.what();
        }
    }

    Ref<StoppedClock> clock = RegisterRules();
    Ref<GameDetailDto> game;
    std::unique_ptr<HxGameProgressManager> manager;
};

}
