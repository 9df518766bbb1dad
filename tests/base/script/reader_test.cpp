#include "ScriptTest.h"

namespace Ostra::KvLisp {
namespace {

class ScriptReader : public WorldTest {
protected:
  std::string read(std::string_view text) {
    std::string roots;
    for (const NodeRef& root : ASTTree::ParseString("Hero", text).Roots)
      roots += (roots.empty() ? "" : " | ") + show(root);
    return roots;
  }
};

TEST_F(ScriptReader, ReaderParsesAllForms) {
  const std::pair<const char*, const char*> kCases[] = {
      {"", ""},
      {"; nothing\n\n ; at all", ""},
      {"(a ; and\n b)", "(a b)"},
      {"(a,b\t[c])\r\n{:x 1 ;one\n :y [2]}", "(a b [c]) | {:x 1 :y [2]}"},
      {"-5 - 5 -x --5 -.5 .5", "-5 | - | 5 | -x | --5 | -.5 | .5"},
      {"1abc 1. 2.50 007", "1 | abc | 1.0 | 2.5 | 7"},
      {"2147483647 2147483648 -2147483648", "2147483647 | 2147484000.0 | -2147483648"},
      {"true false nil True", "true | false | nil | True"},
      {":Camp : :a:b", ":Camp | : | :a:b"},
      {"'x '(a 'b)", "'x | '(a 'b)"},
      {"#(+ % %2 1)", "#(+ % %2 1)"},
      {"a#b 攻击力.HP é١", "a#b | 攻击力.HP | é١"},
      {"\"a \\\" b\" \"two\nlines\" \"\"", "\"a \\\" b\" | \"two\nlines\" | \"\""},
      // There are no character literals: a backslash is part of the name behind it. Before a space it is ignored.
      {"\\abc \\ d \\nil", "\\abc | d | \\nil"},
  };
  for (const auto& [text, roots] : kCases) EXPECT_EQ(read(text), roots) << text;
}

TEST_F(ScriptReader, NodePositionsCountCharactersNotBytes) {
  const ASTTree tree = ASTTree::ParseString("英雄", "\"两\n行\" (中文 {:a 1}\n  [b])");
  const auto place = [](const NodeRef& node) { return node->Position()->text(); };
  EXPECT_EQ(place(tree.Roots[0]), "File:英雄 Line:1 :Col1 :Offset0");
  const auto& list = *as<ListNode>(tree.Roots[1]);
  EXPECT_EQ(place(tree.Roots[1]), "File:英雄 Line:2 :Col4 :Offset6");
  EXPECT_EQ(place(list.nodes[0]), "File:英雄 Line:2 :Col5 :Offset7");
  EXPECT_EQ(place(list.nodes[1]), "File:英雄 Line:2 :Col8 :Offset10");
  EXPECT_EQ(place(list.nodes[2]), "File:英雄 Line:3 :Col5 :Offset21") << "the position is that of the closing bracket";
  EXPECT_FALSE(makeNode<IntNode>(1)->Position());
}

TEST_F(ScriptReader, SyntaxErrorsAreLoggedWithTheirPosition) {
  struct Case {
    const char *text, *roots;
    std::vector<const char*> logged;
  };
  const Case kCases[] = {
      {"a\n ) b", "a", {"parseErrorunexpected token )File:Hero Line:2 :Col2 :Offset3"}},
      {"(a ] b)", "(a b)", {"parseErrorunexpected token ]File:Hero Line:1 :Col4 :Offset3"}},
      {"x (a (b [c", "x", {"parseErrorunexpected token File:Hero Line:1 :Col11 :Offset10"}},
      {"{:a 1 :b} x", "{:a 1} | x", {"parseErrorunexpected token }File:Hero Line:1 :Col9"}},
      {"{:a 1 :b", "", {"parseErrorunexpected token File:Hero"}},
      {"{:a 1 :a \"x\" :c 2}", "{:a 1 :c 2}", {"技能配置重复的key： :a   valNode:StringNode"}},
      {"(a 1.2.3 b)", "(a b)", {"parseErrornot a number 1.2.3File:Hero Line:1 :Col4"}},
      {"(a \\12 b)", "(a b)", {"parseErrornot a number \\12"}},
      {"a (b @ c)", "a", {"unrecognized token starting with @", "unexpected token unrecognized token starting with @"}},
      {"a \"b", "a", {"reached EOF before string closing quote", "Line:1 :Col3"}},
      {"#(a #(b) c)", "#(a #(b) c)", {"parseErrorcannot nest fn literals"}},
      {"a \xff b", "a", {"unrecognized token starting with \uFFFD", "unexpected token"}},
  };
  for (const auto& [text, roots, logged] : kCases) {
    EXPECT_EQ(read(text), roots) << text;
    for (const char* line : logged) EXPECT_TRUE(log.take(line)) << text << "\nwants " << line;
    EXPECT_THAT(log.faults(), testing::IsEmpty()) << text;
  }
}

TEST_F(ScriptReader, UnsupportedFormsThrow) {
  for (const char* text : {"a #_b", "#{a}", "#'a", "#\"a\"", "#a", "(#"}) EXPECT_THROW(read(text), LispError) << text;
}

TEST_F(ScriptReader, NestingDepthIsLimited) {
  const auto nested = [](int depth, const std::string& open, const std::string& close) {
    std::string text;
    for (int i = 0; i < depth; ++i) text += open;
    text += "1";
    for (int i = 0; i < depth; ++i) text += close;
    return text;
  };
  EXPECT_EQ(read(nested(500, "[", "]")), nested(500, "[", "]"));
  const std::pair<const char*, const char*> kForms[] = {{"(", ")"}, {"[", "]"}, {"{1 ", "}"}, {"'", ""}, {"#(", ")"}};
  for (const auto& [open, close] : kForms) {
    EXPECT_THROW(read(nested(100'000, open, close)), LispError) << open;
    log.clear();
  }
}

TEST_F(ScriptReader, KeywordsAreEqualByTextAndOtherNodesByIdentity) {
  MapNode map;
  EXPECT_TRUE(map.Values.insert(NodeRef(makeNode<KeywordNode>(":Camp")), nullptr));
  EXPECT_FALSE(map.Values.insert(NodeRef(makeNode<KeywordNode>(":Camp")), nullptr));
  for (int i = 0; i < 20; ++i) EXPECT_TRUE(map.Values.insert(NodeRef(makeNode<IntNode>(1)), nullptr));
  EXPECT_FALSE(map.Values.insert(NodeRef(makeNode<KeywordNode>(":Camp")), nullptr))
      << "a map with many keys also finds the keyword";
}

TEST_F(ScriptReader, StringDescribesANodeAndCopiesAreIndependent) {
  const std::pair<NodeRef, const char*> kCases[] = {
      {makeNode<FloatNode>(0.1f + 0.2f), "float(0.3)"},
      {makeNode<FloatNode>(1e10f), "float(10000000000)"},
      {makeNode<Vector3Node>(vec3(1, 2, 3)), "Vector3((1.0, 2.0, 3.0))"},
      {ASTTree::ParseString("", "(a b c)").Roots[0], "list(length=3)"},
      {ASTTree::ParseString("", "{:a 1}").Roots[0], "map(length=1)"},
      {makeNode<TagNode>(), "tag()"},
      {makeNode<IgnoreFormNode>(), "ignore"},
      {makeNode<ObjectNode>(), ""},
  };
  for (const auto& [node, text] : kCases) EXPECT_EQ(node->String(), text);
  const auto seven = makeNode<IntNode>(7);
  as<IntNode>(seven->CopyNode())->Value = 8;
  EXPECT_EQ(seven->Value, 7);
  EXPECT_FALSE(makeNode<StringNode>("a")->CopyNode());
}

}  // namespace
}  // namespace Ostra::KvLisp
