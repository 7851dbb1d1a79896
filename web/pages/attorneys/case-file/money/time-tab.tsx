/*
 * Lists the time entries of a case with the person, start, minutes, rate and billing state of
 * each. The billing columns are built by a function of their own, which needs only the two billing
 * fields of a row. Row actions come from writeOffAction, which gets the pack for the case id and
 * the entry for its status and owner.
 */
import type { TimeEntry } from '#contract/attorneys/case-records.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { WORDS } from '#ui/common-words.ts';
import { badgeColumn, type Column, dateColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { shownName } from '../../labels/human-label.ts';
import { teamMemberName } from '../../pickers/team.ts';
import { EmptyTab, type TabProps } from '../case-actions.tsx';
import { billingStatuses } from './money-terms.ts';
import { writeOffAction } from './write-off.ts';

/**
 * A row without billingStatus is shown as unbilled. writeOffAction applies the same default, so
 * the badge and the offered action agree; change both together.
 */
export function billingColumns<Work extends Pick<TimeEntry, 'billable' | 'billingStatus'>>(): Column<Work>[] {
  return [
    textColumn(lang('Billable', 'Inatozwa'), (work) => (work.billable ? WORDS.yes() : WORDS.no())),
    badgeColumn(WORDS.status(), (work) => billingStatuses.look(work.billingStatus ?? 'unbilled')),
  ];
}

/**
 * A pack without timeEntries counts as an empty list. The array given to rowActions can hold
 * false, since writeOffAction returns that for a row that may not be written off.
 */
export function TimeTab({ pack }: TabProps) {
  return (
    <RecordList<TimeEntry>
      source={pack.timeEntries ?? []}
      rowKey={(entry) => entry.timeEntryId}
      search={false}
      empty={
        <EmptyTab pack={pack} tab="time">
          {lang('No time entries', 'Hakuna muda uliorekodiwa')}
        </EmptyTab>
      }
      columns={[
        textColumn(lang('Narrative', 'Maelezo'), (entry) => shownName(entry.narrative), {
          strong: true,
          detail: (entry) => teamMemberName(entry.userId),
        }),
        dateColumn(lang('When', 'Lini'), (entry) => entry.startedAt, { withTime: true, phone: 'double' }),
        numberColumn(lang('Minutes', 'Dakika'), (entry) => entry.minutes),
        numberColumn(lang('Rate', 'Kiwango'), (entry) => entry.rateSnapshot, {
          phone: 'double',
          format: (rate) => formatMoney(rate) + lang('/hr', '/saa'),
        }),
        ...billingColumns(),
      ]}
      rowActions={(entry) => [writeOffAction(pack, entry)]}
    />
  );
}
