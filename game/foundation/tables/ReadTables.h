// All tables of content/Json, before anything else of a start. Throws a message that names file and
// line when one cannot be read whole: with half of the streets, a start would take the rest from
// the player.
#pragma once

void ReadTables();
