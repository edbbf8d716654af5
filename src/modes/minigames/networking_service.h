// Plays one round of a minigame by the rules. The client doesn't wait for the server, which later plays the
// same actions with the same random draws.
#pragma once
#include "metagame/api/purchase_service.h"
#include "platform/foundation/common_service_factory.h"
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

    // Returns null if the tiles don't form a valid word. With the flag Simulate, the word is only checked.
    Ref<WordSubmissionResult> SubmitWord(std::vector<int> selectedIndices, GameModuleProcessFlags flags);
    void ReportInvalidWord(const Text& word);
    void ResetBoard();  // replaces the tiles for free, when they form no word

    // ---- Boosts ----

    OrderedMap<BoostType, Ref<PurchaseItemModel>> AvailableBoosts;
    // Keeps those products that are boosts of this game.
    void SetupAvailableBoosts(const ILexaroPurchaseService::Products& products);
    // In server time. DateTime::Min() if the player hasn't used the boost in this round.
    DateTime LastBoostUsageTime(BoostType type) const;
    bool IsBoostUsageFree(BoostType type) const;
    bool CanAffordBoost(BoostType type) const;
    bool UseBoost(BoostType type);

    // ---- Time ----

    // Seconds that the player has, when the round's time is up, to finish a word that is already begun.
    static constexpr float FINAL_SUBMIT_MERCY_TIME = 5;
    double RoundLength() const;  // milliseconds
    double TimeLeft() const;  // milliseconds that the player still has
    bool ExtendRound(const BoughtExtension& bought);
    void CloseGame(GameOverReason reason, IGameDataService::GameAnswer onPosted);

private:
    // Fills in the player, the time and the number of the action.
    template <class A>
    Ref<A> StampAction(Ref<A> action);
    // Returns false if the rules refuse the action.
    bool ApplyAction(const Ref<ActionBase>& action);
    void PostActions();

    Service<IGameDataService> _games;
    HxGameProgressManager _manager;
    const Ref<GameRulesDataParcel> _rules;
    const Ref<BoostsDataParcel> _boosts;
    const int _userId;
    // The number of the next action. The server sees gaps, because previews of words have numbers, too.
    int64_t _nextActionNumber;
};

}
