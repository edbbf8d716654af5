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
struct Talker : Server::Testing::Client {
    const int id;

    Talker(const std::string& url, const Text& name) : Client(url), id(Register(name)->Id) {}
    explicit Talker(const Text& name) : Talker(Service<NetworkService>()->BaseUrl, name) {}

    // Returns null if the server refuses the message.
    Ref<ChatMessageDto> Say(const Text& roomId, const Text& text) const {
        SendMessageRequest request;
        request.RoomId = roomId;
        request.Message = text;
        auto answer = Post<SendMessageResponse>("chatroom/sendMessage", request);
        return answer ? answer->SentMessage : nullptr;
    }
    // All messages in the room, joined by " | ".
    std::string Read(const Text& roomId) const {
        ReadMessagesRequest request;
        request.RoomId = roomId;
        auto answer = Post<ReadMessagesResponse>("chatroom/readMessages", request);
        if (!answer) return "refused";
        std::string all;
        for (auto& message : answer->ChatMessages) {
            const Text text = message->IsHidden ? Text("hidden") : message->Message;
            all += Concat(all.empty() ? "" : " | ", text);
        }
        return all;
    }
};

struct RunningChat : RunningMatch {
    // Waits until the server pushes the messages of the room to the client.
    void AwaitChannel(const Text& roomId) {
        auto open = Make<bool>();
        Service<IPusherService>()->Subscribe(
            ChatRoomIdGenerator::GetChannelName(roomId), [open](const Ref<Error>& error) { *open = !error; });
        Until([&] { return *open; });
    }
    static bool Shows(std::string_view node, std::string_view text) {
        return Sees(node) && Reads(node).find(text) != std::string::npos;
    }
    // Writes a message into the chat on the screen, and sends it.
    void Write(std::string_view text) {
        Hand::Type(text);
        Hand::Press(Key::Enter);
        Wait(0.2);
    }
};

}
