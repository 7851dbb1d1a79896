import type { JournalEntry, JournalLine } from '#contract/ledger/journal-entry.ts';
import type { TrialBalance } from '#contract/ledger/statements.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatDecimal } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import type { Report, ReportCell } from '#documents/reports/report.ts';
import { shownAccountName } from '#features/financial-data/account-name.ts';
import { WORDS } from '#ui/common-words.ts';
import { outline, type OutlineRow } from './outline.ts';
import { ledgerCell } from './statement-reports.ts';

type Posting = JournalLine & { entry: JournalEntry };
type Named = Pick<JournalLine, 'accountCode' | 'accountName'>;

const accountTitle = ({ accountCode, accountName }: Named) => `${accountCode} · ${shownAccountName(accountName)}`;
const sideHeaders = () => [lang('Debit (TSh)', 'Debiti (TSh)'), lang('Credit (TSh)', 'Krediti (TSh)')];

function sides(lines: JournalLine[]) {
  return (['debitAmount', 'creditAmount'] as const).map((side) =>
    ledgerCell(roundMoney(sumBy(lines, (line) => line[side])) || null),
  );
}

/** Debts, capital and income stand in credit: only an asset or a cost below zero is worth a second look. */
function balanceCell(title: string, balance: number): ReportCell {
  return /^[2-4]/.test(title) ? { text: formatDecimal(balance), value: balance } : ledgerCell(balance);
}

function accountRows(title: string, opening: number, postings: Posting[]): OutlineRow[] {
  let balance = opening;
  const rows = postings.map((posting) => {
    const { narration, postedAt, journalEntryNumber } = posting.entry;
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
  return [
    { kind: 'heading', cells: [title, '', '', '', '', balanceCell(title, opening)] },
    ...rows,
    {
      kind: 'subtotal',
      cells: [lang('Closing balance', 'Salio la mwisho'), '', '', ...sides(postings), balanceCell(title, balance)],
    },
  ];
}

/** Each account from its opening balance, debit positive. `entries` are oldest first. */
export function ledgerReport(
  opening: TrialBalance,
  entries: JournalEntry[],
  includes = (_account: Named) => true,
): Report {
  const openingOf = new Map(
    opening.rows
      .filter((row) => includes(row) && row.signedBalance !== 0)
      .map((row) => [accountTitle(row), row.signedBalance]),
  );
  const postings = entries.flatMap((entry) => entry.lines.filter(includes).map((line) => ({ ...line, entry })));
  const postingsOf = Map.groupBy(postings, accountTitle);
  const titles = [...new Set([...openingOf.keys(), ...postingsOf.keys()])].toSorted();
  return outline(
    [
      WORDS.description(),
      WORDS.date(),
      lang('Ref #', 'Kumb. #'),
      ...sideHeaders(),
      lang('Balance (TSh)', 'Salio (TSh)'),
    ],
    titles.flatMap((title) => accountRows(title, openingOf.get(title) ?? 0, postingsOf.get(title) ?? [])),
  );
}

export function journalReport(entries: JournalEntry[]): Report {
  const rows = entries.flatMap(({ journalEntryNumber, postedAt, narration, lines }): OutlineRow[] => [
    { kind: 'heading', cells: [[journalEntryNumber, formatCalendarDate(postedAt), narration].join(' · '), '', ''] },
    ...lines.map((line) => ({ cells: [accountTitle(line), ...sides([line])] })),
  ]);
  return {
    ...outline([WORDS.account(), ...sideHeaders()], rows),
    totals: [WORDS.total(), ...sides(entries.flatMap((entry) => entry.lines))],
  };
}
