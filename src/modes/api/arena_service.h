// Rooms in which many play a round against the clock, each for himself.
#pragma once
#include "framework/assets/api/asset_config.h"
#include "framework/mvvm/action.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"

namespace Lexaro {

struct GameDetailDto;
struct InboxModel;
struct LexaroArenaModel;

struct RoomExpiredEvent : SingletonEvent<RoomExpiredEvent> {
    Text TierId;
};

struct ArenaSummary {
    Ref<GameDetailDto> Game;
    Ref<LexaroArenaModel> Arena;
    bool InternetAvailable = false;
    Action<> OnClose;
    Action<Action<bool>> OnBuy;  // another round; it is told whether that worked
    Action<> OnTakenAway;        // instead of both: the player has been led to another popup
};

class ILexaroArenaService : public virtual IBaseService {
public:
    // those to be shown, in order; LexaroArenaUpdateEvent tells of others
    virtual std::vector<Ref<LexaroArenaModel>> GetRooms() const = 0;
    // of those in which the player has played
    virtual Ref<LexaroArenaModel> GetRoomByID(const Text& roomId) const = 0;
    virtual Ref<AssetConfig> RoomLogoOf(const GameDetailDto&) const = 0;      // none for a game of no room
    virtual void Refresh(Answer<> done) = 0;
    virtual void RefreshScore(const Ref<LexaroArenaModel>&, Answer<> done) = 0;  // and its rank
    virtual void Purchase(const Ref<LexaroArenaModel>&, Answer<bool> entered) = 0;
    virtual void OpenSummary(const ArenaSummary& summary) = 0;
    // of a room that has ended, with its rewards
    virtual void ShowResults(const InboxModel&, Answer<bool> shown) = 0;
};

// The music of rounds against the clock.
class IMinigameMusic {
public:
    virtual ~IMinigameMusic() = default;
    // it fades in, and goes on until this or the end of the game's scene:
    virtual void PlayIntro(const Text& tune = "rush_music") = 0;
    virtual void PlayOutro() = 0;
};

}
