/*
 * Defines the static record of each batch and push authorization type, which pairs the type's
 * fields with numbers; recordType() in the header returns these objects.
 */
#include "platform/foundation/api/records/batches.h"

#include "platform/foundation/api/enums/batches.h"

namespace Kindrel {

RECORD(BatchedRequest, MethodName = 1, Method = 2, Content = 3, Headers = 4, QueryParams = 5, Id = 6);
RECORD(BatchedResponse, Data = 101, Version = 102);
RECORD(HeartbeatResponse, Time = 1, MachineName = 2, Version = 3);
RECORD(PusherAuthRequest, ChannelName = 1, SocketId = 2);
RECORD(PusherAuthResponse, Auth = 1, ChannelData = 2);
RECORD(PusherMultiAuthItem, Auth = 1, Channel = 2, ChannelData = 3, IsSuccess = 4, Error = 5);
// SkipAbsent is combined with the number of ChannelNames alone, so SocketId has no such flag.
RECORD(PusherMultiAuthRequest, ChannelNames = 1 | SkipAbsent, SocketId = 2);
RECORD(PusherMultiAuthResponse, Channels = 1 | SkipAbsent);

}
