import type { PaymentTrashEntry } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/request.ts';
import { useResource } from '#core/resource.ts';
import { amountColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { accountingApi } from '../accounting-api.ts';
import { documentTypeLabel } from '../documents/document-labels.ts';
import { trashActions } from './trash-actions.ts';
import { TrashTable } from './trash-table.tsx';

const PAYMENT_TRASH = '/accounting/payment-trash';

async function loadPaymentTrash() {
  return mapResult(
    await accountingApi.get<{ payments?: PaymentTrashEntry[] }>(PAYMENT_TRASH),
    (reply) => reply.payments ?? [],
  );
}

export function DeletedPayments() {
  const deleted = useResource(loadPaymentTrash);

  function actions({ trashId }: PaymentTrashEntry) {
    const path = `${PAYMENT_TRASH}/${encodeURIComponent(trashId)}`;
    return trashActions({
      restore: {
        request: () => accountingApi.post(`${path}/restore`, {}),
        success: lang('Payment restored.', 'Malipo yamerejeshwa.'),
        failure: lang('Could not restore this payment.', 'Imeshindikana kurejesha malipo haya.'),
      },
      forget: {
        request: () => accountingApi.delete(path),
        question: lang(
          'Remove this payment from the Trash for good? It can no longer be restored. The books stay as they are now (without it).',
          'Ondoa malipo haya kwenye Trash kabisa? Hayataweza kurejeshwa. Vitabu vitabaki kama ilivyo sasa (bila malipo haya).',
        ),
        failure: lang('Could not delete this payment.', 'Imeshindikana kufuta malipo haya.'),
      },
      reload: [deleted],
    });
  }

  return (
    <TrashTable<PaymentTrashEntry>
      title={lang('Deleted payments', 'Malipo yaliyofutwa')}
      description={lang(
        'Restoring puts the money back on the document and in the books.',
        'Kurejesha kunarudisha fedha kwenye hati na kwenye vitabu.',
      )}
      source={deleted}
      columns={[
        textColumn(lang('Document', 'Hati'), (entry) => entry.referenceNumber, {
          strong: true,
          detail: (entry) => documentTypeLabel(entry.documentType),
        }),
        textColumn(lang('Customer', 'Mteja'), (entry) => entry.customerName),
        amountColumn(lang('Amount', 'Kiasi'), (entry) => entry.amount, { currency: (entry) => entry.currencyCode }),
        dateColumn(lang('Deleted', 'Ilifutwa'), (entry) => entry.deletedAt),
      ]}
      rowActions={actions}
      failed={lang('Could not load deleted payments.', 'Imeshindwa kupakia malipo yaliyofutwa.')}
      empty={lang('No deleted payments.', 'Hakuna malipo yaliyofutwa.')}
    />
  );
}
