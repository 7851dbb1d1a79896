import type { AccountingDocument } from '#contract/accounting/document.ts';
import { inShillings, NEGLIGIBLE_AMOUNT, sumBy } from '#contract/money.ts';
import { groupByName } from '#contract/name-key.ts';
import { lang } from '#core/language.ts';
import { moneyCell, type Report } from '#documents/reports/report.ts';

export type Bill = Pick<
  AccountingDocument,
  'customerName' | 'status' | 'currencyCode' | 'totalAmount' | 'outstandingAmount'
> &
  Partial<Pick<AccountingDocument, 'exchangeRate' | 'summedCount'>>;

function restated(bills: Bill[], amountOf: (bill: Bill) => number): number {
  return sumBy(bills, (bill) => inShillings(amountOf(bill), bill));
}

export function supplierCreditReport(bills: readonly Bill[]): Report {
  const standing = bills.filter(({ status }) => status.toLowerCase() !== 'voided');
  const owed = groupByName(standing, (bill) => bill.customerName || lang('Unknown vendor', 'Msambazaji asiyejulikana'))
    .map(([vendor, own]) => {
      const billed = restated(own, (bill) => bill.totalAmount);
      // A supplier's credit settles a bill as a payment does. On a paid one it settles no other.
      const outstanding = restated(own, (bill) => bill.outstandingAmount);
      return {
        vendor,
        count: sumBy(own, ({ summedCount = 1 }) => summedCount),
        billed,
        paid: billed - outstanding,
        outstanding,
      };
    })
    .filter(({ outstanding }) => outstanding > NEGLIGIBLE_AMOUNT)
    .toSorted((first, second) => second.outstanding - first.outstanding);

  const outstanding = lang('Outstanding', 'Deni');
  return {
    kpis: [
      { label: lang('Vendors owed', 'Wasambazaji wanaodai'), value: owed.length },
      { label: outstanding, value: moneyCell(sumBy(owed, (row) => row.outstanding)), tone: 'danger' },
    ],
    headers: [
      lang('Vendor', 'Msambazaji'),
      lang('Bills', 'Bili'),
      lang('Billed', 'Jumla ya bili'),
      lang('Paid', 'Imelipwa'),
      outstanding,
    ],
    rows: owed.map((row) => [
      row.vendor,
      row.count,
      moneyCell(row.billed),
      moneyCell(row.paid),
      moneyCell(row.outstanding),
    ]),
  };
}
