// Implements IIngameBadgesService. The badges are saved in the player's preferences.
#pragma once
#include "base/ordered_map.h"
#include "framework/shell/api/ingame_badges_service.h"

namespace Lexaro {

class IngameBadgesService final : public BaseService, public IIngameBadgesService {
public:
    IngameBadgesService() { Init(); }

    bool IsPending(const Text& category, const Text& id) const override {
        return _pending.Contains(category, id);
    }
    bool IsSeen(const Text& category, const Text& id) const override { return _seen.Contains(category, id); }

    void AddPending(const Text& category, const Text& id, bool force) override;
    void AddSeen(const Text& category, const Text& id, bool force) override;
    void RemovePending(const Text& category, const Text& id) override { _pending.Remove(category, id); }

private:
    // Ids by category. Every change is saved at once in a preference of the player.
    class BadgeList {
    public:
        explicit BadgeList(const char* key) : _key(key) {}
        void Load();
        bool Contains(const Text& category, const Text& id) const {
            return std::ranges::count(_ids.Get(category), id) > 0;
        }
        bool Add(const Text& category, const Text& id);  // returns false if the id is there already
        void Remove(const Text& category, const Text& id);

    private:
        void Save();

        const char* _key;
        Text _playerKey;  // the preference of the player for whom Load was called
        OrderedMap<Text, std::vector<Text>> _ids;
    };

    void Init() override {
        _seen.Load();
        _pending.Load();
    }

    BadgeList _pending{"badges_service_pending"}, _seen{"badges_service_seen"};
};

}
