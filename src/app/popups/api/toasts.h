// The game's own toasts.
//
//   auto toast = Make<LexaroToastModel>();
//   toast->ToastType = ToastType::Notification;
//   toast->Theme = ToastUITheme::SYSTEM_MESSAGE;
//   toast->Message = "ARENA_STARTING"_text;
//   _toasts->QueueToast(toast);
#pragma once
#include "base/enum_names.h"
#include "framework/shell/api/toast_service.h"

namespace Lexaro {

struct LexaroPlayerModel;

// Chooses the feature lock and the view of a toast. During a match only H2H, LivePVP and SlowConnection are
// shown. The others wait until the player has left the match.
enum class ToastType : int32_t {
    H2H,
    Tournament,
    GDPR,
    Notification,
    Challenge,
    Duel,
    SlowConnection,
    Arena,
    LexaroMasters,
    CharmAboutToExpire,
    LivePVP,
};
ENUM_NAMES(ToastType, H2H, Tournament, GDPR, Notification, Challenge, Duel, SlowConnection, Arena,
    LexaroMasters, CharmAboutToExpire, LivePVP)

enum class ToastUITheme : int32_t {
    PVP,
    DAILY_TOURNAMENT,
    RARADID,
    WORD_FIND,
    LEXARO_RUSH,
    SYSTEM_MESSAGE,
    DUELS,
    CHALLENGE,
    SLOW_CONNECTION = 9,
    REWARDED_INVITES,
    ARENA,
    LEXARO_MASTERS,
};
ENUM_NAMES(ToastUITheme, PVP, DAILY_TOURNAMENT, RARADID, WORD_FIND, LEXARO_RUSH, SYSTEM_MESSAGE, DUELS,
    CHALLENGE, SLOW_CONNECTION, REWARDED_INVITES, ARENA, LEXARO_MASTERS)

// Chooses the texts TOAST_TITLE:… and TOAST_TEXT:…. With CUSTOM, the toast has its own texts.
enum class ToastMessage : int32_t {
    CUSTOM = 0,
    NEW_CHAT_MESSAGE = 1,
    DUEL_COOLDOWN_FINISHED = 10,
    DAILY_POINTS_READY_TO_COLLECT = 20,
    ARENA_LOST_TOP_PLACEMENT = 30,
    ARENA_STARTING,
    ARENA_RUSH_REWARD,
    ARENA_RARADID_REWARD,
    ARENA_VADIRIVE_REWARD,
    ARENA_POSTED,
    ARENA_TOO_LATE,
    REMATCH_REQUEST = 50,
    GAME_REQUEST,
    OPPONENT_PLAYED_TURN,
    GAME_OVER,
    OPPONENT_NUDGED_YOU,
    OPPONENT_LEFT,
    MOVES_LOST,
    CHALLENGE_PROGRESS = 60,
    CHALLENGE_COMPLETION,
    LEXARO_MASTERS_TILE_READY_TO_COLLECT = 70,
    MATCH_OF_THE_DAY_REWARD_RECEIVED = 100,
    SLOW_CONNECTION = 110,
};
ENUM_NAMES(ToastMessage, CUSTOM, NEW_CHAT_MESSAGE, DUEL_COOLDOWN_FINISHED, DAILY_POINTS_READY_TO_COLLECT,
    ARENA_LOST_TOP_PLACEMENT, ARENA_STARTING, ARENA_RUSH_REWARD, ARENA_RARADID_REWARD, ARENA_VADIRIVE_REWARD,
    ARENA_POSTED, ARENA_TOO_LATE, REMATCH_REQUEST, GAME_REQUEST, OPPONENT_PLAYED_TURN, GAME_OVER,
    OPPONENT_NUDGED_YOU, OPPONENT_LEFT, MOVES_LOST, CHALLENGE_PROGRESS, CHALLENGE_COMPLETION,
    LEXARO_MASTERS_TILE_READY_TO_COLLECT, MATCH_OF_THE_DAY_REWARD_RECEIVED, SLOW_CONNECTION)

// A toast with a smaller number comes sooner.
namespace ToastPriorities {
inline constexpr int SYSTEM_MESSAGE = std::numeric_limits<int>::min(), SUBCHALLENGE_COMPLETED = -50,
                     LIVE_PVP_INVITE = 1, H2H_HIGH = 2, CHAT = 3, TOURNAMENT_ENDING = 3,
                     DUEL_COOLDOWN_OVER = 3, TOURNAMENT_RESULTS = 4, TOURNAMENT_UPDATE = 4, H2H_NORMAL = 5,
                     H2H_LOW = 10, ACHIEVEMENT_COMPLETED = 15, CHALLENGE_COMPLETED = 15,
                     CHARM_ABOUT_TO_EXPIRE = 15;
}

class LexaroToastModel : public ToastModel {
public:
    // Called if the toast was removed before the player can have read it. If this is empty, the toast is
    // queued again.
    Function<void()> ToastMissed;
    ToastUITheme Theme = ToastUITheme::PVP;
    ::Lexaro::ToastType ToastType = ::Lexaro::ToastType::H2H;
    ::Lexaro::ToastMessage ToastMessage = ::Lexaro::ToastMessage::CUSTOM;
    Text DeepLink;
    bool WaitsForPlayer = false;  // until the player presses something, or another toast waits in the lobby

    Text Type() const override { return EnumName(ToastType); }
    bool Equals(const ToastModel& other) const override {
        auto* toast = dynamic_cast<const LexaroToastModel*>(&other);
        return toast && ToastModel::Equals(other) && Theme == toast->Theme && ToastType == toast->ToastType;
    }
};

// Shows the progress of a challenge and its reward.
class LexaroToastChallengeModel : public LexaroToastModel {
public:
    int StartingProgress = 0, PreviousProgress = 0, Progress = 0, Goal = 0;
    Ref<AssetConfig> Reward;  // picture of the reward, or null
    int RewardQuantity = 0;

    LexaroToastChallengeModel() {
        ToastType = ::Lexaro::ToastType::Challenge;
        Theme = ToastUITheme::CHALLENGE;
    }
    // How much of the way from StartingProgress to Goal has been done, from 0 to 1.
    float FractionDone(int progress) const {
        return Goal == StartingProgress ? 0
                                        : float(progress - StartingProgress) / float(Goal - StartingProgress);
    }
};

// A toast with the picture of a player.
class PlayerToastModel : public LexaroToastModel {
public:
    Ref<LexaroPlayerModel> RefPlayer;

    bool Equals(const ToastModel& other) const override;
};

}
