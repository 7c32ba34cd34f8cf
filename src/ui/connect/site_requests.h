// For requests to the maker's web services: headers to send, and names of errors.
#pragma once
#include "platform/system/http.h"

std::vector<std::string> site_headers();
std::string http_result_name(const Answer&);   // "timed out"; an answer with a bad status: "HTTP 404"
