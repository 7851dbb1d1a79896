import { isPaidForClients } from '../ledger/account-bands.ts';
import { ACCOUNT } from '../ledger/account-codes.ts';
import { roundMoney, sumBy } from '../money.ts';
import { documentTotals } from './document-totals.ts';
import type { AccountingDocument } from './document.ts';

interface Coded {
  accountCode?: string | undefined;
  lineTotal?: number;
  unitPrice?: number;
  listPrice?: number | undefined;
  taxRate?: number;
  includedTaxRate?: number | undefined;
}

/** Earlier books have its sale or cost, and the VAT. Here it is only owed, opposite Opening Balance Equity. */
export const isOldDebt = ({ accountCode }: Coded) => accountCode === ACCOUNT.openingBalances;

export const owedBefore = (lines: readonly Coded[] = []) =>
  roundMoney(sumBy(lines.filter(isOldDebt), ({ lineTotal }) => lineTotal));

/** What is sold or bought in the place of an old debt, or like it, is so in these books, with its VAT: 118 is 100 and 18. */
export function asNewTrade<Record extends Coded>(record: Record): Record {
  if (!isOldDebt(record)) return record;
  const { accountCode: _opening, includedTaxRate = 0, ...rest } = record;
  if (!includedTaxRate || rest.taxRate) return rest as Record;
  const { unitPrice = 0, listPrice } = rest;
  const withoutVat = (price: number) => price / (1 + includedTaxRate);
  const prices = { unitPrice: withoutVat(unitPrice), listPrice: listPrice && withoutVat(listPrice) };
  return { ...rest, ...prices, taxRate: includedTaxRate } as Record;
}

/** As its customer has it on paper, where the VAT that an old debt's price holds stands apart. */
export function withVatApart(document: AccountingDocument): AccountingDocument {
  if (!document.lines.some((line) => isOldDebt(line) && line.includedTaxRate)) return document;
  const lines = document.lines.map((line) => {
    const apart = asNewTrade(line);
    return { ...apart, lineSubtotal: documentTotals([apart]).subtotalAmount };
  });
  const { subtotalAmount } = documentTotals(lines);
  return { ...document, lines, subtotalAmount, taxAmount: roundMoney(document.totalAmount - subtotalAmount) };
}

/** Stamp duty that a client pays back is no sale, and was no cost. What bears VAT is sold all the same. */
export const isLaidOut = ({ accountCode = '', taxRate }: Coded) => !taxRate && isPaidForClients({ accountCode });

export const laidOutOn = (lines: readonly Coded[] = []) =>
  roundMoney(sumBy(lines.filter(isLaidOut), ({ lineTotal }) => lineTotal));

type Traded = Partial<Pick<AccountingDocument, 'owedBefore' | 'laidOut' | 'totalAmount' | 'subtotalAmount'>> & {
  lines?: readonly Coded[] | undefined;
};

function without<Document extends Traded>(
  documents: readonly Document[],
  amountOf: (document: Traded) => number,
  isLeftOut: (line: Coded) => boolean,
): Document[] {
  return documents.flatMap((document) => {
    const { lines, totalAmount = 0, subtotalAmount = 0 } = document;
    const amount = amountOf(document);
    if (amount === 0) return document;
    if (amount >= totalAmount) return [];
    const amounts = { totalAmount: totalAmount - amount, subtotalAmount: subtotalAmount - amount };
    return { ...document, ...amounts, lines: lines?.filter((line) => !isLeftOut(line)) };
  });
}

export const withoutOldDebts = <Document extends Traded>(documents: readonly Document[]) =>
  without(documents, ({ lines, owedBefore: old = owedBefore(lines) }) => old, isOldDebt);

export const withoutLaidOut = <Document extends Traded>(documents: readonly Document[]) =>
  without(documents, ({ lines, laidOut = laidOutOn(lines) }) => laidOut, isLaidOut);

/** Documents as sales and purchases, without the old debts on them and what was paid for clients. */
export const tradeOf = <Document extends Traded>(documents: readonly Document[]) =>
  withoutLaidOut(withoutOldDebts(documents));
