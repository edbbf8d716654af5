// One round of a minigame as its rules see it. The client plays it all by itself, with the draws that the server will make too.
#pragma once
#include "metagame/api/purchase_service.h"
#include "platform/games/api/game_data_service.h"
#include "rules/modes/api/records/puzzle_tiles.h"
#include "rules/play/game_progress_manager.h"

namespace Lexaro {

struct BoostsDataParcel;
struct BoughtExtension;
struct SitNGoDataParcel;

class MinigameNetworkingService {
public:
    static constexpr size_t MIN_VALID_WORD_LENGTH = 2;

    MinigameNetworkingService(Ref<GameDetailDto> game, Ref<DictionaryManager> dictionary);

    const Ref<GameDetailDto>& Game() const { return _manager.CurrentGame; }
    template <class M>
    M& Module() const {
        return _manager.Module<M>();
    }
    const Ref<SitNGoDataParcel> Arena;

    // ---- Words ----

    // null for what is no word
    Ref<WordSubmissionResult> SubmitWord(std::vector<int> selectedIndices, GameModuleProcessFlags flags);
    void TellInvalidWord(const Text& word) const;
    void ResetBoard();  // free, when no word is left

    // ---- Boosts ----

    OrderedMap<BoostType, Ref<PurchaseItemModel>> AvailableBoosts;
    // those of them that this game has
    void SetupAvailableBoosts(const ILexaroPurchaseService::Products& products);
    // by the server's clock; Min without one
    DateTime LastBoostUsageTime(BoostType type) const;
    bool IsBoostUsageFree(BoostType type) const;
    bool CanAffordBoost(BoostType type) const;
    bool UseBoost(BoostType type);

    // ---- Time ----

    static constexpr float FINAL_SUBMIT_MERCY_TIME = 5;  // for the word under the finger when the time is up
    double RoundLength() const;  // milliseconds
    double TimeLeft() const;  // that the player may be given now
    bool ExtendRound(const BoughtExtension& bought);
    void CloseGame(GameOverReason reason, IGameDataService::GameAnswer posted);

private:
    template <class A>
    Ref<A> Stamp(Ref<A> action);
    bool Apply(const Ref<ActionBase>& action);
    void Post();

    Service<IGameDataService> _games;
    HxGameProgressManager _manager;
    const Ref<GameRulesDataParcel> _rules;
    const Ref<BoostsDataParcel> _boosts;
    const int _userId;
    int64_t _actionOrdCounter;  // previews take their numbers too: the server sees gaps
};

}
