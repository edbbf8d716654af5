// Sends the requests of live matches to the server, and the messages between the two players.
#pragma once
#include "base/answer.h"
#include "base/guid.h"
#include "base/signal.h"
#include "framework/shell/delayed_callback.h"
#include "modes/api/enums/live_pvp.h"
#include "modes/live/live_model.h"
#include "platform/foundation/api/records/response.h"
#include "platform/network/simple_petition.h"

namespace Lexaro {

class LiveMatches;
struct GameDetailDto;
struct LivePVPOpenSessionResponse;
struct LivePVPTilesDto;

class LiveConnection {
public:
    explicit LiveConnection(LiveMatches& live);
    ~LiveConnection() { _openRequest->Cancel(); }

    // ---- To the server ----

    // Invites the opponent to play live, or joins the session if the opponent has already opened it.
    void OpenSession(bool useExtendedTime, std::vector<int> pushTargets = {});
    void LeaveSession(Guid sessionId);
    void AnswerInvite(const Text& gameId, bool isAccepted, Answer<Ref<Response>> onAnswered = nullptr);
    void RequestState(bool leavesUnknown);  // leads to LiveMatches::OnState
    void FindMatch(const Text& funnel, Answer<Ref<GameDetailDto>> onFound);  // null if there is no opponent

    // ---- To the other player ----

    void SendStatus(bool requiresFeedback, const std::vector<int>& players);
    void SendTiles(Ref<LivePVPTilesDto> tiles);
    void SendRematch(bool requiresFeedback, bool isTrying, const std::vector<int>& players);

    // Answers that developers set in the console. They replace those of the server and of the opponent.
    struct {
        std::optional<LivePVPSessionStatus> Invites;
        std::optional<LivePVPStatus> OpponentStatus;
        std::optional<int> MatchMeOpponent;
    } Overrides;

private:
    void OnOpenSessionAnswer(const Ref<ResponseOf<LivePVPOpenSessionResponse>>& answer);
    bool AnswerFromOverrides(
        bool useExtendedTime);  // answers with Overrides.Invites; false if that isn't set

    LiveMatches& _live;
    Ref<SimplePetition> _openRequest = Make<SimplePetition>();
    DelayedCallback _timeout;
    Connections _connections;
};

}
