#include "FuzzTarget.h"
#include "core/StructConvert.h"
#include "core/XmlUtil.h"

namespace Ostra {

struct Node {
  std::string name;
  std::vector<int16_t> numbers;
  std::vector<Node> children;
  std::shared_ptr<Node> next;
};
const MemberTable<Node> kNode = Members<&Node::name, &Node::numbers, &Node::children, &Node::next>{};

// If the bytes can be read as a Node, writing it, reading it back and writing it again must give the same bytes.
void tryBytes(std::string_view bytes) {
  if (const auto node = StructConvert::ToStruct<Node>(bytes)) {
    const std::string written = StructConvert::ToBytes(*node).value();
    if (StructConvert::ToBytes(*StructConvert::ToStruct<Node>(written)) != written) __builtin_trap();
  }
  GenUtil::Util::XmlUtil::Deserialize<Node>(std::string(bytes));
}

}  // namespace Ostra
