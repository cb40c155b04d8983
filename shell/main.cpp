#include <cstdio>
#include <string_view>

#include "shell/QuendrilApp.h"

namespace {

CquendrilApp theApp;

}  // namespace

int main(int argumentCount, char* arguments[]) {
    if (argumentCount == 2 && std::string_view(arguments[1]) == "--help") {
        std::puts("usage: zedaduvo [FILE]\nOpens the window, with this backup filled into the wizard.");
        return 0;
    }
    return AfxWinMain(argumentCount, arguments);
}
