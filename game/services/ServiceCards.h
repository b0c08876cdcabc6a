// What the outside services show in the window: an ad, the store's question, a leaderboard.
#pragma once

void ShowServicesInWindow();  // from now on the player answers them
