#include "engine/object/Containers.h"

#include <unordered_map>

template <class Key>
struct Places<Key>::Table : std::unordered_map<Key, size_t> {};

template <class Key>
Places<Key>::Places() : table_(new Table) {}
template <class Key>
Places<Key>::Places(const Places& other) : table_(new Table(*other.table_)) {}
template <class Key>
Places<Key>& Places<Key>::operator=(const Places& other) {
  *table_ = *other.table_;
  return *this;
}
template <class Key>
Places<Key>::~Places() {
  delete table_;
}

template <class Key>
const size_t* Places<Key>::Find(const Key& key) const {
  const auto found = table_->find(key);
  return found == table_->end() ? nullptr : &found->second;
}
template <class Key>
void Places<Key>::Set(const Key& key, size_t place) {
  (*table_)[key] = place;
}
template <class Key>
void Places<Key>::Clear() {
  table_->clear();
}

template class Places<int64_t>;
template class Places<std::string>;
