#include "ui/lobby/chat_record.h"
#include "base/kept_small.h"
#include "net/names.h"
#include "net/person_commands.h"
#include <algorithm>

bool is_for_one(std::string_view typed) {
    const PersonCommand kind = person_command(typed);
    return kind != PersonCommand::none && kind != PersonCommand::question;
}

void ChatRecord::add(ChatEntry entry) {
    const bool earlier = entry.id > 0 || (entry.kind == ChatEntry::poll && receiving);
    auto& list = earlier ? snapshot : entries;
    list.push_back(std::move(entry));
    if (list.size() > (earlier ? SNAPSHOT_MAX : PL_HISTORY_MAX)) list.pop_front();
}
// Removes lines that came twice: live, while the server was sending the history, and again as part of it.
void ChatRecord::end_history() {
    receiving = false;
    size_t until = entries.size();
    for (size_t i = snapshot.size(); i-- > 0 && until > 0;) {
        const std::string hash = fmt(":%d:", Protocol::msg_hash(snapshot[i].text)),
                          author = person_key(snapshot[i].nick);
        size_t at = until;
        while (at > 0 && (entries[at - 1].key.find(hash) == hash.npos || person_key(entries[at - 1].nick) != author))
            --at;
        if (at == 0) continue;
        until = at - 1;
        entries.erase(entries.begin() + ptrdiff_t(until));
        if (i > 0) continue;
        // The history begins later than our live lines, so the older live lines are put before it
        snapshot.insert(snapshot.begin(), entries.begin(), entries.begin() + ptrdiff_t(until));
        entries.erase(entries.begin(), entries.begin() + ptrdiff_t(until));
    }
}
std::string ChatRecord::next_key(int slot, const std::string& text) {
    const int hash = Protocol::msg_hash(text);
    const std::pair line(slot, hash);
    auto& said = kept_small(_said, line, MOST_SAID)[line];
    said.push_back(_count++);
    return fmt("%d:%d:%d", slot, hash, int(said.size() - 1) & 255);   // the protocol sends this count as a byte
}
std::string ChatRecord::key_for(int who, int slot, int hash, int occurrence) const {
    const auto known = _said.find({slot, hash});
    if (known != _said.end()) {
        const auto& lines = known->second;
        const auto since = _since.find(who);
        const auto first =
            since == _since.end() ? lines.begin() : std::lower_bound(lines.begin(), lines.end(), since->second);
        occurrence = std::min(occurrence + int(first - lines.begin()), int(lines.size()) - 1);
    }
    return fmt("%d:%d:%d", slot, hash, occurrence & 255);
}
bool ChatRecord::update(const Poll& poll) {
    for (auto* list : {&snapshot, &entries})
        for (ChatEntry& entry : *list)
            if (entry.kind == ChatEntry::poll && entry.votes.id == poll.id) return entry.votes = poll, true;
    return false;
}
bool ChatRecord::remove(int id, int slot, int hash) {
    const auto said = [&](const ChatEntry& e) {
        return (e.kind == ChatEntry::line || e.kind == ChatEntry::sticker) && e.slot == slot
            && Protocol::msg_hash(e.text) == hash;
    };
    const size_t earlier = std::erase_if(snapshot, [id](const ChatEntry& e) { return e.id > 0 && e.id == id; });
    return earlier + (slot < 0 ? 0 : std::erase_if(entries, said)) > 0;
}
void ChatRecord::clear() {
    snapshot.clear();
    entries.clear();
}
bool ChatRecord::has(char sign) const {
    const auto holds = [sign](const ChatEntry& entry) { return entry.text.find(sign) != entry.text.npos; };
    return std::any_of(snapshot.begin(), snapshot.end(), holds) || std::any_of(entries.begin(), entries.end(), holds);
}
