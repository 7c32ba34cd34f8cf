// The light window theme outside its looks: what theme pickers show of it.
#pragma once
#include "ui/frame/kit.h"

Panel& window_preview(Control& to, Text title);    // a small window with a title bar and five blocks
