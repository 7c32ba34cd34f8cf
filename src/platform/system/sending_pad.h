// Which pad sent the event that is heard now, from 0. The first one is the player's; two on one device have one each.
#pragma once

extern int sending_pad;
