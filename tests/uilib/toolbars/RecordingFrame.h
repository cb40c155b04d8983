#pragma once

#include <functional>
#include <set>
#include <vector>

#include "tests/uilib/foundation/RemovingOwner.h"

using Commands = std::vector<UINT>;

/// A frame that takes the commands from `kFirst` to before `kEnd`, and writes them down. `onMessage` also hears when it
/// is asked for their state, as of WM_IDLEUPDATECMDUI.
template <class Base, UINT kFirst, UINT kEnd>
class RecordingFrame : public Listening<Base> {
public:
    BOOL OnCmdMsg(UINT id, int code, void* extra, AFX_CMDHANDLERINFO* info) override {
        if (id < kFirst || id >= kEnd || (code != CN_COMMAND && code != CN_UPDATE_COMMAND_UI)) {
            return Base::OnCmdMsg(id, code, extra, info);
        }
        if (code == CN_UPDATE_COMMAND_UI) {
            if (this->onMessage) {
                this->onMessage(WM_IDLEUPDATECMDUI, id);
            }
            static_cast<CCmdUI*>(extra)->Enable(!disabled.contains(id));
            static_cast<CCmdUI*>(extra)->SetCheck(checked.contains(id));
        } else if (!info) {
            commands.push_back(id);
            if (onCommand) {
                onCommand(id);
            }
        }
        return TRUE;
    }
    void PostNcDestroy() override {}

    Commands commands;
    std::set<UINT> disabled;
    std::set<UINT> checked;
    std::function<void(UINT)> onCommand;
};
