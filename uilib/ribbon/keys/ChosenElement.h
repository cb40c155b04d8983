#pragma once

class CZavuBaseRibbonElement;

/// Screen readers hear that a key has chosen the element, on the bar or in a popup.
void ReportChosen(CZavuBaseRibbonElement& element);
