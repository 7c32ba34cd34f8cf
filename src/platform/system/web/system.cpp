// Here the page is the device. What the game asks of it are functions of the page: window.zvNotify and so on.
#include "platform/system/system.h"
#include "base/frame.h"
#include "base/text.h"
#include "platform/system/window.h"
#include <emscripten.h>
#include <emscripten/heap.h>

// ---- What the page answers, as JSON ----

// clang-format off
EM_JS(char*, ask_page, (const char* name, const char* values), {
    const ask = globalThis[UTF8ToString(name)];
    let answer = null;
    try {   // an exception from here would end the game, and phones throw one at new Notification()
        answer = typeof ask === 'function' ? ask(...JSON.parse(UTF8ToString(values))) : ask;
    } catch (error) {
        console.warn(UTF8ToString(name) + ': ' + error);
    }
    const text = JSON.stringify(answer === undefined ? null : answer);
    const size = lengthBytesUTF8(text) + 1, bytes = _malloc(size);
    stringToUTF8(text, bytes, size);
    return bytes;
});
// clang-format on

Signal<std::string, Value> page_called;
// The page calls this through Module.ccall
extern "C" EMSCRIPTEN_KEEPALIVE void call_game(const char* function, const char* value) {
    page_called.emit(function, parse_json(value).value_or(Value()));
}

Value call_page(const std::string& function, const List& values) {
    const std::unique_ptr<char, decltype(&std::free)> answer(
        ask_page(function.c_str(), to_json(values).c_str()), std::free);
    return parse_json(answer.get()).value_or(Value());
}

namespace {

Owner program;
std::string page(const char* function) { return call_page(function, {}).text(); }

}

Pretended pretended{call_page("zvIsPhone", {}).flag(), true};
std::string last_opened;

bool is_phone() { return pretended.phone; }
bool is_browser() { return pretended.browser; }
bool is_installed() { return true; }
bool has_env(std::string_view name) { return std::getenv(std::string(name).c_str()) != nullptr; }
std::string locale() { return page("zvLanguage").substr(0, 2); }
std::string device_id() { return {}; }
std::string program_path() { return {}; }
std::string downloads_folder() { return {}; }
std::string pictures_folder() { return {}; }

Map system_facts() {
    Map facts{{"system", page("zvSystem")}};
    for (const auto& [key, value] : graphics_facts()) facts.set(key, value);
    return facts;
}
int64_t memory_used() { return int64_t(emscripten_get_heap_size()); }

void read_clipboard(Action<std::string> got) {   // zvPaste answers through call_game()
    page_called.disconnect(&program);
    page_called.connect(&program, [got](const std::string& function, const Value& text) {
        if (function == "zvPaste") got(text.text());
    });
    call_page("zvPaste", {});
}
void set_clipboard(const std::string& text) { call_page("zvCopy", {text}); }

bool open_url(const std::string& url) {
    const std::string start = lower(std::string_view(url).substr(0, 8));
    if (!start.starts_with("http://") && start != "https://") return url_not_opened.emit(), false;
    last_opened = url;
    call_page("zvOpen", {url});
    return true;
}
bool show_in_folder(const std::string&) { return false; }
bool share(const std::string& text, const std::string& file) {
    return is_phone() && file.empty() && call_page("zvShare", {text}).flag();
}
bool can_choose_file() { return false; }
void choose_file(const std::string&, const std::string&, Action<std::string> chosen) {
    later({&program, [chosen] { chosen(""); }});
}

struct ProcessData {};
bool Process::start(const std::vector<std::string>&, const std::string&) { return false; }
bool Process::running() { return false; }
int Process::exit_code() const { return -1; }
int Process::id() const { return 0; }
void Process::stop() {}
