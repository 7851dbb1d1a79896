/*
 * Opens a form dialog that records what arrived for a purchase order, or takes back what was
 * recorded in excess. The order's lines are first joined with what is still open and what is
 * returnable, and that list stays fixed while the dialog is open. The form holds just an array of
 * quantities, matched to those lines by position. On submit the quantities are paired with their
 * line ids again and sent through receiveOrder.
 */
import { type OpenLine, poRemainingLines, poReturnableLines } from '#contract/procurement/order-progress.ts';
import type { PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { lang } from '#core/language.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { orFailedText } from '#features/purchase-orders/failure-text.ts';
import { poSupplierName } from '#features/purchase-orders/order-supplier.ts';
import { receiveOrder } from '#features/purchase-orders/receive-order.ts';
import { WORDS } from '#ui/common-words.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { numberColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { receiverOptions } from '../frame/member-names.ts';

/** Each line with what may still come, and with what was recorded and can still be taken back. */
function linesToReceive(order: PurchaseOrder) {
  // A line that is absent from the given list counts as 0, so both figures are always numbers.
  const openIn = (lines: OpenLine[], id: string) =>
    lines.find(({ purchaseOrderLineId }) => purchaseOrderLineId === id)?.open ?? 0;
  const [remaining, returnable] = [poRemainingLines(order), poReturnableLines(order)];
  // A line with nothing left to come is still shown while some of it can be taken back. It
  // disappears only when both figures are 0.
  return order.lines
    .map((line) => ({
      ...line,
      open: openIn(remaining, line.purchaseOrderLineId),
      returnable: openIn(returnable, line.purchaseOrderLineId),
    }))
    .filter(({ open, returnable: recorded }) => open > 0 || recorded > 0);
}

export function openReceiveSheet(order: PurchaseOrder): void {
  const lines = linesToReceive(order);
  // Positions refer to the filtered lines, not to order.lines, so the ids must be attached before
  // zeros are dropped. Negative quantities stay in, as they are corrections: [5, 0, -2] gives the
  // first line with 5 and the third with -2.
  const arrived = (quantities: number[]) =>
    lines
      .map(({ purchaseOrderLineId }, index) => ({ purchaseOrderLineId, quantityReceived: quantities[index] ?? 0 }))
      .filter(({ quantityReceived }) => quantityReceived !== 0);

  // Each quantity starts at what is open, so a complete delivery can be recorded without typing. A
  // line that is listed only because it can be taken back starts at 0.
  void openFormDialog({
    size: 'large',
    title: lang('Receive goods', 'Pokea bidhaa'),
    description: `${order.purchaseOrderNumber} · ${poSupplierName(order)}`,
    submitLabel: lang('Record receipt', 'Andika mapokezi'),
    busyLabel: WORDS.saving(),
    initial: { receivedByUserId: actingUserId(), quantities: lines.map(({ open }) => open) },
    // False means no problem. [0, 0] is refused, while [0, -10] passes because a correction alone
    // is enough.
    validate: ({ quantities }) =>
      arrived(quantities).length === 0 &&
      lang('Enter a quantity for at least one line', 'Weka idadi kwa angalau mstari mmoja'),
    async submit({ receivedByUserId, quantities }) {
      return orFailedText(await receiveOrder(order, { receivedByUserId, lines: arrived(quantities) }));
    },
    // One negative quantity is enough to call the whole entry a correction, even if other lines
    // received goods.
    success: (_order, { quantities }) =>
      quantities.some((quantity) => quantity < 0)
        ? lang('Receipt corrected', 'Mapokezi yamesahihishwa')
        : lang('Goods received', 'Bidhaa zimepokelewa'),
    body: ({ fields: { quantities, receivedByUserId } }) => (
      <>
        {lines.some(({ returnable }) => returnable > 0) && (
          <p class="muted">
            {lang(
              'Was too much recorded? Enter the difference with a minus, such as -10. What is already invoiced stays.',
              'Ulirekodi nyingi kupita kiasi? Weka tofauti yenye alama ya kutoa, mfano -10. Zilizo kwenye ankara hubaki.',
            )}
          </p>
        )}
        <Table<(typeof lines)[number]>
          cards
          label={lang('Goods to receive', 'Bidhaa za kupokea')}
          rows={lines}
          columns={[
            textColumn(WORDS.item(), (line) => line.itemName, { detail: (line) => line.unitOfMeasure }),
            numberColumn(lang('Ordered', 'Imeagizwa'), (line) => line.quantityOrdered),
            numberColumn(lang('Remaining', 'Imebaki'), (line) => line.open),
            {
              header: lang('Receive now', 'Pokea sasa'),
              align: 'end',
              width: '9rem',
              // The range runs from taking back all that is returnable to receiving all that is
              // open: with 20 returnable and 30 open, -20 to 30. The array is replaced by a copy
              // with one entry changed, because the field reports a change when its value is
              // assigned, not when the array is altered in place.
              cell: (line, index) => (
                <NumberField
                  aria-label={lang(`Receive now: ${line.itemName}`, `Pokea sasa: ${line.itemName}`)}
                  min={-line.returnable}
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
