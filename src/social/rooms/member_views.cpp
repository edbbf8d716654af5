// The lists of a room's members and of the players to invite, and the popup about a member.
#include "app/games/api/question_popups.h"
#include "base/culture.h"
#include "base/order.h"
#include "base/unicode.h"
#include "engine/parts.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/time_texts.h"
#include "framework/mvvm/view_model.h"
#include "framework/shell/api/dropdown.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/bot_service.h"
#include "metagame/api/player_service.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/game_day.h"
#include "rules/play/api/records/game.h"
#include "social/api/records/game_room_routes.h"
#include "social/api/records/game_rooms.h"
#include "social/api/share_service.h"
#include "social/api/social_player_service.h"
#include "social/chat/user_settings.h"
#include "social/rooms/register.h"
#include "social/rooms/room_popup.h"

namespace Lexaro {

namespace {

using Role = GameRoomMemberRole;
// PlayerOf writes the score under this key, and both the list row and the member popup read it
// back. They take an empty text to mean that the player has no score.
constexpr const char* AverageScoreKey = "Words.AverageScore";

// One player in a list. Role, IsOnline, Invited and Place are plain fields, so code that changes
// Role or Invited on a player who is already shown has to call RaiseChange() as well, or the row
// keeps its old state.
struct GameRoomMemberModel : ModelBase {
    Ref<LexaroPlayerModel> PlayerModel;
    ::Lexaro::GameRoomMemberRole Role;  // NONE if the player isn't a member and can be invited
    bool IsOnline = false, Invited = false;
    int Place = 0;   // the place in the server's order, or 0 in a list that is sorted by name
    Text WholeName;  // as the server knows it; DisplayName() may be shorter, or from the address book

    GameRoomMemberModel(Ref<LexaroPlayerModel> player, Text wholeName, GameRoomMemberRole role)
        : PlayerModel(std::move(player)), Role(role), WholeName(std::move(wholeName)) {}

    // Whether a search for `text` finds the player: by the displayed name, or as on the server.
    bool MatchesSearch(const Text& text) const {
        return ContainsIgnoringCase(PlayerModel->DisplayName(), text) || MatchesOnServer(text);
    }
    // Whether the server finds the player with `text`. It looks at the whole name and the id.
    bool MatchesOnServer(const Text& text) const {
        // The id is searched as text, so "23" finds the player with the id 1234.
        return ContainsIgnoringCase(WholeName, text) ||
            ContainsIgnoringCase(Concat(PlayerModel->UserId), text);
    }
    bool IsFriend() const { return PlayerModel->SocialState() != PlayerSocialState::OTHER_PLAYER; }
    int CompareTo(const GameRoomMemberModel& other) const {
        return Sign(SortingKey() <=> other.SortingKey());
    }

private:
    // An empty `part` is found at position 0 of any name. An empty search field therefore matches
    // everyone and needs no case of its own.
    static bool ContainsIgnoringCase(const Text& name, const Text& part) {
        return ToLower(name).find(ToLower(part)) != std::string::npos;
    }
    // The tuple is compared from left to right. In a list sorted by name, Place is 0 for everyone,
    // so within a role friends come first (false sorts before true), then the names decide, and
    // the id settles equal names. A friend called Zoe thus precedes a stranger called Adam. In the
    // server's order the places 1, 2, 3 are all different, so the parts after them are never
    // reached.
    std::tuple<GameRoomMemberRole, int, bool, std::string, int> SortingKey() const {
        return {Role, Place, !IsFriend(), Culture::Current().SortKey(PlayerModel->DisplayName()),
            PlayerModel->UserId};
    }
};
using Members = std::vector<Ref<GameRoomMemberModel>>;

// Copies the member's data into a player model, so that the list rows and the member popup can
// work with room members and friends in the same way.
Ref<LexaroPlayerModel> PlayerOf(const GameRoomMemberDto& dto) {
    BasePlayer player;
    player.UserId = dto.UserId;
    player.DisplayName = dto.DisplayName;
    player.PictureUrl = dto.PictureUrl;
    player.VanityItems = dto.VanityItems;
    player.LastSeen = dto.LastSeen;
    player.IsFavorite = dto.IsFavorite;
    player.IsFbFriend = dto.IsFbFriend;
    player.IsAddressBookFriend = dto.IsAddressBookFriend;
    // This tests whether the server sent a score, not whether it is above zero. A score of 0 is
    // stored as "0", while a missing one leaves the attribute unset.
    if (dto.AvgWordScore) player.PlayerAttributes.Set(AverageScoreKey, Concat(*dto.AvgWordScore));
    return Make<LexaroPlayerModel>(player);
}

// ---- Lists ----

// A popup with a search field and two lists of players.
class PeoplePopup : public RoomPopup {
public:
    // The rows call these through the popup above them, so one kind of row serves both lists and
    // each popup decides what a press does and which source is reported.
    virtual void OpenProfile(const GameRoomMemberModel& member) = 0;
    virtual void StartGame(const GameRoomMemberModel& member) = 0;
    // Does nothing by default, which suits a list that is loaded in one go.
    // GameRoomMemberListPopup overrides it to load the next page.
    virtual void LastItemReached(const GameRoomMemberModel& /*member*/) {}

    void ProcessConfig() override {
        RoomPopup::ProcessConfig();
        _connections += _searchText.AddListener([this](const Text&) { OnSearchTextChange(); });
    }

    // Marks the player as invited before the server has answered, so that the button changes at
    // once, and takes the mark back if the request fails. The mark is kept twice: in the member
    // for the row, and in the controller's InvitedUserIds, from which ShowFriends restores it when
    // it builds new members.
    void Invite(const Ref<GameRoomMemberModel>& member) {
        const auto room = ConfigAs<Config>().Controller;
        // Holds the member and the room by reference count and doesn't use the popup, because the
        // answer may come after the popup has been closed.
        auto setInvited = [member, room](bool invited) {
            if (invited) {
                room->InvitedUserIds.insert(member->PlayerModel->UserId);
            } else {
                room->InvitedUserIds.erase(member->PlayerModel->UserId);
            }
            member->Invited = invited;
            member->RaiseChange();
        };
        setInvited(true);
        Service<INetworkRequestService>()->SendNetworkRequest(
            Api::InviteToRoom(Room().Id, member->PlayerModel->UserId),
            [setInvited, room](const Ref<Response>& answer) {
                if (answer->IsSuccess) return room->Sync();
                Log::Error("Error when trying to invite",
                    {{"gameroom_id", room->Model->Id},
                        {"error", answer->Error ? answer->Error->Message : Text()}});
                setInvited(false);
            });
    }

protected:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(
            binder, _first, _second, _hasFirst, _hasSecond, _isLoading, _noResults, _searchText, _onSearch);
        RoomPopup::Fields(binder);
    }
    // ShowPlayers asks this again for each matching player whenever it runs, so a player whose
    // state has changed moves to the other list then.
    virtual bool IsInFirstSection(const GameRoomMemberModel& member) const = 0;
    virtual void OnSearchTextChange() { ShowPlayers(); }
    virtual void OnSearch() {}  // called when the player submits the search text

    // Builds both lists anew from _listedPlayers. The screen follows changes of _listedPlayers,
    // the search text and _pendingRequests only when this runs. Players hidden by the search stay
    // in _listedPlayers, so they come back without a request when the text is cleared.
    void ShowPlayers() {
        Members first, second;
        for (auto& member : _listedPlayers) {
            if (!member->MatchesSearch(_searchText)) continue;
            auto& section = IsInFirstSection(*member) ? first : second;
            section.push_back(member);
        }
        _first.Update(first, false);
        _second.Update(second, false);
        _first.Sort();  // the role of a listed player may have changed
        _second.Sort();
        _hasFirst.Set(_first.Any());
        _hasSecond.Set(_second.Any());
        // The two flags are never true together. With both lists empty, one pending request means
        // loading and none means no results. As soon as one player is shown both are false, even
        // while a further page is on its way.
        _isLoading.Set(_pendingRequests > 0 && first.empty() && second.empty());
        _noResults.Set(_pendingRequests == 0 && first.empty() && second.empty());
    }
    // Compares ids, because each answer from the server produces new model objects for the same
    // players.
    bool IsListed(int userId) const {
        return std::ranges::any_of(
            _listedPlayers, [=](auto& member) { return member->PlayerModel->UserId == userId; });
    }

    // The players loaded so far, including those whom the search text hides at the moment.
    Members _listedPlayers;
    int _pendingRequests = 0;  // requests that the server hasn't answered yet
    Observable<Text> _searchText{""};

private:
    ObservableList<Ref<GameRoomMemberModel>> _first, _second;
    Observable<bool> _hasFirst, _hasSecond, _isLoading, _noResults;
    // OnSearch is virtual, so the call reaches the override in GameRoomMemberListPopup. In the
    // invite list it does nothing, as typing already filters the loaded friends there.
    Observable<Action<>> _onSearch{{this, &PeoplePopup::OnSearch}};
};

// The members of the room. Those who are online come first.
class GameRoomMemberListPopup final : public PeoplePopup {
public:
    void ProcessConfig() override {
        PeoplePopup::ProcessConfig();
        // OnRoomChanged updates the roles of listed players but removes nobody, so without this
        // handler a removed member would stay in the list.
        _connections += Controller().MemberKicked.Connect([this](int userId) {
            std::erase_if(
                _listedPlayers, [=](auto& member) { return member->PlayerModel->UserId == userId; });
            ShowPlayers();
        });
        // The search text is still empty here, so this asks for the first page of all members.
        Search(0);
    }

private:
    static constexpr float SUBMIT_SEARCH_DELAY = 1.5f;  // seconds

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _onInvite);
        PeoplePopup::Fields(binder);
    }
    bool IsInFirstSection(const GameRoomMemberModel& member) const override { return member.IsOnline; }
    void OpenProfile(const GameRoomMemberModel& member) override {
        OpenMemberInfoPopup(ConfigAs<Config>().Controller, member.PlayerModel, "PlayerInfo_MemberList");
    }
    void StartGame(const GameRoomMemberModel& member) override {
        Controller().StartGame(member.PlayerModel->UserId, "MemberList");
    }

    // RoomPopup::ProcessConfig calls this before the first request, while the list is empty and
    // nothing is pending, which sets the flag for no results. Search(0) follows in the same
    // ProcessConfig, raises _pendingRequests to 1 and shows the list again, now as loading.
    void OnRoomChanged() override {
        PeoplePopup::OnRoomChanged();
        for (auto& member : _listedPlayers) {
            member->Role = Room().GetMemberRole(member->PlayerModel->UserId);
            member->RaiseChange();
        }
        ShowPlayers();
    }
    // Filters the loaded members at once and asks the server only after a pause. Each change drops
    // the running timer, so typing "a", "an", "ann" quickly leads to a single search for "ann". If
    // the text returns to the one searched last, no timer is started.
    void OnSearchTextChange() override {
        ShowPlayers();
        _searchTimeout.Dispose();
        if (_searchText.Value() != _lastSearchText) {
            _searchTimeout = TickerTimeout(SUBMIT_SEARCH_DELAY, [this] { Search(0); });
        }
    }
    // Submitting skips the pause. Search drops the timer, so the same text isn't requested a
    // second time when the pause would have ended.
    void OnSearch() override {
        if (_searchText.Value() != _lastSearchText) Search(0);
    }
    // Called when the last row of either list comes into view. The end of the online list counts
    // only if no matching offline member follows below it.
    void LastItemReached(const GameRoomMemberModel& member) override {
        const auto followsBelow = [this](auto& other) {
            return !other->IsOnline && other->MatchesSearch(_lastSearchText);
        };
        // This is only the end of the members who are online.
        if (member.IsOnline && std::ranges::any_of(_listedPlayers, followsBelow)) return;
        // The next page begins after the members that the server has already found for this text.
        const int next = int(std::ranges::count_if(
            _listedPlayers, [this](auto& known) { return known->MatchesOnServer(_lastSearchText); }));
        // Asks for one page at a time, and not while a new search is about to start. If the first
        // page brought 50 members, `next` is 50 and differs from the last start, 0. If the page
        // from 50 then adds nobody, `next` is still 50 and equals the last start, so the requests
        // end. After a failed request _lastPageStart is empty, which differs from any number, so
        // the page can be requested again.
        if (_pendingRequests == 0 && !_searchTimeout && next != _lastPageStart) Search(next);
    }

    // Requests the members that match the current text, beginning at the offset `from`. The text
    // and the offset are stored before sending, because the answer and LastItemReached are checked
    // against them.
    void Search(int from) {
        _searchTimeout.Dispose();
        _lastSearchText = _searchText;
        _lastPageStart = from;
        auto request = Api::ListMembers(Room().Id).With("from", Concat(from));
        if (!_lastSearchText.Empty()) request.AddParameter("q", _lastSearchText);
        ++_pendingRequests;
        // The lambda keeps its own copy of the text. An answer to an earlier text still lowers the
        // count of pending requests, but its members are dropped, since they would mix with the
        // results of the newer search.
        RequestRoomData(this, std::move(request), [=, this, text = _lastSearchText](auto page, auto) {
            --_pendingRequests;
            if (!page) {
                // The page is requested again when the player next reaches the end of the list.
                _lastPageStart.reset();
            } else if (text == _lastSearchText) {
                AddPage(*page, from);
            }
            ShowPlayers();
        });
        // Shows the loading state right away if no loaded member matches the text.
        ShowPlayers();
    }
    // Adds a page to the loaded members. Page 0 starts the server's results for the text afresh,
    // and later pages are appended.
    void AddPage(const GameRoomMembersResponse& page, int from) {
        // The other members stay. Some of them match the text by their name in the player's address book,
        // which the server doesn't know.
        if (from == 0) {
            // LastItemReached takes the next offset from the number of listed members that match
            // on the server. If 30 matches from earlier searches stayed beside a first page of 50
            // others, the offset would be 80 instead of 50, and 30 members would be skipped.
            std::erase_if(
                _listedPlayers, [this](auto& member) { return member->MatchesOnServer(_lastSearchText); });
        }
        for (auto& dto : page.Members) {
            // Pages go by offset, so they can overlap if members join or leave between two
            // requests. A second entry would show the player twice and also make the next offset
            // too large.
            if (IsListed(dto->UserId)) continue;
            // Any role other than the two below counts as MEMBER. It is never NONE, since NONE
            // would make the row offer an invitation to someone who is already in the room.
            Role role = Role::MEMBER;
            if (dto->Role == GameRoomMembershipRoles::Leader) role = Role::LEADER;
            if (dto->Role == GameRoomMembershipRoles::Admin) role = Role::ADMIN;
            auto& member = *_listedPlayers.emplace_back(
                Make<GameRoomMemberModel>(PlayerOf(*dto), dto->DisplayName, role));
            member.IsOnline = dto->IsOnline;
        }
    }

    // The text of the latest request. _searchText can be ahead of it while the player is typing.
    Text _lastSearchText = "";
    std::optional<int> _lastPageStart;  // where the last requested page begins
    // While it runs, a search for a newer text is due, so LastItemReached requests no further page
    // of the old one.
    TickerTimeout _searchTimeout;
    Observable<Action<>> _onInvite{[this] { OpenRoomPopup("GameRoomInviteList", ScreensArchive); }};
};

// The player's friends. Those who aren't in the room come first and can be invited. A player without friends
// sees recent opponents instead.
class GameRoomInviteListPopup final : public PeoplePopup {
public:
    void ProcessConfig() override {
        PeoplePopup::ProcessConfig();
        const DateTime today = Today();
        // A player can be invited to a room once a day.
        if (Controller().InvitationDate != today) {
            // The date is stored together with the clearing. Otherwise each opening of the popup
            // would clear the set and offer the same invitations again on the same day.
            Controller().InvitationDate = today;
            Controller().InvitedUserIds.clear();
        }
        _canShareLink.Set(Service<IShareService>()->IsAvailable());
        auto menu = Make<DropdownModel>();
        for (auto& order : Orders) menu->Elements.push_back(LocalizableString{order.textKey}.Localize());
        // The menu entries were added in the order of Orders, so the chosen index can be used for
        // it directly. The current list stays visible until the friends arrive in the new order.
        menu->OnSelected = [this](int chosen) {
            _order = Orders[chosen].order;
            GetFriends(AllFriends);
        };
        _sortMenu.Set(menu);
        RequestPlayers();
        // RequestPlayers only sets _pendingRequests, so the loading state needs this call to
        // appear.
        ShowPlayers();
    }
    // An empty list is left to the request made by ProcessConfig.
    void OnEnabled() override {
        PeoplePopup::OnEnabled();
        // The player may have come back from a profile, and added or blocked a friend there.
        if (!_listedPlayers.empty()) RequestPlayers();
    }

private:
    static constexpr int PLAYERS_LIST_SIZE = 100;
    static constexpr struct {
        FriendSortOrder order;
        const char* textKey;
    } Orders[] = {{FriendSortOrder::ALPHABETICALLY, "FRIENDS_SORT_NAME"},
        {FriendSortOrder::ACTIVE_FIRST, "FRIENDS_SORT_ACTIVITY"},
        {FriendSortOrder::AVG_WORD_SCORE, "FRIENDS_SORT_SCORE"}};

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _canShareLink, _onNativeSharePressed, _sortMenu);
        PeoplePopup::Fields(binder);
    }

    bool IsInFirstSection(const GameRoomMemberModel& member) const override {
        return member.Role == Role::NONE;
    }
    void OpenProfile(const GameRoomMemberModel& member) override {
        Service<ILexaroPlayerService>()->ShowPlayerProfile(member.PlayerModel->UserId);
    }
    void StartGame(const GameRoomMemberModel& member) override {
        Controller().StartGame(member.PlayerModel->UserId, "InviteFriend");
    }

    // Loads the ids of the known members first and then the friends, because ShowFriends needs the
    // ids to tell who is in the room. If the first request fails, the friends are still loaded,
    // with the ids from an earlier answer or with none. The count is set to 1 rather than raised:
    // it stands for both steps together, and ShowFriends sets it back to 0.
    void RequestPlayers() {
        _pendingRequests = 1;
        RequestRoomData(this, Api::GetMembersSummary(Room().Id), [this](auto summary, auto) {
            if (summary) {
                _roomFriendIds = summary->UserIds;
            } else {
                Log::Error(
                    "Member summary request failed in game room invite popup", {{"gameroom_id", Room().Id}});
            }
            GetFriends(AllFriends);
        });
    }
    // Asks for the friends in the chosen order. If there are none, it asks once more for recent
    // opponents. The test of `filter` ends this after one step: a second empty answer goes to
    // ShowFriends, which then shows that there are no results.
    void GetFriends(FriendFilters filter) {
        FriendsQuery query(_order, PLAYERS_LIST_SIZE, filter, {}, ExpirationCacheType::LONG_EXPIRATION);
        if (_order != FriendSortOrder::AVG_WORD_SCORE) {
            query.Request->SortOptions = FriendSortOptions::NO_DEVALUATE_CURRENT_OPPONENTS;
        }
        Service<ISocialPlayerService>()->Get(
            query, [self = Weak(this), filter, order = _order](const ISocialPlayerService::Friends& friends) {
                // Drops the answer if the popup is gone or the player has chosen another order
                // meanwhile. In the second case, the query for the new order fills the list.
                if (!self || self->_order != order) return;
                // A cancelled query is sent again with the same filter, so that it counts neither
                // as an error nor as a player without friends.
                if (WasCancelled(friends)) return self->GetFriends(filter);
                if (!friends.IsSuccess()) {
                    Log::Error("Friend query failed when trying to fill list for invites to the gameroom");
                    // The list stays as it is.
                    if (!self->_listedPlayers.empty()) {
                        self->_pendingRequests = 0;
                        return self->ShowPlayers();
                    }
                } else if (friends.Data.Items.empty() && filter == AllFriends) {
                    return self->GetFriends(FriendFilters::RECENT_OPPONENTS);
                }
                self->ShowFriends(friends.Data.Items);
            });
    }
    // Replaces the whole list with new members. What has to survive this, such as today's
    // invitations, is read from the controller.
    void ShowFriends(const std::vector<Ref<FriendsModuleUser>>& friends) {
        _listedPlayers.clear();
        for (auto& user : friends) {
            const int id = user->User->UserId;
            if (Service<IBotService>()->IsPracticeBot(id)) continue;
            // Only ids from the summary are looked up in the room. Everyone else gets NONE, which
            // puts them in the first list with an offer to invite.
            const Role role = std::ranges::count(_roomFriendIds, id) ? Room().GetMemberRole(id) : Role::NONE;
            auto& member = *_listedPlayers.emplace_back(Make<GameRoomMemberModel>(
                Make<LexaroPlayerModel>(*user->User), user->User->DisplayName, role));
            member.Invited = Controller().InvitedUserIds.contains(id);
            // The size is read after the player was added, so places begin at 1, and skipped bots
            // leave no gap: if the second of three users is a bot, the others get 1 and 2. In the
            // alphabetical order Place stays 0 and the names decide.
            if (_order != FriendSortOrder::ALPHABETICALLY) member.Place = int(_listedPlayers.size());
        }
        _pendingRequests = 0;
        ShowPlayers();
    }

    std::vector<int> _roomFriendIds;  // the members whom the player knows
    FriendSortOrder _order = Orders[0].order;
    Observable<Ref<DropdownModel>> _sortMenu;
    Observable<bool> _canShareLink;
    Observable<Action<>> _onNativeSharePressed{
        [] { Service<IShareService>()->ShareLink(ShareApplication::Share); }};
};

// A row in either list. It derives its fields from the member whenever the model changes, and
// passes presses and the end of the list on to the popup that contains it.
class GameRoomMemberVM final : public ViewModel<GameRoomMemberModel>, public IPaginableOnLastItem {
    // The button beside a player.
    enum class Offer : int32_t { NONE = 0, PLAY = 1, INVITE = 2, INVITED = 3 };

    // The order of the tests matters. The player is listed among the members too, so the own row
    // is sorted out first. A friend who was invited and has since joined has a role, and so gets
    // PLAY although Invited is still set.
    static Offer OfferFor(const GameRoomMemberModel& member) {
        if (member.PlayerModel->IsSelf()) return Offer::NONE;
        if (member.Role != Role::NONE) return Offer::PLAY;
        return member.Invited ? Offer::INVITED : Offer::INVITE;
    }

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _playerModel, _name, _memberRole, _avgScore, _avgScoreNull, _isFriend,
            _canBeAsked, _offer, _onProfile, _onStartGame, _onInvite);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        auto& member = *Model();
        auto& player = member.PlayerModel;
        node->name = Concat("Member-", player->UserId);
        // A change of the role or the invitation leaves the player the same, so the player is set
        // only when it is another object.
        if (_playerModel.Value() != player) _playerModel.Set(player);
        _name.Set(player->DisplayNameOrYou());
        _memberRole.Set(member.Role);
        _avgScore.Set(player->PlayerAttributes.Get(AverageScoreKey));
        _avgScoreNull.Set(_avgScore.Value().Empty());
        _isFriend.Set(member.IsFriend());
        _canBeAsked.Set(member.Role == Role::NONE);
        _offer.Set(OfferFor(member));
    }
    // Looked up at each use, because the row isn't tied to one kind of popup. It works only for
    // rows placed beneath a PeoplePopup.
    PeoplePopup& List() const { return *node->GetInParents<PeoplePopup>(); }
    void OnEnterViewportAsLastItem() override { List().LastItemReached(*Model()); }

    Observable<Ref<LexaroPlayerModel>> _playerModel;
    Observable<Text> _name, _avgScore;
    Observable<bool> _avgScoreNull, _isFriend, _canBeAsked;
    Observable<Role> _memberRole;
    Observable<Offer> _offer;
    Observable<Action<>> _onProfile{[this] { List().OpenProfile(*Model()); }};
    Observable<Action<>> _onStartGame{[this] { List().StartGame(*Model()); }};
    Observable<Action<>> _onInvite{[this] { List().Invite(Model()); }};
};

// ---- One member ----

class GameRoomsKickMemberConfirmationPopup final : public ConfirmationPopupContent {
public:
    // `accepted` goes to the base config as the action of the confirmation. This config adds just
    // the name that the question shows.
    struct Config : ConfirmationPopupContent::Config {
        Text UserName;
        Config(Text userName, Action<> accepted)
            : ConfirmationPopupContent::Config(
                  "GameRooms_KickOutPopup", RoomPopup::PopupsArchive, std::move(accepted)),
              UserName(std::move(userName)) {}
    };

    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        _userName.Set(ConfigAs<Config>().UserName);
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _userName);
        PopupContent::Fields(binder);
    }
    Observable<Text> _userName;
};

// Reads the member's data once when it opens. Unlike the room popups, it doesn't listen for
// changes of the room.
class MemberInfoPopupContent final : public UserSettingsPopupContent {
public:
    struct Config : PopupConfig {
        Ref<GameRoomController> Room;
        Ref<LexaroPlayerModel> User;
        Text Funnel;  // reported when the player starts a game from here
        Config() : PopupConfig("MemberInfoPopupContent", "popups/chatroom.ab") {}
    };

    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        auto& config = ConfigAs<Config>();
        _playerModel.Set(config.User);
        _playerName.Set(config.User->DisplayName());
        _playerRole.Set(config.Room->Model->GetMemberRole(config.User->UserId));
        _playerAverageScore.Set(config.User->PlayerAttributes.Get(AverageScoreKey));
        _showAverageScore.Set(!_playerAverageScore.Value().Empty());
        _lastSeen.Set(GetLastSeenText(config.User->LastSeen));
        // Has to come after _playerRole is set, because GetSettingsForPlayer compares that role
        // with the player's own.
        ShowSettings(GetSettingsForPlayer());
    }
    void OnOutroAfterAcceptComplete() override {
        auto& config = ConfigAs<Config>();
        config.Room->StartGame(config.User->UserId, config.Funnel);
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _playerModel, _playerName, _playerRole, _playerAverageScore, _showAverageScore,
            _lastSeen);
        UserSettingsPopupContent::Fields(binder);
    }

    // FormattedTimeSince returns a text that is already localized, so the case of a player who is
    // online is recognized by comparing it with the localized "JUST_NOW". Any other text is
    // inserted into the phrase for the past.
    static Text GetLastSeenText(std::optional<DateTime> lastSeen) {
        const Text since = FormattedTimeSince(lastSeen);
        if (since == "JUST_NOW"_text.Localize()) return "LAST_PLAYED_ONLINE_NOW"_text.Localize();
        return Format("LAST_PLAYED_X_AGO"_text.Localize(), since);
    }

    // Starts with the basic settings and adds what the player's role allows: a switch for admin
    // rights if the player is the leader, and a button to remove a member of lower rank.
    UserSettings GetSettingsForPlayer() {
        // Local copies, so that the lambdas below hold the room and the user themselves and don't
        // depend on the popup.
        const auto room = ConfigAs<Config>().Room;
        const auto user = ConfigAs<Config>().User;
        const int id = user->UserId;
        auto settings = UserSettingsPopupModel{.User = user}.GetBasicSettings();
        if (room->Model->SelfRole() == Role::LEADER) {
            settings.push_back(UserSettingsModel::Switch(
                UserSettingsId::PROMOTE_USER, [=] { return room->Model->AdminIds.contains(id); },
                [=](bool isAdmin) { room->SetAdmin(id, isAdmin); }));
        }
        // The leader can remove admins, and both can remove other members.
        if (room->Model->SelfRole() < _playerRole.Value()) {
            // Lower role values stand for higher ranks, and the comparison is strict, so an admin
            // gets no button for another admin. The action runs from the confirmation popup, when
            // this popup may already be gone: the room is held for the removal, and the popup only
            // weakly for closing it.
            const Action<> kick = [=, self = Weak(this)] {
                room->Kick(id);
                if (self) self->DestroyPopup();
            };
            // The button removes nobody itself. It opens the confirmation, which receives `kick`
            // as its action.
            settings.push_back(UserSettingsModel::Button(UserSettingsId::KICK_USER, [=] {
                Service<IPopupsService>()->OpenPopup(
                    Make<GameRoomsKickMemberConfirmationPopup::Config>(user->DisplayName(), kick));
            }));
        }
        return settings;
    }

    Observable<Ref<LexaroPlayerModel>> _playerModel;
    Observable<Text> _playerName, _playerAverageScore, _lastSeen;
    Observable<bool> _showAverageScore;
    Observable<Role> _playerRole;
};

}

// Does nothing for the player's own entry, so callers can pass any member without checking.
void OpenMemberInfoPopup(
    const Ref<GameRoomController>& room, const Ref<LexaroPlayerModel>& member, const Text& funnel) {
    if (member->IsSelf()) return;
    auto config = Make<MemberInfoPopupContent::Config>();
    config->Room = room;
    config->User = member;
    config->Funnel = funnel;
    Service<IPopupsService>()->OpenPopup(config);
}

// The classes above are visible only in this file, so a new view here has to be added to this
// list.
void RegisterRoomMemberViews() {
    REGISTER_PARTS(GameRoomMemberListPopup, GameRoomInviteListPopup, GameRoomMemberVM,
        GameRoomsKickMemberConfirmationPopup, MemberInfoPopupContent);
}

}
