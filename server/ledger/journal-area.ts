/*
 * Serves the journal over HTTP: listing and searching entries, writing manual ones, and posting
 * currency exchanges. Writes turn the input into a `Posting`, hand it to the posting module, then
 * read the entry back, record it in the audit trail and return it. Reads narrow the query to a
 * report scope and pass listed entries through `journalBehindWalls`. Edits and deletions first go
 * through `getManualEntry`, which turns away entries that belong to a document.
 */
import type * as v from 'valibot';
import type { JournalEntry } from '#contract/ledger/journal-entry.ts';
import { exchangeInput, journalInput } from '#contract/ledger/ledger-input.ts';
import { swahiliAccountName } from '#contract/ledger/standard-accounts.ts';
import { toMinorUnits } from '#contract/money.ts';
import { holdsWords, plainLetters, searchWords } from '#contract/search-text.ts';
import { defineArea } from '#server/platform/area.ts';
import { recordAudit } from '#server/platform/audit.ts';
import { isInScope, requireBranch } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { LONG_LIST, LongList, portionsOf } from '#server/platform/long-list.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { pagingOf } from '#server/platform/store/query.ts';
import { entriesByAccount, postingsOf, vatIn } from './account-postings.ts';
import { accounts } from './accounts.ts';
import { requireFitCost } from './cost-checks.ts';
import { exchangePosting } from './exchange-posting.ts';
import type { EntryFilter } from './journal-tables.ts';
import { countEntries, entriesAt, listEntries, pageOfEntries, placesOfEntries } from './journal.ts';
import { debit, deleteEntries, postEntry, replaceEntry, type Posting } from './posting.ts';
import { reportScope } from './report-scope.ts';
import { journalBehindWalls, sourcesBehindWalls } from './walls.ts';

/**
 * The default id matters: `entryConditions` drops an undefined filter, so without it a missing id
 * would match the latest entry instead of none. An entry outside the member's branches is answered
 * as missing, so its existence is not given away.
 */
function getEntry(context: MemberContext, journalEntryId = ''): JournalEntry {
  const [entry] = listEntries(context, { journalEntryId });
  return entry && isInScope(context.member, entry) ? entry : refuseAsMissing('journal entry');
}

/**
 * An entry with a `referenceId` stands for another record, and changing it here would let the two
 * drift apart.
 */
function getManualEntry(context: MemberContext, id: string): JournalEntry {
  const entry = getEntry(context, id);
  if (entry.referenceId) {
    refuse(409, 'posted_by_document', [
      'This entry was posted by a document. Edit or void the document instead.',
      'Ingizo hili limetokana na hati. Hariri au batilisha hati hiyo.',
    ]);
  }
  return entry;
}

/**
 * Builds the posting for a new entry, or for an edit when `previous` is given. It does not check
 * that debits equal credits; an unbalanced entry is refused later, when the posting is saved.
 */
function postingOf(
  context: MemberContext,
  input: v.InferOutput<typeof journalInput>,
  previous?: JournalEntry,
): Posting {
  // Debit and credit become one signed amount in cents: a credit of 500 is -50,000.
  const lines = input.lines.map(({ accountId, debitAmount, creditAmount, description }) =>
    debit(accounts.get(context, accountId).accountCode, toMinorUnits(debitAmount - creditAmount), description),
  );
  // This also catches an empty list, since `every` is true when there are no lines.
  if (lines.every((line) => line.minorUnits === 0))
    refuse(400, 'lines_required', ['An entry needs a debit and a credit.', 'Ingizo linahitaji debiti na krediti.']);
  // An edit that names no project keeps the one the entry had.
  const projectId = input.projectId ?? previous?.projectId ?? undefined;
  // Only a debit on an expense account counts as recording a cost; a credit there does not. Drafts
  // are let through and are asked about once they are sent as posted.
  const isCost = input.lines.some(
    (line) => line.debitAmount > 0 && accounts.get(context, line.accountId).category === 'expense',
  );
  if (isCost && input.status === 'posted') requireFitCost(context, projectId);
  return {
    date: input.postedAt,
    narration: input.narration,
    status: input.status,
    branchId: requireBranch(context, input.branchId || previous?.branchId),
    projectId,
    lines,
  };
}

/**
 * Hands the entry back so that the routes can record and return it in one expression.
 */
function audited(context: MemberContext, action: string, entry: JournalEntry): JournalEntry {
  recordAudit(context, {
    entityType: 'journal_entry',
    entityId: entry.journalEntryId,
    action,
    summary: entry.journalEntryNumber,
  });
  return entry;
}

/**
 * The saved entry is read back, so the reply carries its number and account names.
 */
function post(context: MemberContext, posting: Posting) {
  return reply(201, audited(context, 'created', getEntry(context, postEntry(context, posting))));
}

/** Accounts are found by their codes and by their names in either language, and a sum however it is written. */
function searchFor(context: MemberContext, search: string | undefined): EntryFilter['search'] {
  const words = searchWords(search);
  // Undefined and not an empty list: `pageOfEntries` would take an empty list for a search and
  // scan all entries.
  if (words.length === 0) return undefined;
  const known = accounts.list(context).map(({ accountId, accountCode, name }) => ({
    accountId,
    text: plainLetters([accountCode, name, swahiliAccountName(name)].join(' ')),
  }));
  // Each word gets its own accounts and sum, because an entry has to match every word but may
  // match each in a different way. The word "1500" finds accounts with 1500 in their text, and
  // also lines of 150,000 cents on either side.
  return words.map((spellings) => {
    const [plain = ''] = spellings;
    const named = known.filter(({ text }) => holdsWords(text, [spellings]));
    const minorUnits = /^\d+(\.\d+)?$/.test(plain) ? toMinorUnits(Number(plain)) : null;
    return { spellings, accountIds: named.map(({ accountId }) => accountId), minorUnits };
  });
}

export const journalArea = defineArea({
  modules: ['accounting'],
  readModules: ['reporting', 'ai_cpa', 'filing_pro'],
  closedToCashiers: true,
  routes: [
    serve('GET /accounting/journal-entries', (context) => {
      const { referenceType, referenceId, status, limit, offset, sortBy, descending } = context.query;
      const part = reportScope(context, context.query);
      // Summed answers return early, so paging, search, status and reference filters have no
      // effect on them.
      if (context.query.summed === 'vat') return { vat: vatIn(context, part) };
      if (context.query.summed === 'account') return { entries: entriesByAccount(context, part) };
      const closed = sourcesBehindWalls(context);
      // One account's postings are read with the scope and paging alone; search, status and
      // reference are not passed on.
      if (context.query.accountId) {
        const { accountId } = context.query;
        const page = pagingOf(context.query, { most: Infinity });
        const { entries, broughtForward } = postingsOf(context, part, { accountId, ...page });
        return { entries: journalBehindWalls(entries, closed), broughtForward, offset: page.offset };
      }
      const scope = { ...part, referenceType, referenceId, status };
      const search = searchFor(context, context.query.search);
      // `hiddenSources` only takes effect together with a search. Otherwise walled entries could
      // be found by their words or sums even though their content is withheld afterwards.
      const filter = { ...scope, search, hiddenSources: [...closed] };
      const order = { sortBy, descending: Boolean(descending) };
      // A limit that is absent, zero, negative or not a number asks for the whole list. Only the
      // places are read at first; beyond `LONG_LIST` the entries are then read in portions, and
      // `total` is known before the first of them.
      if (!(Number(limit) > 0)) {
        const places = placesOfEntries(context, filter, order);
        const total = places.length;
        const read = (some: readonly number[]) => journalBehindWalls(entriesAt(context, some), closed);
        return total > LONG_LIST
          ? new LongList('entries', portionsOf(places, read), { total })
          : { entries: read(places), total };
      }
      const page = { ...pagingOf(context.query, { most: Infinity }), ...order };
      const { entries, total } = pageOfEntries(context, filter, page);
      // This local `reply` hides the imported function for the rest of the route.
      const reply = { entries: journalBehindWalls(entries, closed), total };
      if (!offset) return reply;
      const hasPeriod = !search && (scope.from || scope.to);
      // Counts the entries that match everything but the dates: if 40 match without the period and
      // 25 within it, `outside` is 15. A search skips this count.
      const count = hasPeriod ? countEntries(context, { ...filter, from: undefined, to: undefined }) - reply.total : 0;
      return { ...reply, offset: Number(offset), outside: hasPeriod ? { count } : undefined };
    }),

    serve('POST /accounting/journal-entries', { body: journalInput }, (context) =>
      post(context, postingOf(context, context.body)),
    ),

    serve('PUT /accounting/journal-entries/:journalEntryId', { body: journalInput }, (context) => {
      // Read before the new posting is built, which takes its branch and project from here when
      // the input has none.
      const previous = getManualEntry(context, context.params.journalEntryId);
      const id = replaceEntry(
        context,
        { journalEntryId: previous.journalEntryId },
        postingOf(context, context.body, previous),
      );
      return audited(context, 'updated', getEntry(context, id));
    }),

    serve('DELETE /accounting/journal-entries/:journalEntryId', (context) => {
      // The audit needs the entry's number, so the entry is read and recorded while it still
      // exists.
      const { journalEntryId } = audited(context, 'deleted', getManualEntry(context, context.params.journalEntryId));
      deleteEntries(context, { journalEntryId });
      return { ok: true };
    }),

    serve('POST /accounting/currency-exchanges', { body: exchangeInput }, (context) =>
      post(context, exchangePosting(context, context.body)),
    ),
  ],
});
