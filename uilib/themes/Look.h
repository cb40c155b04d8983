#pragma once

class CZavuVisualManager;

/// What everything is drawn with at this moment.
CZavuVisualManager* Look();
/// The user has chosen other system colours: takes them over, and has the look make its own from them.
void UpdateSystemColors();
