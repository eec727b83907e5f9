/*
 * Turns lines written by hand into game transactions. TransactionText::Read gives each line that
 * has content to a new LineReader, which cuts it up with TakeUntil: kind and place before the
 * colon, then changes between commas, then words between spaces. A failure at any depth leaves its
 * message in m_problem and returns false, so the line yields a problem instead of a transaction,
 * and the later lines are still read.
 */
#include "TransactionText.h"

#include "framework/NumberText.h"
#include "framework/ParseEnum.h"

#include <fmt/format.h>

namespace {

// Cuts off and gives what stands before the separator.
std::string_view TakeUntil(std::string_view& text, char separator) {
    // Without a separator the whole text is the part and nothing is left. Trimming both halves
    // lets several spaces count as one separator.
    const size_t end = std::min(text.find(separator), text.size());
    const std::string_view part = game::Trim(text.substr(0, end));
    text = game::Trim(text.substr(std::min(end + 1, text.size())));
    return part;
}

class LineReader {
public:
    std::optional<game::Transaction> Read(std::string_view line) {
        std::string_view head = TakeUntil(line, ':');
        const std::string_view type = TakeUntil(head, ' ');
        // DevCheat is only a start value, as an unknown kind fails the line. Unknown stays if the
        // line gives no place.
        game::Transaction transaction(game::TransactionType::DevCheat, game::TransactionEnvironment::Unknown);
        bool good =
            ReadName(type, transaction.type) && (head.empty() || ReadName(head, transaction.AnalyticsInfo.currentEnvironment));
        while (good && !line.empty())
            good = ReadChange(TakeUntil(line, ','), transaction);
        return good ? std::optional(std::move(transaction)) : std::nullopt;
    }
    const std::string& GetProblem() const { return m_problem; }

private:
    bool Fail(std::string problem) {
        m_problem = std::move(problem);
        return false;
    }

    template <class E>
    bool ReadName(std::string_view name, E& value) {
        const std::optional<E> found = game::FindEnum<E>(name);
        value = found.value_or(value);
        return found || Fail(fmt::format("there is no {} \"{}\"", engine::NameOf<E>(), name));
    }

    bool ReadChange(std::string_view change, game::Transaction& transaction) {
        // The message below quotes the whole change, so the cutting is done on a copy.
        std::string_view rest = change;
        const std::string_view first = TakeUntil(rest, ' ');
        if (first == "level")
            return ReadLevel(rest, transaction.levelScore.emplace());
        const std::optional<int64_t> amount = game::ParseLong(TakeUntil(rest, ' '));
        const bool isPurchased = rest == "purchased";
        if (!amount || (!rest.empty() && !isPurchased))
            return Fail(fmt::format("\"{}\" should read like \"coins +500\"", change));
        // "coins -100" becomes 0 gained and 100 spent; "coins +500 purchased" becomes 500 gained,
        // 0 spent and 500 purchased.
        if (*amount < 0)
            transaction.items.emplace_back(first, 0, -*amount);
        else
            transaction.items.emplace_back(first, *amount, 0, isPurchased ? *amount : 0);
        return true;
    }

    bool ReadLevel(std::string_view text, game::SavedLevelScores::LevelScoreWithID& score) {
        score.Level = TakeUntil(text, ' ');
        if (score.Level.empty())
            return Fail("which level should read like \"level c1_3\"");
        // The pairs may come in either order, and a repeated name overwrites the earlier number.
        while (!text.empty()) {
            const std::string_view name = TakeUntil(text, ' ');
            const std::optional<int32_t> number = game::ParseInt(TakeUntil(text, ' '));
            if (!number || (name != "score" && name != "stars"))
                return Fail(fmt::format("level {} should go on like \"score 12000 stars 2\"", score.Level));
            (name == "score" ? score.Score : score.Stars) = *number;
        }
        return true;
    }

    std::string m_problem;
};

} // namespace

TransactionText TransactionText::Read(std::string_view text) {
    TransactionText result;
    for (int number = 1; !text.empty(); ++number) {
        const size_t end = std::min(text.find('\n'), text.size());
        // The first '#' may belong to a later line, so whichever comes first counts, it or the
        // line's end.
        const std::string_view line = game::Trim(text.substr(0, std::min(end, text.find('#'))));
        // Has to come before the continue, or a blank line would be read forever. Such lines still
        // raise the number, which therefore matches the file.
        text.remove_prefix(std::min(end + 1, text.size()));
        if (line.empty())
            continue;
        LineReader reader;
        if (std::optional<game::Transaction> transaction = reader.Read(line))
            result.transactions.push_back(std::move(*transaction));
        else
            result.problems.push_back(fmt::format("line {}: {}", number, reader.GetProblem()));
    }
    return result;
}
