/*
 * Builds the guest table's columns and the actions of each guest's menu. Pledges need the most
 * care: a family member without a pledge of their own is measured by the family pot, so the status
 * can differ from what the guest's own figures suggest. The actions open dialogs that are loaded
 * on demand, or send a delete request after a question.
 */
import { formatPhone } from '#contract/phone-number.ts';
import { type Guest, isFamily, paidOf, pledgeOf } from '#contract/solvane/guest.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Text } from '#ui/display/text.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { amountColumn, type Column, textColumn } from '#ui/table/columns.tsx';
import { eventData, type Workspace } from '../event-data.ts';
import { composeSmsTo } from '../event-sms/sms-mode.ts';
import { EVENT_WORDS, fitPhone, groupNamer, refusals, statusLabel, TAB_NAMES } from '../words.ts';

/**
 * The order of the tests matters. Paid status wins over the amounts; next comes money given
 * without a pledge, which would otherwise show as pledged or not started. A pledge of 0 with 5,000
 * paid gives ✓, a pledge of 10,000 with nothing paid gives ⏳, and neither gives ○.
 */
function statusTicks(guest: Guest, pledge: number) {
  if (guest.paymentStatus === 'paid')
    return { mark: '✓✓', tone: 'success', title: lang('Fully paid', 'Amemaliza') } as const;
  if (pledge <= 0 && paidOf(guest) > 0) {
    const title = lang('Gave without pledging — may still add more', 'Ametoa bila ahadi — bado anaweza kuongeza');
    return { mark: '✓', tone: 'warning', title } as const;
  }
  return guest.paymentStatus === 'partial' || pledge > 0
    ? ({
        mark: '⏳',
        tone: 'warning',
        title: lang('Pledged (not fully paid)', 'Ameahidi (bado hajatuma kamili)'),
      } as const)
    : ({ mark: '○', tone: 'neutral', title: lang('Not started', 'Bado / bila ahadi') } as const);
}

/**
 * Mark and label are worked out from the same pledge, so the caller must pass the measured one for
 * both to agree.
 */
function StatusBadge({ guest, pledge }: { guest: Guest; pledge: number }) {
  const { mark, tone, title } = statusTicks(guest, pledge);
  return <Badge tone={tone} title={title}>{`${mark} ${statusLabel(guest, pledge)}`}</Badge>;
}

export function guestColumns({ event, pot }: Workspace): Column<Guest>[] {
  const groupName = groupNamer(event);
  // A family member's own pledge comes first. The result is undefined for other guests, and also
  // where the workspace has no pot.
  const potPledgeOf = (guest: Guest) => (isFamily(guest) && pledgeOf(guest) <= 0 ? pot?.pledgeTzs : undefined);
  // With `??`, a pot pledge of 0 still counts as the measure, while the cell below tests for truth
  // and shows the guest's own amount then.
  const measuredPledge = (guest: Guest) => potPledgeOf(guest) ?? pledgeOf(guest);
  return [
    textColumn(WORDS.name(), (guest) => guest.fullName, {
      strong: true,
      detail: (guest) => dotted(groupName(guest), guest.email),
    }),
    textColumn(WORDS.phone(), (guest) => fitPhone(formatPhone(guest.phone)), { nowrap: true }),
    {
      ...amountColumn(EVENT_WORDS.pledged(), pledgeOf),
      isStateless: true,
      // Replaces the displayed amount alone; the column is still built on the guest's own pledge.
      cell: (guest) =>
        potPledgeOf(guest) ? (
          <Text tone="neutral" title={lang('Counts toward family pledge', 'Inaenda kwenye ahadi ya familia')}>
            {TAB_NAMES.family()}
          </Text>
        ) : (
          formatMoney(pledgeOf(guest))
        ),
    },
    amountColumn(EVENT_WORDS.paid(), paidOf),
    {
      header: WORDS.status(),
      phone: 'status',
      isStateless: true,
      // The badge's text without its mark, from the same measured pledge.
      value: (guest) => statusLabel(guest, measuredPledge(guest)),
      cell: (guest) => <StatusBadge guest={guest} pledge={measuredPledge(guest)} />,
    },
  ];
}

/**
 * The dialog's code is fetched at the first use. When forDialog yields nothing, the call is
 * skipped and the result is undefined.
 */
export const editGuest = async (guest: Guest) =>
  (await forDialog(import('./guest-dialog.tsx')))?.showEditGuest(guest.id);

export function guestActions({ params }: Workspace, guest: Guest): Action[] {
  // The question carries the guest's name as its title, so a slip in the menu can be noticed
  // before the request goes out.
  const deleteGuest = () =>
    runRequest({
      confirm: { message: `${WORDS.delete()}?`, title: guest.fullName, danger: true },
      request: () =>
        eventData.call('DELETE /solvane/events/:eventId/guests/:guestId', { params: { ...params, guestId: guest.id } }),
      success: EVENT_WORDS.saved(),
      failure: refusals(),
    });
  // The SMS entry is left out for a guest without a number.
  return [
    {
      label: EVENT_WORDS.recordPayment(),
      run: async () => (await forDialog(import('../payments/payment-dialog.tsx')))?.showPayment(guest.id),
    },
    { label: WORDS.edit(), run: () => editGuest(guest) },
    ...(guest.phone ? [{ label: 'SMS', run: () => composeSmsTo({ audience: 'guest', guestId: guest.id }) }] : []),
    { label: WORDS.delete(), danger: true, run: deleteGuest },
  ];
}
