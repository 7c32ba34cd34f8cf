#include "platform/text/installed_fonts.h"

InstalledFont find_family(const std::string&, float) { return {}; }
InstalledFont find_letter(char32_t) { return {}; }
