/*
 * Builds two printable pages in Swahili and English: the statement of a contract and the receipt
 * for a payment. Each function formats its rows, loads the seller's details and gives both to the
 * shared page renderer, whose result it returns as a string. Rows that do not apply are passed as
 * falsy values in place of a label and figure.
 */
import type { ContractPayment, InstalmentContract } from '#contract/accounting/instalment-sale.ts';
import { today } from '#contract/calendar-day.ts';
import { formatCalendarDate } from '#core/dates.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { methods } from '../instalment-terms.ts';
import { both, Listing, Pairs, renderBilingualPage, SellerSignature } from './bilingual-page.tsx';
import { loadSeller } from './seller.ts';

/**
 * Sums up the contract, then lists its payments and its schedule. The receipts are printed in the
 * order given, and a dash stands in for an empty list.
 */
export async function statementPage(contract: InstalmentContract, receipts: ContractPayment[]): Promise<string> {
  // `position` can be missing, so each use below allows for that; the overdue, late fee and next
  // instalment rows then drop out.
  const { contractNumber, position } = contract;
  // Binds the contract's currency, so that all amounts on the statement are printed in the same
  // one.
  const money = (amount: number | undefined) => formatMoney(amount, contract.currency);
  // Reversed receipts stay in the list with a mark after their number, and their amount is still
  // printed.
  const receiptRow = (receipt: ContractPayment) => [
    <>
      {receipt.receiptNumber}{' '}
      {receipt.status === 'reversed' && <span class="void">({lang('reversed', 'imefutwa')})</span>}
    </>,
    formatCalendarDate(receipt.paidAt),
    `${methods.label(receipt.method)} ${receipt.reference ?? ''}`,
    money(receipt.amount),
  ];

  // The price row includes the contract fee: a price of 900,000 with a fee of 20,000 prints as
  // 920,000. `!!` turns an amount of 0 or undefined into false, which leaves the row out instead
  // of handing on a bare 0. In the schedule an instalment with nothing paid gets a blank cell, not
  // a zero.
  const body = (
    <>
      <Pairs
        rows={[
          [both('Bei ya mkataba', 'Contract price'), money(contract.contractPrice + contract.processingFee)],
          [both('Kilicholipwa', 'Paid'), money(position?.totalPaid)],
          [both('Salio', 'Balance'), money(position?.balance), 'strong'],
          !!position?.arrearsAmount && [
            both('Kilichochelewa', 'Overdue'),
            `${money(position.arrearsAmount)} · ${position.daysPastDue} days`,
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
          headers={[both('Risiti', 'Receipt'), both('Tarehe', 'Date'), both('Njia', 'Method'), both('Kiasi', 'Amount')]}
          rows={receipts.map(receiptRow)}
          figuresFrom={3}
        />
      )}
      <h2>{both('Ratiba', 'Schedule')}</h2>
      <Listing
        headers={['#', both('Tarehe', 'Due date'), both('Kiasi', 'Amount'), both('Kilicholipwa', 'Paid')]}
        rows={contract.schedule.map(({ installmentNo, dueDate, amount, paidAmount }) => [
          installmentNo,
          formatCalendarDate(dueDate),
          money(amount),
          paidAmount ? money(paidAmount) : '',
        ])}
        figuresFrom={2}
      />
    </>
  );
  // The seller is needed only by the renderer here, so it is loaded after the body has been built.
  return renderBilingualPage({
    seller: await loadSeller(),
    title: contractNumber,
    heading: both('Taarifa ya Mkataba', 'Contract Statement'),
    subtitle: dotted(contractNumber, contract.customerName, contract.title, formatCalendarDate(today())),
    body,
  });
}

/**
 * The contract is optional: without it, or without its position, the receipt prints with no
 * balance row. That balance is the one on the contract passed in, not one stored with the payment.
 */
export async function receiptPage(contract: InstalmentContract | undefined, receipt: ContractPayment): Promise<string> {
  const { receiptNumber, depositAmount, penaltyAmount } = receipt;
  // Loaded before the body, unlike in the statement, because the signature block inside the body
  // needs the seller too.
  const seller = await loadSeller();
  const money = (amount: number) => formatMoney(amount, receipt.currency);
  // Used for both the date row and the signature, so the receipt is dated by the payment and not
  // by the day of printing.
  const date = formatCalendarDate(receipt.paidAt);
  // One text for each instalment the payment went to, such as "#3" followed by its share. A
  // payment split over instalments 3 and 4 gives two entries, joined by a comma in a single row.
  const instalments = receipt.allocations.map(({ installmentNo, amount }) => `#${installmentNo} ${money(amount)}`);

  // `||` makes an empty payer name fall back on the customer's name, as a missing one does.
  // Deposit, late fee and instalment rows appear only when there is something to show, so a plain
  // instalment payment has no zero lines.
  const body = (
    <>
      <Pairs
        rows={[
          [both('Tarehe', 'Date'), date],
          [both('Mlipaji', 'Paid by'), receipt.payerName || receipt.customerName],
          [both('Mkataba', 'Contract'), dotted(receipt.contractNumber, receipt.title)],
          [both('Kiasi', 'Amount'), money(receipt.amount), 'strong'],
          [
            both('Njia ya malipo', 'Method'),
            dotted(methods.label(receipt.method), receipt.provider, receipt.reference),
          ],
          depositAmount > 0 && [both('Malipo ya awali', 'Deposit'), money(depositAmount)],
          penaltyAmount > 0 && [both('Ada ya kuchelewa', 'Late fee'), money(penaltyAmount)],
          instalments.length > 0 && [both('Marejesho', 'Instalments'), instalments.join(', ')],
          contract?.position && [both('Salio sasa', 'Balance now'), money(contract.position.balance)],
          [both('Amepokea', 'Received by'), receipt.receivedByName],
        ]}
      />
      <SellerSignature seller={seller} date={date} />
    </>
  );
  return renderBilingualPage({
    seller,
    title: receiptNumber,
    heading: both('Risiti ya Malipo', 'Payment Receipt'),
    subtitle: (
      <>
        {receiptNumber} {receipt.status === 'reversed' && <span class="void">— IMEFUTWA / REVERSED</span>}
      </>
    ),
    body,
  });
}
