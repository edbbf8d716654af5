/*
 * Turns the actions of a game into reward lines and keeps track of the board designs that players
 * look at. The reward modules work out lines for an action and hand them to one shared function,
 * which files them with the acting player under the action's id. All modules work on parcels that
 * Init fetches, so Init must run before the first action. ProcessAction returns null in every
 * module: the results lie only in the parcels.
 */
#include "rules/modes/turn_rewards.h"

#include "base/numbers.h"
#include "metagame/api/records/metagame_objects.h"
#include "metagame/api/records/progression.h"
#include "modes/api/records/leagues.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/board/api/constants/user_ids.h"
#include "rules/play/api/player_services.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/rack_tiles.h"

namespace Lexaro {

static Ref<LineItemAdjustmentDto> MakeReward(const Text& key, int quantity) {
    auto line = Make<LineItemAdjustmentDto>();
    line->CommodityKey = key;
    line->Quantity = quantity;
    return line;
}

// ---- Stars ----

void TurnXpRewardsModule::Init(const DataParcels& parcels, const GameModuleParameters& parameters) {
    BaseGameModule::Init(parcels, parameters);
    Game = GetParcelOrFail<ClassicLexaroDataParcel>(parcels);
}

// Returns the share that the player's league adds to stars, such as 0.1, or nothing if the league has none.
static std::optional<float> LeagueBonusFactor(int userId) {
    // The player may have no tier, the tier may be absent from the list, or its metadata may lack
    // the bonus. Each case ends in nullopt, and StarsFor then adds no league line.
    Service<ICommonLeagueService> leagues;
    auto current = leagues->GetCurrentTier(userId);
    auto tier = current ? leagues->GetAllTiers().Get(current->Tier) : nullptr;
    const Text* bonus = tier ? tier->Metadata.Find("BonusXpPercent") : nullptr;
    if (!bonus) return std::nullopt;
    // The number is used as a factor, not as a percentage: "0.1" adds a tenth of the stars. Text
    // that can't be parsed counts as 0, which still yields a league line, with quantity 0.
    return ParseNumber<float>(*bonus).value_or(0);
}

TurnXpRewardsModule::Rewards TurnXpRewardsModule::StarsFor(const Ref<ActionBase>& action) const {
    if (!action.Is<CompleteTurnActionBase>() || action->Score() <= 0) return {};
    int stars = SaturatedInt(Game->PointsToXpMultiplier * action->Score());
    Rewards rewards;
    if (auto factor = LeagueBonusFactor(action->UserId)) {
        // Rounds up, so a fraction of a star counts as a whole one. With a multiplier of 5, a turn
        // of 5 points gives 25 stars; a factor of 0.1 makes 2.5, hence a bonus of 3 and a total of
        // 28.
        const int bonus = CeilToInt(*factor * float(stars));
        rewards.push_back(MakeReward("Bonuses.League.Stars", bonus));
        stars += bonus;
    }
    // This total already contains the bonus. Adding the league line to it would count the bonus
    // twice.
    rewards.push_back(MakeReward("Stars", stars));
    return rewards;
}

void TurnXpRewardsModule::StoreRewards(const ActionBase& action, const Rewards& rewards) {
    auto player = PlayerOf(*Game, action.UserId);
    // Must come before the lookup by id below, which would otherwise leave an empty entry for
    // actions without rewards.
    if (!player || rewards.empty()) return;
    auto& turnRewards = player->TurnRewardsModel->TurnRewards[action.Id];
    // Appends, because one action can be rewarded in several calls: friend rewards and stars of
    // the same turn share this list.
    turnRewards.insert(turnRewards.end(), rewards.begin(), rewards.end());
}

Ref<ActionBase> TurnXpRewardsModule::ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags) {
    StoreRewards(*action, StarsFor(action));
    return nullptr;
}

// ---- With a friend ----

void TurnRewardsModule::Init(const DataParcels& parcels, const GameModuleParameters& parameters) {
    TurnXpRewardsModule::Init(parcels, parameters);
    // Unlike the game parcel, this one is optional; ProcessAction checks it for null.
    _friendRewards = GetParcel<PlayAFriendRewardsDataParcel>(parcels);
}

Ref<ActionBase> TurnRewardsModule::ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags) {
    if (_friendRewards) StoreFriendRewards(action);
    StoreRewards(*action, StarsFor(action));
    return nullptr;
}

void TurnRewardsModule::StoreFriendRewards(const Ref<ActionBase>& action) {
    if (action.Is<StartGameAction>()) StoreRewards(*action, _friendRewards->GameCreationRewards);
    auto isPlayersWord = [&](const Ref<ActionBase>& other) {
        return other->UserId == action->UserId &&
            (other.Is<PlayTilesAction>() || other.Is<WordSubmitAction>());
    };
    // A start action ends here too, as it is no word.
    if (!isPlayersWord(action) || action->Score() <= 0) return;
    if (action->UserId != Game->Players.at(0)->UserId) return;
    // The current word isn't among the stored actions yet, hence the + 1 below: two stored words
    // make this the third, which earns the reward. Earlier words count whatever they scored.
    const auto earlierWords = std::ranges::count_if(Game->Actions, isPlayersWord);
    if (earlierWords + 1 == PLAY_A_FRIEND_REWARD_TURN) StoreRewards(*action, _friendRewards->TurnRewards);
}

// ---- Boards ----

Ref<ActionBase> TurnBoardXpRewardsModule::ProcessAction(
    const Ref<ActionBase>& action, GameModuleProcessFlags) {
    if (!action.Is<CompleteTurnActionBase>() || action->Score() <= 0) return nullptr;
    Text key = Service<ICommonInventoryService>()->GetEquippedItem(action->UserId, "Boards");
    Service<ICommonMetagameObjectService> objects;
    auto board = key.Empty() ? nullptr : objects->GetObjectByKey(key);
    if (!board) return nullptr;
    auto experiences = objects->GetObjectsByType(action->UserId, MetagameObjectType::BoardXp);
    // The experience object of a design refers to the design through its RootId. A player who has
    // no such object for the equipped board gets nothing.
    auto boardXp = std::ranges::find(experiences, board->Id, [](auto& object) { return object->RootId; });
    if (boardXp != experiences.end()) StoreRewards(*action, {MakeReward((*boardXp)->Key, action->Score())});
    return nullptr;
}

Ref<ActionBase> MetagameGameModule::ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags) {
    if (!_boards) return nullptr;
    auto findState = [&](int userId) {
        return std::ranges::find(_boards->Players, userId, [](auto& player) { return player->UserId; });
    };
    if (auto start = action.As<StartGameAction>()) {
        Service<ICommonInventoryService> inventory;
        for (size_t seat = 0; seat < start->Players.size(); ++seat) {
            const int userId = start->Players[seat];
            // Skips users who already have a state, so a repeated start action adds no duplicates.
            if (!Constants::UserConstants::IsRealUser(userId) ||
                findState(userId) != _boards->Players.end()) {
                continue;
            }
            auto state = _boards->Players.emplace_back(Make<LexaroPlayerMetagameState>());
            state->UserId = userId;
            state->EquippedBoard = inventory->GetEquippedItem(userId, "Boards").Or("Board.Classic");
            // The first seat starts with its own design in view. Other seats do so only in a
            // random game.
            state->ViewingSelf = seat == 0 || _boards->IsRandomGame;
        }
    } else if (auto change = action.As<SwitchMetaViewAction>()) {
        // The view is stored as a comparison with the player's own design. If both players have
        // equipped the same one, choosing it counts as viewing oneself.
        auto state = findState(change->UserId);
        if (state != _boards->Players.end()) {
            (*state)->ViewingSelf = (*state)->EquippedBoard == change->MetaView;
        }
    }
    return nullptr;
}

}
