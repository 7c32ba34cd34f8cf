#include "ui/lobby/chat_record.h"
#include "net/protocol_line.h"
#include <algorithm>

void ChatRecord::add(ChatEntry entry) {
    const bool earlier = entry.id > 0 || (entry.kind == ChatEntry::poll && receiving);
    if (entry.id > 0) {                            // said between our coming and the server's answer: it came both ways
        const std::string hash = fmt(":%d:", Protocol::msg_hash(entry.text)), author = Protocol::name_key(entry.nick);
        const auto twin = std::find_if(entries.begin(), entries.end(), [&](const ChatEntry& e) { return e.key.find(hash) != e.key.npos && Protocol::name_key(e.nick) == author; });
        if (twin != entries.end()) entries.erase(twin);
    }
    auto& list = earlier ? snapshot : entries;
    list.push_back(std::move(entry));
    if (list.size() > (earlier ? SNAPSHOT_MAX : PL_HISTORY_MAX)) list.pop_front();
}
std::string ChatRecord::next_key(int slot, const std::string& text) {
    const int hash = Protocol::msg_hash(text);
    return fmt("%d:%d:%d", slot, hash, _said[{slot, hash}]++ & 255);   // a byte on the wire
}
bool ChatRecord::update(const Poll& poll) {
    for (auto* list : {&snapshot, &entries})
        for (ChatEntry& entry : *list)
            if (entry.kind == ChatEntry::poll && entry.votes.id == poll.id) return entry.votes = poll, true;
    return false;
}
bool ChatRecord::remove(int id, int slot, int hash) {
    const auto said = [&](const ChatEntry& e) { return (e.kind == ChatEntry::line || e.kind == ChatEntry::sticker) && e.slot == slot && Protocol::msg_hash(e.text) == hash; };
    const size_t earlier = std::erase_if(snapshot, [id](const ChatEntry& e) { return e.id > 0 && e.id == id; });
    return earlier + (slot < 0 ? 0 : std::erase_if(entries, said)) > 0;
}
void ChatRecord::clear() {
    snapshot.clear();
    entries.clear();
    _said.clear();
}
bool ChatRecord::has(char sign) const {
    const auto holds = [sign](const ChatEntry& entry) { return entry.text.find(sign) != entry.text.npos; };
    return std::any_of(snapshot.begin(), snapshot.end(), holds) || std::any_of(entries.begin(), entries.end(), holds);
}
