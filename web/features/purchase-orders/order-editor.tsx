/*
 * Opens the dialog that creates a purchase order or edits a draft. `orderValues` turns an order
 * into form values and `orderInputOf` turns them back at submit, with the delivery place filled in
 * between. Whether `editingPO` is given decides the title, the request and the success message.
 * The head and the lines are drawn by separate components that share the same fields, so a change
 * of currency in the head reaches the line sheet and the totals.
 */
import type { OrderInput, PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { lang } from '#core/language.ts';
import { ProcessField } from '#features/crushing/process-field.tsx';
import { DocumentCurrencyFields, rateProblem } from '#features/currency/document-currency-fields.tsx';
import { LineSheet } from '#features/line-sheet/line-sheet.tsx';
import { saveItemDescriptions } from '#features/line-sheet/save-item-descriptions.ts';
import { pricesTogether, sheetProblem, sheetTotals } from '#features/line-sheet/sheet-lines.ts';
import { SheetTotals } from '#features/line-sheet/sheet-totals.tsx';
import { SupplierPicker } from '#features/suppliers/supplier-picker.tsx';
import { WORDS } from '#ui/common-words.ts';
import { DateField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import type { Fields } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { destinationOf, destinationOption, destinations } from './destinations.ts';
import { orFailedText } from './failure-text.ts';
import { createPurchaseOrder, readPurchaseOrder, updatePurchaseOrder } from './order-requests.ts';
import { orderInputOf, type OrderValues, orderValues } from './order-values.ts';
import '#features/line-sheet/document-editor.css';
import '#features/line-sheet/document-foot.css';

interface OrderEditorOptions {
  /** A draft to change; none for a new order. */
  editingPO?: PurchaseOrder;
  /** The dialog's element id. */
  id?: string;
  /** Takes a typed name that is not in the supplier book. */
  allowsUnlistedSupplier?: boolean;
}

/**
 * The parts receive the editor's own options besides the fields, because the head needs the edited
 * order's branch and the rule on unlisted suppliers.
 */
interface PartProps extends OrderEditorOptions {
  fields: Fields<OrderValues>;
}

function OrderHead({ fields, editingPO, allowsUnlistedSupplier }: PartProps) {
  // Empty when there are fewer than two places, and then the select is not drawn. The select shows
  // the preferred place even while the field is empty, without writing it to the field. An edited
  // order looks for its preference in its own branch, a new one in the writer's.
  const places = destinations();
  return (
    <>
      <SupplierPicker
        id="po_vendorId"
        class="is-double"
        field={fields.supplierId}
        nameField={fields.supplierName}
        allowFreeText={allowsUnlistedSupplier}
        required={lang('Please select a vendor.', 'Tafadhali chagua msambazaji.')}
      />
      <DateField id="po_date" field={fields.orderDate} label={lang('Order Date', 'Tarehe ya Oda')} required />
      <DateField
        id="po_deliveryDate"
        field={fields.expectedDeliveryDate}
        label={lang('Expected Delivery', 'Tarehe ya Kuletwa')}
      />
      {places.length > 0 && (
        <SelectField
          id="destWarehouse"
          label={lang('Deliver to', 'Peleka kwa')}
          options={places.map(destinationOption)}
          value={destinationOf(fields.warehouseId.value, editingPO?.branchId)}
          onChange={(warehouseId) => (fields.warehouseId.value = warehouseId)}
        />
      )}
      <TextField
        field={fields.paymentTerms}
        label={lang('Payment Terms', 'Masharti ya Malipo')}
        placeholder={lang('As agreed', 'Kama ilivyokubaliwa')}
      />
      <ProcessField field={fields.crushingProcessId} />
      <DocumentCurrencyFields prefix="po" fields={fields} />
    </>
  );
}

function OrderLines({ fields }: PartProps) {
  // One object goes to both the line sheet and the totals, so they cannot show different
  // currencies or rates.
  const currency = { currencyCode: fields.currencyCode.value, exchangeRate: fields.exchangeRate.value };
  return (
    <>
      <LineSheet id="poLines" field={fields.rows} prices="cost" marksOneOff {...currency} />
      <div class="document-foot">
        <div class="document-foot-fields">
          <TextAreaField id="po_notes" field={fields.notes} label={WORDS.notes()} />
        </div>
        <div class="document-totals">
          <SheetTotals prefix="po" totals={sheetTotals(fields.rows.value)} {...currency} />
        </div>
      </div>
    </>
  );
}

/** A supplier who is not in the book goes by the typed name throughout. */
function withOwnSupplier(order: OrderInput) {
  // An empty delivery date falls back to the order date: an order of 2 May without one is expected
  // on 2 May. This is applied only to new orders from callers that allow unlisted suppliers.
  const expectedDeliveryDate = order.expectedDeliveryDate || order.orderDate;
  return { ...order, supplierCode: order.supplierId, expectedDeliveryDate };
}

/**
 * Called without options it opens an empty form for a new order. The promise settles when
 * `openFormDialog` is done, so a caller can wait for the dialog.
 */
export async function openOrderEditor(options: OrderEditorOptions = {}): Promise<void> {
  const { editingPO, id = 'poForm' } = options;
  // In `record`, `storedLineIds` joins the keys that `pricesTogether` already treats as one group,
  // so the ids go with the rows they belong to. Its `compared` entry gives undefined whatever the
  // ids are, so they do not count as a difference by themselves.
  await openFormDialog({
    id,
    class: 'document-editor',
    size: 'wide',
    columns: 4,
    title: editingPO
      ? lang(`Edit ${editingPO.purchaseOrderNumber}`, `Hariri ${editingPO.purchaseOrderNumber}`)
      : lang('New Purchase Order', 'Oda Mpya ya Manunuzi'),
    submitLabel: lang('Save Purchase Order', 'Hifadhi Oda'),
    busyLabel: lang('Saving...', 'Inahifadhi...'),
    messageId: 'poErr',
    initial: orderValues(editingPO),
    record: editedRecord(readPurchaseOrder, 'purchaseOrderId', editingPO, orderValues, {
      ...pricesTogether,
      together: [...pricesTogether.together, 'storedLineIds'],
      compared: { ...pricesTogether.compared, storedLineIds: () => undefined },
    }),
    // Only the exchange rate and the rows are checked here. The supplier and the order date are
    // marked as required on their own fields.
    validate: (values) => ({ exchangeRate: rateProblem(values), rows: sheetProblem(values.rows) }),
    async submit(values) {
      // Resolved again because the field is still empty if the member never touched the select.
      // Without this the order would be saved without the place that the form showed. An explicit
      // choice wins over every preference.
      const warehouseId = destinationOf(values.warehouseId, editingPO?.branchId);
      const order = orderInputOf({ ...values, warehouseId });
      // An edited order is sent as `orderInputOf` gives it, even where unlisted suppliers are
      // allowed. Either request ends as a result or as the words of its failure.
      return orFailedText(
        await (editingPO
          ? updatePurchaseOrder(editingPO.purchaseOrderId, order)
          : createPurchaseOrder(options.allowsUnlistedSupplier ? withOwnSupplier(order) : order)),
      );
    },
    success: editingPO
      ? lang('Purchase order updated.', 'Oda ya manunuzi imesasishwa.')
      : lang('Purchase order created.', 'Oda ya manunuzi imeundwa.'),
    // Runs only after the order is saved and is not awaited, so the item descriptions neither
    // delay the dialog nor undo the order if they fail.
    onSaved: (_order, { rows }) => void saveItemDescriptions(rows),
    body: ({ fields }) => (
      <>
        <OrderHead {...options} fields={fields} />
        <OrderLines fields={fields} />
      </>
    ),
  });
}
