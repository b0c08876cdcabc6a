// Plays the publisher's game service on this machine, so that the game is whole without a network.
#pragma once

void UseLocalPeer();
