import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument, DocumentLine, DocumentPayment } from '#contract/accounting/document.ts';
import { isFromHeld, isRefund } from '#contract/accounting/holding-accounts.ts';
import { otherTaxOf, otherTaxOnLine } from '#contract/accounting/other-tax.ts';
import { sourceAccountCode } from '#contract/accounting/payment-source.ts';
import { inBoth } from '#contract/both-languages.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { sumBy, toMinorUnits } from '#contract/money.ts';
import { credit, debit, type Posting, type PostingLine } from '#server/ledger/posting.ts';

/** A card, and any method without an account of its own, settles through the bank. */
export function cashAccountFor(paymentMethod: string | undefined): string {
  return sourceAccountCode(paymentMethod || 'cash') ?? ACCOUNT.bank;
}

export function clearedBy(
  payment: Pick<DocumentPayment, 'amount' | 'withholdingTaxAmount' | 'vatWithheldAmount'>,
): number {
  return payment.amount + payment.withholdingTaxAmount + payment.vatWithheldAmount;
}

const reversed = (lines: PostingLine[]) => lines.map((line) => ({ ...line, minorUnits: -line.minorUnits }));

/**
 * Debits each line's account and the tax accounts. A tax that is no VAT is owed on a sale, and part of the cost of a
 * purchase. The last account takes the rounding, so they add up to the total.
 */
function debitLines(document: AccountingDocument, accountOf: (line: DocumentLine) => string, taxAccount: string) {
  const inCents = (amount: number) => toMinorUnits(amount * document.exchangeRate);
  const { otherTaxRates = [] } = document;
  const isSale = taxAccount === ACCOUNT.outputVat;
  const other = inCents(otherTaxOf(document, otherTaxRates));
  const vat = inCents(document.taxAmount) - other;
  const costOf = (line: DocumentLine) => line.lineSubtotal + (isSale ? 0 : otherTaxOnLine(line, otherTaxRates));
  const net = [...Map.groupBy(document.lines, accountOf)].map(([account, lines]) =>
    debit(account, inCents(sumBy(lines, costOf))),
  );
  const tax = vat + (isSale ? other : 0);
  const rounding = inCents(document.totalAmount) - tax - sumBy(net, (line) => line.minorUnits);
  const last = net.at(-1);
  if (last) last.minorUnits += rounding;
  return [...net, debit(taxAccount, vat), debit(ACCOUNT.otherTaxes, isSale ? other : 0)];
}

function entryLines(document: AccountingDocument): PostingLine[] {
  const total = toMinorUnits(document.totalAmount * document.exchangeRate);
  const revenueAccount = (line: DocumentLine) =>
    line.accountCode || (line.itemType === 'service' ? ACCOUNT.serviceRevenue : ACCOUNT.sales);
  const costAccount = (line: DocumentLine) => line.accountCode || document.accountCode || ACCOUNT.generalExpenses;
  const sale = () => [
    debit(ACCOUNT.receivables, total),
    ...reversed(debitLines(document, revenueAccount, ACCOUNT.outputVat)),
  ];
  const purchase = () => [...debitLines(document, costAccount, ACCOUNT.inputVat), credit(ACCOUNT.payables, total)];

  switch (document.documentType) {
    case 'invoice':
      return sale();
    case 'credit_note':
      return reversed(sale());
    case 'bill':
    case 'expense':
      // Held money that is given back moves when it is paid, straight between the account that held it and the cash.
      return isRefund(document) ? [] : purchase();
    case 'vendor_credit':
      return reversed(purchase());
    case 'customer_advance':
      return [debit(cashAccountFor(document.paymentMethod), total), credit(ACCOUNT.customerDeposits, total)];
    default:
      return [];
  }
}

/** An expense often names no supplier, and a number alone tells no reader of the books what it was for. */
function entryHead(document: AccountingDocument, lead = '') {
  const { referenceNumber, customerName, documentType, branchId, projectId, lines } = document;
  const about = customerName || (documentType === 'expense' && lines[0]?.description.split('\n')[0]);
  return { narration: [lead + referenceNumber, about].filter(Boolean).join(' · '), branchId, projectId };
}

/** What a document puts in the books; nothing for a quotation, an order or a logistics note. */
export function documentPosting(document: AccountingDocument | undefined): Posting | undefined {
  const lines = document && isInForce(document) ? entryLines(document) : [];
  return document && lines.length > 0 ? { ...entryHead(document), date: document.issueDate, lines } : undefined;
}

/**
 * The debt is cleared at the document's rate and the cash moves at the payment's own:
 * USD 100 invoiced at 2,500 and received at 2,600 is an exchange gain of TSh 10,000.
 */
function paymentLines(document: AccountingDocument, payment: DocumentPayment, clearedBefore: number): PostingLine[] {
  const atOwnRate = (amount: number) => toMinorUnits(amount * document.exchangeRate);
  const isReceived = document.documentType === 'invoice';
  const paidAccount = isRefund(document) ? document.accountCode || ACCOUNT.customerDeposits : ACCOUNT.payables;
  const withheld = atOwnRate(payment.withholdingTaxAmount + payment.vatWithheldAmount);
  const owed = atOwnRate(clearedBefore + clearedBy(payment)) - atOwnRate(clearedBefore);
  const moved = toMinorUnits(payment.amount * payment.exchangeRate);
  // A supplier's money comes from the credit into the cash account, so the two sides change places.
  const [cash, cleared] = isRefund(document) && isFromHeld(payment) ? [owed, moved] : [moved, owed];
  const lines = [
    debit(payment.accountCode, cash),
    debit(isReceived ? ACCOUNT.withholdingTaxCredit : ACCOUNT.withholdingTaxPayable, withheld),
    credit(isReceived ? ACCOUNT.receivables : paidAccount, cleared),
  ];
  const gain = (cash + withheld - cleared) * (isReceived ? 1 : -1);
  const exchange = credit(gain > 0 ? ACCOUNT.exchangeGain : ACCOUNT.exchangeLoss, gain);
  return [...(isReceived ? lines : reversed(lines)), exchange];
}

/** By payment id. The payments of a voided or trashed document leave the books with it. */
export function paymentPostings(document: AccountingDocument | undefined): Map<string, Posting> {
  if (!document || !isInForce(document)) return new Map();
  const source = { type: `${document.documentType}_payment`, id: document.invoiceId };
  return new Map(
    document.payments.map((payment, index) => {
      const lines = paymentLines(document, payment, sumBy(document.payments.slice(0, index), clearedBy));
      return [
        payment.paymentId,
        { ...entryHead(document, inBoth(['Payment of ', 'Malipo ya '])), date: payment.paymentDate, source, lines },
      ];
    }),
  );
}
