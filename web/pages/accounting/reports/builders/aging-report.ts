import type { AccountingDocument } from '#contract/accounting/document.ts';
import { calendarDay, daysBetween, today } from '#contract/calendar-day.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { moneyCell, type Report } from '#documents/reports/report.ts';
import { WORDS } from '#ui/common-words.ts';
import { owed, partyHeader, partyName, type Side } from './party-reports.ts';
import { largestFirst, sumCell, summaryTable, type Measure } from './summary-table.ts';

const notDue = () => lang('Not Due', 'Haina Tarehe');

const buckets = () => [
  { mostDaysLate: 0, label: lang('Current', 'Ndani ya Muda') },
  { mostDaysLate: 30, label: lang('1-30 days', 'Siku 1-30') },
  { mostDaysLate: 60, label: lang('31-60 days', 'Siku 31-60') },
  { mostDaysLate: 90, label: lang('61-90 days', 'Siku 61-90') },
  { mostDaysLate: Infinity, label: lang('90+ days', 'Siku 90+') },
];

export function agingBucket(dueDate: string | undefined, day: string): string {
  const daysLate = daysBetween(calendarDay(dueDate), day);
  return buckets().find(({ mostDaysLate }) => daysLate <= mostDaysLate)?.label ?? notDue();
}

export function agingReport(documents: AccountingDocument[], side: Side): Report {
  const open = documents.filter((document) => document.outstandingAmount > 0);
  const late = open.filter(({ dueDate }) => dueDate && calendarDay(dueDate) < today());
  const columns = [notDue(), ...buckets().map(({ label }) => label)].map((label): Measure<AccountingDocument> => [
    label,
    (own) => sumCell(owed)(own.filter(({ dueDate }) => agingBucket(dueDate, today()) === label)),
  ]);
  const [totalLabel, lateLabel] =
    side === 'sales'
      ? [lang('Receivable', 'Madeni ya Wateja'), lang('Overdue Receivable', 'Madeni ya Wateja Yaliyochelewa')]
      : [lang('Payable', 'Madeni ya Wasambazaji'), lang('Overdue Payable', 'Madeni ya Wasambazaji Yaliyochelewa')];
  return {
    kpis: [
      { label: totalLabel, value: moneyCell(sumBy(open, owed)) },
      { label: lateLabel, value: moneyCell(sumBy(late, owed)), tone: 'danger' },
    ],
    ...summaryTable(partyHeader(side), largestFirst(open, partyName, owed), [
      ...columns,
      [WORDS.total(), sumCell(owed)],
    ]),
  };
}
