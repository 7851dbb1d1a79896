/*
 * Opens the form that records a supplier's invoice against a purchase order. The order fills the
 * starting values, and each edit redraws the totals from the current ones. Submitting first runs
 * the check for an earlier bill and posts the invoice only if that answers true. The reply is then
 * merged into the shared `purchaseOrders` list, so that screens reading it have the new state
 * without another request. `invoice-values.ts` holds the rules for starting values, validation and
 * the request body.
 */
import { purchaseInvoiceTotals } from '#contract/procurement/invoice-totals.ts';
import type { PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { orderFrom } from '#contract/procurement/served-records.ts';
import type { ReplyOf } from '#contract/requests.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatRate } from '#core/money.ts';
import { companyData } from '#core/session/company-data.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { createBillCheck } from '#features/suppliers/earlier-bill.ts';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import type { Fields } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { failedText, orFailedText } from './failure-text.ts';
import { InvoiceCharges, InvoiceLines } from './invoice-lines.tsx';
import { invoiceBody, invoiceProblems, type InvoiceValues, invoiceValues, usualDueDate } from './invoice-values.ts';
import { purchaseOrders, writerBranch } from './order-requests.ts';
import { poSupplierName } from './order-supplier.ts';
import '../line-sheet/document-foot.css';

/**
 * Fractions, not percentages: `formatRate` words them for the list, and the chosen number itself
 * goes into the totals and the request.
 */
const WITHHOLDING_RATES = [0.02, 0.03, 0.05, 0.1, 0.15];

/**
 * One constant serves both the request and the type of its reply, so the two cannot drift apart.
 */
const RECORD = 'POST /procurement/purchase-orders/:purchaseOrderId/invoices';
type Recorded = ReplyOf<typeof RECORD>;

/**
 * Worked out afresh from the form's values at each drawing, with nothing stored, so the totals
 * cannot lag behind the fields. The VAT label follows the claimable tick. The withholding and
 * payable rows appear only when something is withheld; otherwise the invoice total is the last
 * row.
 */
function Totals({ values, currencyCode }: { values: InvoiceValues; currencyCode: string }) {
  const totals = purchaseInvoiceTotals(values);
  const money = (amount: number) => formatMoney(amount, currencyCode);
  const vatLabel = values.inputVatRecoverable
    ? lang('VAT (input, claimable)', 'VAT (ya manunuzi, unaidai TRA)')
    : lang('VAT (not claimable — cost)', 'VAT (huwezi kuidai TRA — ni gharama)');
  return (
    <div id="piTotals" class="document-totals">
      <Facts
        layout="rows"
        facts={[
          { label: lang('Goods & services (net)', 'Bidhaa na huduma (bila VAT)'), value: money(totals.goods) },
          {
            label: lang('Charges, duties & other taxes', 'Gharama, ushuru na kodi nyingine'),
            value: money(totals.charges),
          },
          { label: vatLabel, value: money(totals.vat) },
          { label: lang('Invoice total', 'Jumla ya ankara'), value: money(totals.total), strong: true },
          totals.withheld > 0 && {
            label: `${lang('Less withholding tax', 'Toa kodi ya zuio')} (${formatRate(values.withholdingTaxRate)})`,
            value: `− ${money(totals.withheld)}`,
          },
          totals.withheld > 0 && {
            label: lang('Payable to supplier', 'Ya kumlipa msambazaji'),
            value: money(totals.payable),
            strong: true,
          },
        ]}
      />
    </div>
  );
}

/**
 * The choice of how charges reach stock cost is shown only while there is a charge row. Hiding it
 * does not reset it: the chosen method stays in the values and is sent with them.
 */
function TaxChoices({ fields, hasCharges }: { fields: Fields<InvoiceValues>; hasCharges: boolean }) {
  return (
    <FormGrid>
      <SelectField
        field={fields.withholdingTaxRate}
        label={lang('Withholding tax', 'Kodi ya zuio')}
        options={[
          { value: 0, label: lang('None', 'Hakuna') },
          ...WITHHOLDING_RATES.map((value) => ({ value, label: formatRate(value) })),
        ]}
      />
      {hasCharges && (
        <SelectField
          field={fields.landedCostMethod}
          label={lang('Add charges to stock cost', 'Ongeza gharama kwenye stoki')}
          options={[
            { value: 'value', label: lang('By value', 'Kwa thamani') },
            { value: 'quantity', label: lang('By quantity', 'Kwa idadi') },
            { value: 'none', label: lang('No, book as an expense', 'Hapana, ziwe matumizi') },
          ]}
        />
      )}
      <CheckboxField
        wide
        field={fields.inputVatRecoverable}
        label={lang('The input VAT can be claimed', 'VAT ya manunuzi inaweza kudaiwa kutoka TRA')}
      />
      <TextAreaField field={fields.notes} rows={2} label={WORDS.notes()} />
    </FormGrid>
  );
}

function afterRecording({ purchaseOrderId }: PurchaseOrder, { purchaseInvoice, purchaseOrder }: Recorded): void {
  // The invoice exists even in this case, since only the later step of adding charges to stock
  // failed. The message therefore points to a retry on the invoice, because submitting again would
  // record a second one. A reply without landed cost details counts as success.
  if (purchaseInvoice?.landedCost?.status === 'failed') {
    const message = lang(
      'Purchase invoice recorded, but adding charges to stock cost failed — use Retry on the invoice.',
      'Ankara imeandikwa, lakini gharama hazikuongezwa kwenye stoki — tumia Jaribu tena kwenye ankara.',
    );
    toast(message, 'error');
  } else {
    toast(lang('Purchase invoice recorded', 'Ankara ya manunuzi imeandikwa'));
  }
  // Only the order with this id is replaced. The reply's keys win over the listed order's, and
  // those that the reply leaves out keep their values. `orderFrom` then turns the merged record
  // into the form that the list holds.
  purchaseOrders.update((orders) =>
    orders.map((order) =>
      order.purchaseOrderId === purchaseOrderId ? orderFrom({ ...order, ...purchaseOrder }) : order,
    ),
  );
}

/**
 * Returns at once without waiting for the dialog. A caller that must act after the invoice is
 * recorded passes `onRecorded`, which is not called when the form is abandoned.
 */
export function openInvoiceSheet(order: PurchaseOrder, onRecorded?: () => unknown): void {
  const { currencyCode } = order;
  // Made once for each opened sheet and not inside `submit`, so repeated attempts go through the
  // same check.
  const mayRecordBill = createBillCheck();
  void openFormDialog<InvoiceValues, Recorded>({
    size: 'wide',
    columns: 3,
    title: lang("Supplier's invoice", 'Ankara ya msambazaji'),
    description: `${order.purchaseOrderNumber} · ${poSupplierName(order)}`,
    submitLabel: lang('Record purchase invoice', 'Andika ankara ya manunuzi'),
    busyLabel: WORDS.saving(),
    initial: invoiceValues(order),
    validate: invoiceProblems,
    async submit(values) {
      const { supplierId: customerId, supplierName: customerName } = order;
      const referenceNumber = values.supplierInvoiceNumber;
      // The check knows the supplier as a customer, hence the renamed keys. The number is passed
      // as typed, while `invoiceBody` trims the one that is recorded.
      const answer = await mayRecordBill({ customerId, customerName, referenceNumber });
      // Only a plain true lets the invoice be posted. A failed check comes back as an object and
      // is shown in words. Any other falsy answer ends the submit with no request and no message.
      if (answer !== true) return answer ? failedText(answer) : undefined;
      const body = { branchId: writerBranch(), createdByUserId: actingUserId(), ...invoiceBody(values) };
      // The order itself serves as `params`, since it has the `purchaseOrderId` that the path
      // needs.
      return orFailedText(await companyData.call(RECORD, { params: order, body }));
    },
    onSaved(recorded) {
      // The shared list is updated before the callback runs, so `onRecorded` already finds the new
      // state there.
      afterRecording(order, recorded);
      onRecorded?.();
    },
    body: ({ fields, values }) => (
      <>
        <TextField
          field={fields.supplierInvoiceNumber}
          label={lang('Invoice number', 'Namba ya ankara')}
          required={lang("Enter the supplier's invoice number", 'Weka namba ya ankara ya msambazaji')}
        />
        <DateField
          field={fields.supplierInvoiceDate}
          label={lang('Invoice date', 'Tarehe ya ankara')}
          required
          onChange={(invoiceDate) => {
            // An invoice that comes late is due by its own day, unless another one was typed.
            const isUsual = fields.dueDate.value === usualDueDate(values.supplierInvoiceDate);
            // The comparison uses the invoice date from before this change. With 1 March and its
            // usual due date of 31 March, moving the invoice to 10 March moves the due date to 9
            // April. A due date of 15 April would have stayed. Emptying the invoice date leaves
            // the due date alone.
            if (invoiceDate && isUsual) fields.dueDate.value = usualDueDate(invoiceDate);
          }}
        />
        <DateField field={fields.dueDate} label={lang('Due date', 'Tarehe ya kulipa')} required />
        <InvoiceLines field={fields.lines} currencyCode={currencyCode} />
        <InvoiceCharges field={fields.charges} />
        <div class="document-foot">
          <TaxChoices fields={fields} hasCharges={values.charges.length > 0} />
          <Totals values={values} currencyCode={currencyCode} />
        </div>
      </>
    ),
  });
}
