/*
 * Decides whether the tray opens by itself, and reports its opening and closing to the tutorial
 * triggers. It keeps no state: each call reads the open game, the opponent and the onboarding from
 * their services. The footer asks IsWorthOpening after the player's own turn, calls NotifyOpened
 * before it marks the tray as visible, and NotifyClosed before it marks it as hidden.
 */
#include "match/hud/end_of_turn_tray.h"

#include "education/api/education_service.h"
#include "education/api/onboarding_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "match/api/triggers.h"
#include "match/core/api/game_service.h"
#include "match/core/api/turn_service.h"
#include "match/core/game_data.h"
#include "match/core/player_data.h"
#include "metagame/api/bot_service.h"
#include "metagame/api/player_model.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/games/api/game_data_service.h"
#include "rules/play/api/records/game_requests.h"

namespace Lexaro::EndOfTurnTray {

using enum FtueSequences;

namespace {

constexpr int END_OF_TURN_TRAY_FTUE_ID = 102;
constexpr size_t MINIMUM_TURNS_REQUIRED_TO_SHOW_FAVORITE_POPUP = 6;

Ref<LexaroPlayerModel> Opponent() {
    auto opponent = Service<ILexaroGameService>()->Opponent();
    return opponent ? opponent->LexaroPlayerModel : nullptr;
}

// The tutorial that belongs to this game, if it is one of a new player's first games.
FtueSequences SequenceOfGame() {
    auto openGame = Service<ILexaroGameService>()->Game();
    if (!openGame) return NONE;
    auto& game = *openGame->GameDetailDto;
    if (game.StartContext == StartContext::FTUEForcedBotPlayGame) return GAME_SECOND;
    if (game.StartContext != StartContext::BotInitiatedRematch) return NONE;
    auto challenger = Service<IBotService>()->GetSingleBotByIdentity(BotIdentity::FIRST_CHALLENGER, true);
    // A rematch started by a bot isn't enough: the first entry in Players must also be the first
    // challenger. If that bot can't be found, the game has no sequence.
    return challenger && challenger->UserId == game.Players.front()->UserId ? GAME_THIRD : NONE;
}

}

// Whether another game waits for the player's turn. Never against a computer player, who answers at once.
bool IsWorthOpening() {
    // Onboarding comes first, so it opens the tray even without an open game or against a visible
    // bot.
    if (Service<ILexaroOnboardingService>()->HasToForceEott()) return true;
    auto openGame = Service<ILexaroGameService>()->Game();
    if (!openGame || (Opponent() && Opponent()->IsVisibleBot)) return false;
    return std::ranges::any_of(Service<IGameDataService>()->Games(), [&](auto& game) {
        // The open game is left out, so it can't be the reason to open the tray. If the list also
        // holds a finished game and a running one that waits for the player, the running one makes
        // the result true.
        return game->GameId != openGame->GameId() && !game->IsGameOver() &&
            game->CurrentPlayerId == openGame->SelfUserId;
    });
}

void NotifyOpened(bool wasClosed) {
    Service<ITriggerService> triggers;
    // An open popup holds back the tutorials in this block, but not the step and the favorite hint
    // below.
    if (!Service<IPopupsService>()->IsPopupOpen()) {
        if (Service<ILexaroOnboardingService>()->UseNewWordingOnEottTutorial()) {
            triggers->CheckTrigger(FtueSequences::ONBOARDING_EOTT_FRIENDS_ALTERNATE);
        } else if (!triggers->CheckTrigger(FtueSequences::EOTT)) {
            // Tried only if CheckTrigger has returned false for the first tutorial, so one opening
            // doesn't trigger both.
            triggers->CheckTrigger(FtueSequences::EOTT_SECOND);
        }
        if (Service<IEducationService> education; education->IsFeatureActive()) {
            education->TryLaunchEottFTUE();
        }
    }
    // Showing a tray that is already open must not complete the step again.
    if (wasClosed && SequenceOfGame() == GAME_THIRD) {
        triggers->FtueTryCompleteStep(GAME_THIRD, "", "EOTT_SHOWN", END_OF_TURN_TRAY_FTUE_ID);
    }

    auto opponent = Opponent();
    bool isWellUnderWay =
        Service<ILexaroTurnService>()->Turns().size() >= MINIMUM_TURNS_REQUIRED_TO_SHOW_FAVORITE_POPUP;
    // With 5 turns the hint is held back, with 6 it may come, provided that the opponent is known,
    // isn't a favorite yet and isn't a visible bot.
    if (opponent && !opponent->IsFavorite() && !opponent->IsVisibleBot && isWellUnderWay) {
        triggers->CheckTrigger(Triggers::BoardEndOfTurnFavoriteOpportunity);
    }
}

void NotifyClosed() {
    Service<ITriggerService> triggers;
    if (auto sequence = SequenceOfGame(); sequence != NONE) {
        triggers->FtueTryCompleteStep(
            sequence, "_POST_TURN_RESOLUTION", "EOTT_DISMISSED", END_OF_TURN_TRAY_FTUE_ID);
    }
    for (auto sequence : {EOTT, EOTT_SECOND, ONBOARDING_EOTT_FRIENDS_ALTERNATE, EDUCATION_EOTT}) {
        // Ends at most one sequence: the first in this order that is running.
        if (triggers->FtueCheckSequenceRunning(sequence)) return triggers->FtueCompleteSequence(sequence);
    }
}

}
