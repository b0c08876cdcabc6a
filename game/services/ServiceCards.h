// What the outside services show in the window: an ad, the store's question, a leaderboard.
#pragma once
#include <string>

void ShowServicesInWindow();  // from now on the player answers them
bool IsAskedByService();      // a card waits for him, and the game stands still

// Something about the machine that the player has to know, in any scene. A text of the group "UI".
void TellInWindow(const std::string& key);
