/*
 * Shows the form that records goods arriving against a purchase order. Picking an order fills the
 * supplier and one row for each awaited line; the user then unticks rows or lowers quantities. On
 * submit `arrivalProblem` checks the values, `recordArrival` saves them, and `report` tells how it
 * went, including the case where only the note was saved. The rows live in the form's own fields,
 * so the table edits them directly.
 */
import { signal } from '@preact/signals';
import { isPlaced, poRemainingLines } from '#contract/procurement/order-progress.ts';
import type { PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatQuantity } from '#core/money.ts';
import { type Failure, failureText, mapResult } from '#core/requests/request.ts';
import { purchaseOrders } from '#features/purchase-orders/order-requests.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import type { Fields } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { PickerField } from '#ui/form/picker-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { vxAlert } from '#ui/overlay/questions.tsx';
import { numberColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import {
  type ArrivalRow,
  type ArrivalValues,
  arrivalValues,
  arrivedLines,
  recordArrival,
  valuesForOrder,
} from './goods-received.ts';

/**
 * The whole order travels on the option, so `onSelect` can fill the form without looking it up
 * again.
 */
function orderOption(order: PurchaseOrder) {
  return {
    value: order.purchaseOrderId,
    label: `${order.purchaseOrderNumber} — ${order.supplierName}`,
    aside: formatMoney(order.totalAmount, order.currencyCode),
    order,
  };
}

/**
 * Offers only orders that are placed and still await something. One whose goods have all come
 * would give the form no rows.
 */
async function loadAwaitedOrders() {
  return mapResult(await purchaseOrders.load(), (orders) =>
    orders.filter((order) => isPlaced(order) && poRemainingLines(order).length > 0).map(orderOption),
  );
}

function ArrivalLines({ fields: { rows } }: { fields: Fields<ArrivalValues> }) {
  // A row is found by the identity of its `line` object, not by name, so two lines of the same
  // item stay apart. This works because each change copies the row but keeps the same `line`;
  // copying the line as well would make later edits miss it.
  function change({ line }: ArrivalRow, changes: Partial<ArrivalRow>) {
    rows.value = rows.value.map((row) => (row.line === line ? { ...row, ...changes } : row));
  }
  const [include, received] = [lang('Include', 'Jumuisha'), lang('Received', 'Zilizopokelewa')];

  return (
    <Card flush>
      <Table<ArrivalRow>
        cards
        label={lang('Items', 'Bidhaa')}
        rows={rows.value}
        rowKey={({ line }) => line.purchaseOrderLineId || line.itemName}
        empty={lang('Select a purchase order to load its items', 'Chagua oda ili kupakia bidhaa zake')}
        columns={[
          {
            header: include,
            width: '5rem',
            // Unticking leaves the quantity in the row, so ticking it again brings back what was
            // typed.
            cell: (row) => (
              <CheckboxField
                aria-label={`${include} ${row.line.itemName}`}
                value={row.isTicked}
                onChange={(isTicked) => change(row, { isTicked })}
              />
            ),
          },
          textColumn(WORDS.description(), ({ line }) => line.itemName, { phone: 'title' }),
          numberColumn(lang('Ordered', 'Zilizoagizwa'), ({ line }) => line.quantityOrdered),
          textColumn(
            lang('Awaited', 'Zinazosubiriwa'),
            ({ line }) => `${formatQuantity(line.open)} ${line.unitOfMeasure ?? ''}`,
            { align: 'end', nowrap: true },
          ),
          {
            header: received,
            width: '9rem',
            align: 'end',
            // An emptied field becomes null, which `arrivedLines` treats as nothing received. The
            // upper limit is what is still open: of 10 ordered with 4 already received, at most 6
            // can be entered.
            cell: (row) => (
              <NumberField
                aria-label={`${received} ${row.line.itemName}`}
                nullable
                min={0}
                max={row.line.open}
                disabled={!row.isTicked}
                value={row.quantity}
                onChange={(quantity) => change(row, { quantity })}
              />
            ),
          },
        ]}
      />
    </Card>
  );
}

/**
 * False means that the form may be saved. A ticked row with an empty or zero quantity does not
 * count as received, so ticks alone are not enough.
 */
function arrivalProblem({ order, rows }: ArrivalValues): string | false {
  if (!order) return lang('Please select a purchase order.', 'Tafadhali chagua oda ya manunuzi.');
  return (
    arrivedLines(rows).length === 0 &&
    lang('Select at least one received item.', 'Chagua angalau bidhaa moja iliyopokelewa.')
  );
}

/**
 * An order that refused the goods still ends here and not as a failed save, because the note
 * already exists. The user gets an alert that names both outcomes, where a plain success gets a
 * toast.
 */
function report({ orderFailure }: { orderFailure?: Failure }): void {
  if (!orderFailure) return toast(lang('GRN recorded.', 'Hati ya kupokea bidhaa imerekodiwa.'));
  const outcome = lang(
    'The note was saved, but the order was not updated.',
    'Hati imehifadhiwa, lakini oda haikusasishwa.',
  );
  void vxAlert(`${outcome} ${failureText(orderFailure)}`);
}

export function openNewGRNModal(given?: PurchaseOrder) {
  // The picker keeps its id in a signal of its own, while the form values hold the order itself.
  // The two can differ for a moment while the user is typing, and the handlers below bring them
  // together again.
  const orderId = signal(given?.purchaseOrderId ?? '');
  return openFormDialog({
    id: 'newGRNModal',
    size: 'large',
    columns: 3,
    title: lang('Goods Received Note', 'Hati ya Kupokea Bidhaa'),
    submitLabel: lang('Save GRN', 'Hifadhi Hati'),
    busyLabel: lang('Saving...', 'Inahifadhi...'),
    messageId: 'grnErr',
    initial: arrivalValues(given),
    validate: arrivalProblem,
    // `arrivalProblem` refuses a form without an order; the check here also narrows the type for
    // `recordArrival`.
    submit: (values) => values.order && recordArrival(values.order, values),
    onSaved: report,
    failure: lang('Failed.', 'Imeshindwa.'),
    // Only an emptied picker clears the order, and choosing the order that is already set changes
    // nothing: with 7 typed of 10, picking it again keeps the 7. Another order brings fresh rows,
    // ticked at their full open quantity. `valuesForOrder` carries no date and no notes, so it
    // does not overwrite those two.
    body: ({ fields, set, values: { order } }) => (
      <>
        <PickerField
          id="grn_order"
          label={lang('Purchase Order', 'Oda ya Manunuzi')}
          placeholder={lang('Search by number or supplier', 'Tafuta kwa namba au msambazaji')}
          load={loadAwaitedOrders}
          ofPeople
          field={orderId}
          valueLabel={order && orderOption(order).label}
          // A slip in its number must not cost the quantities that were typed.
          onSettled={() => order && !orderId.value && set(valuesForOrder())}
          onSelect={(option) => option.value !== order?.purchaseOrderId && set(valuesForOrder(option.order))}
        />
        <TextField id="grn_vendor" field={fields.supplierName} label={WORDS.supplier()} />
        <DateField id="grn_date" field={fields.issueDate} label={WORDS.date()} required />
        <ArrivalLines fields={fields} />
        <TextAreaField id="grn_notes" field={fields.notes} label={lang('Notes', 'Maelezo ya ziada')} rows={2} />
      </>
    ),
  });
}
