/*
 * Shows the goods receipts as a table screen in the user's language. Rows come from the shared
 * receipts list, and a click on one opens the purchase order it belongs to. The number in the
 * first column is not stored anywhere: receiptNumber derives it from the receipt id.
 */
import type { GoodsReceipt } from '#contract/procurement/purchase-order.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { Text } from '#ui/display/text.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { userName } from '../frame/member-names.ts';
import { viewPurchaseOrder } from '../frame/openers.ts';
import { statusBadge } from '../frame/statuses.tsx';
import { receipts } from './receipt-data.ts';

/** A receipt has no number of its own: `receipt_ab-12` is shown as GRN-AB12. */
function receiptNumber(receiptId: string): string {
  // The prefix goes first, in upper or lower case, then everything but ASCII letters and digits:
  // `receipt_ab-12` becomes `ab-12`, then `ab12`.
  const code = receiptId.replace(/^receipt[-_]/i, '').replaceAll(/[^a-z0-9]/gi, '');
  // Eight characters at most are kept, so ids that begin alike can show the same number, which is
  // why rowKey uses the full id. An id with nothing left shows a dash.
  return code ? `GRN-${code.slice(0, 8).toUpperCase()}` : '—';
}

export function View() {
  return (
    <Screen id="tab-grn" title={lang('Goods Received', 'Mapokezi ya Bidhaa')}>
      <RecordList<GoodsReceipt>
        source={receipts}
        rowKey={(receipt) => receipt.receiptId}
        failed={lang('Failed to load receipts', 'Imeshindwa kupakia mapokezi')}
        empty={lang('No goods receipts yet.', 'Bado hakuna bidhaa zilizopokelewa.')}
        columns={[
          {
            header: lang('GRN number', 'Namba ya GRN'),
            value: ({ receiptId }) => receiptNumber(receiptId),
            // The title carries the full id, since the number shown may be cut short.
            cell: ({ receiptId }) => (
              <Text figure strong title={receiptId}>
                {receiptNumber(receiptId)}
              </Text>
            ),
          },
          textColumn(lang('PO ref', 'Namba ya oda'), (receipt) => receipt.purchaseOrderNumber, { nowrap: true }),
          textColumn(WORDS.supplier(), (receipt) => receipt.supplierName),
          dateColumn(lang('Received', 'Imepokelewa'), (receipt) => receipt.receivedAt),
          badgeColumn(lang('Condition', 'Ubora'), () => statusBadge('good')),
          textColumn(lang('Received by', 'Mpokeaji'), (receipt) => userName(receipt.receivedByUserId)),
          badgeColumn(WORDS.status(), (receipt) => statusBadge(receipt.status ?? 'posted')),
        ]}
        onRowClick={(receipt) => viewPurchaseOrder(receipt.purchaseOrderId)}
      />
    </Screen>
  );
}
