#pragma once

#include <deque>
#include <functional>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>

/// Records by key, in the order in which they were added. Records never move.
template <typename Key, typename Record>
class RecordTable {
    // Texts are looked up without making a copy of them.
    struct TextHash {
        using is_transparent = void;
        size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
    };
    static constexpr bool textKeys = std::is_same_v<Key, std::string>;
    using Asked = std::conditional_t<textKeys, std::string_view, Key>;

public:
    RecordTable() = default;
    RecordTable(RecordTable&&) = default;
    RecordTable& operator=(RecordTable&&) = default;

    /// False when the key is there already; its record then stays.
    bool AddUnique(const Key& key, Record record) {
        if (!index.try_emplace(key, records.size()).second) return false;
        records.push_back(std::move(record));
        return true;
    }
    /// Replaces a record of the same key in its place.
    Record& Set(const Key& key, Record record) {
        auto [place, isNew] = index.try_emplace(key, records.size());
        return isNew ? records.emplace_back(std::move(record)) : records[place->second] = std::move(record);
    }

    /// Null when there is none.
    const Record* Find(Asked key) const {
        auto found = index.find(key);
        return found == index.end() ? nullptr : &records[found->second];
    }
    Record* Find(Asked key) {
        auto found = index.find(key);
        return found == index.end() ? nullptr : &records[found->second];
    }
    bool Has(Asked key) const { return index.find(key) != index.end(); }

    size_t Count() const { return records.size(); }
    bool IsEmpty() const { return records.empty(); }
    auto begin() const { return records.begin(); }
    auto end() const { return records.end(); }
    auto begin() { return records.begin(); }
    auto end() { return records.end(); }

private:
    std::deque<Record> records;
    std::conditional_t<textKeys, std::unordered_map<std::string, size_t, TextHash, std::equal_to<>>, std::unordered_map<Key, size_t>> index;
};
