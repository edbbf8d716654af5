// One list of game cards. Providers add and remove the cards, each those of its own kind. The list sorts them
// and tells the screens.
#pragma once
#include "app/games/api/game_card_sort_config.h"
#include "framework/mvvm/harbix_response.h"

namespace Lexaro {

class GameCardDataService;

// A provider. It belongs to its list.
class BaseGameCardData : public Tracked {
public:
    explicit BaseGameCardData(GameCardDataService& list) : _list(list) {}
    virtual ~BaseGameCardData() = default;

    // Removes the provider's outdated cards from the list and adds the current ones. Called at every refresh.
    virtual void Init() = 0;
    // Whether the list must drop this card. Each provider is asked about the cards of all providers.
    virtual bool Filter(const GameCards&, const GameCardModelBase&) { return false; }

protected:
    void Reload();  // updates the provider's cards and publishes the list

    GameCardDataService& _list;
    Connections _connections;
};

class GameCardDataService final : public Tracked {
public:
    using Providers = std::vector<std::unique_ptr<BaseGameCardData>>;

    explicit GameCardDataService(GameCardContext context);

    // Calls back as soon as no provider waits for an answer any more.
    void Load(Providers providers, Answer<HarbixResponse<GameCards>> callback);
    void Refresh();  // updates the cards of all providers

    // ---- For providers ----
    const GameCardContext Context;
    GameCards Cache;
    const GameCardSortConfig& Config() const { return *_config; }
    bool IsOnline() const { return _isOnline; }

    // Holds back the publishing of the list until the result is called or dropped.
    [[nodiscard]] Answer<> BeginRequest();
    void TryComplete();  // filters, sorts and publishes the list, unless a request is running
    void Publish() const { GameCardUpdateEvent::Raise(Context, Cache); }

private:
    Ref<GameCardSortConfig> GetConfig() const;
    void FilterAndSortCache();
    void FilterCards();

    Ref<GameCardSortConfig> _config;
    Providers _providers;
    bool _isOnline;
    int _pendingRequests = 0;
    Answer<HarbixResponse<GameCards>> _loadCallback;
    Connections _connections;
};

}
