#include "ui/play/touch_calibration.h"
#include "ui/frame/main_screen.h"

TouchCalibration::TouchCalibration(MainScreen& main) : _main(main) {}
void TouchCalibration::open() {}
