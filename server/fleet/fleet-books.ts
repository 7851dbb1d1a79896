/*
 * Books what fleet records cost or earn as documents in Accounting and keeps each tied to its
 * record by a link. An expense follows its record through keepExpense, which compares the new cost
 * with the one kept on the link and passes on only the differences. Corrections made in Accounting
 * therefore survive later edits of other details.
 */
import type { AccountingDocument, DocumentInput, LineInput } from '#contract/accounting/document.ts';
import { inBoth } from '#contract/both-languages.ts';
import { type FleetRecord, modeForRecord } from '#contract/fleet/record-types.ts';
import type { RecordRef } from '#contract/fleet/register-requests.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { createDocument, trashDocument, updateDocument } from '#server/accounting/documents/save-document.ts';
import { lineWithVatIncluded } from '#server/accounting/documents/vat-included.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { type BookedCost, linkRecord, logActivity, moduleLinks, recordsOf } from './fleet-store.ts';

export const TRANSPORT_AND_FUEL = '6710';

/**
 * A record may have several links, some to documents since voided or gone. The first whose
 * document still stands is returned, or undefined if there is none.
 */
export function linkedDocument(context: TenantContext, { recordType, recordId }: RecordRef, targetType: string) {
  return moduleLinks
    .list(context, { recordType, recordId, targetModule: 'accounting', targetType })
    .filter(({ status }) => status !== 'void')
    .map(({ targetId }) => documents.find(context, targetId))
    .find((document) => document && document.status !== 'voided');
}

export function raiseDocument(
  context: TenantContext,
  { recordType, recordId }: RecordRef,
  targetType: string,
  input: DocumentInput,
) {
  const { branchId }: FleetRecord = recordsOf(recordType).get(context, recordId);
  // The caller's input comes last, so it can replace the branch, notes or source given here. The
  // link can only be made afterwards, as it needs the new document's id.
  const document = createDocument(context, {
    ...(branchId && { branchId }),
    notes: `tarvolt360:${modeForRecord(recordType)}:${recordType}:${recordId}`,
    sourceModule: 'tarvolt360',
    sourceRecordId: recordId,
    ...input,
  });
  linkRecord(context, {
    recordType,
    recordId,
    targetModule: 'accounting',
    targetType,
    targetId: document.invoiceId,
    status: 'linked',
  });
  return document;
}

/** What Accounting has split, or restated in another currency, keeps its amount, and the record's activity says so. */
function correctedLines(
  context: TenantContext,
  ref: RecordRef,
  { referenceNumber, currencyCode, lines }: AccountingDocument,
  { amount, ...wording }: Partial<Pick<BookedCost, 'amount' | 'description' | 'accountCode'>>,
): LineInput[] {
  const [first, ...others] = lines;
  if (!first) return [];
  // A new description or account applies to the first line even where the amount must stay as it
  // is.
  const line = { ...first, ...wording };
  if (amount === undefined) return [line, ...others];
  // Only a single line in the base currency can take the new amount without guessing how to share
  // it out. Its quantity goes back to 1, so that the unit price is the whole cost with VAT
  // included.
  if (others.length === 0 && currencyCode === BASE_CURRENCY)
    return [lineWithVatIncluded({ ...line, quantity: 1, unitPrice: amount }, line.taxRate)];
  logActivity(
    context,
    ref,
    'expense_unchanged',
    inBoth([
      `${referenceNumber} keeps its amount. Correct it in Accounting.`,
      `${referenceNumber} inabaki na kiasi chake. Irekebishe kwenye Uhasibu.`,
    ]),
  );
  return [line, ...others];
}

/**
 * Keeps one paid expense in step with a record's cost, and an amount of 0 takes it out. A correction carries over only
 * what has changed in the record since it was last booked: the rest is as Accounting has it.
 */
export function keepExpense(context: TenantContext, ref: RecordRef, cost: BookedCost): void {
  const { amount, description, accountCode, day, paidTo } = cost;
  const booked = linkedDocument(context, ref, 'expense');
  const target = { targetModule: 'accounting', targetType: 'expense' };
  const links = moduleLinks.list(context, { ...ref, ...target });
  // All the links go along with the expense. If the record costs something again later, no earlier
  // cost is found and a new expense is raised.
  if (amount <= 0) {
    if (booked) trashDocument(context, booked);
    for (const { linkId } of links) moduleLinks.remove(context, linkId);
    return;
  }
  // With no cost on the last link, each field that has a value counts as new.
  const last: Partial<BookedCost> = links.at(-1)?.cost ?? {};
  const isNew = (field: keyof BookedCost) => cost[field] !== last[field];
  // An unchanged cost stops here, so saving the record again leaves the expense alone. If only the
  // description changed, the amount is not passed on below, and one corrected in Accounting stays.
  if (!(['amount', 'description', 'accountCode', 'day', 'paidTo'] as const).some(isNew)) return;

  const link = { ...ref, ...target, status: 'linked', cost };
  if (booked) {
    // First, so that the expense is not taken for one that Accounting has corrected.
    linkRecord(context, { ...link, targetId: booked.invoiceId });
    // A cost without a day leaves the issue date as it is, while a payee that was removed is
    // passed on as undefined.
    updateDocument(context, booked, {
      status: booked.status,
      ...(isNew('paidTo') && { customerName: paidTo }),
      ...(day && isNew('day') && { issueDate: day }),
      lines: correctedLines(context, ref, booked, {
        ...(isNew('amount') && { amount }),
        ...(isNew('description') && { description }),
        ...(isNew('accountCode') && { accountCode }),
      }),
    });
    return;
  }
  // Reached when nothing was booked yet, and also when the earlier expense was voided or is gone.
  const { invoiceId: targetId } = raiseDocument(context, ref, 'expense', {
    documentType: 'expense',
    status: 'paid',
    customerName: paidTo,
    issueDate: day,
    lines: [{ description, quantity: 1, unitPrice: amount, taxRate: 0, accountCode }],
  });
  // raiseDocument has already linked the expense, but without its cost. This link adds it, and the
  // next call needs it to see what has changed.
  linkRecord(context, { ...link, targetId });
}
