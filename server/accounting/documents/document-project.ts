import type { AccountingDocument } from '#contract/accounting/document.ts';
import { listEntries } from '#server/ledger/journal.ts';
import { tagEntry } from '#server/ledger/posting.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { movements } from '#server/stock/stock-records.ts';
import { documents } from './document-store.ts';
import { creditedBy, creditsOn } from './keep-books.ts';

/** A stock return is set against whichever bill is open, and says nothing of that bill's project. */
const sharesProject = ({ sourceModule }: AccountingDocument) => !sourceModule;

/** A credit takes back part of what its document cost or earned, so it starts on the same project. */
export function withCreditedProject(context: TenantContext, credit: AccountingDocument): AccountingDocument {
  if (credit.projectId || !sharesProject(credit)) return credit;
  const credited = creditedBy(context, credit);
  return credited?.projectId ? { ...credit, projectId: credited.projectId } : credit;
}

/** Moves the credits on a document to its project, deleted ones too, as far as they were where the document was. */
export function moveCreditsAlong(
  context: TenantContext,
  { projectId: former }: Pick<AccountingDocument, 'projectId'>,
  document: AccountingDocument,
): void {
  if ((former || undefined) === (document.projectId || undefined)) return;
  const wentAlong = (credit: AccountingDocument) =>
    sharesProject(credit) && (credit.projectId || undefined) === (former || undefined);
  for (const credit of creditsOn(context, document).filter(wentAlong)) tagDocument(context, credit, document.projectId);
  for (const credit of documents.listTrash(context, { linkedDocumentId: document.invoiceId }).filter(wentAlong)) {
    if (creditedBy(context, credit))
      documents.updateInTrash(context, credit.invoiceId, { projectId: document.projectId });
  }
}

/** Moves a document with all that it posted, and the credits on it. No balance changes, whether locked or not. */
export function tagDocument(context: TenantContext, document: AccountingDocument, projectId: string | undefined): void {
  const moved = movements.list(context, { referenceId: document.invoiceId });
  const tagged = documents.update(context, document.invoiceId, { projectId });
  for (const { id } of moved) movements.update(context, id, { projectId });
  for (const referenceId of [document.invoiceId, ...moved.map(({ id }) => id)]) {
    for (const posted of listEntries(context, { referenceId }))
      tagEntry(context, posted.journalEntryId, projectId ?? null);
  }
  moveCreditsAlong(context, document, tagged);
}
