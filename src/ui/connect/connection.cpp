#include "ui/connect/connection.h"
#include "ui/frame/main_screen.h"

Connection::Connection(MainScreen& main) : _main(main) {}
void Connection::connect(const std::string&, int, const std::string&) {}
void Connection::leave() {}
void Connection::join_after_login(const std::string&, bool) {}
std::string Connection::build_tag() { return {}; }
std::string Connection::bug_report_url() { return {}; }
void Connection::_set_status(std::string) {}
