/*
 * Fetches a word's definition over HTTP: the blocking call sends the request, brings the line ends
 * of the body into one form and leaves the parsing to the derived class, and the asynchronous one
 * runs that same call on a pool thread.
 */
#include "spare/word_definitions.h"

#include "base/routine.h"
#include "engine/http.h"
#include "platform/foundation/log.h"

namespace Lexaro {

void BaseDefinitionService::GetDefinitionAsync(const Text& word, Function<void(Definition)> callback) {
    // Holding a reference keeps the service there until the pool has run this, even if the caller
    // lets go of it.
    RunOnPool([service = RefTo(this), word, callback = std::move(callback)]() mutable {
        Definition definition;
        try {
            definition = service->GetDefinition(word);
        } catch (const std::exception& failure) {
            Log::Error(failure, {{"word", word}});
        }
        callback(std::move(definition));
    });
}

// Returns the body as "\nline\nline". Its own lines may end with "\n", "\r" or "\r\n".
static Text Lines(std::string_view body) {
    std::string lines;
    for (size_t at = 0; at < body.size();) {
        const size_t end = std::min(body.find_first_of("\r\n", at), body.size());
        lines += Concat('\n', body.substr(at, end - at));
        // "\r\n" counts as one end, so "a\r\nb\n" becomes "\na\nb". After a last line without an
        // end, `at` passes the size and the loop stops.
        at = end + (body.substr(end).starts_with("\r\n") ? 2 : 1);
    }
    return lines;
}

Definition NetworkDefinition::GetDefinition(const Text& word) {
    auto call = Http::Send({.url = GetApiUrl(word).Str()});
    while (!call.Ready()) std::this_thread::sleep_for(std::chrono::milliseconds(5));
    const auto answer = call.Result();
    if (!answer.Ok()) throw IoError(answer.message);
    return ParseResponse(Lines(answer.Text()));
}

}
