// For tests of chats: players on other devices, and a client that can see and write messages.
#pragma once
#include "engine/hand.h"
#include "match/board/testing.h"
#include "platform/network/api/pusher_service.h"
#include "platform/network/network_service.h"
#include "server/core/testing.h"
#include "social/api/records/chat_room_ids.h"
#include "social/api/records/chat_rooms.h"

namespace Lexaro {

// A player on another device.
struct Talker : Server::Testing::Player {
    Talker(const std::string& url, const Text& name) : Player(url, name) {}
    explicit Talker(const Text& name) : Talker(Service<NetworkService>()->BaseUrl, name) {}

    // Returns null if the server refuses the message.
    Ref<ChatMessageDto> SendMessage(const Text& roomId, const Text& text) const {
        SendMessageRequest request;
        request.RoomId = roomId;
        request.Message = text;
        auto answer = Post<SendMessageResponse>("chatroom/sendMessage", request);
        return answer ? answer->SentMessage : nullptr;
    }
    // All messages in the room, joined by " | ". "refused" if the player may not read them.
    std::string ReadMessages(const Text& roomId) const {
        ReadMessagesRequest request;
        request.RoomId = roomId;
        auto answer = Post<ReadMessagesResponse>("chatroom/readMessages", request);
        if (!answer) return "refused";
        std::string texts;
        for (auto& message : answer->ChatMessages) {
            const Text text = message->IsHidden ? Text("hidden") : message->Message;
            texts += Concat(texts.empty() ? "" : " | ", text);
        }
        return texts;
    }
};

struct RunningChat : RunningMatch {
    // Waits until the server pushes the messages of the room to the client.
    void AwaitChannel(const Text& roomId) {
        auto isSubscribed = Make<bool>();
        Service<IPusherService>()->Subscribe(ChatRoomIdGenerator::GetChannelName(roomId),
            [isSubscribed](const Ref<Error>& error) { *isSubscribed = !error; });
        WaitUntil([&] { return *isSubscribed; });
    }
    // Writes a message into the chat on the screen, and sends it.
    void WriteMessage(std::string_view text) {
        Hand::Type(text);
        Hand::Press(Key::Enter);
        Wait(0.2);
    }
};

}
