#include "core/web_files.h"
#include "base/encoding.h"
#include "platform/system/system.h"

namespace {

struct Picker : Owner {   // hears the page's answers for as long as the program runs
    Action<std::string, std::string> chosen;
    Picker() {
        page_called.connect(this, [this](const std::string& function, const Value& answer) {
            if (function != "zvPickFile") return;
            const auto call = std::exchange(chosen, {});
            call(answer["name"].text(), from_base64(answer["data"].text()));
        });
    }
};

}

void WebFiles::download(const std::string& bytes, const std::string& name, const std::string& type) {
    call_page("zvDownload", {to_base64(bytes), name, type});
}

// The page opens its file chooser and answers with {name, data}, in base 64; data is empty for more than
// MAX_PICK_BYTES.
void WebFiles::pick(const std::string& accept, Action<std::string, std::string> chosen) {
    static Picker& picker = *new Picker;
    picker.chosen = std::move(chosen);
    call_page("zvPickFile", {accept, MAX_PICK_BYTES});
}
