// Plays the publisher's game service and the partner's on this machine, so that the game is whole
// without a network.
#pragma once
#include <map>
#include <string>

// instead: data by the name of the request, in place of the files in content/Service.
void UseLocalPeer(std::map<std::string, std::string> instead = {});
