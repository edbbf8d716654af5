// The showdown's requests to the server, its push channel, and its analytics events.
#pragma once
#include "modes/api/records/showdown.h"
#include "modes/api/showdown_service.h"
#include "platform/network/network_request.h"

namespace Lexaro {

// Sends the requests about one event.
class ShowdownNetworkModule {
public:
    template <class R>
    using Callback = Function<void(const Ref<ResponseOf<R>>&)>;
    using Line = Ref<LineItemAdjustmentDto>;

    explicit ShowdownNetworkModule(int eventId) : _eventId(eventId) {}

    static void SetDefaultLanguage(GameLocale language);
    void SendAck(Function<void(const Response&)> callback) const;
    Ref<NetworkRequest> JoinEvent(
        GameLocale locale, Line entryCost, Callback<ShowdownPlayerEventResponse> callback) const;
    // `buybackCost` is null unless the player has lost the round and buys it back.
    void JoinRound(GameLocale locale, int roundIndex, Line buybackCost,
        Callback<ShowdownPlayerEventResponse> callback) const;
    void GetPlayerEventInfo(Callback<ShowdownPlayerEventResponse> callback) const;
    void GetStatusEventInfo(Callback<ShowdownEventStatusResponse> callback) const;
    void SendEmoji(int emojiId) const;
    void DeclineBuyback() const;
    void Claim(ShowdownExitType exit, ShowdownClaimRewardsType rewards,
        Callback<ShowdownClaimRewardsResponse> callback) const;
    void SendForfeitRequest(Callback<ShowdownClaimRewardsResponse> callback = nullptr) const;

private:
    Ref<NetworkRequest> Join(ShowdownGameStartMode mode, GameLocale locale, int roundIndex, Line cost,
        Callback<ShowdownPlayerEventResponse> callback) const;

    int _eventId;
};

// Subscribes to the channel on which the server sends the events of a tournament. If the player leaves before
// the subscription is confirmed, the channel is unsubscribed when the confirmation arrives.
class ShowdownMatchNetworkModule {
public:
    void JoinTournament(const Text& pusherId);
    void LeaveTournament();

private:
    struct Channel {
        Text name;
        bool isConfirmed = false, isLeft = false;
    };
    std::shared_ptr<Channel> _channel;
};

enum class DisconnectionType : int32_t { CRASH = 0, KILLAPP = 1, BAD_CONNECTION = 2, QUITTING = 3 };
ENUM_NAMES(DisconnectionType, CRASH, KILLAPP, BAD_CONNECTION, QUITTING)

namespace ShowdownAnalytics {
void EnterLobbyFrom(ShowdownEntrance entrance);
void EnterLobby();
void SendEmote(const Text& emoteType, const Text& screenId);
void ConnectivityIssue(int eventId, int round, DisconnectionType type);
}

}
