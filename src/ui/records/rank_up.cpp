#include "ui/records/rank_up.h"
#include "base/clock.h"
#include "core/settings.h"
#include "net/net.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/kit/rank_crest.h"
#include "ui/kit/scenes/crest_evolve.h"
#include "ui/records/career.h"
#include "ui/records/records.h"
#include "ui/shell/shell.h"

static constexpr int REST_MS = 60'000;

RankUp::RankUp(MainScreen& main) : _main(main) {
    const auto ask = [this] { _soon.ask(); };
    Net->rating_update.connect(this, ask);
    Net->my_profile.connect(this, ask);
    main.screens->switched.connect(this, ask);
}

void RankUp::_check() {
    if (!_main.shell->showing() || _ceremony || now_ms() < _rest_until_ms) return;
    if (!Net->my_rating || Net->my_rating->rating <= 0) return;
    const CareerRecord now = _main.records->career->now();
    int& seen = now.verified ? Settings->crest_seen_tier : Settings->crest_seen_prov;
    int from = seen, to = now.crest();
    if (Net->my_rating->rankup_known) {
        const auto rise = Net->take_rankup();
        if (!rise) return;
        from = rise->from, to = rise->to;
    } else if (to == from || to == RankCrest::TIER_UNRANKED || (to == RankCrest::TIER_PLACEMENT && from >= 0)) return;
    seen = to;
    Settings->save_settings();
    if (from <= RankCrest::TIER_UNRANKED || to <= from) return;
    _rest_until_ms = now_ms() + REST_MS;
    _ceremony = _main.add<CrestEvolve>(from, to, now.rating);
}
