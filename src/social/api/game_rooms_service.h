// Rooms in which players of one language meet.
#pragma once
#include "base/date_time.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/model_base.h"
#include "rules/board/api/enums/game_locale.h"
#include "social/api/enums/game_rooms.h"

namespace Lexaro {

struct GameRoomDto;

enum class GameRoomMemberRole : int32_t { NONE = 0, LEADER = 1, ADMIN = 2, MEMBER = 3 };

// There is one for each room, and it is filled in when the server has answered.
struct GameRoomModel : ModelBase {
    Text Id, Name, Description, ImageUrl;
    GameLocale Locale{};
    bool IsReady = false;

    int MembersCount = 0, OnlineMembersCount = 0;
    int LeaderId = 0;  // 0: nobody
    std::set<int> AdminIds;
    bool HasTrustedLeader = false;  // he may change name and description himself
    std::vector<int> Buddies;       // the player's friends among the members
    std::optional<GameRoomReasonToJoin> ReasonToJoin;

    std::optional<DateTime> MatchOfTheDayExpirationTime;  // from then on the next can be played
    int OpenStandardTournamentsCount = 0;
    std::vector<Text> OpenSpecialTournamentsIds;  // those of its leader and admins
    int PlayerTurnCount = 0;                              // its blitz games that wait for the player
    bool HasNewMessages = false;
    bool ShowLocale = false;  // his rooms differ in it

    void Update(const GameRoomDto& dto);
    GameRoomMemberRole GetMemberRole(int userId) const;
    GameRoomMemberRole SelfRole() const;
    int CompareTo(const GameRoomModel& other) const;  // where the player has most to say first, then by name
};

class IGameRoomsService : public virtual IBaseService {
public:
    virtual bool IsConfigEnabled() const = 0;
    virtual bool IsInFooter() const = 0;  // its lobby is a tab, not a popup
    virtual Ref<GameRoomModel> GetOrCreateGameRoom(const Text& id) = 0;
    virtual void AcceptInvitation(const Text& id, Answer<bool> joined) = 0;
    virtual void DeclineInvitation(const Text& id) = 0;
    virtual void OpenTournament(const Text& id) = 0;
};

}
