#pragma once

class CZavuBaseRibbonElement;

/// Lets the keys go to this element, or takes them from it.
void GiveKeys(CZavuBaseRibbonElement& element, bool hasKeys);
/// Screen readers hear that a key has chosen the element, on the bar or in a popup.
void ReportChosen(CZavuBaseRibbonElement& element);
