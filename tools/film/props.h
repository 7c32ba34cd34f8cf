// Simple things built of blocks, for hands and for the stage. Units are those of figures: a person is 150 tall, y grows
// downward. The origin is where a hand holds it, or where it stands. Any clip may bring its own in the same way.
#pragma once
#include <functional>

#include "campaign/soldier.h"

using Prop = std::function<void(Sketch&, const Place&)>;

void LANTERN(Sketch&, const Place&);   // hangs from the hand
void WATCH(Sketch&, const Place&);     // on a wrist, its face to us
void BARROW(Sketch&, const Place&);    // pushed, empty
void FULL_BARROW(Sketch&, const Place&);
void DUSTER(Sketch&, const Place&);
void TABLE(Sketch&, const Place&);   // with breakfast
void TRAY(Sketch&, const Place&);
void TRACKS(Sketch&, const Place&);   // a barrow's tracks on the ground; 168 long

constexpr Steel SUNNY = steel(0xffb82e);
Prop piece(int kind, float half = 9, Steel colour = SUNNY);   // kind: as in pieces.h; its middle is the origin
Prop block(uint32_t colour, float half = 10);

// The sun has seven pieces with 28 cells. sun_piece() draws one of them, sun_place() tells where its middle belongs,
// seen from the middle of the sun.
constexpr char SUN[] = "OJILTZS";
Prop sun_piece(char name, float cell = 20);
V2 sun_place(char name, float cell = 20);
Prop whole_sun(bool all_seven = true, float cell = 20);
Prop eyes(V2 look, float open = 1);   // eyes for things that have none, such as the sun; 50 wide

Image palisar_sky(uint32_t high, uint32_t middle, uint32_t low, float stars);   // stars: 0 or 1
// scenery: the town behind its wall, the hill on which the sun is built, and the field before them
void PALISAR(Sketch&, const Place&);
