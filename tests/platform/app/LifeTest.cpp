#include "platform/windows/queue/Life.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <functional>
#include <string>
#include <thread>
#include <vector>

#include "platform/app/core/Wnd.h"
#include "platform/desktop/Display.h"
#include "tests/platform/app/TestProgram.h"

namespace {

using testing::ElementsAre;

using Log = std::vector<std::string>;
Log heard;

/// As buttons, rows and the like are.
class Thing {
public:
    explicit Thing(std::string name) : name_(std::move(name)) {}
    virtual ~Thing() { heard.push_back("~" + name_); }
    static void operator delete(Thing* thing, std::destroying_delete_t) { windows::Life::End(thing); }
    virtual void OnGone() { heard.push_back(name_ + " gone"); }

    windows::Life m_life;

private:
    std::string name_;
};

class Box : public Thing {
public:
    using Thing::Thing;
    void OnGone() override {
        Thing::OnGone();
        windows::Life::LeaveAll(things);
    }

    std::vector<std::unique_ptr<Thing>> things;
};

/// Calls what it is given while it handles a message, and writes down when that is over.
class Handler : public CWnd {
public:
    Handler() { CreateEx(0, nullptr, nullptr, WS_POPUP, CRect(), nullptr, 0); }
    ~Handler() override { heard.push_back("~Handler"); }

    void Handle(std::function<void()> action) {
        action_ = std::move(action);
        SendMessage(WM_APP);
    }

private:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
        if (message != WM_APP) {
            return CWnd::WindowProc(message, wParam, lParam);
        }
        std::exchange(action_, nullptr)();
        heard.push_back("handled");
        return 0;
    }

    std::function<void()> action_;
};

class LifeTest : public testing::Test {
protected:
    LifeTest() { heard.clear(); }
    Log Take() { return std::exchange(heard, {}); }
    /// As the program's message loop does.
    static void LookForMessages() {
        MSG message;
        ::PeekMessage(&message, nullptr, 0, 0, PM_NOREMOVE);
    }
};

TEST_F(LifeTest, WhatIsRemovedEndsWhenTheLoopLooksForItsNextMessage) {
    Handler outer;
    Handler inner;
    auto thing = std::make_unique<Thing>("thing");
    const std::weak_ptr<void> watch = thing->m_life.Watch();
    outer.Handle([&] {
        inner.Handle([&] {
            Thing* const again = thing.get();
            thing.reset();
            delete again;  // two who both think that it is theirs
            EXPECT_TRUE(watch.expired());
            EXPECT_TRUE(again->m_life.Watch().expired());
        });
        LookForMessages();  // the handler's own question
    });
    MSG key;
    ::PeekMessage(&key, nullptr, WM_KEYFIRST, WM_KEYLAST, PM_NOREMOVE);  // anybody may ask this
    EXPECT_THAT(Take(), ElementsAre("thing gone", "handled", "handled"));
    LookForMessages();
    EXPECT_THAT(Take(), ElementsAre("~thing"));

    // What the program does outside of all handlers is no different.
    thing = std::make_unique<Thing>("thing");
    thing.reset();
    EXPECT_THAT(Take(), ElementsAre("thing gone"));
    LookForMessages();
    EXPECT_THAT(Take(), ElementsAre("~thing"));

    { Thing("local"); }
    EXPECT_THAT(Take(), ElementsAre("~local"));
}

TEST_F(LifeTest, AThreadWithoutWindowsEndsWhatItRemovesAtOnce) {
    std::thread([] { delete new Thing("thing"); }).join();
    EXPECT_THAT(Take(), ElementsAre("~thing"));
}

TEST_F(LifeTest, NobodyWaitsForAMessageThatDoesNotCome) {
    // The user has gone to another program, which may need what this one has left.
    static std::atomic<bool> isEnded;
    isEnded = false;
    class Held : public Thing {
    public:
        using Thing::Thing;
        ~Held() override { isEnded = true; }
    };
    class Leaving : public CWnd {
        LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
            if (message == WM_ACTIVATE && LOWORD(wParam) == WA_INACTIVE) {
                held.reset();
            }
            return CWnd::WindowProc(message, wParam, lParam);
        }
        std::unique_ptr<Thing> held = std::make_unique<Held>("held");
    } window;
    window.CreateEx(0, nullptr, nullptr, WS_POPUP | WS_VISIBLE, CRect(0, 0, 50, 50), nullptr, 0);
    window.SetActiveWindow();
    MSG message{};
    while (::PeekMessage(&message, nullptr, 0, 0, PM_REMOVE)) {
        ::DispatchMessage(&message);
    }
    desktop::Display::Instance().Simulate({window, 0, desktop::FocusChanged{false, false}});
    std::thread other([handle = window.m_hWnd] {
        for (int tries = 0; tries < 500 && !isEnded; ++tries) {
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
        ::PostMessage(handle, WM_APP, isEnded, 0);
    });
    while (message.message != WM_APP) {
        ::GetMessage(&message, nullptr, 0, 0);
        ::DispatchMessage(&message);
    }
    EXPECT_TRUE(message.wParam);
    other.join();
}

TEST_F(LifeTest, WhatIsRemovedInIdleTimeEndsWhenThatIsOver) {
    class Idler : public TestProgram {
        BOOL OnIdle(LONG) override {
            thing.reset();
            heard.push_back("idle");
            ::PostQuitMessage(0);
            return FALSE;
        }
        std::unique_ptr<Thing> thing = std::make_unique<Thing>("thing");
    };
    Idler().Run();
    EXPECT_THAT(Take(), ElementsAre("thing gone", "idle", "~thing"));
}

TEST_F(LifeTest, OwnersTakeWhatTheyOwnAlong) {
    Handler handler;
    auto box = std::make_unique<Box>("box");
    box->things.push_back(std::make_unique<Thing>("thing"));
    const std::weak_ptr<void> watch = box->things[0]->m_life.Watch();
    handler.Handle([&] {
        box.reset();
        EXPECT_TRUE(watch.expired());
    });
    LookForMessages();
    EXPECT_THAT(Take(), ElementsAre("box gone", "thing gone", "handled", "~thing", "~box"));

    // One that is no such object itself ends at once, and nothing of it may come later.
    handler.Handle([] {
        auto thing = std::make_unique<Thing>("thing");
        const windows::EndingScope ending;
        thing.reset();
    });
    EXPECT_THAT(Take(), ElementsAre("~thing", "handled"));
}

TEST_F(LifeTest, AModalLoopKeepsOnlyWhatIsOlder) {
    Handler outer;
    Handler inner;
    auto former = std::make_unique<Thing>("former");
    auto old = std::make_unique<Thing>("old");
    outer.Handle([&] {
        former.reset();
        const windows::LoopScope loop;
        inner.Handle([&] { old.reset(); });
        for (int round = 0; round < 2; ++round) {
            auto young = std::make_unique<Thing>("young");
            inner.Handle([&] { young.reset(); });
            LookForMessages();
        }
    });
    LookForMessages();
    EXPECT_THAT(Take(), ElementsAre("former gone", "old gone", "handled", "young gone", "handled", "~young",
                                    "young gone", "handled", "~young", "handled", "~former", "~old"));
}

TEST_F(LifeTest, WhatComesAndGoesWhileAMenuIsOpenDoesNotWaitForIt) {
    Handler handler;
    CMenu menu;
    menu.CreatePopupMenu();
    menu.AppendMenu(MF_STRING, 1, u"One");
    const Script script({[] { std::make_unique<Thing>("young"); },
                         [] {
                             heard.push_back("next");
                             ::ReleaseCapture();
                         }});
    handler.Handle([&] { menu.TrackPopupMenu(0, 10, 10, &handler); });
    EXPECT_THAT(Take(), ElementsAre("young gone", "~young", "next", "handled"));
}

TEST_F(LifeTest, ADestructorMayAskTheUserSomething) {
    Handler inner;
    auto old = std::make_unique<Thing>("old");
    {
        const windows::EndingScope ending;
        const windows::LoopScope loop;
        auto young = std::make_unique<Thing>("young");
        inner.Handle([&] {
            young.reset();
            old.reset();
        });
        LookForMessages();
        heard.push_back("answered");
    }
    LookForMessages();
    EXPECT_THAT(Take(), ElementsAre("young gone", "old gone", "handled", "~young", "answered", "~old"));
}

TEST_F(LifeTest, AWindowThatAHandlerDeletesIsGoneAtOnceAndEndsAfterIt) {
    auto window = std::make_unique<Handler>();
    const HWND handle = *window;
    window->Handle([&] {
        window.reset();
        EXPECT_FALSE(::IsWindow(handle));
    });
    LookForMessages();
    EXPECT_THAT(Take(), ElementsAre("handled", "~Handler"));

    // So does one whose member is handling.
    struct Owner : CWnd {
        Handler member;
    };
    auto owner = std::make_unique<Owner>();
    owner->member.Handle([&] { owner.reset(); });
    LookForMessages();
    EXPECT_THAT(Take(), ElementsAre("handled", "~Handler"));

    // So does any other: the one that is handling may have been called by it.
    Handler other;
    window = std::make_unique<Handler>();
    other.Handle([&] { window.reset(); });
    LookForMessages();
    EXPECT_THAT(Take(), ElementsAre("handled", "~Handler"));
}

TEST_F(LifeTest, AWindowThatIsDeletedWhileItIsDestroyedHearsItsLastMessages) {
    class Leaving : public CWnd {
    public:
        Leaving() { CreateEx(0, nullptr, nullptr, WS_POPUP, CRect(), nullptr, 0); }
        ~Leaving() override { heard.push_back("~Leaving"); }

    private:
        LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
            if (message == WM_DESTROY) {
                delete this;
            } else if (message == WM_NCDESTROY) {
                heard.push_back("last message");
            }
            return CWnd::WindowProc(message, wParam, lParam);
        }
    };
    ::DestroyWindow(*new Leaving);
    LookForMessages();
    EXPECT_THAT(Take(), ElementsAre("last message", "~Leaving"));
}

}  // namespace
