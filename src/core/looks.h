// How controls look in the live theme. A screen has one solid block, its main button; everything else is outlined.
#pragma once
#include "platform/drawing/look.h"

Skin ui_skin();          // for the root: fonts and the default looks of all controls
Skin dialog_skin();      // larger: dialogs, the classic menus and settings
bool classic_chrome();   // the light window theme

// Texts by what they are for. No text is smaller than 12, but for counts in badges.
float phone_or(float phone, float desktop);   // dialogs and settings have larger texts on phones
Ink card_ink(bool first = false);             // titles of cards: 19, of the first one 25
Ink title_ink(float size = 18);               // pages and greetings
Ink dialog_ink(Color accent);                 // titles of dialogs
Ink section_ink();                            // groups of settings
Ink label_ink();                              // in dialogs and settings, before a field or choice
Ink strong_ink(float size = 14);              // names and tabs; values 13
Ink quiet_ink(float size = 14);               // what explains something
Ink small_ink(float size = 12);               // hints, captions

Look block_look(Color);                          // READY, START MATCH: cyan, or good_color() to start a match
Look glass_look(Color, bool first = false);      // dialogs; the first button glows
Look small_look(bool leads_into_game = false);   // in rows and heads
Look flat_look(Color, float size = 14);          // no frame: "✕", arrows, links
Look tab_look();                                 // for toggles: `pressed` is the chosen one
Look chip_look();                                // for toggles, too
Look row_look(bool own = false);                 // list rows
Box panel_box(float radius = 6);
Box card_box();
Box field_box();
Box dialog_box(Color accent);
Box title_bar_box();   // of windows under the classic chrome
Box pill_box(Color);
Box badge_box(Color);
Color pill_ink(Color);
Color badge_ink(Color);

Color legible(Color, Color ground, float ratio = 4.5f);   // moved toward black or white until it can be read there
float contrast(Color, Color);
Color quiet_color();   // secondary text
Color good_color();    // free to join, all is well
Color warn_color();    // busy
