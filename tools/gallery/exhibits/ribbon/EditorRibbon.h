#pragma once

#include "uilib/ribbon/bar/RibbonStatusBar.h"

namespace gallery {

/// The pictures of the editor's commands, in the order in which they stand in its two strips.
enum class SmallImage {
    New,
    Open,
    Save,
    Export,
    Close,
    Undo,
    Redo,
    Paste,
    Cut,
    Copy,
    Duplicate,
    Delete,
    SelectAll,
    Bold,
    Italic,
    Underline,
    TextColor,
    TextLeft,
    TextCenter,
    TextRight,
    Front,
    Back,
    AlignLeft,
    AlignCenter,
    AlignRight,
    AlignTop,
    AlignMiddle,
    AlignBottom,
    TextBox,
    Shapes,
    PageColor,
    Grid,
    Ruler,
    Snap,
    Zoom,
    ActualSize,
    WholePage,
    Fill,
    Outline,
    LineWidth,
    Width,
    Height,
    FromLeft,
    FromTop,
    Styles,
    TextSize,
    Help,
    Tidy,
    ZoomOut,
    ZoomIn
};
enum class LargeImage {
    New,
    Open,
    Save,
    Export,
    Paste,
    TextBox,
    Shapes,
    Styles,
    PageColor,
    Zoom,
    ActualSize,
    WholePage,
    Arrange,
    Fill,
    Delete
};

/// The context whose tab shows while a shape is chosen.
inline constexpr UINT kShapeContext = 1;

void FillRibbon(CZavuRibbonBar& ribbon);
void FillStatusBar(CZavuRibbonStatusBar& bar);

}  // namespace gallery
