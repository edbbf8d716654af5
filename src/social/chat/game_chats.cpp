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

// None while somebody is still looked for.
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

// The game with just these opponents that was played last.
static Ref<GameDetailDto> GetGameFromPlayers(const ChatMembers& members) {
    Ref<GameDetailDto> latest;
    for (auto& game : Service<IGameDataService>()->Games()) {
        const bool fits = game->Players.size() == members.size() + 1 &&
            std::ranges::all_of(members, [&](auto& member) { return bool(game->Player(member->UserId)); });
        if (fits && (!latest || game->LastTurnDate > latest->LastTurnDate)) latest = game;
    }
    return latest;
}

static Ref<ChatRoomConfig> ConfigOf(GameMode mode, bool isMultiplayer) {
    if (GameModeExtensions::IsDuel(mode)) return Settings::ChatOfDuels();
    auto config = ChatRoomController::DefaultConfig(isMultiplayer ? "Multiplayer" : "Versus");
    config->CharacterLimit = 140;
    return (isMultiplayer ? Settings::ChatOfGroupMatches : Settings::ChatOfMatches).Or(config);
}

// Beside the board. Without one (the match is over, or he hasn't begun it yet) the chat alone.
static void OpenChat(const Ref<ChatRoomModel>& room, int senderId) {
    const auto game = GetGameFromPlayers(room->Users);
    if (game && !game->IsGameOver() && !Service<ILexaroTurnService>()->CanShowMatchTransition(game)) {
        Service<IDeepLinkService>()->GenerateDeepLink(TopLevelRoute::NEWCHAT, senderId, game->GameId);
    } else {
        const auto chat = Make<ChatRoomPopupConfig>(
            Make<ChatRoomController>(room, ConfigOf(GameMode::MODERN, room->Users.size() > 1)));
        Service<IPopupsService> popups;
        // another's, whose place it takes
        if (popups->CurrentPopupName() == chat->assetName) popups->CloseTopmostPopupNoBlackout();
        popups->OpenPopup(chat);
    }
}

static void OnShowToast(const ChatRoomMessageModel& message, const Ref<ChatRoomModel>& room) {
    using enum MessageViewTemplate;
    const auto view = message.MessageViewTemplate;
    if (view != TEXT_OPPONENT && view != EMOTE_OPPONENT && view != PHRASE_OPPONENT) return;
    auto isElsewhere = [room, senderId = message.SenderId] {
        auto open = Service<ILexaroTurnService>()->GameDetailDto();
        return !room->IsOnScreen && (!open || !open->Player(senderId));
    };
    if (!isElsewhere()) return;  // or it would wait, and tell of what he has read when he leaves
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

// Not subscribed to yet. Null for a game that the player plays alone.
static Ref<ChatRoomModel> RoomOf(const GameDetailDto& game) {
    const auto members = GetMembers(game);
    if (members.empty()) return nullptr;
    return Service<ChatRoomService>()->GetOrCreateChatRoomModel(
        game.ChatRoomId(), members, {EMessageChannelSubscriptionMethod::Manual, OnShowToast});
}

void CreateChatRooms(const std::vector<Ref<GameDetailDto>>& games) {
    std::vector<Ref<ChatRoomModel>> rooms;
    for (auto& game : games) {
        if (auto room = RoomOf(*game)) rooms.push_back(room);
    }
    Service<ChatRoomService>()->SubscribeToPusherChannels(rooms);
}

Ref<ChatRoomController> CreateChatRoomController(GameMode mode) {
    auto game = Service<ILexaroTurnService>()->GameDetailDto();
    auto room = game ? RoomOf(*game) : nullptr;
    if (!room) return nullptr;
    Service<ChatRoomService>()->SubscribeToPusherChannels({room});
    return Make<ChatRoomController>(room, ConfigOf(mode, room->Users.size() > 1));
}

}
