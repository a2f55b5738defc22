#pragma once

namespace ladle {
class AnalyticsSource;
}

namespace ladle::world {

/// Says which event each of a world's analytics signals becomes. A new one takes a few lines there.
void ReportWorldSignals(AnalyticsSource& source);

}  // namespace ladle::world
