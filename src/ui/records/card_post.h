// Saves a card to post, tells where it is, and opens what the device has for sharing. One at a time: its button is
// disabled meanwhile. Also says, once, that last month's card is ready.
#pragma once
#include "base/signals.h"

class Button;
class MainScreen;
struct RecapCard;
struct ShareCard;

class CardPost : public Owner {
public:
    explicit CardPost(MainScreen&);
    void post(Button& pressed, const ShareCard&);
    void post(Button& pressed, const RecapCard&);

private:
    struct Words {
        const char *failed, *downloaded, *saved, *share, *ready;
    };
    template <class Card> void _save(Button& pressed, const Card&, const Words&);
    void _offer_month() const;
    void _tell(const Words&, const std::string& path) const;
    MainScreen& _main;
    bool _busy = false;
};
