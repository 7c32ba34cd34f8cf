// What exists once, started in its order and stopped in reverse, with what lower parts ask of higher ones connected.
#pragma once

class Services {
public:
    Services();
    ~Services();
};
