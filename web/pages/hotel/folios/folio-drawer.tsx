/*
 * Shows one hotel bill in a drawer, with its lines and payments as tabs, and offers the actions
 * that its status, its balance and the user's abilities allow. openFolioDrawer opens a dialog that
 * fetches the folio by its id, and describeFolio turns the answer into the title, badge, buttons
 * and tables. The line and payment buttons lead to forms in the neighbouring modules, while
 * closing and reopening are confirmed and sent from here. Closing keeps an order: the folio is
 * closed first, then the drawer, and the invoice is handed off last.
 */
import { Banknote, Plus, Undo2 } from 'lucide-preact';
import { today } from '#contract/calendar-day.ts';
import type { Folio, FolioLine, StayPayment } from '#contract/hotel/stays.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordDrawer, type RecordLook } from '#ui/overlay/record-drawer.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { amountColumn, dateColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { may } from '../frame/access.ts';
import { phoneOf } from '../guests/guest-phone.ts';
import { logActivity, reportHandOff } from '../hand-offs.ts';
import { hotelData } from '../hotel-data.ts';
import { closeFolio, paymentsCreateInvoice, reopenFolio } from '../hotel-writes.ts';
import { failedElsewhere, folioStatuses, HOTEL_WORDS, lineTypes, payers, paymentMethods, roomName } from '../terms.ts';
import { SumFacts } from './folio-columns.tsx';
import { addCharge, editLine, splitLine } from './line-forms.tsx';
import { askForPayment, refundMoney } from './payment-form.tsx';

/**
 * Gates the line menu and the buttons for charges, payments and closing alike, so a closed folio,
 * or a user without folios.write, shows its lines and payments without them.
 */
const isChangeable = (folio: Folio) => folio.status === 'open' && may('folios.write');

/**
 * Missing numbers are dropped before joining. With no invoice at all the result counts as false,
 * and reopen then leaves out its sentence about voiding.
 */
const invoicesOf = ({ invoiceNumber, companyInvoices }: Folio) =>
  [invoiceNumber, ...(companyInvoices ?? [])].filter(Boolean).join(', ');

/** Of what was paid, what can be given back: all of it until the stay is settled, then what is left. */
function mayRefund({ status, paid, balance }: Folio): boolean {
  // For example, with 100 paid and a balance of 0, an open folio can be refunded and a settled one
  // cannot. A settled folio with a balance of -20 can.
  return may('refunds.write') && (status === 'open' ? paid > 0 : balance < 0);
}

/** A guest who leaves early is billed for the booked nights all the same, unless the desk takes them off. */
function unsleptNights({ lines }: Folio): string | false {
  // Tonight counts too, because of >=. A line that has no night is left out, since its default
  // sorts before any day, and so is a night already set to 0, which is how the warning goes away.
  // Days are compared as text, so both sides must be in a form that sorts by date.
  const nights = lines.filter(({ night = '', amount }) => night >= today() && amount > 0).length;
  // Gives false when there is nothing to warn about, which checkOut filters out of its question.
  return (
    nights > 0 &&
    lang(
      `The bill holds ${counted(nights, 'night')} from today on. Set them to 0 first if the guest does not pay for them.`,
      `Bili ina usiku ${nights} kuanzia leo. Weka bei yake kuwa 0 kwanza kama mgeni halipii.`,
    )
  );
}

/**
 * Works from the folio as it was loaded into the drawer: the balance read here decides both the
 * wording of a failure and whether the drawer opens again afterwards.
 */
async function checkOut(folio: Folio, close: () => void): Promise<void> {
  // A folio with no company share takes 0 for both figures, so nothing about a company is added to
  // the question.
  const { folioId, guestId, balance, companyShare = 0, companyPaid = 0 } = folio;
  // With a share of 300 and 100 paid, the question says that 200 is billed to the company. At 0 or
  // below, that sentence is left out.
  const companyOwes = companyShare - companyPaid;
  const opening = lang('Failed to close folio. ', 'Imeshindwa kufunga bili. ');
  // Used only in the message for balance_owed. That code gets its own wording just when the loaded
  // balance is above 0, as the sentence would otherwise name a zero or negative debt.
  const owed = formatMoney(balance);
  const isClosed = await runRequest({
    confirm: [
      lang(
        'Close folio, post invoice to Accounting and Payments?',
        'Funga bili na upeleke ankara kwenye Uhasibu na Malipo?',
      ),
      companyOwes > 0 &&
        lang(`${formatMoney(companyOwes)} is billed to the company.`, `Kampuni itadaiwa ${formatMoney(companyOwes)}.`),
      unsleptNights(folio),
    ]
      .filter(Boolean)
      .join(' '),
    request: () => closeFolio(folioId),
    failure: {
      opening,
      fallback: '',
      codes: balance > 0 ? { balance_owed: opening + lang(`${owed} is still owed.`, `Bado anadaiwa ${owed}.`) } : {},
    },
  });
  // Without a confirmed close the drawer stays as it is, and no activity is logged and no invoice
  // posted.
  if (!isClosed) return;
  // The old drawer goes before a new one is opened for an overpaid guest, so the two are not
  // stacked.
  close();
  // What was paid too much is refunded there.
  if (balance < 0) openFolioDrawer(folioId);
  const invoice = {
    source: 'hotel',
    referenceId: folioId,
    description: 'Hotel folio settlement',
    status: 'paid',
  } as const;
  // The folio is closed by now, so the activity is logged before the hand-off and does not depend
  // on how that ends.
  logActivity(guestId, 'hotel-checkout', 'Guest checked out, folio settled');
  await reportHandOff(
    (once) => paymentsCreateInvoice(invoice, once),
    lang('Folio closed', 'Bili imefungwa'),
    lang('Folio closed and posted to Accounting', 'Bili imefungwa na kupelekwa kwenye Uhasibu'),
  );
}

/**
 * Describe offers this for a closed folio only, and the question is marked as dangerous because
 * invoices are voided along with it.
 */
function reopen(folio: Folio) {
  const { folioId, reservationCode, charges } = folio;
  // The sum named in the question is the total of the charges, not what was paid.
  const [invoices, sum] = [invoicesOf(folio), formatMoney(charges)];
  return runRequest({
    confirm: {
      message: [
        lang(`Reopen the folio of ${reservationCode}?`, `Fungua tena bili ya ${reservationCode}?`),
        invoices &&
          lang(
            `${invoices} for ${sum} will be voided in Accounting. What was paid stays with the guest's folio.`,
            `Uhasibu utabatilisha ${invoices} (${sum}). Kilicholipwa kitabaki kwenye bili ya mgeni.`,
          ),
      ]
        .filter(Boolean)
        .join(' '),
      danger: true,
    },
    request: () => reopenFolio(folioId),
    success: lang('Folio reopened', 'Bili imefunguliwa tena'),
    failure: failedElsewhere(
      lang(
        'This server cannot reopen a folio. Void its invoice in Accounting.',
        'Seva hii haiwezi kufungua bili tena. Batilisha ankara yake kwenye Uhasibu.',
      ),
    ),
  });
}

/**
 * A line split into 70 and 30 shows its type, then each payer with their own sum. A line that was
 * never split shows its type alone.
 */
function lineDetail({ lineType, allocations }: FolioLine): string {
  return dotted(
    lineTypes.label(lineType),
    ...(allocations ?? []).map(({ payerLabel, amount }) => `${payers.label(payerLabel)} ${formatMoney(amount)}`),
  );
}

function Lines({ folio }: { folio: Folio }) {
  // Both forms need the folio as well as the line. The table gets this function only while the
  // folio is changeable.
  const actionsOf = (line: FolioLine) => [
    { label: WORDS.edit(), run: () => void editLine(folio, line) },
    { label: lang('Split', 'Gawa'), run: () => void splitLine(folio, line) },
  ];
  return (
    <Table<FolioLine>
      cards
      rows={folio.lines}
      rowKey={(line) => line.lineId}
      columns={[
        textColumn(WORDS.description(), (line) => line.description, { detail: lineDetail }),
        numberColumn(WORDS.quantity(), (line) => line.quantity),
        amountColumn(WORDS.price(), (line) => line.unitPrice),
        amountColumn(WORDS.amount(), (line) => line.amount),
      ]}
      rowActions={isChangeable(folio) ? actionsOf : undefined}
    />
  );
}

function Payments({ folio }: { folio: Folio }) {
  return (
    <Table<StayPayment>
      rows={folio.payments}
      empty={lang('No payments yet', 'Bado hakuna malipo')}
      columns={[
        dateColumn(WORDS.date(), (payment) => payment.paidOn),
        textColumn(WORDS.method(), (payment) => paymentMethods.label(payment.method), {
          // The received sum is compared with undefined, as a plain truth test would hide a
          // received sum of 0. A payment of 60 that was received as 100 reads "Was 100" in its
          // detail.
          detail: ({ isDeposit, isFromCompany, received }) =>
            dotted(
              isDeposit && HOTEL_WORDS.deposit(),
              isFromCompany && payers.label('Company'),
              received !== undefined && lang(`Was ${formatMoney(received)}`, `Ilikuwa ${formatMoney(received)}`),
            ),
        }),
        amountColumn(WORDS.amount(), (payment) => payment.amount),
      ]}
    />
  );
}

/**
 * Expects lines and payments to be arrays already. The main button follows the balance: with 50
 * owed it is Take payment, and at 0 or below it is Close folio. The refund form starts from what
 * was overpaid, so a balance of -20 proposes 20, while an open folio with nothing overpaid starts
 * at 0. The close callback is passed on for checkOut, the one action here that shuts the drawer.
 */
function describeFolio(folio: Folio, close: () => void): RecordLook {
  return {
    name: `${lang('Folio', 'Bili')} ${folio.reservationCode}`,
    description: dotted(folio.guestName, phoneOf(folio), roomName(folio.roomNumber), invoicesOf(folio)),
    badge: folioStatuses.look(folio.status),
    summary: (
      <>
        <SumFacts {...folio} />
        <Row>
          {isChangeable(folio) && (
            <>
              <Button icon={Plus} onClick={() => void addCharge(folio)}>
                {lang('Add charge', 'Ongeza gharama')}
              </Button>
              <Button
                icon={Banknote}
                variant={folio.balance > 0 ? 'primary' : 'secondary'}
                onClick={() => void askForPayment(folio)}
              >
                {lang('Take payment', 'Pokea malipo')}
              </Button>
              <Button variant={folio.balance > 0 ? 'secondary' : 'primary'} onClick={() => checkOut(folio, close)}>
                {lang('Close folio', 'Funga bili')}
              </Button>
            </>
          )}
          {mayRefund(folio) && (
            <Button icon={Undo2} onClick={() => void refundMoney(folio, Math.max(-folio.balance, 0), folio)}>
              {lang('Refund', 'Rudisha pesa')}
            </Button>
          )}
          {folio.status === 'closed' && may('folios.write') && (
            <Button onClick={() => reopen(folio)}>{lang('Reopen', 'Fungua tena')}</Button>
          )}
        </Row>
      </>
    ),
    tabs: [
      { id: 'lines', label: HOTEL_WORDS.charges(), count: folio.lines.length, content: <Lines folio={folio} /> },
      {
        id: 'payments',
        label: lang('Payments', 'Malipo'),
        count: folio.payments.length,
        content: <Payments folio={folio} />,
      },
    ],
  };
}

/**
 * Lists that are absent from the answer become empty ones here, since the tab counts, the tables
 * and unsleptNights all read them without a check.
 */
function FolioDrawer({ folioId, close }: { folioId: string; close: () => void }) {
  const source = hotelData.useResource('GET /hotel/folios/:folioId', { params: { folioId } });
  return (
    <RecordDrawer
      source={source}
      kind={lang('Folio', 'Bili')}
      describe={(folio: Folio) =>
        describeFolio({ ...folio, lines: folio.lines ?? [], payments: folio.payments ?? [] }, close)
      }
    />
  );
}

/**
 * Needs only the id, because the drawer fetches the folio itself. The dialog's promise is dropped,
 * so a caller cannot wait for the drawer to close.
 */
export function openFolioDrawer(folioId: string): void {
  void openDialog((close) => <FolioDrawer folioId={folioId} close={close} />);
}
