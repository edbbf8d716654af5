#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Kindrel {

struct ClientVersion : Record {
    int MajorVersion = 0;
    int MinorVersion = 0;
    int Revision = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ClubEvent : Record {
    Text ClubId;
    Text Type;
    Text Base64Data;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct Error : Record {
    int ErrorCode = 0;
    int StatusCode = 0;
    Text Message;
    Text StackTrace;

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

struct RawServerEvent : Record {
    Text Channel;
    Text Type;
    Text Base64Data;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ServerEvent : Record {
    int UserId = 0;
    Text Type;
    Text Base64Data;
    Text UniqueId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ServerTestEvent : Record {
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
