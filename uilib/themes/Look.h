#pragma once

class CZavuVisualManager;

/// What everything is drawn with at this moment.
CZavuVisualManager* Look();
