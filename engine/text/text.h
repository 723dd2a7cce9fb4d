// A text ready to be measured, drawn and edited. Whoever shows one keeps it and tells it what has changed; it
// works out again only what that touches. For the main thread only.
//
//     Text text({{.text = "Benvenuto"}}, {.size = 18});
//     text.natural_size();                       // how much room it would like
//     text.fit({.width = 200, .wrap = true});    // how much it gets
//     text.append({{.text = "\nAda: ciao"}});    // shapes only the new paragraph
#pragma once

#include <string>
#include <vector>

#include "engine/text/paragraph.h"
#include "engine/text/runs.h"

class Text {
public:
    explicit Text(const TextRuns& runs = {}, const Font& font = {}) { set(runs, font); }

    void set(const TextRuns& runs, const Font& font = {});  // paragraphs that stay the same aren't shaped again
    void append(const TextRuns& runs);                      // goes on where the text ended
    void drop_first(size_t paragraphs);                     // one stays at least
    void fit(const TextBox& box);

    Vec2 natural_size() const;  // with all lines as long as they are
    Vec2 size() const { return _size; }
    std::string plain() const;

    const std::vector<Paragraph>& paragraphs() const { return _paragraphs; }

private:
    void arrange();
    void align();
    float inset(const Paragraph& paragraph, const TextLine& line) const;

    std::vector<Paragraph> _paragraphs;  // one at least
    Font _font;
    TextBox _box;
    Vec2 _size;
};
