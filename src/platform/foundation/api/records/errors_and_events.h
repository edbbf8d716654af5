#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/server_event_utils.h"

namespace Kindrel {

struct ClientVersion : Record {
    int MajorVersion = 0;
    int MinorVersion = 0;
    int Revision = 0;

    ClientVersion() = default;
    ClientVersion(int major, int minor, int revision = 0)
        : MajorVersion(major), MinorVersion(minor), Revision(revision) {}
    // "5.2" is 5.2.0, "" 0.0.0; throws for anything but numbers
    explicit ClientVersion(std::string_view text);
    static Ref<ClientVersion> TryCreate(std::string_view text);  // null for "" and for anything but numbers

    std::string ToString() const { return Concat(MajorVersion, ".", MinorVersion, ".", Revision); }
    friend auto operator<=>(const ClientVersion& a, const ClientVersion& b) {
        return std::tie(a.MajorVersion, a.MinorVersion, a.Revision) <=>
            std::tie(b.MajorVersion, b.MinorVersion, b.Revision);
    }
    friend bool operator==(const ClientVersion& a, const ClientVersion& b) { return a <=> b == 0; }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Why a call failed. Two errors are the same only when they are one object: compare codes (ErrorRow::Is).
struct Error : Record {
    int ErrorCode = 0;
    int StatusCode = 0;  // of HTTP, also one without a name there
    Text Message;
    Text StackTrace;

    Error() = default;
    Error(int errorCode, Text message, int statusCode, Text stackTrace = {})
        : ErrorCode(errorCode),
          StatusCode(statusCode),
          Message(std::move(message)),
          StackTrace(std::move(stackTrace)) {}

    // Another one, that says more: " - " and the supplement behind the message.
    Ref<Error> WithMessage(const Text& supplement) const;
    std::string ToString() const;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct FacebookError : Error {
    int FacebookErrorCode = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct FeatureManifestResponse : Record {
    OrderedSet<Text> Manifest;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// What the server pushes to one player: the name of the event's record, and the record itself.
struct ServerEvent : Record {
    int UserId = 0;
    Text Type;
    Text Base64Data;
    Text UniqueId;  // of this sending, so that a second arrival can be told

    ServerEvent() = default;
    ServerEvent(int userId, Text type, Text data)
        : UserId(userId),
          Type(std::move(type)),
          Base64Data(std::move(data)),
          UniqueId(Guid::New().Digits()) {}
    Text ChannelName() const { return ServerEventUtils::GetUserChannelName(UserId); }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ServerTestEvent : Record {
    using ServerEventData = ServerTestEvent;
    int Number = 0;
    Text String;
    bool Boolean = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct StringResponse : Record {
    Text Value;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}

namespace Base {
template <class T>
struct FailedAnswer;  // answer.h

// Callbacks take no error for success: one that is lost must not say so.
template <>
struct FailedAnswer<Ref<Kindrel::Error>> {
    static Ref<Kindrel::Error> Value();
};
}
