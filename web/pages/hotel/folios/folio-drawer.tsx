import { Banknote, Plus } from 'lucide-preact';
import type { Folio, FolioLine, StayPayment } from '#contract/hotel/stays.ts';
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
import { logActivity, reportHandOff } from '../hand-offs.ts';
import { hotelData } from '../hotel-data.ts';
import { closeFolio, paymentsCreateInvoice } from '../hotel-writes.ts';
import { folioStatuses, HOTEL_WORDS, lineTypes, paymentMethods, roomName } from '../terms.ts';
import { SumFacts } from './folio-columns.tsx';
import { addCharge, editLine, splitLine } from './line-forms.tsx';
import { askForPayment } from './payment-form.tsx';

const isChangeable = (folio: Folio) => folio.status === 'open' && may('folios.write');

async function checkOut({ folioId, guestId, balance }: Folio, close: () => void): Promise<void> {
  const opening = lang('Failed to close folio. ', 'Imeshindwa kufunga bili. ');
  const owed = formatMoney(balance);
  const isClosed = await runRequest({
    confirm: lang(
      'Close folio, post invoice to Accounting and Payments?',
      'Funga bili na upeleke ankara kwenye Uhasibu na Malipo?',
    ),
    request: () => closeFolio(folioId),
    failure: {
      opening,
      fallback: '',
      codes: balance > 0 ? { balance_owed: opening + lang(`${owed} is still owed.`, `Bado anadaiwa ${owed}.`) } : {},
    },
  });
  if (!isClosed) return;
  close();
  const invoice = paymentsCreateInvoice({
    source: 'hotel',
    referenceId: folioId,
    description: 'Hotel folio settlement',
    status: 'paid',
  });
  logActivity(guestId, 'hotel-checkout', 'Guest checked out, folio settled');
  await reportHandOff(
    invoice,
    lang('Folio closed', 'Bili imefungwa'),
    lang('Folio closed and posted to Accounting', 'Bili imefungwa na kupelekwa kwenye Uhasibu'),
  );
}

function lineDetail({ lineType, allocations = [] }: FolioLine): string {
  return dotted(
    lineTypes.label(lineType),
    ...allocations.map(({ payerLabel, amount }) => `${payerLabel} ${formatMoney(amount)}`),
  );
}

function Lines({ folio }: { folio: Folio }) {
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
          detail: (payment) => (payment.isDeposit ? HOTEL_WORDS.deposit() : ''),
        }),
        amountColumn(WORDS.amount(), (payment) => payment.amount),
      ]}
    />
  );
}

function describeFolio(folio: Folio, close: () => void): RecordLook {
  return {
    name: `${lang('Folio', 'Bili')} ${folio.reservationCode}`,
    description: dotted(folio.guestName, roomName(folio.roomNumber), folio.invoiceNumber),
    badge: folioStatuses.look(folio.status),
    summary: (
      <>
        <SumFacts {...folio} />
        {isChangeable(folio) && (
          <Row>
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
          </Row>
        )}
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

function FolioDrawer({ folioId, close }: { folioId: string; close: () => void }) {
  const source = hotelData.useResource('GET /hotel/folios/:folioId', { params: { folioId } });
  return (
    <RecordDrawer
      source={source}
      kind={lang('Folio', 'Bili')}
      describe={(folio: Folio) => describeFolio(folio, close)}
    />
  );
}

export function openFolioDrawer(folioId: string): void {
  void openDialog((close) => <FolioDrawer folioId={folioId} close={close} />);
}
