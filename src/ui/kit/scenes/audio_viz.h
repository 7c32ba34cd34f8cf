// Spectra of the music or of the effects. `SpectrumLevels` measures them, `EqSpectrum` paints them, and `AudioViz` is a
// control that does both. It takes no input and shows nothing while ambience is off.
#pragma once
#include "ui/kit/scenes/moving.h"

struct SpectrumLevels {   // bands from 45 to 6000 Hz, each the same musical interval wide
    static constexpr float FREQ_LO = 45, FREQ_HI = 6000;
    enum Source { music, sfx };

    explicit SpectrumLevels(int bands = 32) : levels(size_t(bands)), peaks(levels) {}
    void measure(Source, float seconds);   // `seconds`: since the last call. Levels rise fast and fall slowly
    std::vector<float> levels, peaks;      // 0 to 1; a peak stays for a moment when its level falls
};

struct EqSpectrum {
    struct Look {
        Color color;
        float alpha = 0.18f;
        float highest = 0;   // height of a full level
    };
    // The bars stand on the bottom of `area`. An unknown style becomes "dots". Peaks are drawn only if there are as
    // many as levels.
    static void draw(Canvas&, std::string_view style, Rect area, std::span<const float> levels,
        std::span<const float> peaks, const Look&);
};

class AudioViz : public Moving {
public:
    explicit AudioViz(SpectrumLevels::Source = SpectrumLevels::music, int bands = 32);
    Color tint = CLEAR;   // clear: the theme's colour
    float height_frac = 0.5f, alpha = 0.18f;
    void set_style(std::string);   // empty: the player's own style
    const SpectrumLevels& levels() const { return _levels; }

protected:
    void step(float seconds) override;
    void draw(Canvas&) override;

private:
    SpectrumLevels::Source _source;
    SpectrumLevels _levels;
    std::string _style;
    float _waited = 0;   // seconds since the last measurement
    bool _blank = true;
};
