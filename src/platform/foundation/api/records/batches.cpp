#include "platform/foundation/api/records/batches.h"

#include "platform/foundation/api/enums/batches.h"

namespace Kindrel {

const RecordType BatchedRequest::record = RecordType::Of<BatchedRequest>("BatchedRequest", nullptr, {
    {1, "MethodName", &BatchedRequest::MethodName},
    {2, "Method", &BatchedRequest::Method},
    {3, "Content", &BatchedRequest::Content},
    {4, "Headers", &BatchedRequest::Headers},
    {5, "QueryParams", &BatchedRequest::QueryParams},
    {6, "Id", &BatchedRequest::Id},
});

const RecordType BatchedResponse::record = RecordType::Of<BatchedResponse>("BatchedResponse", &Response::record, {
    {101, "Data", &BatchedResponse::Data},
    {102, "Version", &BatchedResponse::Version},
});

const RecordType HeartbeatResponse::record = RecordType::Of<HeartbeatResponse>("HeartbeatResponse", nullptr, {
    {1, "Time", &HeartbeatResponse::Time},
    {2, "MachineName", &HeartbeatResponse::MachineName},
    {3, "Version", &HeartbeatResponse::Version},
});

const RecordType PusherAuthRequest::record = RecordType::Of<PusherAuthRequest>("PusherAuthRequest", nullptr, {
    {1, "ChannelName", &PusherAuthRequest::ChannelName},
    {2, "SocketId", &PusherAuthRequest::SocketId},
});

const RecordType PusherAuthResponse::record = RecordType::Of<PusherAuthResponse>("PusherAuthResponse", nullptr, {
    {1, "Auth", &PusherAuthResponse::Auth},
    {2, "ChannelData", &PusherAuthResponse::ChannelData},
});

const RecordType PusherMultiAuthItem::record = RecordType::Of<PusherMultiAuthItem>("PusherMultiAuthItem", nullptr, {
    {1, "Auth", &PusherMultiAuthItem::Auth},
    {2, "Channel", &PusherMultiAuthItem::Channel},
    {3, "ChannelData", &PusherMultiAuthItem::ChannelData},
    {4, "IsSuccess", &PusherMultiAuthItem::IsSuccess},
    {5, "Error", &PusherMultiAuthItem::Error},
});

const RecordType PusherMultiAuthRequest::record = RecordType::Of<PusherMultiAuthRequest>("PusherMultiAuthRequest", nullptr, {
    {1, "ChannelNames", &PusherMultiAuthRequest::ChannelNames, SkipAbsent},
    {2, "SocketId", &PusherMultiAuthRequest::SocketId},
});

const RecordType PusherMultiAuthResponse::record = RecordType::Of<PusherMultiAuthResponse>("PusherMultiAuthResponse", nullptr, {
    {1, "Channels", &PusherMultiAuthResponse::Channels, SkipAbsent},
});

}
