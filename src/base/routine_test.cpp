/*
 * Drives routines frame by frame and compares the lines they leave in a Log. The coroutines write
 * a line at their steps, and a LineAtEnd adds one when the routine that holds it is destroyed, so
 * the order shows progress as well as cleanup. ConsumeLines empties the log, so that a check sees
 * only what is new. A Log must outlive the routines that write to it, because they may still do so
 * while their owner is being destroyed.
 */
#include "base/routine.h"

#include <gtest/gtest.h>

#include "base/text.h"

using namespace Base;

namespace {

struct Log {
    std::vector<std::string> lines;
    // Logs its line when it is destroyed, together with the routine that holds it.
    struct LineAtEnd {
        Log& log;
        std::string line;
        ~LineAtEnd() { log.lines.push_back(line); }
    };
    std::vector<std::string> ConsumeLines() { return std::exchange(lines, {}); }
};
using Lines = std::vector<std::string>;

Routine NestedRoutine(Log& log, bool fails) {
    log.lines.push_back("inner");
    co_await NextFrame();
    if (fails) throw InvalidOperation("inner failed");
    log.lines.push_back("inner done");
}
Routine OuterRoutine(Log& log) {
    Log::LineAtEnd guard{log, "outer gone"};
    co_await NestedRoutine(log, false);
    try {
        // The task stores the inner exception, and this co_await rethrows it after the inner
        // coroutine has been destroyed.
        co_await NestedRoutine(log, true);
    } catch (const InvalidOperation& e) {
        log.lines.push_back(e.what());
    }
    int value = co_await Worker([] { return 42; });
    co_await Worker([] {});
    log.lines.push_back(std::to_string(value));
    co_await Seconds(100);
    log.lines.push_back("never");
}
Routine EndItsOwner(Log& log, std::unique_ptr<Routines>& owner) {
    // The destructor finds this routine running and only marks it as ended. The body goes on to
    // its next co_await, where Resume destroys it.
    owner.reset();
    log.lines.push_back("still running");
    co_await NextFrame();
    log.lines.push_back("never");
}
Routine WaitAndLog(Log& log, Wait wait, std::string line) {
    Log::LineAtEnd guard{log, line + " gone"};
    co_await std::move(wait);
    log.lines.push_back(line);
}

// Holds the id of no thread until the destructor has run, so the test can't pass without it.
std::atomic<std::thread::id> threadOfDestruction;
struct NotesItsDestruction {
    ~NotesItsDestruction() { threadOfDestruction = std::this_thread::get_id(); }
};
struct IsDestroyedSlowly {
    ~IsDestroyedSlowly() { std::this_thread::sleep_for(std::chrono::milliseconds(20)); }
};
Routine LendToWorker(Ref<NotesItsDestruction> object) {
    struct Lent {
        Ref<NotesItsDestruction> object;
        // Members are destroyed in reverse order, so this one delays the release of `object` by 20
        // ms. If the worker were done before it released its work, the routine would drop its
        // reference first and the object would be destroyed on the pool's thread.
        Ref<IsDestroyedSlowly> destroyedFirst;
    };
    co_await Worker([lent = Lent{object, Make<IsDestroyedSlowly>()}] {});
    object = nullptr;
}

Routine StartAnotherAtEnd(Log& log, Routines& owner) {
    struct Last {
        Log& log;
        Routines& owner;
        // Runs while the destructor of the owner stops this routine. Start then refuses, and the
        // new routine is destroyed before its body has begun, so not even "too late gone" is
        // logged.
        ~Last() { owner.Start(WaitAndLog(log, NextFrame(), "too late")); }
    } last{log, owner};
    co_await NextFrame();
}

}

TEST(Routine, CanNestFailAndWaitAndEndsWithItsOwner) {
    Log log;
    auto owner = std::make_unique<Routines>();
    auto handle = owner->Start(OuterRoutine(log));
    // The workers take an unknown number of frames. "42" stays the last line, because the same
    // Resume goes straight on to the wait for 100 s.
    while (log.lines.empty() || log.lines.back() != "42") {
        Frame::Step(0.01);
        std::this_thread::yield();
    }
    EXPECT_TRUE(handle.IsRunning());
    owner.reset();
    EXPECT_FALSE(handle.IsRunning());
    EXPECT_EQ(
        log.ConsumeLines(), (Lines{"inner", "inner done", "inner", "inner failed", "42", "outer gone"}));

    owner = std::make_unique<Routines>();
    owner->Start(EndItsOwner(log, owner));
    Frame::Step(0.01);
    EXPECT_EQ(log.ConsumeLines(), Lines{"still running"});

    owner = std::make_unique<Routines>();
    owner->Start(StartAnotherAtEnd(log, *owner));
    owner.reset();
    Frame::Step(0.01);
    EXPECT_EQ(log.ConsumeLines(), Lines());
}

TEST(Routine, GoesOnWhenItsWorkerHasReleasedEverything) {
    Routines owner;
    auto lending = owner.Start(LendToWorker(Make<NotesItsDestruction>()));
    while (lending.IsRunning()) {
        Frame::Step(0.01);
        std::this_thread::yield();
    }
    EXPECT_EQ(threadOfDestruction.load(), std::this_thread::get_id());
}

TEST(Routine, WaitsForTheGivenTimeOrCondition) {
    Frame::Reset();
    Log log;
    Routines owner;
    bool open = false;
    owner.Start(WaitAndLog(log, Until([&] { return open; }, 0.25), "limit"));
    owner.Start(WaitAndLog(log, Until([&] { return open; }), "open"));
    owner.Start(WaitAndLog(log, Seconds(0.15), "scaled"));
    owner.Start(WaitAndLog(log, RealSeconds(0.15), "real"));
    owner.Start(WaitAndLog(log, EndOfFrame(), "end"));
    EXPECT_EQ(log.ConsumeLines(), Lines());

    // A frame of 0.1 s at half speed, so that scaled time passes more slowly than real time.
    auto frame = [&] {
        Frame::Advance(0.1, 0.5);
        Routines::RunAll(FrameStage::Routines);
        log.lines.push_back("-");
        Routines::RunAll(FrameStage::End);
        return log.ConsumeLines();
    };
    EXPECT_EQ(frame(), (Lines{"-", "end", "end gone"}));
    // Real time is 0.2 s now and 0.3 s after the next frame, which passes the limits of 0.15 and
    // 0.25. Scaled time needs three steps of 0.05 to reach 0.15.
    EXPECT_EQ(frame(), (Lines{"real", "real gone", "-"}));
    EXPECT_EQ(frame(), (Lines{"limit", "limit gone", "scaled", "scaled gone", "-"}));
    open = true;
    EXPECT_EQ(frame(), (Lines{"open", "open gone", "-"}));
}

TEST(Routine, AFailureIsReportedAndOtherRoutinesGoOn) {
    static std::string reported;
    MainThread::SetReporter([](std::string_view where, const std::exception_ptr& failure) {
        try {
            std::rethrow_exception(failure);
        } catch (const std::exception& e) {
            reported += Concat(where, ": ", e.what(), "\n");
        }
    });
    Log log;
    Routines owner;
    auto failing = owner.Start(NestedRoutine(log, true));
    auto asking =
        owner.Start(WaitAndLog(log, Until([]() -> bool { throw InvalidOperation("no answer"); }), "asked"));
    owner.Start(WaitAndLog(log, NextFrame(), "next"));
    Frame::Step(0.01);

    MainThread::SetReporter(nullptr);
    EXPECT_EQ(reported, "Routine: inner failed\nCondition of a routine: no answer\n");
    EXPECT_FALSE(failing.IsRunning() || asking.IsRunning());
    // "asked" is missing because a condition that throws ends its routine without resuming it.
    // Destroying the routine still logs "asked gone".
    EXPECT_EQ(log.ConsumeLines(), (Lines{"inner", "asked gone", "next", "next gone"}));
}
