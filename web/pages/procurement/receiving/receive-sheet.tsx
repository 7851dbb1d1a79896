import { type OpenLine, poRemainingLines } from '#contract/procurement/order-progress.ts';
import type { PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { lang } from '#core/language.ts';
import { companyData } from '#core/session/company-data.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { writerBranch } from '#features/purchase-orders/order-requests.ts';
import { WORDS } from '#ui/common-words.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { numberColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { orFailedText } from '../frame/failure-text.ts';
import { receiverOptions } from '../frame/member-names.ts';
import { poSupplierName } from '../frame/procurement-data.ts';

export function openReceiveSheet(order: PurchaseOrder): void {
  const remaining = poRemainingLines(order);
  const arrived = (quantities: number[]) =>
    remaining
      .map(({ purchaseOrderLineId }, index) => ({ purchaseOrderLineId, quantityReceived: quantities[index] ?? 0 }))
      .filter(({ quantityReceived }) => quantityReceived > 0);

  void openFormDialog({
    size: 'large',
    title: lang('Receive goods', 'Pokea bidhaa'),
    description: `${order.purchaseOrderNumber} · ${poSupplierName(order)}`,
    submitLabel: lang('Record receipt', 'Andika mapokezi'),
    busyLabel: WORDS.saving(),
    initial: { receivedByUserId: actingUserId(), quantities: remaining.map(({ open }) => open) },
    validate: ({ quantities }) =>
      arrived(quantities).length === 0 &&
      lang('Enter a quantity for at least one line', 'Weka idadi kwa angalau mstari mmoja'),
    async submit({ receivedByUserId, quantities }) {
      const result = await companyData.call('POST /procurement/purchase-orders/:purchaseOrderId/receive', {
        params: order,
        body: { branchId: writerBranch(), receivedByUserId, lines: arrived(quantities) },
      });
      return orFailedText(result);
    },
    success: lang('Goods received', 'Bidhaa zimepokelewa'),
    body: ({ fields: { quantities, receivedByUserId } }) => (
      <>
        <Table<OpenLine>
          cards
          label={lang('Goods to receive', 'Bidhaa za kupokea')}
          rows={remaining}
          columns={[
            textColumn(WORDS.item(), (line) => line.itemName, { detail: (line) => line.unitOfMeasure }),
            numberColumn(lang('Ordered', 'Imeagizwa'), (line) => line.quantityOrdered),
            numberColumn(lang('Remaining', 'Imebaki'), (line) => line.open),
            {
              header: lang('Receive now', 'Pokea sasa'),
              align: 'end',
              width: '9rem',
              cell: (line, index) => (
                <NumberField
                  aria-label={lang(`Receive now: ${line.itemName}`, `Pokea sasa: ${line.itemName}`)}
                  min={0}
                  max={line.open}
                  value={quantities.value[index] ?? 0}
                  onChange={(quantity) => (quantities.value = quantities.value.with(index, quantity))}
                />
              ),
            },
          ]}
        />
        <SelectField field={receivedByUserId} label={lang('Received by', 'Mpokeaji')} options={receiverOptions()} />
      </>
    ),
  });
}
