#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

#include "platform/graphics/DeviceContext.h"
#include "platform/graphics/gdi/Gdi.h"

/// A small white surface with a device context, and what is on it as text.
class Canvas : public testing::Test {
protected:
    static constexpr int kWidth = 12;
    static constexpr int kHeight = 8;

    Canvas() { Reset(kWidth, kHeight); }
    ~Canvas() override { graphics::ReleaseContext(dc); }

    void Reset(int width, int height) {
        graphics::ReleaseContext(dc);
        surface = std::make_shared<graphics::Surface>(width, height);
        dc = graphics::CreateContext({surface, {}, width, graphics::Region(surface->Bounds())});
        Clear();
    }

    void Clear() {
        const RECT all = surface->Bounds();
        FillRect(dc, &all, static_cast<HBRUSH>(GetStockObject(WHITE_BRUSH)));
        surface->TakeDirty();
    }

    /// "." for white, "#" for black, "r", "g" and "b" for the pure colours, "?" for all others; rows end with a line
    /// break.
    std::string Shown() const {
        std::string text = "\n";
        for (int y = 0; y < surface->Height(); ++y) {
            for (int x = 0; x < surface->Width(); ++x) {
                switch (surface->Row(y)[x]) {
                    case 0xFFFFFFFF:
                        text += '.';
                        break;
                    case 0xFF000000:
                        text += '#';
                        break;
                    case 0xFFFF0000:
                        text += 'r';
                        break;
                    case 0xFF00FF00:
                        text += 'g';
                        break;
                    case 0xFF0000FF:
                        text += 'b';
                        break;
                    default:
                        text += '?';
                        break;
                }
            }
            text += '\n';
        }
        return text;
    }

    std::vector<DWORD> Pixels() const { return {surface->Row(0), surface->Row(surface->Height())}; }

    int CountOf(DWORD pixel) const {
        int count = 0;
        for (int y = 0; y < surface->Height(); ++y) {
            count += static_cast<int>(std::count(surface->Row(y), surface->Row(y) + surface->Width(), pixel));
        }
        return count;
    }

    std::shared_ptr<graphics::Surface> surface;
    HDC dc = nullptr;
};
