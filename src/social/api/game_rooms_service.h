// Game rooms, in which players of one language meet, chat and play tournaments.
#pragma once
#include "base/date_time.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/model_base.h"
#include "rules/board/api/enums/game_locale.h"
#include "social/api/enums/game_rooms.h"

namespace Lexaro {

struct GameRoomDto;

enum class GameRoomMemberRole : int32_t { NONE = 0, LEADER = 1, ADMIN = 2, MEMBER = 3 };
ENUM_NAMES(GameRoomMemberRole, NONE, LEADER, ADMIN, MEMBER)

// A game room. There is only one model for each room. It is empty until the server has answered.
struct GameRoomModel : ModelBase {
    Text Id, Name, Description, ImageUrl;
    GameLocale Locale{};
    bool IsReady = false;

    int MembersCount = 0;
    int OnlineMembersCount = -1;  // -1 until the server has told it
    int LeaderId = 0;  // 0 if the room has no leader
    std::set<int> AdminIds;
    bool HasTrustedLeader = false;  // whether the leader may change the name and description
    std::vector<int> Buddies;       // the player's friends among the members
    std::optional<GameRoomReasonToJoin> ReasonToJoin;

    std::optional<DateTime> MatchOfTheDayExpirationTime;  // when the player can play the next one
    int OpenStandardTournamentsCount = 0;
    std::vector<Text> OpenSpecialTournamentsIds;  // created by the leader and admins
    int PlayerTurnCount = 0;  // the room's blitz games in which it is the player's turn
    bool HasNewMessages = false;
    bool ShowLocale = false;  // set if the player's rooms have different languages

    void Update(const GameRoomDto& dto);
    GameRoomMemberRole GetMemberRole(int userId) const;
    GameRoomMemberRole SelfRole() const;
    // By the player's role in the room, leader first, then by name.
    int CompareTo(const GameRoomModel& other) const;
};

class IGameRoomsService : public virtual IBaseService {
public:
    virtual bool IsConfigEnabled() const = 0;
    virtual bool IsInFooter() const = 0;  // whether the rooms have a tab in the lobby, or open as a popup
    virtual Ref<GameRoomModel> GetOrCreateGameRoom(const Text& id) = 0;
    virtual void AcceptInvitation(const Text& id, Answer<bool> joined) = 0;
    virtual void DeclineInvitation(const Text& id) = 0;
    virtual void OpenTournament(const Text& id) = 0;
};

}
