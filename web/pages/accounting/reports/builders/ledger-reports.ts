/*
 * Lays out the ledger account by account, each with its opening balance, postings with a running
 * balance, and closing balance; a second layout lists the journal entry by entry. The ledger comes
 * in two forms that share the same row builders. One has all its entries in hand, the other starts
 * from sums and reads the postings behind them in portions. Balances are debit positive
 * throughout, and postings must arrive oldest first for the running balance to make sense.
 */
import type { JournalEntry, JournalLine } from '#contract/ledger/journal-entry.ts';
import type { TrialBalance } from '#contract/ledger/statements.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatDecimal } from '#core/money.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { joinRows, rowsInHand } from '#documents/reports/long-rows.ts';
import type { LongRows, Report, ReportCell } from '#documents/reports/report.ts';
import { shownAccountName } from '#features/financial-data/account-name.ts';
import { WORDS } from '#ui/common-words.ts';
import { outline, type OutlineRow, rowsOf } from './outline.ts';
import { ledgerCell } from './statement-reports.ts';

/**
 * Keeps its entry at hand, since the narration, date and number of a row belong to the entry and
 * not to the line.
 */
type Posting = JournalLine & { entry: JournalEntry };
type Named = Pick<JournalLine, 'accountCode' | 'accountName'>;

/**
 * More than a caption: accounts are grouped and sorted by this text, and `balanceCell` reads its
 * first digit. The code must therefore stay in front.
 */
const accountTitle = ({ accountCode, accountName }: Named) => `${accountCode} · ${shownAccountName(accountName)}`;
const sideHeaders = () => [lang('Debit (TSh)', 'Debiti (TSh)'), lang('Credit (TSh)', 'Krediti (TSh)')];

function sides(lines: JournalLine[]) {
  // A side that comes to 0 is passed on as null, so that it is not treated as an amount.
  return (['debitAmount', 'creditAmount'] as const).map((side) =>
    ledgerCell(roundMoney(sumBy(lines, (line) => line[side])) || null),
  );
}

/** Debts, capital and income stand in credit: only an asset or a cost below zero is worth a second look. */
function balanceCell(title: string, balance: number): ReportCell {
  // Titles that begin with 2, 3 or 4 get a plain number without the treatment of `ledgerCell`. The
  // sign is kept: a debt of 50,000 reads as -50,000.
  return /^[2-4]/.test(title) ? { text: formatDecimal(balance), value: balance } : ledgerCell(balance);
}

const headingRow = (title: string, opening: number): OutlineRow => ({
  kind: 'heading',
  cells: [title, '', '', '', '', balanceCell(title, opening)],
});

function postingRows(title: string, opening: number, postings: Posting[]): OutlineRow[] {
  let balance = opening;
  return postings.map((posting) => {
    const { narration, postedAt, journalEntryNumber } = posting.entry;
    // From an opening of 10,000, a debit of 5,000 gives 15,000 and a credit of 8,000 then gives
    // 7,000. Rounding at each step keeps fractions from piling up over a long account.
    balance = roundMoney(balance + posting.debitAmount - posting.creditAmount);
    return {
      cells: [
        narration,
        formatCalendarDate(postedAt),
        journalEntryNumber,
        ...sides([posting]),
        balanceCell(title, balance),
      ],
    };
  });
}

/** `lines` may be sums. */
function closingRow(title: string, opening: number, lines: JournalLine[]): OutlineRow {
  // Worked out from the opening and the lines, not from the last row, so it also holds where the
  // postings have not been read.
  const balance = roundMoney(opening + sumBy(lines, (line) => line.debitAmount - line.creditAmount));
  return {
    kind: 'subtotal',
    cells: [lang('Closing balance', 'Salio la mwisho'), '', '', ...sides(lines), balanceCell(title, balance)],
  };
}

/**
 * An entry that touches the same account twice yields two postings, in the order of its lines.
 */
const postingsIn = (entries: JournalEntry[], includes: (account: Named) => boolean): Posting[] =>
  entries.flatMap((entry) => entry.lines.filter(includes).map((line) => ({ ...line, entry })));

const everyAccount = (_account: Named) => true;

/** Each account with what it opens with, debit positive, and its postings. */
function accountsIn(opening: TrialBalance, postings: Posting[], includes: (account: Named) => boolean) {
  // Zero openings are dropped, so an account with neither an opening balance nor postings does not
  // appear. One that has postings alone still does, and opens at 0.
  const openingOf = new Map(
    opening.rows
      .filter((row) => includes(row) && row.signedBalance !== 0)
      .map((row) => [accountTitle(row), row.signedBalance]),
  );
  const postingsOf = Map.groupBy(postings, accountTitle);
  const titles = [...new Set([...openingOf.keys(), ...postingsOf.keys()])].toSorted();
  return titles.map((title) => ({
    title,
    opened: openingOf.get(title) ?? 0,
    own: postingsOf.get(title) ?? [],
  }));
}

/**
 * The totals cover the postings only, without the openings. Balances of different accounts are not
 * added up, so that cell stays blank.
 */
const ledgerFrame = (postings: Posting[]) => ({
  headers: [
    WORDS.description(),
    WORDS.date(),
    lang('Ref #', 'Kumb. #'),
    ...sideHeaders(),
    lang('Balance (TSh)', 'Salio (TSh)'),
  ],
  totals: [WORDS.total(), '', '', ...sides(postings), ''],
});

/** Each account from its opening balance. `entries` are oldest first. */
export function ledgerReport(opening: TrialBalance, entries: JournalEntry[], includes = everyAccount): Report {
  const postings = postingsIn(entries, includes);
  const rows = accountsIn(opening, postings, includes).flatMap(({ title, opened, own }) => [
    headingRow(title, opened),
    ...postingRows(title, opened, own),
    closingRow(title, opened, own),
  ]);
  return { ...ledgerFrame(postings), ...rowsOf(rows) };
}

/**
 * `offset` and `limit` count postings within one sum. `broughtForward` is the net of those that
 * come before the portion, debit positive, and counts as 0 if left out.
 */
type ReadPostings = (
  sum: Posting,
  offset: number,
  limit: number,
) => Promise<Result<{ rows: JournalEntry[]; broughtForward?: number }>>;

/** The same from the sums of each account in each year, with its postings as they are wanted. */
export function longLedger(
  opening: TrialBalance,
  sums: JournalEntry[],
  read: ReadPostings,
  includes = everyAccount,
): { frame: Report; longRows: LongRows } {
  const postings = postingsIn(sums, includes);
  const parts = accountsIn(opening, postings, includes).flatMap(({ title, opened, own }) => {
    let balance = opened;
    const stretches = own.map((sum): LongRows => {
      // Fixed for each stretch, because `read` runs later, when `balance` has already moved on to
      // the end of the account. With an opening of 1,000 and sums of +400 and -100, the stretches
      // start at 1,000 and 1,400, and the account closes at 1,300.
      const before = balance;
      balance = roundMoney(balance + sum.debitAmount - sum.creditAmount);
      const { summedCount } = sum.entry;
      // Without a count this is a single posting and not a sum, so there is nothing to read.
      if (summedCount === undefined) return rowsInHand(rowsOf(postingRows(title, before, [sum])));
      return {
        total: summedCount,
        portion: 2000,
        // Every line that comes back is shown, so `read` must return only lines of the account in
        // `sum`. The portion starts from the balance before the stretch plus what was brought
        // forward within it.
        read: async (offset, limit) =>
          mapResult(await read(sum, offset, limit), ({ rows, broughtForward = 0 }) =>
            rowsOf(postingRows(title, roundMoney(before + broughtForward), postingsIn(rows, everyAccount))),
          ),
      };
    });
    // Heading and closing row need no reading, as both follow from the opening and the sums.
    return [
      rowsInHand(rowsOf([headingRow(title, opened)])),
      ...stretches,
      rowsInHand(rowsOf([closingRow(title, opened, own)])),
    ];
  });
  return { frame: ledgerFrame(postings), longRows: joinRows(parts) };
}

export function journalReport(entries: JournalEntry[]): Report {
  // Entries keep the order in which they are given. The heading puts number, date and narration
  // into one cell, and two blanks fill the amount columns.
  const rows = entries.flatMap(({ journalEntryNumber, postedAt, narration, lines }): OutlineRow[] => [
    { kind: 'heading', cells: [[journalEntryNumber, formatCalendarDate(postedAt), narration].join(' · '), '', ''] },
    ...lines.map((line) => ({ cells: [accountTitle(line), ...sides([line])] })),
  ]);
  return {
    ...outline([WORDS.account(), ...sideHeaders()], rows),
    totals: [WORDS.total(), ...sides(entries.flatMap((entry) => entry.lines))],
  };
}
