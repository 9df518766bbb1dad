#include "PurchaseOrders.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>

#include <array>
#include <random>
#include <span>

#include "PlayerId.h"
#include "values/Error.h"

namespace Ostra {

static std::string random64() {
  std::random_device system;
  return fmt::format("{:08x}{:08x}", system(), system());
}

// Returns a text such as "pay_1-0123456789abcdef-SIGNATURE".
std::string PurchaseOrders::add(int64_t player, std::string_view item) {
  const std::string order = fmt::format("{}-{}", item, random64());
  return fmt::format("{}-{}", order, sealOf(player, order));
}

std::string PurchaseOrders::pay(std::string_view order, int64_t player) {
  const size_t end = order.rfind('-');
  if (end == std::string_view::npos) {  // an order of an older version, which stored unpaid orders
    ServiceDatabase::Query paid(database_,
        "UPDATE orders SET isPaid = 1 WHERE id = ? AND player = ? AND isPaid = 0 RETURNING item", PlayerId::read(order),
        player);
    if (!paid.next()) return {};
    std::string item(paid.text(0));
    paid.next();
    return item;
  }
  const std::string_view asked = order.substr(0, end);
  if (sealOf(player, asked) != order.substr(end + 1)) return {};
  if (ServiceDatabase::Query(database_, "SELECT 1 FROM orders WHERE player = ? AND item = ?", player, asked).next())
    return {};
  database_.run("INSERT INTO orders (player, item, isPaid) VALUES (?, ?, 1)", player, asked);
  return std::string(asked.substr(0, asked.rfind('-')));
}

std::string PurchaseOrders::sealOf(int64_t player, std::string_view order) {
  database_.run("INSERT OR IGNORE INTO seals VALUES (1, ?)", random64() + random64());
  ServiceDatabase::Query stored(database_, "SELECT seal FROM seals");
  stored.next();
  const std::string_view key = stored.text(0);
  const std::string sealed = fmt::format("{} {}", player, order);
  std::array<unsigned char, EVP_MAX_MD_SIZE> seal;
  unsigned int size = 0;
  if (!HMAC(EVP_sha256(), key.data(), static_cast<int>(key.size()),
          reinterpret_cast<const unsigned char*>(sealed.data()), sealed.size(), seal.data(), &size))
    throw Error("Signing an order failed");
  return fmt::format("{:02x}", fmt::join(std::span(seal).first(16), ""));
}

}  // namespace Ostra
