/*
 * Builds the statement of an instalment contract and the receipt of one payment as printable
 * pages. Both page functions load the seller, turn the data into pairs and tables, and hand the
 * result to `renderBilingualPage`. The wording object settles what differs between kinds of paper,
 * above all whether the statement's tables get a status column. The statement counts in the
 * contract's currency, the receipt in its own.
 */
import type { ServedReceipt } from '#contract/accounting/instalment-requests.ts';
import type { InstalmentContract, Position, ScheduleLine } from '#contract/accounting/instalment-sale.ts';
import { today } from '#contract/calendar-day.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { methodName } from '../schedule-terms.ts';
import { both, Listing, Pairs, renderBilingualPage, SellerSignature } from './bilingual-page.tsx';
import { loadSeller } from './seller.ts';

/**
 * Asks for no more than the pages read, so another kind of record can be printed too if it has
 * these fields.
 */
export interface PrintedContract extends Pick<
  InstalmentContract,
  'contractNumber' | 'customerName' | 'title' | 'currency' | 'contractPrice' | 'processingFee'
> {
  schedule: (ScheduleLine & { status?: string })[];
  /**
   * Figures may be missing one by one, or all together, so the pages read them through
   * `position?.`.
   */
  position?: Partial<Position>;
  status?: string | undefined;
}

/**
 * `method` and `status` are taken out and put back as optional plain strings, so a receipt may
 * lack them or carry codes that the contract type doesn't list.
 */
export type PrintedReceipt = Omit<
  ServedReceipt,
  'paymentId' | 'branchId' | 'contractId' | 'paymentType' | 'method' | 'status'
> & {
  method?: string;
  status?: string;
};

/** Where the papers of goods and of vehicles differ. */
export interface PaperWording {
  /** Adds a column of statuses to the statement's tables. */
  statusLabel?: (status: string | undefined) => string;
  reversed: string;
  /** In Swahili. */
  balanceNow: string;
  branchName?: string;
}

const GOODS_WORDING: PaperWording = { reversed: 'IMEFUTWA / REVERSED', balanceNow: 'Salio sasa' };

/**
 * Header and cell test the same `statusLabel` and return a list of one or none to be spread. That
 * keeps the columns of head and body equal in number, so change the two together.
 */
const statusHeader = ({ statusLabel }: PaperWording) => (statusLabel ? [both('Hali', 'Status')] : []);
const statusCell = ({ statusLabel }: PaperWording, status: string | undefined) =>
  statusLabel ? [statusLabel(status)] : [];

export function ScheduleListing({
  contract,
  wording = GOODS_WORDING,
}: {
  contract: PrintedContract;
  wording?: PaperWording;
}) {
  const money = (amount: number) => formatMoney(amount, contract.currency);
  // Without lines there is no table, not even its head. `statementPage` leaves out the heading
  // above it by the same test.
  if (contract.schedule.length === 0) return null;
  // The figures start at place 2, after the number and the due date. An instalment with nothing
  // paid gets an empty cell instead of a zero.
  return (
    <Listing
      headers={[
        '#',
        both('Tarehe', 'Due date'),
        both('Kiasi', 'Amount'),
        both('Kilicholipwa', 'Paid'),
        ...statusHeader(wording),
      ]}
      rows={contract.schedule.map(({ installmentNo, dueDate, amount, paidAmount, status }) => [
        installmentNo,
        formatCalendarDate(dueDate),
        money(amount),
        paidAmount ? money(paidAmount) : '',
        ...statusCell(wording, status),
      ])}
      figuresFrom={2}
    />
  );
}

export async function statementPage(
  contract: PrintedContract,
  receipts: PrintedReceipt[],
  wording = GOODS_WORDING,
): Promise<string> {
  const { contractNumber, position } = contract;
  const money = (amount: number | undefined) => formatMoney(amount, contract.currency);
  // The cells follow the order of the headers below: receipt, date, method, amount, status. The
  // word for a reversed receipt is added when there is no status column, which would say it
  // already.
  const receiptRow = (receipt: PrintedReceipt) => [
    <>
      {receipt.receiptNumber}{' '}
      {receipt.status === 'reversed' && !wording.statusLabel && (
        <span class="void">({lang('reversed', 'imefutwa')})</span>
      )}
    </>,
    formatCalendarDate(receipt.paidAt),
    `${methodName(receipt.method)} ${receipt.reference ?? ''}`,
    money(receipt.amount),
    ...statusCell(wording, receipt.status),
  ];

  // The fee is part of the price shown: 1,000,000 with a fee of 20,000 prints as 1,020,000. `!!`
  // turns a missing or zero figure into a plain false, and the row is then dropped. The overdue
  // row appears if either the amount or the days are there; missing days print as 0.
  const body = (
    <>
      <Pairs
        rows={[
          [both('Bei ya mkataba', 'Contract price'), money(contract.contractPrice + contract.processingFee)],
          [both('Kilicholipwa', 'Paid'), money(position?.totalPaid)],
          [both('Salio', 'Balance'), money(position?.balance), 'strong'],
          !!(position?.arrearsAmount || position?.daysPastDue) && [
            both('Kilichochelewa', 'Overdue'),
            `${money(position.arrearsAmount)} · siku ${position.daysPastDue ?? 0} / ${counted(position.daysPastDue ?? 0, 'day')}`,
          ],
          !!position?.penaltyOutstanding && [both('Ada za kuchelewa', 'Late fees'), money(position.penaltyOutstanding)],
          position?.nextDueDate && [
            both('Rejesho lijalo', 'Next instalment'),
            `${formatCalendarDate(position.nextDueDate)} · ${money(position.nextDueAmount)}`,
          ],
        ]}
      />
      <h2>{both('Malipo', 'Payments')}</h2>
      {receipts.length === 0 ? (
        <p class="subtitle">-</p>
      ) : (
        <Listing
          headers={[
            both('Risiti', 'Receipt'),
            both('Tarehe', 'Date'),
            both('Njia', 'Method'),
            both('Kiasi', 'Amount'),
            ...statusHeader(wording),
          ]}
          rows={receipts.map(receiptRow)}
          figuresFrom={3}
        />
      )}
      {contract.schedule.length > 0 && <h2>{both('Ratiba', 'Schedule')}</h2>}
      <ScheduleListing contract={contract} wording={wording} />
    </>
  );
  // The date is the day of printing, since the figures are those of that moment.
  const subtitle = dotted(contractNumber, contract.customerName, contract.title, formatCalendarDate(today()));
  return renderBilingualPage({
    seller: await loadSeller(),
    branchName: wording.branchName,
    title: contractNumber,
    heading: both('Taarifa ya Mkataba', 'Contract Statement'),
    subtitle: (
      <>
        {subtitle} {contract.status === 'cancelled' && <span class="void">— {both('IMEGHAIRIWA', 'CANCELLED')}</span>}
      </>
    ),
    body,
  });
}

/**
 * Without a contract the receipt still prints and loses just the row of the balance; the other
 * rows come from the receipt itself.
 */
export async function receiptPage(
  contract: PrintedContract | undefined,
  receipt: PrintedReceipt,
  wording = GOODS_WORDING,
): Promise<string> {
  // The defaults let the tests below drop the rows for a deposit, a late fee or instalments that
  // the receipt doesn't mention.
  const { receiptNumber, depositAmount = 0, penaltyAmount = 0, allocations = [] } = receipt;
  const seller = await loadSeller();
  const money = (amount: number | undefined) => formatMoney(amount, receipt.currency);
  const date = formatCalendarDate(receipt.paidAt);
  // In TZS, an allocation of 190,000 to instalment 3 reads "#3 TSh 190,000". Several are joined
  // with commas into one row.
  const instalments = allocations.map(({ installmentNo, amount }) => `#${installmentNo} ${money(amount)}`);

  // The balance is that of the contract passed in, not a figure kept with the receipt. It is
  // therefore labelled as the balance now and may differ from what was left on the day of payment.
  const body = (
    <>
      <Pairs
        rows={[
          [both('Tarehe', 'Date'), date],
          [both('Mlipaji', 'Paid by'), receipt.payerName || receipt.customerName],
          [both('Mkataba', 'Contract'), dotted(receipt.contractNumber, receipt.title)],
          [both('Kiasi', 'Amount'), money(receipt.amount), 'strong'],
          [both('Njia ya malipo', 'Method'), dotted(methodName(receipt.method), receipt.provider, receipt.reference)],
          depositAmount > 0 && [both('Malipo ya awali', 'Deposit'), money(depositAmount)],
          penaltyAmount > 0 && [both('Ada ya kuchelewa', 'Late fee'), money(penaltyAmount)],
          instalments.length > 0 && [both('Marejesho', 'Instalments'), instalments.join(', ')],
          contract?.position && [both(wording.balanceNow, 'Balance now'), money(contract.position.balance)],
          [both('Amepokea', 'Received by'), receipt.receivedByName],
        ]}
      />
      <SellerSignature seller={seller} date={date} />
    </>
  );
  return renderBilingualPage({
    seller,
    branchName: wording.branchName,
    title: receiptNumber,
    heading: both('Risiti ya Malipo', 'Payment Receipt'),
    subtitle: (
      <>
        {receiptNumber} {receipt.status === 'reversed' && <span class="void">— {wording.reversed}</span>}
      </>
    ),
    body,
  });
}
