#include "social/chat/game_chats.h"

#include "app/lobby/api/enums/lobby.h"
#include "app/popups/api/toasts.h"
#include "framework/shell/api/popups_service.h"
#include "match/core/api/game_modes.h"
#include "match/core/api/turn_service.h"
#include "metagame/api/player_service.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/games/api/deep_link_service.h"
#include "platform/games/api/game_data_service.h"
#include "rules/play/api/records/game.h"
#include "social/api/records/chat_json.h"
#include "social/chat/chat_views.h"

namespace Lexaro::GameChats {

// The opponents. Empty while the server is still looking for one of them.
static ChatMembers GetMembers(const GameDetailDto& game) {
    ChatMembers members;
    for (auto& player : game.Players) {
        if (player->UserId <= 0) return {};
        if (!LexaroPlayerServiceHelper::GetIsSelf(player->UserId)) {
            members.push_back(Service<ILexaroPlayerService>()->GetPlayer(player->UserId));
        }
    }
    return members;
}

// ---- Toasts ----

// Of the games with exactly these opponents, returns the one with the latest turn.
static Ref<GameDetailDto> GetGameFromPlayers(const ChatMembers& members) {
    Ref<GameDetailDto> latest;
    for (auto& game : Service<IGameDataService>()->Games()) {
        const bool isMatch = game->Players.size() == members.size() + 1 &&
            std::ranges::all_of(members, [&](auto& member) { return bool(game->Player(member->UserId)); });
        if (isMatch && (!latest || game->LastTurnDate > latest->LastTurnDate)) latest = game;
    }
    return latest;
}

static Ref<ChatRoomConfig> ChatConfigOf(GameMode mode, bool isMultiplayer) {
    if (GameModeExtensions::IsDuel(mode)) return Settings::ChatOfDuels();
    auto config = ChatRoomController::DefaultConfig(isMultiplayer ? "Multiplayer" : "Versus");
    config->CharacterLimit = 140;
    return (isMultiplayer ? Settings::ChatOfGroupMatches : Settings::ChatOfMatches).Or(config);
}

// Opens the chat beside the board of its match. If the match is over, or if the player hasn't begun it yet,
// the chat opens as a popup without the board.
static void OpenChat(const Ref<ChatRoomModel>& room, int senderId) {
    const auto game = GetGameFromPlayers(room->Users);
    if (game && !game->IsGameOver() && !Service<ILexaroTurnService>()->CanShowMatchTransition(game)) {
        Service<IDeepLinkService>()->GenerateDeepLink(TopLevelRoute::NEWCHAT, senderId, game->GameId);
    } else {
        const auto chat = Make<ChatRoomPopupConfig>(
            Make<ChatRoomController>(room, ChatConfigOf(GameMode::MODERN, room->Users.size() > 1)));
        Service<IPopupsService> popups;
        // If the popup with another chat is open, it is replaced.
        if (popups->CurrentPopupName() == chat->assetName) popups->CloseTopmostPopupNoBlackout();
        popups->OpenPopup(chat);
    }
}

static void OnShowToast(const ChatRoomMessageModel& message, const Ref<ChatRoomModel>& room) {
    using enum MessageViewTemplate;
    const auto view = message.MessageViewTemplate;
    if (view != TEXT_OPPONENT && view != EMOTE_OPPONENT && view != PHRASE_OPPONENT) return;
    // True if the player sees neither this chat nor a match with the sender.
    auto isElsewhere = [room, senderId = message.SenderId] {
        auto openGame = Service<ILexaroTurnService>()->GameDetailDto();
        return !room->IsOnScreen && (!openGame || !openGame->Player(senderId));
    };
    // A toast may have to wait until the player has left the chat. It would then report a message that the
    // player has read already.
    if (!isElsewhere()) return;
    Service<ILexaroPlayerService>()->GetPlayer(
        message.SenderId, [room, isElsewhere](const Ref<LexaroPlayerModel>& sender) {
            if (!sender) return;
            auto toast = Make<PlayerToastModel>();
            toast->ToastMessage = ToastMessage::NEW_CHAT_MESSAGE;
            toast->Priority = ToastPriorities::CHAT;
            toast->MessageParameters = sender->DisplayName();
            toast->RefPlayer = sender;
            toast->RefId = Concat(sender->UserId);
            toast->TestValid = isElsewhere;
            toast->ToastSelected = [room, senderId = sender->UserId] { OpenChat(room, senderId); };
            Service<IToastService>()->QueueToast(toast);
        });
}

// ---- Rooms ----

// Doesn't subscribe to the room's channel. Returns null if the game has no opponents.
static Ref<ChatRoomModel> GetOrCreateRoom(const GameDetailDto& game) {
    const auto members = GetMembers(game);
    if (members.empty()) return nullptr;
    return Service<ChatRoomService>()->GetOrCreateChatRoomModel(
        game.ChatRoomId(), members, {EMessageChannelSubscriptionMethod::Manual, OnShowToast});
}

void CreateChatRooms(const std::vector<Ref<GameDetailDto>>& games) {
    std::vector<Ref<ChatRoomModel>> rooms;
    for (auto& game : games) {
        if (auto room = GetOrCreateRoom(*game)) rooms.push_back(room);
    }
    Service<ChatRoomService>()->SubscribeToPusherChannels(rooms);
}

Ref<ChatRoomController> CreateChatRoomController(GameMode mode) {
    auto game = Service<ILexaroTurnService>()->GameDetailDto();
    auto room = game ? GetOrCreateRoom(*game) : nullptr;
    if (!room) return nullptr;
    Service<ChatRoomService>()->SubscribeToPusherChannels({room});
    return Make<ChatRoomController>(room, ChatConfigOf(mode, room->Users.size() > 1));
}

}
