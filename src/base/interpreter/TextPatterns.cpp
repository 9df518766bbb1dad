#include "interpreter/TextPatterns.h"

#include <cctype>
#include <cstring>
#include <string_view>

#include "interpreter/Lua.h"
#include "interpreter/ScriptDomain.h"

namespace Ostra {

namespace {

constexpr size_t kNone = std::string_view::npos;
// Special lengths of captures. kOpen: the closing bracket wasn't reached yet. kPosition: "()" captures a position.
constexpr size_t kOpen = kNone, kPosition = kNone - 1;
constexpr int kMostCaptures = 32;
constexpr int kDeepest = 200;
constexpr int kStepsBetweenChecks = 1000;

std::string_view textAt(lua_State* state, int index) {
  size_t length = 0;
  const char* text = luaL_checklstring(state, index, &length);
  return {text, length};
}

bool isOfClass(unsigned char c, unsigned char name) {
  bool is = false;
  switch (std::tolower(name)) {
    case 'a': is = std::isalpha(c); break;
    case 'c': is = std::iscntrl(c); break;
    case 'd': is = std::isdigit(c); break;
    case 'g': is = std::isgraph(c); break;
    case 'l': is = std::islower(c); break;
    case 'p': is = std::ispunct(c); break;
    case 's': is = std::isspace(c); break;
    case 'u': is = std::isupper(c); break;
    case 'w': is = std::isalnum(c); break;
    case 'x': is = std::isxdigit(c); break;
    default: return name == c;
  }
  return is != bool(std::isupper(name));
}

// Matches a pattern against a text. `s` is an index in the text, `p` one in the pattern. Functions return the end of
// the match, or kNone.
class PatternMatcher {
public:
  PatternMatcher(lua_State* state, std::string_view text, std::string_view pattern)
      : state_(state), text_(text), pattern_(pattern) {}

  size_t matchFrom(size_t start) {
    count_ = depth_ = 0;
    return match(start, 0);
  }

  // Pushes a capture of the match from `start` to `end`. Without captures, pushes the whole match.
  void pushCapture(int index, size_t start, size_t end) const {
    if (index >= count_ && index > 0) luaL_error(state_, "invalid capture index %%%d", index + 1);
    const Capture whole{start, end - start};
    const Capture& capture = index < count_ ? captures_[index] : whole;
    if (capture.length == kOpen) luaL_error(state_, "unfinished capture");
    if (capture.length == kPosition)
      lua_pushinteger(state_, static_cast<lua_Integer>(capture.start + 1));
    else
      lua_pushlstring(state_, text_.data() + capture.start, capture.length);
  }
  int pushCaptures(size_t start, size_t end, int atLeast) const {
    const int count = std::max(count_, atLeast);
    luaL_checkstack(state_, count, "too many captures");
    for (int i = 0; i < count; ++i) pushCapture(i, start, end);
    return count;
  }

private:
  struct Capture {
    size_t start, length;
  };

  void step() {
    if (++steps_ % kStepsBetweenChecks == 0) ScriptDomain::checkTime(state_);
  }
  char at(size_t p) const { return p < pattern_.size() ? pattern_[p] : '\0'; }

  size_t match(size_t s, size_t p) {
    if (++depth_ > kDeepest) luaL_error(state_, "pattern too complex");
    const size_t end = matchItems(s, p);
    --depth_;
    return end;
  }

  size_t matchItems(size_t s, size_t p) {
    while (p < pattern_.size()) {
      step();
      const char next = at(p + 1);
      if (pattern_[p] == '(') return next == ')' ? beginCapture(s, p + 2, kPosition) : beginCapture(s, p + 1, kOpen);
      if (pattern_[p] == ')') return endCapture(s, p + 1);
      if (pattern_[p] == '$' && p + 1 == pattern_.size()) return s == text_.size() ? s : kNone;
      if (pattern_[p] == '%' && next == 'f') {
        p += 2;
        if (at(p) != '[') luaL_error(state_, "missing '[' after '%%f' in pattern");
        const size_t after = endOfItem(p);
        if (isInSet(s > 0 ? text_[s - 1] : '\0', p, after) || !isInSet(s < text_.size() ? text_[s] : '\0', p, after))
          return kNone;
        p = after;
        continue;
      }
      if (pattern_[p] == '%' && (next == 'b' || std::isdigit(static_cast<unsigned char>(next)))) {
        s = next == 'b' ? matchBalanced(s, p + 2) : matchCaptureAgain(s, next);
        if (s == kNone) return kNone;
        p += next == 'b' ? 4 : 2;
        continue;
      }

      const size_t after = endOfItem(p);
      const bool isFitting = fits(s, p, after);
      switch (at(after)) {
        case '*': return longest(s, p, after);
        case '+': return isFitting ? longest(s + 1, p, after) : kNone;
        case '-': return shortest(s, p, after);
        case '?':
          if (isFitting)
            if (const size_t end = match(s + 1, after + 1); end != kNone) return end;
          p = after + 1;
          break;
        default:
          if (!isFitting) return kNone;
          ++s;
          p = after;
      }
    }
    return s;
  }

  size_t longest(size_t s, size_t p, size_t after) {
    size_t last = s;
    for (; fits(last, p, after); ++last) step();
    for (;; --last) {
      if (const size_t end = match(last, after + 1); end != kNone || last == s) return end;
    }
  }
  size_t shortest(size_t s, size_t p, size_t after) {
    for (;; ++s) {
      if (const size_t end = match(s, after + 1); end != kNone) return end;
      if (!fits(s, p, after)) return kNone;
    }
  }

  size_t beginCapture(size_t s, size_t p, size_t length) {
    if (count_ >= kMostCaptures) luaL_error(state_, "too many captures");
    captures_[count_++] = {s, length};
    const size_t end = match(s, p);
    if (end == kNone) --count_;
    return end;
  }
  size_t endCapture(size_t s, size_t p) {
    int last = count_ - 1;
    while (last >= 0 && captures_[last].length != kOpen) --last;
    if (last < 0) luaL_error(state_, "invalid pattern capture");
    captures_[last].length = s - captures_[last].start;
    const size_t end = match(s, p);
    if (end == kNone) captures_[last].length = kOpen;
    return end;
  }

  // Matches %1 to %9 in a pattern: the text of an earlier capture must occur again.
  size_t matchCaptureAgain(size_t s, char digit) const {
    const int index = digit - '1';
    if (index < 0 || index >= count_ || captures_[index].length == kOpen)
      luaL_error(state_, "invalid capture index %%%d", index + 1);
    const Capture& capture = captures_[index];
    if (capture.length == kPosition) return kNone;
    return text_.substr(s).starts_with(text_.substr(capture.start, capture.length)) ? s + capture.length : kNone;
  }

  // Matches %b() in a pattern: a text from an opening bracket to the bracket that closes it.
  size_t matchBalanced(size_t s, size_t p) {
    if (p + 1 >= pattern_.size()) luaL_error(state_, "malformed pattern (missing arguments to '%%b')");
    if (s >= text_.size() || text_[s] != pattern_[p]) return kNone;
    for (int depth = 1; ++s < text_.size();) {
      step();
      if (text_[s] == pattern_[p + 1]) {
        if (--depth == 0) return s + 1;
      } else if (text_[s] == pattern_[p]) {
        ++depth;
      }
    }
    return kNone;
  }

  size_t endOfItem(size_t p) const {
    const char first = pattern_[p++];
    if (first == '%' && p == pattern_.size()) luaL_error(state_, "malformed pattern (ends with '%%')");
    if (first == '%') return p + 1;
    if (first != '[') return p;
    if (at(p) == '^') ++p;
    do {
      if (p >= pattern_.size()) luaL_error(state_, "malformed pattern (missing ']')");
      p += pattern_[p] == '%' ? 2 : 1;
    } while (at(p) != ']');
    return p + 1;
  }

  bool fits(size_t s, size_t p, size_t after) const {
    if (s >= text_.size()) return false;
    switch (pattern_[p]) {
      case '.': return true;
      case '%': return isOfClass(static_cast<unsigned char>(text_[s]), static_cast<unsigned char>(pattern_[p + 1]));
      case '[': return isInSet(text_[s], p, after);
      default: return pattern_[p] == text_[s];
    }
  }
  bool isInSet(char letter, size_t p, size_t after) const {
    const auto c = static_cast<unsigned char>(letter);
    const auto byte = [&](size_t place) { return static_cast<unsigned char>(pattern_[place]); };
    const size_t last = after - 1;
    const bool isWanted = pattern_[++p] != '^';
    if (!isWanted) ++p;
    while (p < last) {
      if (pattern_[p] == '%') {
        if (isOfClass(c, byte(p + 1))) return isWanted;
        p += 2;
      } else if (pattern_[p + 1] == '-' && p + 2 < last) {
        if (byte(p) <= c && c <= byte(p + 2)) return isWanted;
        p += 3;
      } else if (byte(p++) == c) {
        return isWanted;
      }
    }
    return !isWanted;
  }

  lua_State* const state_;
  const std::string_view text_, pattern_;
  Capture captures_[kMostCaptures];
  int count_ = 0, depth_ = 0, steps_ = 0;
};

// Returns the index at which a search starts. Lua indices count from 1; negative ones count from the end.
size_t startAt(lua_State* state, size_t length) {
  const lua_Integer place = luaL_optinteger(state, 3, 1);
  if (place > 0) return static_cast<size_t>(place) - 1;
  return place == 0 || place < -static_cast<lua_Integer>(length) ? 0 : length + static_cast<size_t>(place);
}

int pushPositions(lua_State* state, size_t start, size_t end) {
  lua_pushinteger(state, static_cast<lua_Integer>(start + 1));
  lua_pushinteger(state, static_cast<lua_Integer>(end));
  return 2;
}

template <bool isFind>
int matcher(lua_State* state) {
  const std::string_view text = textAt(state, 1);
  std::string_view pattern = textAt(state, 2);
  size_t start = startAt(state, text.size());
  if (start > text.size()) return lua_pushnil(state), 1;

  if (isFind && (lua_toboolean(state, 4) || pattern.find_first_of("^$*+?.([%-") == kNone)) {
    const void* found = memmem(text.data() + start, text.size() - start, pattern.data(), pattern.size());
    if (!found) return lua_pushnil(state), 1;
    start = static_cast<size_t>(static_cast<const char*>(found) - text.data());
    return pushPositions(state, start, start + pattern.size());
  }

  const bool isAnchored = pattern.starts_with('^');
  if (isAnchored) pattern.remove_prefix(1);
  PatternMatcher matcher(state, text, pattern);
  do {
    const size_t end = matcher.matchFrom(start);
    if (end == kNone) continue;
    return isFind ? pushPositions(state, start, end) + matcher.pushCaptures(start, end, 0)
                  : matcher.pushCaptures(start, end, 1);
  } while (start++ < text.size() && !isAnchored);
  return lua_pushnil(state), 1;
}

// Upvalues: text, pattern, start of the next search and end of the last match. An empty match directly behind the last
// match is skipped.
int nextMatch(lua_State* state) {
  const std::string_view text = textAt(state, lua_upvalueindex(1));
  PatternMatcher matcher(state, text, textAt(state, lua_upvalueindex(2)));
  const auto last = static_cast<size_t>(lua_tointeger(state, lua_upvalueindex(4)));
  for (auto start = static_cast<size_t>(lua_tointeger(state, lua_upvalueindex(3))); start <= text.size(); ++start) {
    const size_t end = matcher.matchFrom(start);
    if (end == kNone || end == last) continue;
    for (const int place : {3, 4}) {
      lua_pushinteger(state, static_cast<lua_Integer>(end));
      lua_replace(state, lua_upvalueindex(place));
    }
    return matcher.pushCaptures(start, end, 1);
  }
  return 0;
}

int allMatches(lua_State* state) {
  const size_t length = textAt(state, 1).size();
  textAt(state, 2);
  const size_t start = std::min(startAt(state, length), length + 1);
  lua_settop(state, 2);
  lua_pushinteger(state, static_cast<lua_Integer>(start));
  lua_pushinteger(state, -1);
  lua_pushcclosure(state, &nextMatch, 4);
  return 1;
}

// Adds the replacement text for a match; it may contain captures such as "%1 of %0".
void addReplacementText(
    lua_State* state, luaL_Buffer& result, const PatternMatcher& matcher, size_t start, size_t end) {
  const std::string_view text = textAt(state, 3);
  for (size_t i = 0; i < text.size(); ++i) {
    if (text[i] != '%') {
      luaL_addchar(&result, text[i]);
      continue;
    }
    const char what = ++i < text.size() ? text[i] : '\0';
    if (what == '%') {
      luaL_addchar(&result, '%');
    } else if (what == '0') {
      luaL_addlstring(&result, textAt(state, 1).data() + start, end - start);
    } else if (std::isdigit(static_cast<unsigned char>(what))) {
      matcher.pushCapture(what - '1', start, end);
      luaL_addvalue(&result);
    } else {
      luaL_error(state, "invalid use of '%%' in replacement string");
    }
  }
}

// Adds the replacement from a table or function; false and nil keep the match.
void addComputedReplacement(
    lua_State* state, luaL_Buffer& result, const PatternMatcher& matcher, size_t start, size_t end) {
  if (lua_istable(state, 3)) {
    matcher.pushCapture(0, start, end);
    lua_gettable(state, 3);
  } else {
    lua_pushvalue(state, 3);
    lua_call(state, matcher.pushCaptures(start, end, 1), 1);
  }
  if (!lua_toboolean(state, -1)) {
    lua_pop(state, 1);
    luaL_addlstring(&result, textAt(state, 1).data() + start, end - start);
  } else if (lua_isstring(state, -1)) {
    luaL_addvalue(&result);
  } else {
    luaL_error(state, "invalid replacement value (a %s)", luaL_typename(state, -1));
  }
}

int replace(lua_State* state) {
  const std::string_view text = textAt(state, 1);
  std::string_view pattern = textAt(state, 2);
  const int kind = lua_type(state, 3);
  const bool isText = kind == LUA_TSTRING || kind == LUA_TNUMBER;
  if (!isText && kind != LUA_TTABLE && kind != LUA_TFUNCTION) luaL_typeerror(state, 3, "string/function/table");
  const lua_Integer most = luaL_optinteger(state, 4, static_cast<lua_Integer>(text.size()) + 1);
  const bool isAnchored = pattern.starts_with('^');
  if (isAnchored) pattern.remove_prefix(1);

  PatternMatcher matcher(state, text, pattern);
  luaL_Buffer result;
  luaL_buffinit(state, &result);
  lua_Integer count = 0;
  size_t start = 0, last = kNone;
  while (count < most) {
    const size_t end = matcher.matchFrom(start);
    if (end != kNone && end != last) {
      ++count;
      (isText ? addReplacementText : addComputedReplacement)(state, result, matcher, start, end);
      start = last = end;
    } else if (start < text.size()) {
      luaL_addchar(&result, text[start++]);
    } else {
      break;
    }
    if (isAnchored) break;
  }
  luaL_addlstring(&result, text.data() + start, text.size() - start);
  luaL_pushresult(&result);
  lua_pushinteger(state, count);
  return 2;
}

}  // namespace

void openTextPatterns(lua_State* state) {
  constexpr luaL_Reg kFunctions[] = {
      {"find", &matcher<true>}, {"match", &matcher<false>}, {"gmatch", &allMatches}, {"gsub", &replace}, {}};
  luaL_setfuncs(state, kFunctions, 0);
}

}  // namespace Ostra
