// The service of live matches for the rest of the game. A match is live ("LivePVP") while both players are at
// its board and connected to each other. The parts of the feature are in live_matches.h.
#pragma once
#include "framework/mvvm/of_player.h"
#include "metagame/api/feature_enabled_helper.h"
#include "modes/live/live_matches.h"

namespace Lexaro {

struct LiveOfPlayer {
    std::unique_ptr<LiveMatches> _matches;
    std::unique_ptr<FeatureEnabledHelper> _gate;
    TickerTimeout _applyTimer;  // calls ApplySetting after a live match has ended
    Connections _statusConnections;
};

class LivePVPService final : public BaseService, OfPlayer<LiveOfPlayer>, public ILivePVPService {
public:
    LiveMatches* Matches() const { return _matches.get(); }  // null if the server doesn't offer live matches

    bool IsFeatureEnabled() const override { return _matches != nullptr; }
    bool IsNavigatingToBoard() const override { return _matches && _matches->IsNavigatingToBoard(); }
    bool IsSearchingForMatch() const override { return _matches && _matches->Search.IsSearching(); }
    void PublishSysUIAnalytics(LivePVPUIAnalytics event) override;

    bool IsOfferedInGame() const override;
    bool IsInvitePending() const override {
        return Is(LivePVPState::SHORT_WAIT) || Is(LivePVPState::LOADING);
    }
    bool IsSessionStarting() const override { return IsInvitePending() || Is(LivePVPState::LONG_WAITING); }
    bool IsConnected() const override { return Is(LivePVPState::CONNECTED); }
    void OpenLoadingPopup() override;
    void Quit() override;
    void TryRematch(Action<> create) override;

    std::vector<int> OnlineUsers() const override;
    bool IsUserOnline(int userId) const override { return std::ranges::count(OnlineUsers(), userId) > 0; }
    bool IsInviteHeld() const override { return _matches && _matches->Invites.HasHeldInvite(); }
    void ShowHeldInvite() override {
        if (_matches) _matches->Invites.ShowHeldInvite();
    }
    bool HasPendingInvite(const Text& gameId) const override {
        return _matches && _matches->Invites.Find(gameId);
    }

    bool IsFeatureAndMatchMeAvailable() const override;
    void BeginMatchMeSearch(Answer<> ended) override;
    void CancelMatchMeSearch(bool returns) override;

private:
    void Init() override;
    void ApplySetting();
    bool IsAvailable() const { return _matches && LiveMatches::IsUnlocked(); }
    bool Is(LivePVPState state) const { return _matches && _matches->Model.Is(state); }
};

LiveMatches* TheLiveMatches();  // null if the server doesn't offer live matches

}
