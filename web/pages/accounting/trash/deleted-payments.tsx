/*
 * Lists deleted payments and lets each be restored or deleted for good. One resource holds the
 * rows of the payment trash; the handlers send their requests by trashId and name that resource
 * for reload, so that a handled entry can drop out of the list.
 */
import type { PaymentTrashEntry } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import { useResource } from '#core/requests/resource.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { amountColumn, textColumn } from '#ui/table/columns.tsx';
import { TrashList } from '#widgets/trash-list.tsx';
import { accountingInQuery } from '../accounting-api.ts';
import { documentTypeLabel } from '../documents/document-labels.ts';

export function DeletedPayments() {
  // Held here rather than inside the table, because both handlers need it for their reload.
  const deleted = useResource(() => accountingInQuery.rows('GET /accounting/payment-trash', 'payments?'));

  const restore = ({ trashId }: PaymentTrashEntry) =>
    runRequest({
      // The ID is that of the trash entry, which is also the row key; the table shows the
      // payment's document by its referenceNumber instead.
      request: () =>
        accountingInQuery.call('POST /accounting/payment-trash/:trashId/restore', {
          params: { trashId },
          body: {},
        }),
      success: lang('Payment restored.', 'Malipo yamerejeshwa.'),
      failure: lang('Could not restore this payment.', 'Imeshindikana kurejesha malipo haya.'),
      reload: deleted,
    });

  // Asks nothing itself, as runRequest gets no confirm; the question travels to TrashList as
  // purgeQuestion. Purging takes away only the way back: the books already stand without the
  // payment.
  const purge = ({ trashId }: PaymentTrashEntry) =>
    runRequest({
      request: () => accountingInQuery.call('DELETE /accounting/payment-trash/:trashId', { params: { trashId } }),
      success: lang('Deleted forever.', 'Imefutwa kabisa.'),
      failure: lang('Could not delete this payment.', 'Imeshindikana kufuta malipo haya.'),
      reload: deleted,
    });

  // Each amount is shown with its own entry's currency, so one table can hold payments in several
  // currencies.
  return (
    <TrashList<PaymentTrashEntry>
      title={lang('Deleted payments', 'Malipo yaliyofutwa')}
      description={lang(
        'Restoring puts the money back on the document and in the books.',
        'Kurejesha kunarudisha fedha kwenye hati na kwenye vitabu.',
      )}
      source={deleted}
      rowKey={(entry) => entry.trashId}
      columns={[
        textColumn(lang('Document', 'Hati'), (entry) => entry.referenceNumber, {
          strong: true,
          detail: (entry) => documentTypeLabel(entry.documentType),
        }),
        textColumn(WORDS.customer(), (entry) => entry.customerName),
        amountColumn(WORDS.amount(), (entry) => entry.amount, { currency: (entry) => entry.currencyCode }),
      ]}
      deletedAt={(entry) => entry.deletedAt}
      restore={restore}
      purge={purge}
      words={{
        purgeQuestion: lang(
          'Remove this payment from the Trash for good? It can no longer be restored. The books stay as they are now (without it).',
          'Ondoa malipo haya Tupioni kabisa? Hayataweza kurejeshwa. Vitabu vitabaki kama ilivyo sasa (bila malipo haya).',
        ),
      }}
      failed={lang('Could not load deleted payments.', 'Imeshindwa kupakia malipo yaliyofutwa.')}
      empty={lang('No deleted payments.', 'Hakuna malipo yaliyofutwa.')}
    />
  );
}
