// Short effects that mark an event and then remove themselves. None takes input, and none plays while the player has
// effects off.
#pragma once
#include "platform/controls/control.h"

void start_transition(Control& main);                // a round begins: the halves of a curtain part
void connect_sweep(Control& main);                   // the player is connected: a bar of light runs down the screen
void theme_wipe(Control& main);                      // the colours have changed
void ripple(Control& main, const Control& around);   // somebody named the player
void fade_in_anew(Control&);                         // for a control that now shows something else
void pulse(Control&);                                // draws the eye to the control, also while effects are off
