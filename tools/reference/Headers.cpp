#include "tools/reference/Headers.h"

#include <algorithm>
#include <cctype>
#include <fstream>
#include <optional>
#include <span>
#include <utility>

namespace {

struct Token {
  std::string text;
  std::string above, beside;  // the comment on the lines before it; the one that ends its line behind it
};
using Tokens = std::span<const Token>;

bool isLetter(char letter) { return std::isalnum(static_cast<unsigned char>(letter)) || letter == '_'; }
bool isName(const Token& token) { return isLetter(token.text[0]) && !std::isdigit(token.text[0]); }

std::size_t endOfToken(const std::string& line, std::size_t at) {
  const char first = line[at];
  std::size_t end = at + 1;
  if (first == '"' || first == '\'') {
    while (end < line.size() && line[end] != first) end += line[end] == '\\' ? 2 : 1;
    return end + 1;
  }
  if (!isLetter(first)) return line.compare(at, 2, "::") && line.compare(at, 2, "<<") ? end : end + 1;
  while (isLetter(line[end]) || (std::isdigit(first) && (line[end] == '\'' || line[end] == '.'))) ++end;
  return end;
}

std::vector<Token> tokensOf(const std::filesystem::path& header) {
  std::vector<Token> tokens;
  std::ifstream file(header);
  std::string line, above;
  while (std::getline(file, line)) {
    if (line.empty() || line[0] == '#') {
      above.clear();
      continue;
    }
    const std::size_t before = tokens.size();
    for (std::size_t at = 0; (at = line.find_first_not_of(' ', at)) != line.npos;) {
      if (line.compare(at, 2, "//") == 0) {
        const std::string words = line.substr(std::min(line.find_first_not_of("/ ", at), line.size()));
        if (tokens.size() > before)
          tokens.back().beside = words;
        else if (!words.starts_with("----"))
          above += (above.empty() ? "" : " ") + words;
        break;
      }
      const std::size_t end = endOfToken(line, at);
      tokens.push_back({line.substr(at, end - at), std::exchange(above, {}), {}});
      at = end;
    }
  }
  return tokens;
}

int nesting(const Token& token, std::string_view opening, std::string_view closing) {
  if (token.text.size() > 1) return 0;
  return int(opening.find(token.text) != opening.npos) - int(closing.find(token.text) != closing.npos);
}

// The first of these marks outside all brackets, or the size.
std::size_t findOutside(Tokens tokens, std::string_view marks, bool angles = true) {
  int depth = 0;
  for (std::size_t at = 0; at < tokens.size(); ++at) {
    if (depth <= 0 && nesting(tokens[at], marks, "")) return at;
    depth += nesting(tokens[at], angles ? "({[<" : "({[", angles ? ")}]>" : ")}]");
  }
  return tokens.size();
}

Tokens inside(Tokens tokens, std::size_t opening) {
  const Tokens rest = tokens.subspan(opening + 1);
  return rest.first(findOutside(rest, ")}", false));
}

std::vector<Tokens> splitAtCommas(Tokens tokens) {  // each piece with its comma, which may carry a remark
  std::vector<Tokens> pieces;
  while (!tokens.empty()) {
    const std::size_t size = std::min(findOutside(tokens, ",") + 1, tokens.size());
    pieces.push_back(tokens.first(size));
    tokens = tokens.subspan(size);
  }
  return pieces;
}

Tokens withoutComma(Tokens piece) { return piece.first(piece.size() - (piece.back().text == ",")); }

std::string joined(Tokens tokens) {
  std::string text;
  for (const Token& token : tokens) text += token.text == "," ? ", " : token.text;
  return text;
}

std::string remarkOf(Tokens declaration) {
  const std::string &beside = declaration.back().beside, &above = declaration.front().above;
  return beside + (beside.empty() || above.empty() ? "" : ". ") + above;
}

// Numbers and earlier members, with a minus sign, shifts and bitwise or.
std::optional<long long> valueOf(Tokens tokens, const std::vector<Headers::Enumerator>& earlier) {
  for (const std::string mark : {"|", "<<"}) {
    const std::size_t at = std::ranges::find(tokens, mark, &Token::text) - tokens.begin();
    if (at == tokens.size()) continue;
    const auto left = valueOf(tokens.first(at), earlier), right = valueOf(tokens.subspan(at + 1), earlier);
    if (!left || !right) return std::nullopt;
    return mark == "|" ? *left | *right : *left << *right;
  }
  const std::string text = joined(tokens);
  if (const auto same = std::ranges::find(earlier, text, &Headers::Enumerator::name); same != earlier.end())
    return same->value;
  char* end = nullptr;
  const long long number = std::strtoll(text.c_str(), &end, 0);
  return *end == 0 || *end == 'u' ? std::optional(number) : std::nullopt;
}

std::vector<Headers::Enumerator> enumeratorsOf(Tokens body) {
  std::vector<Headers::Enumerator> members;
  for (const Tokens piece : splitAtCommas(body)) {
    const Tokens member = withoutComma(piece);
    const auto value = member.size() > 2 ? valueOf(member.subspan(2), members)
                       : members.empty() ? 0
                                         : members.back().value + 1;
    if (!value) return {};
    members.push_back({member[0].text, *value, remarkOf(piece)});
  }
  return members;
}

Headers::Parameter parameterOf(Tokens tokens) {
  const std::size_t equals = findOutside(tokens, "=");
  const bool named = equals > 1 && isName(tokens[equals - 1]) && tokens[equals - 2].text != "::";
  return {joined(tokens.first(equals - named)), named ? tokens[equals - 1].text : "",
          equals < tokens.size() ? joined(tokens.subspan(equals + 1)) : ""};
}

void readScope(Headers& headers, Tokens tokens, const std::string& scope);

// `head` is all before the body's brace, or all of a declaration without a body.
void readDeclaration(Headers& headers, Tokens whole, Tokens head, const std::string& scope) {
  const bool hasBody = head.size() < whole.size() && whole[head.size()].text == "{";
  const Tokens body = hasBody ? inside(whole, head.size()) : Tokens();
  if (head.size() > 2 && head[0].text == "template") head = head.subspan(3 + findOutside(head.subspan(2), ">"));
  if (head.size() < 2) return;
  const auto within = [&](const std::string& name) { return scope.empty() ? name : scope + "::" + name; };
  const std::string& kind = head[0].text;
  const std::size_t colon = findOutside(head, ":");

  if (kind == "namespace") {
    readScope(headers, body, within(joined(head.subspan(1))));
  } else if (kind == "enum") {
    const std::string name = colon == 1 ? scope : within(head[colon - 1].text);  // `enum : int` goes by its namespace
    if (hasBody) headers.enumerations[name] = {remarkOf(whole), enumeratorsOf(body)};
  } else if (kind == "class" || kind == "struct") {
    if (!hasBody) return;
    for (const Token& token : head.subspan(colon))
      if (isName(token) && token.text != head[1].text)
        headers.classes[within(head[1].text)].bases.push_back(token.text);
    readScope(headers, body, within(head[1].text));
  } else if (const std::size_t opening = findOutside(head, "(=");
             opening > 0 && opening < head.size() && head[opening].text == "(") {
    Headers::Function function{head[opening - 1].text, {}};
    for (const Tokens piece : splitAtCommas(inside(head, opening)))
      function.parameters.push_back(parameterOf(withoutComma(piece)));
    headers.classes[scope].functions.push_back(function);
  }
}

void readScope(Headers& headers, Tokens tokens, const std::string& scope) {
  while (!tokens.empty()) {
    if (tokens.size() > 1 && tokens[1].text == ":" && tokens[0].text != "enum") {  // public:
      tokens = tokens.subspan(2);
      continue;
    }
    const std::size_t head = findOutside(tokens, ";{", false);
    if (head == tokens.size()) return;
    std::size_t size = head + 1;
    if (tokens[head].text == "{") {
      size += inside(tokens, head).size() + 1;
      if (size < tokens.size() && tokens[size].text == ";") ++size;
    }
    size = std::min(size, tokens.size());
    readDeclaration(headers, tokens.first(size), tokens.first(head), scope);
    tokens = tokens.subspan(size);
  }
}

}  // namespace

void Headers::read(const std::filesystem::path& folder) {
  for (const auto& file : std::filesystem::recursive_directory_iterator(folder))
    if (file.path().extension() == ".h") readScope(*this, tokensOf(file.path()), "");
}

std::vector<const Headers::Function*> Headers::find(const std::string& className, const std::string& function) const {
  const std::string name = className.substr(0, className.find('<'));
  const auto found = classes.find(name);
  if (found == classes.end()) return {};
  std::vector<const Function*> declared;
  for (const Function& each : found->second.functions)
    if (each.name == function) declared.push_back(&each);

  // As the compiler does, look for a base in the class's own namespace first, and then outwards.
  for (const std::string& base : found->second.bases)
    for (std::string scope = name; declared.empty() && !scope.empty();) {
      const std::size_t last = scope.rfind("::");
      scope.resize(last == scope.npos ? 0 : last);
      const std::string candidate = (scope.empty() ? "engine" : scope) + "::" + base;
      if (candidate != name) declared = find(candidate, function);
    }
  return declared;
}
