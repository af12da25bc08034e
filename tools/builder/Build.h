#pragma once

#include "tools/builder/Cache.h"
#include "tools/builder/SourceTree.h"

namespace tools {

struct Output {
    std::string bytes;
    Location source;
};
using Outputs = std::map<std::string, Output>;

/// What the steps of one build share. An error ends only the piece of work that it occurs in, so that one run reports
/// all of them.
class Build {
public:
    Build(const SourceTree& sources, Cache& cache) : sources(sources), cache(cache) {}

    const SourceTree& sources;
    Cache& cache;

    /// Adds a file to the outputs; throws when another source has made one of that name.
    void emit(const std::string& name, std::string bytes, const Location& source);

    /// Takes a file out of the outputs again; throws when there is none of that name.
    std::string withdraw(const std::string& name, const Location& source);

    void attempt(const std::function<void()>& work);

    /// Attempts the work for all items on all cores.
    template <typename Item, typename Work>
    void forEach(const std::vector<Item>& items, Work work) {
        inParallel(items.size(), [&](size_t i) { work(items[i]); });
    }

    /// Joins, in the items' order, the lists that the work makes of each.
    template <typename Item, typename Work>
    auto gather(const std::vector<Item>& items, Work work) {
        using List = std::invoke_result_t<Work, const Item&>;
        std::vector<List> lists(items.size());
        inParallel(items.size(), [&](size_t i) { lists[i] = work(items[i]); });
        List all;
        for (List& list : lists)
            all.insert(all.end(), std::make_move_iterator(list.begin()), std::make_move_iterator(list.end()));
        return all;
    }

    const Outputs& outputs() const { return _outputs; }
    const std::set<std::string>& errors() const { return _errors; }

private:
    void inParallel(size_t count, const std::function<void(size_t)>& work);

    std::mutex _mutex;
    Outputs _outputs;
    std::set<std::string> _errors;
};

} // namespace tools
