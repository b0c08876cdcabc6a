/*
 * Checks that a LogRecorder catches lines only while it exists, fills in placeholders, leaves
 * markup and braces inside arguments untouched, and counts by text and level together.
 */
#include "engine/platform/Log.h"

#include <gtest/gtest.h>

TEST(Log, ARecorderKeepsLevelSourceAndExactTextWhileItLives) {
  Info("before", "nobody listens");
  LogRecorder log;
  Warn("Bosses.json:12", "boss '{}' has no skin {}", "King", 3);
  Debug("Saves", "<color=red>{}</color>", "{braces}");
  ASSERT_EQ(log.Lines().size(), 2u);
  EXPECT_EQ(log.Lines()[0].source, "Bosses.json:12");
  EXPECT_EQ(log.Lines()[0].text, "boss 'King' has no skin 3");
  EXPECT_EQ(log.Lines()[1].text, "<color=red>{braces}</color>");
  EXPECT_EQ(log.Count("King", LogLevel::Error), 0);
}
