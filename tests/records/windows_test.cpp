#include "records_fixture.h"
#include "ui/people/name_prompts.h"
#include "ui/people/people.h"
#include "ui/people/player_card.h"
#include "ui/people/profile_card.h"

struct RecordWindows : RecordsTest {
    void enter_text(const std::string& text) {   // into the dialog's field, then Enter
        frame(), frame();
        if (scene.typing()) static_cast<TextField*>(scene.focus())->set_text("");
        type(text);
        press(Key::enter);
        frame(), frame();
    }
};

TEST_F(RecordWindows, ANameBeforeTheFirstServer) {
    NamePrompts& names = *main->people->name_prompts;
    int joined = 0, persons = 0;
    names.person_changed.connect(&ear, [&] { ++persons; });
    const auto join = [&] { return names.before_join({&ear, [&] { ++joined; }}); };
    Settings->nick = " PLAYER ";
    ASSERT_TRUE(join());
    EXPECT_EQ(joined, 0);
    enter_text("Bea");
    EXPECT_EQ(joined, 1);
    EXPECT_EQ(Settings->nick, "Bea");
    EXPECT_TRUE(Settings->nick_chosen);
    EXPECT_FALSE(main->popups->any_open());
    Settings->nick = "Player";
    EXPECT_FALSE(join()) << "only once";

    Settings->nick = "Ann";
    persons = 0;
    names.edit();
    enter_text("ann");
    EXPECT_EQ(Settings->nick, "ann");
    EXPECT_EQ(persons, 0);
    names.edit();
    enter_text("  ");
    EXPECT_TRUE(main->popups->any_open()) << "nobody is called nothing";
    enter_text("Cid");
    EXPECT_EQ(persons, 1);
}

TEST_F(RecordWindows, PlayerCard) {
    ProfileCard& cards = *main->people->profile_card;
    cards.show_card(2, {10, 10});
    EXPECT_FALSE(cards.card()) << "not connected";
    connect();
    cards.show_card(2, {5000, 10}, true, {100, 100, 50, 20});
    PlayerCard* const card = cards.card();
    ASSERT_TRUE(card);
    cards.show_card(2, {5000, 12}, true, {100, 100, 50, 20});
    EXPECT_EQ(cards.card(), card) << "the pointer only moved along its button";
    const auto page_is_open = [&](const char* name) { return static_cast<Toggle*>(card->find(name))->on(); };
    Net->whois_result.emit({{"nick", "Cid"}, {"tglvl", "3"}});
    EXPECT_TRUE(page_is_open("profile")) << "about somebody else";
    Net->whois_result.emit({{"nick", "Bob"}, {"tglvl", "3"}});
    EXPECT_TRUE(page_is_open("game"));
    advance_ms(300);   // the pointer lies far away
    EXPECT_FALSE(cards.card());
    EXPECT_EQ(sent("whois").size(), 1u);

    main->screens->show_game();   // the arcade shell has a page for everybody
    press(Key::down);
    cards.show_card(2, {10, 10});
    frame(), frame();
    ASSERT_TRUE(cards.card());
    EXPECT_TRUE(cards.card()->contains(scene.focus())) << "who steers by keys goes on in it";
}
