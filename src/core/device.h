// What kind of device this is. Phones and tablets get larger texts and touch controls, the browser a reduced game.
#pragma once

namespace Device {
bool mobile();   // in the browser too
bool web();
void apply_cutout();   // keeps the game beside a phone's notch, or under it
}
