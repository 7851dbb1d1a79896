/*
 * Builds the action that writes off one time entry or expense. It picks the id and name by the
 * kind of work, then checks billing status and permission, and returns false if the action must
 * not be offered. Running it asks for confirmation before the request is sent.
 */
import type { CaseExpense, MatterPack, TimeEntry } from '#contract/attorneys/case-records.ts';
import { lang } from '#core/language.ts';
import { actingUserId } from '#core/session/session-store.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { may } from '../../access.ts';
import { firm } from '../../firm-data.ts';
import { firmFailure } from '../../firm-failures.ts';
import { shownName } from '../../labels/human-label.ts';

/** For work that is on no invoice. Whoever entered it may write it off, and whoever bills the case. */
export function writeOffAction({ detail: { matterId } }: MatterPack, work: TimeEntry | CaseExpense): Action | false {
  // The presence of timeEntryId tells the two kinds apart. Both ids are later sent in the same
  // workId field.
  const [workId, name] =
    'timeEntryId' in work ? [work.timeEntryId, work.narrative] : [work.expenseId, work.description];
  // Work that carries no userId never counts as one's own, so writing it off takes billing.write.
  const isOwn = 'userId' in work && work.userId === actingUserId() && may('time.write');
  // A missing status counts as unbilled. Work that is on_invoice or written_off is refused even to
  // a user with billing.write.
  if ((work.billingStatus ?? 'unbilled') !== 'unbilled' || !(isOwn || may('billing.write'))) return false;
  return {
    label: lang('Write off', 'Samehe malipo'),
    danger: true,
    run: () =>
      runRequest({
        confirm: {
          message:
            lang(
              `Write off "${shownName(name)}"? No invoice will charge it, and this cannot be undone.`,
              `Samehe malipo ya "${shownName(name)}"? Haitatozwa kwenye ankara yoyote, na hili haliwezi kutenduliwa.`,
            ) +
            ('expenseId' in work
              ? lang(
                  ' If its payment is on the account “Paid for Clients”, choose a cost account for it in Accounting.',
                  ' Kama malipo yake yako kwenye akaunti “Malipo kwa Niaba ya Wateja”, yachagulie akaunti ya gharama kwenye Uhasibu.',
                )
              : ''),
          danger: true,
        },
        request: () =>
          firm.call('POST /attorneys/matters/:matterId/write-offs', { params: { matterId }, body: { workId } }),
        success: lang('Written off', 'Malipo yamesamehewa'),
        failure: firmFailure(),
      }),
  };
}
