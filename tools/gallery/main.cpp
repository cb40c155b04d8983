// Shows the controls and windows of the layer and of the component library; see Options.cpp for what else it does.

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <iostream>
#include <memory>
#include <set>

#include "platform/app/core/WinApp.h"
#include "platform/base/Exception.h"
#include "platform/base/text/HostText.h"
#include "platform/desktop/Display.h"
#include "platform/windows/queue/RunLater.h"
#include "tools/Usage.h"
#include "tools/gallery/Browser.h"
#include "tools/gallery/Camera.h"
#include "tools/gallery/Dresser.h"
#include "tools/gallery/Monkey.h"
#include "tools/gallery/MonkeyKeeper.h"
#include "tools/gallery/Options.h"
#include "tools/inspect/InspectionPort.h"

namespace gallery {

namespace {

using Task = Options::Task;

// What greets whoever asks for nothing else.
constexpr LPCTSTR kFirstPage = u"Planner: work week";
// A look that is not in the list is passed over. The page above must exist, though, because
// ShowFirstExhibit dereferences what it finds under that name.
constexpr LPCTSTR kFirstLook = u"2007 blue";

// Start keeps the options and enters AfxWinMain, which calls InitInstance, runs the message loop
// and ends with ExitInstance, whose result is the exit code. Failures on the way are gathered in
// hasFailed_ or asked of the monkey and the dresser at the end.
class Gallery : public CWinApp {
public:
    Gallery() : CWinApp(u"Gallery") {}

    /// Answers the exit code. `log` is for tasks that have the exhibits each in a process of its own.
    int Start(const Options& options, std::ostream* log = nullptr) {
        options_ = options;
        log_ = log;
        return AfxWinMain(0, nullptr);
    }

    BOOL InitInstance() override {
        port_ = inspect::InspectionPort::OpenIfAsked();
        if (options_.task != Task::Pictures) {
            // Pictures do not depend on where a window was last time.
            SetRegistryKey(u"Gallery");
        }
        auto* const browser = new Browser;  // deletes itself
        m_pMainWnd = browser;
        browser->Create();
        // Only a start that names neither an exhibit nor a look gets the greeting look.
        const bool isGreeting = options_.task == Task::Look && options_.exhibit.empty() && options_.look.empty();
        if (const ShownLook* const look = Named(Looks(), isGreeting ? kFirstLook : options_.look)) {
            browser->ChooseLook(*look);
        }
        browser->ShowWindow(SW_SHOW);
        if (options_.task == Task::Pictures) {
            hasFailed_ = !Camera(*browser, options_.folder).Take(options_.exhibit);
            // FALSE skips the message loop, since the pictures are taken by now. ExitInstance
            // still runs and turns hasFailed_ into the exit code.
            return FALSE;
        }
        if (options_.task == Task::Monkey) {
            // The log is dereferenced here and for the dresser, so these two tasks must be started
            // with one, as RunOnEach does.
            monkey_ = std::make_unique<Monkey>(*browser, options_.exhibit, options_.seed, options_.steps, *log_);
        } else if (options_.task == Task::ChangeLooks) {
            dresser_ = std::make_unique<Dresser>(*browser, options_.exhibit, options_.folder, *log_);
        } else {
            ShowFirstExhibit(*browser);
        }
        return TRUE;
    }

    int ExitInstance() override {
        desktop::Display::Instance().SimulateUser(nullptr);
        // A monkey that has not left by now did not end the run itself; something it did closed
        // the program, which counts as a failure.
        if (monkey_ && !monkey_->HasLeft()) {
            monkey_->Fail("the program has ended");
        }
        hasFailed_ = hasFailed_ || (dresser_ && dresser_->HasFound());
        // It answers by timers, which end before this object does.
        port_.reset();
        CWinApp::ExitInstance();
        return hasFailed_ ? EXIT_FAILURE : EXIT_SUCCESS;
    }

    LRESULT ProcessWndProcException(const std::exception& error, const MSG& message) override {
        // A CUserException is the usual way to break off an operation after the user was told, so
        // it is no failure. Other exceptions are reported and then handled as usual.
        if (monkey_ && !dynamic_cast<const CUserException*>(&error)) {
            monkey_->Fail(std::string("an exception left a handler: ") + error.what());
        }
        return CWinApp::ProcessWndProcException(error, message);
    }

private:
    void ShowFirstExhibit(Browser& browser) const {
        const ShownPage* const page = Named(Pages(), options_.exhibit);
        // The name may be that of a window instead of a page; then the first page is shown behind
        // it.
        browser.Show(page ? *page : *Named(Pages(), kFirstPage));
        if (const ShownWindow* const window = Named(Windows(), options_.exhibit)) {
            // Put off until the message loop runs. The browser is captured by reference and must
            // still be there by then.
            windows::RunLater([&browser, window] { window->Show(browser); });
        }
    }

    Options options_;
    std::ostream* log_ = nullptr;
    std::unique_ptr<inspect::InspectionPort> port_;
    std::unique_ptr<Monkey> monkey_;
    std::unique_ptr<Dresser> dresser_;
    bool hasFailed_ = false;
};

// The framework expects its one application object to exist before AfxWinMain is called.
Gallery program;

// Pages come first, then windows. RunOnEach derives looks from the positions in this list, so
// another order gives the exhibits other looks.
std::vector<std::u16string> ExhibitNames() {
    std::vector<std::u16string> names;
    for (const ShownPage& page : Pages()) {
        names.emplace_back(page.name);
    }
    for (const ShownWindow& window : Windows()) {
        names.emplace_back(window.name);
    }
    return names;
}

// Exhibits are chosen by name, so a name that occurs twice is an error. Names are printed as they
// are checked, and those before the duplicate have already been written.
int List() {
    std::set<std::u16string> seen;
    for (const std::u16string& name : ExhibitNames()) {
        if (!seen.insert(name).second) {
            std::cerr << "gallery: two exhibits are called " << ToUtf8(name) << '\n';
            return EXIT_FAILURE;
        }
        std::cout << "exhibit " << ToUtf8(name) << '\n';
    }
    for (const ShownLook& look : Looks()) {
        std::cout << "look " << ToUtf8(std::u16string_view(look.name)) << '\n';
    }
    return EXIT_SUCCESS;
}

int RunOnEach(Options options) {
    if (options.task == Task::ChangeLooks) {
        std::filesystem::create_directories(options.folder);
        // Made absolute so that it no longer depends on the current directory.
        options.folder = std::filesystem::absolute(options.folder).string();
    }
    const auto all = ExhibitNames();
    const auto exhibits = options.exhibit.empty() ? all : std::vector{options.exhibit};
    // The lambda changes the captured options. That works because each exhibit runs in a process
    // of its own; in a single one, the look of the first exhibit would stay for all the others.
    const bool areWell = KeepMonkeys(exhibits, [&](const std::u16string& exhibit, std::ostream& log) {
        options.exhibit = exhibit;
        if (options.look.empty()) {
            // They are shared out among the looks, in which most of the drawing is done.
            const auto number = static_cast<std::size_t>(std::ranges::find(all, exhibit) - all.begin());
            // With 5 looks and seed 3, exhibit number 7 gets look (7 + 3) % 5 = 0, the first. The
            // next seed moves every exhibit on by one look. A name not in the list counts as
            // number all.size(), which the remainder also keeps in range.
            options.look = Looks()[(number + options.seed) % Looks().size()].name;
        }
        return program.Start(options, &log);
    });
    return areWell ? EXIT_SUCCESS : EXIT_FAILURE;
}

int Run(const Options& options) {
    if (!options.scale.empty()) {
        ::setenv("ZEDADUVO_SCALE", options.scale.c_str(), 1);
    }
    if (!options.colors.empty()) {
        ::setenv("ZEDADUVO_COLORS", options.colors.c_str(), 1);
    }
    // Only looking needs a real screen. The variables are set before any task starts, so the
    // processes of RunOnEach inherit them.
    if (options.task != Task::Look) {
        ::setenv("QT_QPA_PLATFORM", "offscreen:configfile=" GALLERY_SCREEN, 1);
    }
    return options.task == Task::List                                          ? List()
           : options.task == Task::Monkey || options.task == Task::ChangeLooks ? RunOnEach(options)
                                                                               : program.Start(options);
}

}  // namespace

}  // namespace gallery

int main(int count, char** arguments) {
    if (IsHelpWanted(count, arguments)) {
        return TellUsage(count, arguments, gallery::Options::kUsage);
    }
    const auto options = gallery::Options::Read({arguments + 1, arguments + count});
    return options ? gallery::Run(*options) : EXIT_FAILURE;
}
