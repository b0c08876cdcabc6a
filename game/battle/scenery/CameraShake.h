// The camera that follows the captain shakes for a moment: after a boss's blow or a heavy fall.
#pragma once

void ShakeCamera(float strength = 10);
