/*
 * Checks claimed work before trust money follows a changed case invoice, so a refusal comes before
 * any trust movement.
 */
import { followDocumentsOf } from '#server/accounting/documents/keep-books.ts';
import { SOURCE_MODULE } from './case-invoices.ts';
import { requireWorkUnclaimed } from './case-work.ts';
import { followTrustPayments } from './trust.ts';

followDocumentsOf(SOURCE_MODULE, (context, before, after) => {
  requireWorkUnclaimed(context, before, after);
  followTrustPayments(context, after);
});
