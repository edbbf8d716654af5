/*
 * Turns the player's moves into actions, applies them to the local game and then posts them. A
 * move passes through StampAction, ApplyAction and a PlayTurn call in this order, and one that the
 * rules refuse isn't posted by its method. The queries about boosts and time read the parcels of
 * the same game, so they need no state of their own. SetupAvailableBoosts has to run before a
 * boost can be used.
 */
#include "modes/minigames/networking_service.h"

#include "base/guid.h"
#include "framework/shell/api/display_service.h"
#include "match/core/api/match_events.h"
#include "metagame/api/profile_service.h"
#include "modes/api/round_extension_service.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/data_event_service.h"
#include "match/core/game_action_event.h"
#include "rules/modes/word_puzzle.h"
#include "rules/play/api/records/boost_actions.h"
#include "rules/play/api/records/boost_parcels.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/boost_costs.h"

namespace Lexaro {

// Members are initialised in the order of their declaration, so _rules must stay declared before
// _nextActionNumber, which is read from it.
MinigameNetworkingService::MinigameNetworkingService(
    Ref<GameDetailDto> game, Ref<DictionaryManager> dictionary)
    : Arena(GetParcelOrFail<SitNGoDataParcel>(game->Data)),
      _manager(game),
      _rules(GetParcelOrFail<GameRulesDataParcel>(game->Data)),
      _boosts(GetParcelOrFail<BoostsDataParcel>(game->Data)),
      _userId(Service<ILexaroProfileService>()->Self()->UserId),
      _nextActionNumber(std::ssize(_rules->Actions)) {
    GameDtoReadyEvent::Raise(game->GameMode, game->GameType, false);
    _manager.Init(std::move(dictionary));
    auto header = GetParcelOrFail<GameHeaderDataParcel>(game->Data);
    Log::Info("GameHeader", {{"random_seed", header->RandomSeed}, {"random_state", header->RandomState}});
}

template <class A>
Ref<A> MinigameNetworkingService::StampAction(Ref<A> action) {
    action->UserId = _userId;
    action->TurnDate = Clock::Instance()->ServerTime();
    // The number is used up even if the rules refuse the action later.
    action->OrdId = _nextActionNumber++;
    return action;
}

bool MinigameNetworkingService::ApplyAction(const Ref<ActionBase>& action) {
    if (Game()->IsGameOver() || !_manager.ProcessAction(action)) return false;
    // Callers find this list empty after a success. SubmitWord therefore takes its result from the
    // action itself.
    _rules->Events.clear();
    auto self = Service<ILexaroProfileService>()->Self();
    const GameActionDataEvent::Circumstances circumstances{self->Level, self->HasUploadedPhoto(),
        self->IsFacebookConnected(), Service<IDisplayService>()->IsLandscape()};
    // Generated after the action has been processed, so the event describes the game with the
    // action applied. A refused action publishes nothing.
    if (auto event = GameActionDataEvent::Generate(*Game(), action, circumstances)) {
        Service<IDataEventService>()->Publish(*event);
    }
    return true;
}

// ---- Words ----

Ref<WordSubmissionResult> MinigameNetworkingService::SubmitWord(
    std::vector<int> selectedIndices, GameModuleProcessFlags flags) {
    // Returns before StampAction, so a selection that is too short takes no action number.
    if (selectedIndices.size() < MIN_VALID_WORD_LENGTH || Game()->IsGameOver()) return nullptr;
    auto submit = StampAction(Make<WordSubmitAction>());
    submit->SelectedIndices = std::move(selectedIndices);
    // This dry run fills in PlayedWord without passing through ApplyAction, so a preview is
    // neither published nor posted. The same action is processed a second time below when the word
    // is really played.
    _manager.ProcessAction(submit, GameModuleProcessFlags::Simulate);
    if (!submit->PlayedWord || HasFlag(flags, GameModuleProcessFlags::Simulate)) return submit->PlayedWord;
    if (!ApplyAction(submit)) return nullptr;
    PostActions();
    return submit->PlayedWord;
}

// Called after each action, and not only at the end of the round. The server closes a round soon after its
// time is up, and accepts no actions afterwards. So players who lose the connection keep what they have
// scored until then.
void MinigameNetworkingService::PostActions() {
    _games->PlayTurn(Game(), _manager.GetProcessRequest());
}

void MinigameNetworkingService::ReportInvalidWord(const Text& word) {
    // This action never reaches the rules. It serves as input for the event, so it is filled in by
    // hand and takes no number from _nextActionNumber.
    WordSubmitAction attempt;
    attempt.Id = Guid::New().ToString();
    attempt.UserId = _userId;
    attempt.TurnDate = Clock::Instance()->ServerTime();
    if (auto event = GameInvalidWordSubmitted::Generate(*Game(), attempt, word)) {
        Service<IDataEventService>()->Publish(*event);
    }
}

void MinigameNetworkingService::ResetBoard() {
    if (ApplyAction(StampAction(Make<BoardResetAction>()))) PostActions();
}

// ---- Boosts ----

void MinigameNetworkingService::SetupAvailableBoosts(const ILexaroPurchaseService::Products& products) {
    for (auto& listing : products) {
        for (BoostType type : _boosts->BoostsAvailablePerUser.Get(_userId)) {
            // Only the first credit of a listing decides which boost it sells. A listing that
            // matches none of the player's boosts is skipped.
            if (listing->FirstCreditCommodityKey() == BoostCommodityMapping::GetListedKey(type)) {
                AvailableBoosts.Set(type, listing);
            }
        }
    }
}

DateTime MinigameNetworkingService::LastBoostUsageTime(BoostType type) const {
    DateTime lastUsage = DateTime::Min();
    for (auto& action : _rules->Actions) {
        if (auto use = action.As<BoostUsageAction>(); use && use->BoostType() == type) {
            // Taking the maximum makes the result independent of the order of the actions.
            lastUsage = std::max(lastUsage, use->TurnDate);
        }
    }
    return lastUsage;
}

bool MinigameNetworkingService::IsBoostUsageFree(BoostType type) const {
    return _boosts->HasFreebieLeft(_userId, type);
}

bool MinigameNetworkingService::CanAffordBoost(BoostType type) const {
    auto listing = AvailableBoosts.Get(type);
    // A free boost needs a listing, too, because UseBoost reads the name and the debits from it.
    return listing && (IsBoostUsageFree(type) || Service<ILexaroPurchaseService>()->CanAfford(*listing));
}

// The client subtracts the price at once. The server does so when it gets the action.
bool MinigameNetworkingService::UseBoost(BoostType type) {
    if (!CanAffordBoost(type)) return false;
    auto listing = AvailableBoosts.At(type);
    auto use = StampAction(BoostActionFactory::FromBoostType(type));
    use->BoostListing = listing->Name;
    use->BoostStorefrontContext = listing->StorefrontContext;
    // Must be asked before ApplyAction, which may use up the freebie. With one freebie left,
    // asking afterwards could find none and charge the player for a free boost.
    const bool isFree = IsBoostUsageFree(type);
    if (!ApplyAction(use)) return false;
    // Raised only after the rules have accepted the boost, so a refused one costs nothing.
    if (!isFree) DomainEvents::Raise(LocalInventoryEvent{.Debits = listing->Debits});
    PostActions();
    return true;
}

// ---- Time ----

double MinigameNetworkingService::RoundLength() const {
    // Read from the game at each call and not stored, so a changed limit takes effect at once.
    return GetParcelOrFail<TimeLimitDataParcel>(Game()->Data)->TimeLimit;
}

// The round's time has been running since the server created the game. But the server accepts actions for a
// while after the end. The part of this buffer that the last word doesn't need makes up for the time that
// loading has taken.
double MinigameNetworkingService::TimeLeft() const {
    if (Game()->IsGameOver()) return 0;
    auto limit = GetParcelOrFail<TimeLimitDataParcel>(Game()->Data);
    constexpr float reserveSeconds = 1;
    const double finalSubmitTime = 1000.0 * (FINAL_SUBMIT_MERCY_TIME + reserveSeconds);
    // With a buffer of 15000 ms, 6000 ms are kept for the last word and the allowance is 9000 ms.
    // A buffer of 4000 ms gives 0, not a negative allowance that would shorten the round.
    const double allowance = std::max(0.0, limit->TimeLimitConfirmationBuffer - finalSubmitTime);
    const double remainingTime = (limit->Expiration - Clock::Instance()->ServerTime()).TotalMilliseconds();
    // With an allowance of 9000 ms and a round of 60000 ms, 50000 ms before the expiration give
    // 59000, and 58000 give 60000 instead of 67000. 2000 ms after the expiration, 7000 are left.
    // std::clamp requires that RoundLength() isn't negative.
    return std::clamp(remainingTime + allowance, 0.0, RoundLength());
}

bool MinigameNetworkingService::ExtendRound(const BoughtExtension& bought) {
    auto& credits = bought.Item->Credits;
    auto extension = StampAction(Make<ExtendGameAction>());
    auto credit =
        std::ranges::find(credits, Text("RoundExtensions"), &PurchaseCommodityModel::CommodityCategoryKey);
    // A product without such a credit still extends the round: the key keeps its default, while
    // the turns and the time come from the metadata.
    if (credit != credits.end()) extension->CommodityKey = credit->CommodityKey;
    extension->PurchasedListing = bought.Item->Name;
    extension->PurchasedStorefrontContext = bought.Item->StorefrontContext;
    extension->TurnsAdded = bought.Metadata->Turns;
    extension->TimeAdded = bought.Metadata->Time;
    if (!ApplyAction(extension)) return false;
    PostActions();
    return true;
}

void MinigameNetworkingService::CloseGame(GameOverReason reason, IGameDataService::GameAnswer onPosted) {
    auto over = StampAction(Make<GameOverAction>());
    over->ResultingStatus = GameStatus::Won;
    over->Reason = reason;
    // The return matters: onPosted is moved into exactly one of the two requests, and the result
    // is fetched only if the action was refused.
    if (ApplyAction(over)) return _games->PlayTurn(Game(), _manager.GetProcessRequest(), std::move(onPosted));
    // The time limit has already ended the game. Send what is still pending, and get the server's result.
    _games->TryPostPendingGameActions(Game()->GameId);
    _games->GetGameFromServer(Game()->GameId, std::move(onPosted));
}

}
