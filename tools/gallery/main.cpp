// Shows the controls and windows of the layer and of the component library.
//
//     gallery [--scale PERCENT]                       to look and try
//     gallery --pictures FOLDER [--scale PERCENT]     a picture of everything, without a screen

#include <cstdlib>
#include <iostream>
#include <memory>
#include <string>
#include <string_view>

#include "platform/app/core/WinApp.h"
#include "tools/gallery/Browser.h"
#include "tools/gallery/Camera.h"
#include "tools/inspect/InspectionPort.h"

namespace {

class Gallery : public CWinApp {
public:
    Gallery() : CWinApp(u"Gallery") {}

    BOOL InitInstance() override {
        port_ = inspect::InspectionPort::OpenIfAsked();
        if (pictures.empty()) {
            // Pictures do not depend on where a window was last time.
            SetRegistryKey(u"Gallery");
        }
        auto* const browser = new gallery::Browser;  // deletes itself
        m_pMainWnd = browser;
        browser->Create();
        browser->ShowWindow(SW_SHOW);
        if (pictures.empty()) {
            return TRUE;
        }
        exitCode_ = gallery::Camera(*browser, pictures).TakeAll() ? EXIT_SUCCESS : EXIT_FAILURE;
        return FALSE;
    }
    int ExitInstance() override { return pictures.empty() ? CWinApp::ExitInstance() : exitCode_; }

    std::string pictures;  ///< the folder for them; empty: the user looks

private:
    std::unique_ptr<inspect::InspectionPort> port_;
    int exitCode_ = EXIT_SUCCESS;
};

Gallery program;

}  // namespace

int main(int argumentCount, char** arguments) {
    for (int index = 1; index < argumentCount; index += 2) {
        const std::string_view option = arguments[index];
        if (index + 1 == argumentCount || (option != "--scale" && option != "--pictures")) {
            std::cerr << "usage: gallery [--pictures FOLDER] [--scale PERCENT]\n";
            return EXIT_FAILURE;
        }
        if (option == "--scale") {
            ::setenv("ZEDADUVO_SCALE", arguments[index + 1], 1);
        } else {
            ::setenv("QT_QPA_PLATFORM", "offscreen", 1);
            program.pictures = arguments[index + 1];
        }
    }
    return AfxWinMain(argumentCount, arguments);
}
