#include "core/device.h"
#include "core/settings.h"
#include "platform/system/system.h"

bool Device::mobile() { return is_phone(); }
bool Device::web() { return is_browser(); }

void Device::apply_cutout() {
    if (web()) call_page("zvCutout", {Settings->cutout_fill});   // the page lays the canvas out
}
