// The layer of figures for cards that show the game's people. People keep their own colours in every theme.
#include "poster.h"

int main(int, char** argv) {
    Image picture{780, 364};
    if (stem(argv[1]) == "palisar") {
        stand(picture, {.who = "blastcap", .feet = {715, 326}, .tall = 210, .turned = true});
        stand(picture, {.who = "anchor", .feet = {492, 326}, .tall = 210});
        stand(picture, {.who = "marshal", .feet = {602, 344}, .tall = 255, .state = "win", .frame = 8});
    } else {
        stand(picture, {.who = "havoc", .feet = {636, 342}, .tall = 222, .turned = true});
        stand(picture, {.who = "jolt", .feet = {488, 342}, .tall = 222});
    }
    save(picture, argv[2]);
}
