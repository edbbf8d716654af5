// A player in the open match.
#pragma once
#include "match/core/api/enums/turns.h"
#include "platform/foundation/api/records/game_lists.h"
#include "rules/play/api/records/classic_parcels.h"

namespace Lexaro {

struct LexaroPlayerModel;

struct LexaroPlayerData : Object {
    explicit LexaroPlayerData(bool isSelf = false)
        : IsSelf(isSelf),
          CurrentPlayer(isSelf ? ::Lexaro::CurrentPlayer::SELF : ::Lexaro::CurrentPlayer::OPPONENT) {}

    const bool IsSelf;
    const ::Lexaro::CurrentPlayer CurrentPlayer;
    int UserId = 0;
    int Score = 0;
    // The entry in the game's list of players.
    Ref<PlayerStateBase> LexaroPlayerStateBase;
    // What the rules know: the rack, and whether the player has left.
    Ref<::Lexaro::LexaroPlayerStateDataParcel> LexaroPlayerStateDataParcel;
    // The profile, with name and picture. Null until it is known.
    Ref<::Lexaro::LexaroPlayerModel> LexaroPlayerModel;

    bool CanChat() const { return UserId > 0; }
    bool HasLeft() const {
        return LexaroPlayerStateDataParcel && LexaroPlayerStateDataParcel->Status == LexaroPlayerStatus::Left;
    }
};

}
