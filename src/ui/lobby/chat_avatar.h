// The round picture beside a name: the portrait that the player chose, or a pattern made from the nick. Its edge shows
// the rank. It is updated when the server tells of another portrait or rank.
#pragma once
#include "platform/controls/control.h"

class ChatAvatar : public Control {
public:
    // `nick` is raw. saved: the portrait that the server has stored with an old line. style: kind of the pattern;
    // empty: as the player has chosen
    ChatAvatar(const std::string& nick, float side, int saved = 0, std::string style = {});
    void refresh();

protected:
    void draw(Canvas&) override;

private:
    void _draw_cells(Canvas&, float part, float gap, const std::function<bool(int column, int row)>& filled) const;
    void _draw_piece(Canvas&) const;
    void _draw_letter(Canvas&) const;
    bool _filled(int column, int row) const;   // whether the pattern has a dot here

    std::string _key, _style, _letter;
    Color _color;
    int _seed, _saved, _rank = -1;
    Picture _image;
};
int slot_of_nick(const std::string& nick);   // a player's seat; -1: the player isn't in the room
