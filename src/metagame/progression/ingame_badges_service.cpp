/*
 * Moves badge ids between a pending and a seen list, saving each change at once. AddPending and
 * AddSeen raise their event only when the id is new to the list it enters.
 */
#include "metagame/progression/ingame_badges_service.h"

#include "base/json.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "platform/services/user_service.h"

namespace Lexaro {

void IngameBadgesService::AddPending(const Text& category, const Text& id, bool force) {
    if (!force && IsSeen(category, id)) return;
    // The id enters one list before it leaves the other, so it is never missing from both in
    // between.
    if (!_pending.Add(category, id)) return;
    _seen.Remove(category, id);
    IngameBadgeChangeEvent::Raise(category, IngameBadgeChangeEvent::ADD_PENDING);
}

void IngameBadgesService::AddSeen(const Text& category, const Text& id, bool force) {
    if (!force && !IsPending(category, id)) return;
    if (!_seen.Add(category, id)) return;
    _pending.Remove(category, id);
    IngameBadgeChangeEvent::Raise(category, IngameBadgeChangeEvent::ADD_SEEN);
}

void IngameBadgesService::BadgeList::Load() {
    _playerKey = PlayerKey(_key);
    const Text stored = PlayerPrefsProxy::GetString(_playerKey);
    // Cleared before parsing, so that unreadable text leaves no ids from an earlier Load. The next
    // Save then replaces that text.
    _ids = {};
    try {
        if (!stored.Empty()) _ids = FromJson<decltype(_ids)>(stored.View());
    } catch (const std::exception& failure) {
        Log::Error("Unable to deserialize player prefs data",
            {{"data_value", stored}, {"key", _key}, {"exception_message", failure.what()}});
    }
}

void IngameBadgesService::BadgeList::Save() {
    PlayerPrefsProxy::PutString(_playerKey, ToJson(_ids));
}

bool IngameBadgesService::BadgeList::Add(const Text& category, const Text& id) {
    if (Contains(category, id)) return false;
    _ids[category].push_back(id);
    Save();
    return true;
}

void IngameBadgesService::BadgeList::Remove(const Text& category, const Text& id) {
    std::erase(_ids[category], id);
    // The lookup above creates a missing category. Removing empty ones keeps the saved text at {}
    // instead of {"duels":[]}.
    if (_ids[category].empty()) _ids.Remove(category);
    Save();
}

}
