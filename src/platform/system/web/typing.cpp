// What phones' keyboards and input methods write into the page arrives as keys and text of the window.
#include "base/utf8.h"
#include "platform/system/window.h"
#include <SDL.h>

static void press(SDL_Scancode place, SDL_Keycode key) {
    for (const SDL_EventType type : {SDL_KEYDOWN, SDL_KEYUP}) {
        SDL_Event e{};
        e.type = type;
        e.key.keysym = {place, key, 0, 0};
        SDL_PushEvent(&e);
    }
}
void type_from_page(const Value& change) {   // {"erase": 2, "text": "é"}, {"enter": true} or {"back": true}
    for (int i = change["erase"].integer(); i > 0; --i) press(SDL_SCANCODE_BACKSPACE, SDLK_BACKSPACE);
    const std::string text = change["text"].text();
    for (size_t from = 0, to = 0; from < text.size(); from = to) {
        next_character(text, to);
        SDL_Event e{};
        e.type = SDL_TEXTINPUT;
        text.copy(e.text.text, to - from, from);
        SDL_PushEvent(&e);
    }
    if (change["enter"].flag()) press(SDL_SCANCODE_RETURN, SDLK_RETURN);
    if (change["back"].flag()) press(SDL_SCANCODE_AC_BACK, SDLK_AC_BACK);
}
