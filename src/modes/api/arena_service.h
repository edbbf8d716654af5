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
};

class ILexaroArenaService : public virtual IBaseService {
public:
    virtual std::vector<Ref<LexaroArenaModel>> GetRooms() const { return {}; }
    virtual Ref<LexaroArenaModel> GetRoomByID(const Text&) const { return nullptr; }
    virtual Ref<AssetConfig> RoomLogoOf(const GameDetailDto&) const { return nullptr; }  // none for a game of no room
    virtual void Refresh(Answer<>) {}
    virtual void RefreshScore(const Ref<LexaroArenaModel>&, Answer<>) {}
    virtual void Purchase(const Ref<LexaroArenaModel>&, Answer<bool>) {}
    virtual void OpenSummary(const ArenaSummary& summary) { summary.OnClose(); }
    virtual void ShowResults(const InboxModel&, Answer<bool> /*shown*/) {}  // of a room that has ended, with its rewards
};

// Of rounds against the clock.
class IMinigameMusic {
public:
    virtual ~IMinigameMusic() = default;
    virtual void PlayIntro() {}
    virtual void PlayOutro() {}
};

}
