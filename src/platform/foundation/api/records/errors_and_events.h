// Records for versions, errors and server events.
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
    // "5.2" is 5.2.0, and "" is 0.0.0. Throws if there is anything but numbers.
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

// Tells why a request has failed. To compare errors, use ErrorRow::Is, which compares the codes: two Refs are
// only equal if they point to the same object.
struct Error : Record {
    int ErrorCode = 0;
    int StatusCode = 0;  // an HTTP status, or one of the server's own
    Text Message;
    Text StackTrace;

    Error() = default;
    Error(int errorCode, Text message, int statusCode, Text stackTrace = {})
        : ErrorCode(errorCode),
          StatusCode(statusCode),
          Message(std::move(message)),
          StackTrace(std::move(stackTrace)) {}

    // Returns a copy with " - " and the supplement after the message.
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

// An event that the server pushes to one player: the name of the event's record, and the record itself.
struct ServerEvent : Record {
    int UserId = 0;
    Text Type;
    Text Base64Data;
    Text UniqueId;  // new for each sending, so that duplicates can be recognised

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

// The error that a callback gets when it is dropped without being called. It must not be null, because that
// would mean success.
template <>
struct FailedAnswer<Ref<Kindrel::Error>> {
    static Ref<Kindrel::Error> Value();
};
}
