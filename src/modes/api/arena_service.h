// The interface to arenas. Many players compete in a room, but each of them plays alone, against the clock.
#pragma once
#include "framework/assets/api/asset_config.h"
#include "framework/mvvm/action.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"

namespace Lexaro {

struct GameDetailDto;
struct InboxModel;
struct LexaroArenaModel;

// The time on the card of a room has run out.
struct RoomExpiredEvent : SingletonEvent<RoomExpiredEvent> {
    Text TierId;
};

// What the summary after a round shows, and what its buttons do.
struct ArenaSummary {
    Ref<GameDetailDto> Game;
    Ref<LexaroArenaModel> Arena;
    bool InternetAvailable = false;  // at the end of the round
    Action<> OnClose;  // called when the player has closed the summary, or if it couldn't open
    // Starts another round, and tells its argument whether that has worked.
    Action<Action<bool>> OnBuy;
    // Called if the summary is removed in another way, because the player is taken to another place.
    Action<> OnRemoved;
};

class ILexaroArenaService : public virtual IBaseService {
public:
    // The rooms to be shown, in their order. LexaroArenaUpdateEvent is raised when they change.
    virtual std::vector<Ref<LexaroArenaModel>> GetRooms() const = 0;
    // Returns null if there is none. Only rooms that the player has entered have a RoomId.
    virtual Ref<LexaroArenaModel> GetRoomByID(const Text& roomId) const = 0;
    // Returns null if the game belongs to no room, or if the room isn't known.
    virtual Ref<AssetConfig> RoomLogoOf(const GameDetailDto&) const = 0;
    virtual void Refresh(Answer<> done) = 0;
    // Asks the server for the player's rank and points, and writes them into the model.
    virtual void RefreshScore(const Ref<LexaroArenaModel>&, Answer<> done) = 0;
    // Pays for a round and opens it. If the player has an unfinished round in the room, opens that one.
    virtual void Purchase(const Ref<LexaroArenaModel>&, Answer<bool> entered) = 0;
    virtual void OpenSummary(const ArenaSummary& summary) = 0;
    // Shows the final standings of a room, and the rewards that the inbox holds for it.
    virtual void ShowResults(const InboxModel&, Answer<bool> shown) = 0;
};

// The background music of minigames, daily puzzles and showdowns.
class IMinigameMusic {
public:
    virtual ~IMinigameMusic() = default;
    // Fades the music in. It plays until FadeOut is called, or until the scene of a game is left.
    virtual void PlayIntro(const Text& tune = "rush_music") = 0;
    virtual void PlayOutro() = 0;
};

}
