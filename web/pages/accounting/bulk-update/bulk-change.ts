/*
 * Carries out one change on many documents and answers with those that still need it. Voiding
 * documents that hold money or feed a running schedule is handed to the shared voiding routine,
 * which reports its progress back. Any other change is checked against the schedules where needed,
 * confirmed once for the whole set, and then written for all documents together. Every way out
 * returns the unfinished documents, so the caller can keep just those ticked.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { roundMoney } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { writeInBulk } from '#core/requests/changes.ts';
import type { Result } from '#core/requests/request.ts';
import { saveOnce } from '#core/saves/save.ts';
import { vxAlert, vxConfirm } from '#ui/overlay/questions.tsx';
import { paymentMethodLabel } from '../cash-accounts/cash-accounts.ts';
import { payDocument, updateDocument } from '../documents/document-changes.ts';
import { statusBadge } from '../documents/document-labels.ts';
import { holdsMoney } from '../documents/paid-question.tsx';
import { voidAll } from '../documents/remove-in-bulk.ts';
import { taxToWithhold } from '../payments/tax-to-withhold.ts';
import { filedWarning } from '../printing/filed-receipt.ts';
import { refusePattern, runningSchedules } from '../recurring/running-schedules.ts';

/**
 * Shares the field of the real statuses but is not one itself. It has to be dealt with before a
 * status is sent on, as applyTo does first.
 */
export const PAID_FROM_ONLY = '__payment_method__';

export interface BulkChange {
  status: 'draft' | 'sent' | 'paid' | 'voided' | typeof PAID_FROM_ONLY;
  paymentMethod: string;
}

function question({ status, paymentMethod }: BulkChange, count: number): string {
  const source = paymentMethodLabel(paymentMethod);
  if (status === PAID_FROM_ONLY) {
    return lang(
      `Set Paid From to "${source}" on ${count} transaction(s)? Cash journals will move when needed.`,
      `Weka Imelipwa Kutoka kuwa "${source}" kwenye miamala ${count}? Majarida ya fedha yatahamishwa inapohitajika.`,
    );
  }
  // The account is named only for "paid", the one real status that makes use of it.
  const paidFrom = status === 'paid' ? lang(` (Paid From: ${source})`, ` (Imelipwa Kutoka: ${source})`) : '';
  return lang(
    `Update ${count} transaction(s) to status "${status}"${paidFrom}?`,
    `Badilisha miamala ${count} kuwa "${statusBadge(status).label}"${paidFrom}?`,
  );
}

async function applyTo(document: AccountingDocument, { status, paymentMethod }: BulkChange): Promise<Result> {
  const { invoiceId, totalAmount, paidAmount, creditedAmount } = document;
  const paidFrom = { paymentMethod, paymentDetails: paymentMethod };
  // Changes the source alone and leaves the status out of the update.
  if (status === PAID_FROM_ONLY) return updateDocument(invoiceId, paidFrom);
  if (status !== 'paid') return updateDocument(invoiceId, { status });

  // A total of 118,000 with 50,000 paid and 18,000 credited leaves 50,000.
  const outstanding = roundMoney(totalAmount - paidAmount - (creditedAmount || 0));
  // With nothing owed there is no payment to book, so only the status and the source are set.
  if (outstanding <= 0) return updateDocument(invoiceId, { status, ...paidFrom });
  const tax = await taxToWithhold(document);
  // When there is no tax this is false, which spreads to nothing and leaves the field out of the
  // payment.
  const withheld = tax > 0 && { withholdingTaxAmount: tax };
  // The tax is kept back from the sum paid: 50,000 outstanding with 2,000 withheld pays 48,000 and
  // reports the 2,000 beside it.
  return payDocument(invoiceId, { paidAmount: roundMoney(outstanding - tax), paymentMethod, ...withheld });
}

/** Answers with the documents that are still to be changed. The lists reload however it ends, so none is paid twice. */
export async function applyBulkUpdate(ticked: AccountingDocument[], change: BulkChange): Promise<AccountingDocument[]> {
  if (ticked.length === 0) {
    await vxAlert(lang('Select at least one transaction.', 'Chagua angalau muamala mmoja.'));
    return ticked;
  }
  const { status } = change;
  // The schedules are looked up only for voiding, where they decide which route is taken.
  const repeated = status === 'voided' ? await runningSchedules(ticked) : [];
  if (status === 'voided' && (ticked.some(holdsMoney) || repeated.length > 0)) {
    // What was received or paid must not leave the books with its document, nor billing stop for want of it.
    let left = ticked;
    // Called with the documents that are done, possibly several times, so it narrows down what is
    // left instead of replacing it.
    const untick = (done: readonly AccountingDocument[]) =>
      (left = left.filter((document) => !done.includes(document)));
    await voidAll(ticked, untick, { nouns: [lang('transaction', 'muamala'), lang('transactions', 'miamala')] });
    return left;
  }
  // One refusal ends the whole run. As this happens before anything is written, all documents come
  // back unchanged.
  if (status === 'sent' || status === 'paid') {
    for (const document of ticked) {
      // oxlint-disable-next-line no-await-in-loop -- the schedules are in hand
      if (await refusePattern(document)) return ticked;
    }
  }
  // A draft or a voided invoice counts no longer, whatever was filed.
  const warning = change.status === 'draft' || change.status === 'voided' ? await filedWarning(...ticked) : '';
  // An empty warning is filtered out, so the question then stands without blank lines above it.
  const message = [warning, question(change, ticked.length)].filter(Boolean).join('\n\n');
  // Declining returns the full set, which keeps the selection as it was.
  if (!(await vxConfirm(message))) return ticked;

  const save = (document: AccountingDocument) => saveOnce(() => applyTo(document, change));
  // All the writes start together inside one bulk write, and one that answers with a failure does
  // not stop the others.
  const results = await writeInBulk(() => Promise.all(ticked.map(save)));
  // Promise.all keeps the order of its input, so the result at a place belongs to the document at
  // that place.
  const failed = ticked.filter((_document, place) => !results[place]?.ok);
  await vxAlert(
    failed.length > 0
      ? lang('Some updates failed.', 'Baadhi ya mabadiliko yameshindwa.')
      : lang(`Updated ${ticked.length} transaction(s).`, `Miamala ${ticked.length} imebadilishwa.`),
  );
  return failed;
}
