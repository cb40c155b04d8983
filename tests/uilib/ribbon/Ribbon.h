#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <set>
#include <vector>

#include "platform/app/core/WinApp.h"
#include "platform/app/dialogs/MessageBox.h"
#include "platform/app/frames/DocTemplate.h"
#include "platform/controls/StandardControls.h"
#include "tests/hands/Keyboard.h"
#include "tests/hands/User.h"
#include "tests/platform/app/TestProgram.h"
#include "tests/uilib/toolbars/RecordingFrame.h"
#include "uilib/foundation/images/Pixels.h"
#include "uilib/frames/FrameWnd.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/elements/RibbonButton.h"
#include "uilib/ribbon/menu/RibbonMainButton.h"
#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/ribbon/panels/RibbonPanel.h"
#include "uilib/toolbars/menus/PopupMenu.h"

/// An element that is exactly as large as it is told. A mode of size (0, 0) is one that it does not have.
class Box : public CZavuBaseRibbonElement {
public:
    explicit Box(CSize large, CSize intermediate = {0, 0}, CSize compact = {0, 0})
        : m_large(large), m_intermediate(intermediate), m_compact(compact) {}

    CSize GetRegularSize(CDC*) override { return m_large; }
    CSize GetIntermediateSize(CDC*) override { return m_intermediate; }
    CSize GetCompactSize(CDC*) override { return m_compact; }
    BOOL HasLargeMode() const override { return m_large.cx > 0; }
    BOOL HasIntermediateMode() const override { return m_intermediate.cx > 0; }
    BOOL HasCompactMode() const override { return m_compact.cx > 0; }
    void OnDraw(CDC*) override {}

private:
    CSize m_large;
    CSize m_intermediate;
    CSize m_compact;
};

/// The library's frame with a ribbon. It takes all commands from 1000 on.
class RibbonFrame : public RecordingFrame<CZavuFrameWnd, 1000, 5000> {
public:
    CZavuRibbonBar ribbon;
};

/// Fills and uses a ribbon that its owner removes at the first message it hears meanwhile; then another one that goes
/// at the second, and so on. Of the system's messages, only `messages` count. Returns how many were tried.
inline int RemoveRibbonAtEachMessage(const std::set<UINT>& messages, const std::function<void(CZavuRibbonBar&)>& fill,
                                     const std::function<void(RibbonFrame&, const CZavuRibbonBar*)>& check) {
    constexpr UINT kFirstRegistered = 0xC000;
    constexpr int kEnough = 40;
    const auto attempt = [&](const auto& isTheOne) {
        RibbonFrame owner;
        owner.Create(nullptr, u"Owner", WS_OVERLAPPEDWINDOW, CRect(20, 20, 820, 620));
        auto ribbon = std::make_unique<CZavuRibbonBar>();
        ribbon->Create(&owner);
        owner.AddControlBar(ribbon.get());
        fill(*ribbon);
        ribbon->SetApplicationButton(std::make_unique<CZavuRibbonMainButton>());
        ribbon->AddCategory(u"Home");
        owner.ShowWindow(SW_SHOW);
        owner.SetActiveWindow();
        user::Pump();
        owner.onMessage = [&](UINT message, WPARAM) {
            const bool counts = messages.contains(message) || message >= kFirstRegistered;
            if (counts && isTheOne()) {
                ribbon.reset();
            }
        };
        user::Click(*ribbon, ribbon->pMainButton->rect.CenterPoint());
        check(owner, ribbon.get());
        owner.onMessage = nullptr;
        owner.DestroyWindow();
        user::Pump();
    };
    return StopAtEachMessage(attempt, kEnough);
}

/// Files that are only written down.
class FileKind : public CDocTemplate {
public:
    explicit FileKind(std::function<void(const CString&)> opened)
        : CDocTemplate(0, nullptr, nullptr, nullptr), m_opened(std::move(opened)) {}
    CDocument* OpenDocumentFile(LPCTSTR path, BOOL) override {
        m_opened(path);
        return nullptr;
    }

private:
    std::function<void(const CString&)> m_opened;
};

/// A frame with an empty ribbon, 900 by 600. A test fills the ribbon, and then shows it.
class RibbonTest : public testing::Test {
protected:
    RibbonTest() {
        program.SetRegistryKey(u"Ribbon tests");
        program.m_pMainWnd = &frame;
        controls::RegisterStandardControls();
        frame.Create(nullptr, u"Ribbon", WS_OVERLAPPEDWINDOW, CRect(20, 20, 920, 620));
        ribbon.Create(&frame);
        frame.AddControlBar(&ribbon);
    }
    ~RibbonTest() override {
        program.m_pMainWnd = nullptr;
        frame.DestroyWindow();
        user::Pump();
        EXPECT_EQ(CZavuPopupMenu::GetActiveMenu(), nullptr);
    }

    void Show() {
        frame.ShowWindow(SW_SHOW);
        frame.SetActiveWindow();
        frame.RecalcLayout();
        user::Pump();
    }
    void Resize(int width, int height = 600) {
        frame.MoveWindow(20, 20, width, height);
        user::Pump();
    }

    /// With images of both sizes, so that its buttons can be large.
    CZavuRibbonCategory& AddCategory(LPCTSTR name) {
        CZavuRibbonCategory& category = *ribbon.AddCategory(name);
        for (const auto& [images, size] :
             {std::pair(&category.imagesSmall, 16), std::pair(&category.imagesLarge, 32)}) {
            images->SetImageSize({size, size});
            CZavuPixels picture({size, size});
            picture.ChangePixels([](DWORD) { return CZavuPixels::kOpaque | 0x3060C0; });
            images->AddPicture(std::move(picture));
        }
        return category;
    }
    static CZavuRibbonButton& AddButton(CZavuRibbonPanel& panel, UINT id, LPCTSTR text) {
        return *panel.AddNew<CZavuRibbonButton>(id, text, 0, 0);
    }
    /// For a command with a question, which is answered by Enter.
    static void Ask() {
        const Script user({[] { user::QueueKeys({VK_RETURN}); }});
        AfxMessageBox(u"Are you sure?");
    }
    /// From a menu's item over another one to the end, and rests there. However busy the machine is, no timer runs out
    /// on the way.
    static void MoveAcross(const CWnd& menu, CPoint item, const CWnd& window, CPoint end) {
        menu.ClientToScreen(&item);
        window.ClientToScreen(&end);
        user::Queue(menu, desktop::MouseInput{item, desktop::MouseButton::None, false});
        user::Queue(menu, hands::KeyUp(VK_PAUSE));  // keeps the moves apart
        user::Queue(window, desktop::MouseInput{end, desktop::MouseButton::None, false});
        for (int step = 0; step < 80; ++step) {
            user::Pump();
            ::Sleep(10);
        }
    }

    CWinApp program{u"Ribbon"};
    RibbonFrame frame;
    CZavuRibbonBar& ribbon = frame.ribbon;
};
