/*
 * Shows the payments of one event in a table with search, a method filter and a total, and leads
 * on to recording or editing a payment. Payer, phone and holder are looked up through guestsById,
 * so they follow the guest records and not a copy in the payment. The search text comes from
 * paySearch, so the table's own search is turned off and the filter is built here from that text.
 */
import { History } from 'lucide-preact';
import { formatPhone } from '#contract/phone-number.ts';
import { methodKey, type Payment } from '#contract/solvane/payment.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { runPageAction } from '#core/page-navigation.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { eventView, type InEvent } from '../frame/event-view.tsx';
import { paySearch, searchTest } from '../frame/tab-search.tsx';
import { EVENT_WORDS, methodLabel, methodOptions, TAB_NAMES } from '../words.ts';
import { paymentCollectorName, paymentRecorderName } from './holders.ts';
import { paidDay } from './payment-rules.ts';

/**
 * Only the id is handed on. When forDialog yields nothing, the optional call makes the click end
 * without a dialog.
 */
const editPayment = async ({ id }: Payment) =>
  (await forDialog(import('./edit-payment-dialog.tsx')))?.showEditPayment(id);

function PaymentList({ workspace: { payments, guestsById } }: InEvent) {
  // A payment whose guest is not in the map still gets a row, under the general word for a guest,
  // and can be searched by that word.
  const payer = (payment: Payment) => guestsById.get(payment.guestId)?.fullName ?? EVENT_WORDS.guest();
  const holder = (payment: Payment) => paymentCollectorName(payment, guestsById);
  // Built once per render and then run on payer, amount, notes and holder joined as one text. The
  // amount goes in as plain digits: 50,000 is found as 50000.
  const matches = searchTest(paySearch.value);
  return (
    <Screen
      title={TAB_NAMES.payments()}
      mainAction={{ label: EVENT_WORDS.recordPayment(), run: () => runPageAction('new-payment') }}
      moreActions={[
        {
          label: EVENT_WORDS.activity(),
          icon: History,
          run: async () => (await import('../activity/activity-trail.ts')).openActivityDrawer(),
        },
      ]}
    >
      <RecordList<Payment>
        source={payments}
        rowKey={(payment) => payment.id}
        search={false}
        filter={(payment) =>
          matches(`${payer(payment)} ${payment.amountTzs} ${payment.notes ?? ''} ${holder(payment)}`)
        }
        filterKey={paySearch.value}
        filters={[
          {
            label: WORDS.method(),
            all: lang('All methods', 'Njia zote'),
            options: methodOptions(),
            // The keys from methodKey have to be among those that methodOptions offers, or the
            // payment shows up under no single method.
            value: (payment) => methodKey(payment.method),
          },
        ]}
        empty={lang('No payments yet.', 'Bado hakuna malipo.')}
        columns={[
          textColumn(EVENT_WORDS.guest(), payer, {
            strong: true,
            detail: ({ guestId, notes }) => dotted(formatPhone(guestsById.get(guestId)?.phone), notes),
          }),
          dateColumn(WORDS.date(), paidDay),
          textColumn(WORDS.method(), (payment) => methodLabel(payment.method)),
          textColumn(EVENT_WORDS.recordedBy(), paymentRecorderName, { phone: 'hidden' }),
          textColumn(EVENT_WORDS.heldBy(), holder),
          amountColumn(WORDS.amount(), (payment) => payment.amountTzs, { total: true, strong: true, phone: 'status' }),
        ]}
        onRowClick={editPayment}
        rowActions={(payment) => [{ label: WORDS.edit(), run: () => editPayment(payment) }]}
      />
    </Screen>
  );
}

export const View = eventView(PaymentList);
