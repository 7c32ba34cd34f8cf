// The former name of options.h; goes when nobody uses it any more.
#pragma once
#include "ui/settings/options.h"

using ShellOptions = Options;
