// A card that offers a game against a player, or a way to find other players.
#pragma once
#include "framework/mvvm/action.h"
#include "framework/mvvm/model_base.h"
#include "platform/foundation/api/enums/game_lists.h"
#include "rules/play/api/enums/game.h"
#include "social/api/enums/friends.h"

namespace Lexaro {

struct HarbixRewardModel;
struct LexaroPlayerModel;

struct SocialCardModel : ModelBase {
    enum class CardType : int32_t {
        PLAYER = 0,
        MATCH_OF_THE_DAY = 1,
        FACEBOOK = 2,
        ADDRESS_BOOK_DISCONNECTED = 3,
        ADDRESS_BOOK_NEED_SYNC = 4,
        ADDRESS_BOOK_CONNECTED = 5,
        OTHER = 6,
    };

    CardType Template = CardType::PLAYER;
    int UserId = 0;
    Ref<LexaroPlayerModel> PlayerModel;
    ::Lexaro::GameType GameType = ::Lexaro::GameType::LEXARO;
    ::Lexaro::GameMode GameMode = ::Lexaro::GameMode::MODERN;
    StartContext Context{};
    Text GameCreationFunnel, ExpressKey, DifficultyKey;
    ::Lexaro::MatchReason MatchReason{};
    Text MatchReasonSupportInfo;
    std::vector<Ref<HarbixRewardModel>> Rewards;
    Action<> Interaction;
    bool FocusTarget = false;
    int SortingIndex = 0;  // decides if nothing else does

    void SetFocus(bool focus) {
        FocusTarget = focus;
        RaiseChange();
    }
    // Not a strict weak order, so it can't be used with std::sort.
    int CompareTo(const SocialCardModel& other) const;
    bool Equals(const SocialCardModel& other) const;
};

}
