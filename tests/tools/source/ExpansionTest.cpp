/*
 * Checks expressions on their own, then the expansion of loops, conditions and templates, and last
 * the errors with their lines. Expressions are tested by filling the braces of a text from fixed
 * variables, expansion by comparing the XML that is left of a source. The same helper serves
 * results and faults, and its root element adds no line break, so that line numbers hold.
 */
#include "tests/support/tools/Faults.h"
#include "tools/source/Expander.h"
#include "tools/source/Expression.h"

namespace tools {
namespace {

/// What becomes of the children of a root, with single quotes and empty elements closed short.
std::string expanded(const std::string& xml) {
    std::string result;
    for (const Element& child : expand(parseXml({"test.xml", "<root>" + xml + "</root>"})).children)
        result += toXml(child);
    // Closes only an empty a, so an empty defs stays written out. It would also spoil an a whose
    // last child is an element, and no case here has one.
    return replaceAll(replaceAll(result, "\"", "'"), "></a>", "/>");
}

TEST(Expressions, GiveTheirValues) {
    // The name order begins with the operator "or" and must still be read as one word. The empty
    // none counts as false.
    const Scope scope{.variables = {{"n", "3"}, {"list", "red green blue"}, {"none", ""}, {"order", "7"}}};
    // A remainder takes no minus sign from its left side: -1 % 3 is 2. Angles are in degrees. Only
    // the chosen branch is worked out, or the 1 / 0 beside 'last' would be an error.
    const std::pair<const char*, const char*> cases[] = {
        {"{1 + 2 * n} {(1 + 2) * n} {10 - 4 - n}", "7 9 3"},
        {"{-1 % n} {1 / 4} {cos(90)}", "2 0.25 0"},
        {"{list[n - 1]} {len(list)}", "blue 3"},
        {"{'star' + n} {pad(n, 2)}", "star3 03"},
        {"{n > 2 and not none} {n == 3.0} {0 or order < 7}", "1 1 0"},
        {"{n < 3 ? list[n] : n == 3 ? 'last' : 1 / 0}", "last"},
        {"{mix(#000, #fff, 0.5)} {darken(#f008, 1)} {alpha(#abc, 0)}", "#808080 #00000088 #aabbcc00"},
        {"{rand(1) == rand(1)} {rand(1) == rand(2)} {floor(rand(5, 10, 11))}", "1 0 10"},
        {"{{n}", "{n}"},
    };
    for (const auto& [text, value] : cases)
        EXPECT_EQ(interpolate(text, scope), value) << text;
}

TEST(Expansion, CarriesOutLoopsConditionsAndTemplates) {
    // An open range takes its length from the list beside it, so 5.. with two words gives 5 and 6.
    // The range 0..3 includes 3, and 1..0 is empty, while 6..1 is refused. A let inside an if
    // still holds after it, but one inside an a does not.
    const std::pair<const char*, const char*> cases[] = {
        {"<for c='x y' i='5..'><a v='{c}{i}'/></for>", "<a v='x5'/><a v='y6'/>"},
        {"<a for='i in 0..3' if='i % 2' v='{i}'/><a for='i in 1..0'/>", "<a v='1'/><a v='3'/>"},
        {"<if test='0'><let v='1'/></if><else><let v='2'/></else><a v='{v}'/>", "<a v='2'/>"},
        {"<let v='1'/><a><let v='2'/></a><a v='{v}'/>", "<a/><a v='1'/>"},
        // Defaults build on parameters; other attributes and children go to the first element that is a thing.
        {"<define tag='T' w='1' h='{w * 2}'><defs/><a h='{h}' v='old'/></define><T w='4' v='new'>text</T>",
         "<defs></defs><a h='8' v='new'>text</a>"},
        // Children see the variables of the place where they are written, and slots pass through other templates.
        {"<define tag='In' v='inner'><slot name='top'><a v='spare'/></slot><slot/></define>"
         "<define tag='Out'><In><slot/></In></define><let v='mine'/><Out><a v='{v}'/></Out>",
         "<a v='spare'/><a v='mine'/>"},
        {"<define tag='T'><a id='g{uid}'/></define><T/><T/>", "<a id='g1'/><a id='g2'/>"},
    };
    for (const auto& [source, result] : cases)
        EXPECT_EQ(expanded(source), result) << source;
}

TEST(Expansion, NamesTheLineOfAFault) {
    // A default of ? marks a parameter that must be given. A fault inside a template is told at
    // the template's line, with the place of its use added.
    const support::Fault faults[] = {
        {"<a>\n<b></a>", 2, "mismatch"},
        {"<a v='1'\n v='2'/>", 2, "twice"},
        {"\n\n<a v='\xff'/>", 3, "UTF-8"},
        {"<a u='1'\n v='{missing}'/>", 2, "no variable \"missing\""},
        {"<a v='{1 / 0}'/>", 1, "finite"},
        {"<for a='1 2' b='1..3'/>", 1, "differ in length"},
        {"<for a='1..'/>", 1, "no end"},
        {"<a/>\n<a for='i in 6..1'/>", 2, "6..1 falls"},
        {"<a/>\n<else/>", 2, "<if>"},
        {"<define tag='T' v='?'/>\n<T/>", 2, "needs \"v\""},
        {"<define tag='T'><T/></define><T/>", 1, "without end"},
        {"<define tag='T'><a/></define><T>\n<a slot='top'/></T>", 2, "no slot"},
        {"<define tag='T' v=''>\n<a v='{v * 2}'/></define>\n<T v='x'/>", 2, "used at test.xml:3"},
    };
    support::expectRefused(faults, expanded);
}

} // namespace
} // namespace tools
