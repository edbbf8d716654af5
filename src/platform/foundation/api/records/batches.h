// Records for batches of requests, and for the authorization of push channels.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/enums/batches.h"
#include "platform/foundation/api/records/response.h"

namespace Kindrel {

// Describes one HTTP call as data. Headers and QueryParams are maps, so a name has at most one
// value in each.
struct BatchedRequest : Record {
    Text MethodName;
    // The braces value-initialize Method; without them a new request could hold an indeterminate
    // value.
    HttpMethod Method{};
    std::vector<uint8_t> Content;
    OrderedMap<Text, Text> Headers;
    OrderedMap<Text, Text> QueryParams;
    Text Id;

    // One object serves the whole type. Since recordType() is virtual, code that holds only a
    // Record& still reaches the field table of the actual type.
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct BatchedResponse : Response {
    // These are blocks of bytes, not records, so the reader of an entry must know what type to
    // decode.
    std::vector<Bytes> Data;
    Text Version;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct HeartbeatResponse : Record {
    DateTime Time;
    Text MachineName;
    Text Version;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PusherAuthRequest : Record {
    Text ChannelName;
    Text SocketId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PusherAuthResponse : Record {
    Text Auth;
    Text ChannelData;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PusherMultiAuthItem : Record {
    Text Auth;
    Text Channel;
    Text ChannelData;
    // Starts as false, so an item counts as refused until success is set.
    bool IsSuccess = false;
    Text Error;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PusherMultiAuthRequest : Record {
    std::vector<Text> ChannelNames;
    Text SocketId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PusherMultiAuthResponse : Record {
    // Each item has its own IsSuccess and Error, so one answer can mix granted and refused
    // channels.
    std::vector<Ref<PusherMultiAuthItem>> Channels;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
