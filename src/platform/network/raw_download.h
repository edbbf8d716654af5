// Downloads files of any size from any server to the disk. A file comes in pieces, so an interrupted download
// continues where it stopped, even after a restart of the program.
//
//   auto failure = std::make_shared<Ref<Error>>();
//   co_await DownloadRawContentToFile(url, file, failure);
#pragma once
#include "base/routine.h"
#include "engine/http.h"
#include "platform/foundation/error_row.h"

namespace Kindrel {

struct DownloadRawContentStartedDomainEvent {
    Text DownloadURL;
};
struct DownloadRawContentProgressEvent {
    Text DownloadURL;
    int64_t DownloadSizeInBytes = 0;
    float Progress = 0;  // 0 to 1
};
// Raised when the whole file has been downloaded.
struct DownloadRawContentEndedDomainEvent {
    Text DownloadURL;
    uint64_t DownloadSizeInBytes = 0;
};

// Without a network, the download waits. At the end, `failure` is null if the file is complete.
Routine DownloadRawContentToFile(
    std::string url, std::filesystem::path file, std::shared_ptr<Ref<Error>> failure);

// Sends a request, and repeats it until the server answers. `answer` stays empty if all downloads are
// cancelled.
Routine FetchRawContent(
    Engine::HttpRequest request, std::shared_ptr<std::optional<Engine::HttpResponse>> answer);

void CancelAllDownloads();  // each download ends with UserCancelledOperation

}
