// The cards of one list. Providers put them in and take them out, each its own kind; the list sorts and announces them.
#pragma once
#include "app/games/api/game_card_sort_config.h"
#include "framework/mvvm/harbix_response.h"

namespace Lexaro {

class GameCardDataService;

// A provider. It lives as long as its list.
class BaseGameCardData : public Tracked {
public:
    explicit BaseGameCardData(GameCardDataService& list) : _list(list) {}
    virtual ~BaseGameCardData() = default;

    virtual void Init() = 0;  // brings its cards in line with how things are; comes again at every refresh
    // true: that card must go
    virtual bool Filter(const GameCards&, const GameCardModelBase&) { return false; }

protected:
    void Reload();  // Init, and everybody is told

    GameCardDataService& _list;
    Connections _connections;
};

class GameCardDataService final : public Tracked {
public:
    using Providers = std::vector<std::unique_ptr<BaseGameCardData>>;

    explicit GameCardDataService(GameCardContext context);

    // answers once none of them waits any more
    void Load(Providers providers, Answer<HarbixResponse<GameCards>> callback);
    void Refresh();  // asks all providers again

    // ---- For providers ----
    const GameCardContext Context;
    GameCards Cache;
    const GameCardSortConfig& Config() const { return *_config; }
    bool IsOnline() const { return _isOnline; }

    [[nodiscard]] Answer<> BeginRequest();  // nothing is announced until this is called, or lost
    void TryComplete();  // sorts and announces, unless a request is under way
    void Publish() const { GameCardUpdateEvent::Raise(Context, Cache); }

private:
    Ref<GameCardSortConfig> GetConfig() const;
    void FilterAndSortCache();
    void FilterCards();

    Ref<GameCardSortConfig> _config;
    Providers _providers;
    bool _isOnline;
    int _pendingRequests = 0;
    Answer<HarbixResponse<GameCards>> _loaded;
    Connections _connections;
};

}
