#pragma once

class CZavuBaseRibbonElement;

/// Lets the keys go to this element, or takes them from it.
void GiveKeys(CZavuBaseRibbonElement& element, bool hasKeys);
/// Takes them from it, as the user goes on by mouse. A field that they type in keeps the keyboard.
void LeaveKeys(CZavuBaseRibbonElement& element);
/// Screen readers hear that a key has chosen the element, on the bar or in a popup.
void ReportChosen(CZavuBaseRibbonElement& element);
