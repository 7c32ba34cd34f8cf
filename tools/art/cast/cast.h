// Makes the pictures of the cast from their files' names. cast.inc lists all figures.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "drawing/figure.h"

// Files of one figure, such as images/fighters/anvil_idle.png, or of "all".
std::vector<std::string> cast_files(const std::string& key);
void make_cast_file(const std::string& name, const std::string& to);  // throws when there is no such file

// For other pictures that show these figures or vehicles. Both throw when the key is unknown.
std::unique_ptr<Figure> make_figure(const std::string& key);
Image draw_craft(const std::string& key);
