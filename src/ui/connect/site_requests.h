// Headers and names of errors for requests to the maker's web services.
#pragma once
#include "platform/system/http.h"

std::vector<std::string> site_headers();
std::string http_result_name(const Answer&);   // "timed out"; an answer with a bad status: "HTTP 404"
