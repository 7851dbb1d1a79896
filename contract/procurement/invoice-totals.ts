/*
 * Works out what a supplier's invoice comes to, from its priced lines, its charges and the rate of
 * tax withheld. `lineNet` feeds both the goods and the VAT, so both rest on the same rounded net.
 */
import { roundMoney, sumBy } from '../money.ts';
import type { Charge, InvoiceLine } from './purchase-invoice.ts';

type PricedLine = Pick<InvoiceLine, 'quantity' | 'unitPrice' | 'taxRate'>;

interface InvoiceAmounts {
  lines: readonly PricedLine[];
  charges: readonly Pick<Charge, 'amount' | 'taxRate'>[];
  withholdingTaxRate: number;
}

export function lineNet({ quantity, unitPrice }: PricedLine): number {
  return roundMoney(quantity * unitPrice);
}

export function vatOn(net: number, taxRate: number): number {
  return roundMoney(net * taxRate);
}

/** Each line is rounded by itself, as on the supplier's paper. Tax is withheld on the lines alone. */
export function purchaseInvoiceTotals({ lines, charges, withholdingTaxRate }: InvoiceAmounts) {
  // Charges and VAT both read `counted`, so a charge of 0 or less adds to neither.
  const counted = charges.filter(({ amount }) => amount > 0);
  const goods = roundMoney(sumBy(lines, lineNet));
  const charged = roundMoney(sumBy(counted, ({ amount }) => roundMoney(amount)));
  const vat = roundMoney(
    sumBy(lines, (line) => vatOn(lineNet(line), line.taxRate)) +
      sumBy(counted, ({ amount, taxRate }) => vatOn(amount, taxRate)),
  );
  const total = roundMoney(goods + charged + vat);
  // Goods of 500 with VAT of 90 total 590; at a rate of 0.05, 25 is withheld and 565 is payable.
  const withheld = roundMoney(goods * withholdingTaxRate);
  return { goods, charges: charged, vat, total, withheld, payable: roundMoney(total - withheld) };
}
