/*
 * Runs a small HTTP server on this machine and asks it for one word that it knows and one that it
 * doesn't, through the asynchronous call.
 */
#include "spare/word_definitions.h"

#include <gtest/gtest.h>
#include <httplib.h>

#include <future>

using namespace Lexaro;

TEST(WordDefinitions, AreFetchedFromTheWebInTheBackground) {
    httplib::Server server;
    server.set_keep_alive_max_count(1);  // otherwise, stop() would wait for the client
    server.Get("/cat",
        [](auto&, auto& response) { response.set_content("an animal\r\nthat purrs\n", "text/plain"); });
    // The port is chosen before the thread starts, because the addresses below need it.
    const int port = server.bind_to_any_port("127.0.0.1");
    std::thread serving([&] { server.listen_after_bind(); });

    struct Web : NetworkDefinition {
        int port;
        explicit Web(int port) : port(port) {}
        Text GetApiUrl(const Text& word) const override {
            return Concat("http://127.0.0.1:", port, '/', word);
        }
        Definition ParseResponse(const Text& raw) const override { return {nullptr, {raw}, {}, {}, {}}; }
    };
    auto web = Make<Web>(port);
    // There is no route for "dog", so the server answers 404 and GetDefinition throws; the
    // callback still comes, with an empty definition.
    const std::pair<const char*, std::vector<Text>> cases[] = {
        {"cat", {"\nan animal\nthat purrs"}},
        {"dog", {}},
    };
    for (auto& [word, expected] : cases) {
        std::promise<Definition> answer;
        web->GetDefinitionAsync(
            word, [&](Definition definition) { answer.set_value(std::move(definition)); });
        // Waiting must stay inside the loop, since the callback refers to this round's promise.
        EXPECT_EQ(answer.get_future().get().definitions, expected) << word;
    }
    server.stop();
    serving.join();
}
