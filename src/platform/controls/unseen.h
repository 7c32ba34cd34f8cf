#pragma once

class Control;

constexpr int UNSEEN_MS = 1000;   // a press that comes sooner can't be an answer to what has just come
// Ends that time for presses on this control, because the player has to act there at once, as when a round begins.
void hear_at_once(const Control&);
