// Starts all services in the right order, and stops them in reverse. Also fills in the hooks by which lower folders ask
// higher ones.
#pragma once

class Services {
public:
    Services();
    ~Services();
};
