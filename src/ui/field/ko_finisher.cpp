#include "ui/field/ko_finisher.h"
#include "base/clock.h"
#include "core/cosmetics.h"
#include "core/i18n.h"
#include "net/net.h"

void KoFinisher::note(int to, int from) {
    if (from <= 0 || to == from) return;
    const Attack attack{from, now_ms()};
    if (to > 0) {
        _last[to] = attack;
        return;
    }
    auto hit = [&](int seat) {
        if (Net->side_of(seat) != Net->side_of(from)) _last[seat] = attack;
    };
    for (const auto& [seat, player] : Net->players) hit(seat);
    if (Net->our_slot > 0) hit(Net->our_slot);   // the table of players may lack our own seat
}
KoFinisher::Credit KoFinisher::resolve(int victim) {
    if (const auto known = _resolved.find(victim); known != _resolved.end()) return known->second;
    Credit credit;
    if (const auto last = _last.find(victim); last != _last.end() && now_ms() - last->second.ms <= WINDOW_MS)
        if (const std::string style = style_of(last->second.from); style != "none") credit = {last->second.from, style};
    return _resolved[victim] = credit;
}
std::string KoFinisher::style_of(int slot) {
    if (slot == Net->our_slot && !Net->is_spectating) return Cosmetics->finisher();
    const auto flair = Net->flair.find(slot);
    return CosmeticStore::finisher_of(flair == Net->flair.end() ? 0 : flair->second.finisher);
}
void KoFinisher::reset() {
    _last.clear();
    _resolved.clear();
}
std::string KoFinisher::tr_by(std::string_view nick) { return tr("by %s", nick); }
