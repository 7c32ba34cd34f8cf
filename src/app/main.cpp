#include "platform/window.h"

int main(int count, char** words) {
    arguments.assign(words + 1, words + count);
    return run_program("Zelvarin", {1280, 860}, [] {});
}
