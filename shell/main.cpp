#include "shell/QuendrilApp.h"

namespace {

CquendrilApp theApp;

}  // namespace

int main(int argumentCount, char* arguments[]) {
    return AfxWinMain(argumentCount, arguments);
}
