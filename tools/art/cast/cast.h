// From a file's name to its picture. Who there is stands in cast.inc.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "drawing/figure.h"

std::vector<std::string> cast_files(const std::string& key);          // of one, as images/fighters/anvil_idle.png, or of "all"
void make_cast_file(const std::string& name, const std::string& to);  // throws when there is no such file

// For those who draw them elsewhere; throw when nobody is called so.
std::unique_ptr<Figure> make_figure(const std::string& key);
Image draw_craft(const std::string& key);
