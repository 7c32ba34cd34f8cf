// How controls look in the live theme. A screen has one solid block, its main button; everything else is outlined.
#pragma once
#include "platform/drawing/look.h"

Skin ui_skin();                                    // for the root: fonts and the default looks of all controls

Look block_look(Color);                            // READY, START MATCH: cyan, or good_color() to start a match
Look glass_look(Color, bool first = false);        // dialogs; the first button glows
Look small_look(bool leads_into_game = false);     // in rows and heads
Look tab_look(), chip_look();                      // for toggles: `pressed` is the chosen one
Look row_look(bool own = false);                   // list rows
Box panel_box(float radius = 6), card_box(), field_box(), toast_box(Color accent), dialog_box(Color accent);
Box pill_box(Color), badge_box(Color);
Color pill_ink(Color), badge_ink(Color);

Color legible(Color, Color ground, float ratio = 4.5f);   // moved toward black or white until it can be read there
float contrast(Color, Color);
Color quiet_color(), good_color(), warn_color();   // secondary text; free to join, all is well; busy
