// Plays the publisher's game service and the partner's on this machine, so that the game is whole
// without a network.
#pragma once
#include <filesystem>
#include <map>
#include <string>

// A folder with answers that come before those of content/Service: what is for sale and announced
// there changes every week, so tests have their own.
inline std::filesystem::path answersOfTests;

// instead: data by the name of the request, in place of these files.
void UseLocalPeer(std::map<std::string, std::string> instead = {});
