/*
 * Opens the dialog that records a payment to the supplier of a purchase order. The amount starts
 * at the outstanding balance, and a receipt is uploaded as soon as it is picked, so the payment
 * request carries only its address and name. For an order in a foreign currency the dialog adds
 * rate fields; the rate shown, checked and sent comes from paymentRate in each case, which keeps
 * the three equal. ReceiptField marks a running upload in the form values, where validation sees
 * it and asks the member to wait.
 */
import { X } from 'lucide-preact';
import { useEffect } from 'preact/hooks';
import { BASE_CURRENCY } from '#contract/money.ts';
import { poPayable } from '#contract/procurement/order-progress.ts';
import type { PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { currentRates, rateFor } from '#core/exchange-rates.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { companyData } from '#core/session/company-data.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { OwedBySupplier } from '#features/held-money/held-notice.tsx';
import { IconButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import type { Fields } from '#ui/form/field.ts';
import { DropZone } from '#ui/form/files/drop-zone.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { ExchangeLine } from './exchange-line.tsx';
import { orFailedText } from './failure-text.ts';
import { writerBranch } from './order-requests.ts';
import { poSupplierName } from './order-supplier.ts';
import { paymentMethods } from './payment-methods.ts';
import { PROOF_TYPES, type ProofFile, uploadProof } from './proof-files.ts';
import { ProofLink } from './proof-list.tsx';

/**
 * The amount is in the order's own currency, whatever the base currency is. ReceiptField sets
 * receipt and uploading; the member does not type them.
 */
interface PaymentValues {
  amount: number;
  paymentMethod: string;
  reference: string;
  /** Absent while the field shows today's rate, which therefore never replaces a typed one. */
  typedRate?: number;
  receipt?: ProofFile | undefined;
  /** The name of the receipt that is on its way. */
  uploading: string;
}

interface PartProps {
  order: PurchaseOrder;
  fields: Fields<PaymentValues>;
}

/**
 * A typed rate wins even when it is 0, because ?? passes over only null and undefined. A typed 0
 * therefore reaches the check in paymentProblems instead of being quietly replaced by the current
 * rate.
 */
function paymentRate({ currencyCode, exchangeRate }: PurchaseOrder, typedRate: number | undefined): number {
  return typedRate ?? rateFor(currencyCode, exchangeRate);
}

/**
 * Returns false when the amount is acceptable. The margin of 0.001 absorbs floating-point
 * remainders: with a balance of 100, an amount of 100.0005 passes and 100.01 is refused. Paying
 * less than the balance is allowed.
 */
function amountProblem(amount: number, balance: number): string | false {
  if (amount <= 0) return lang('Enter a valid amount', 'Weka kiasi sahihi');
  return amount > balance + 0.001 && lang('Amount exceeds the outstanding balance', 'Kiasi kinazidi salio linalodaiwa');
}

/**
 * A falsy entry means that the field has no problem, so an empty uploading name passes. The rate
 * is checked for base-currency orders too, although their dialog shows no rate field, so this
 * relies on rateFor giving them a rate above zero.
 */
function paymentProblems(order: PurchaseOrder, { amount, typedRate, uploading }: PaymentValues) {
  const code = order.currencyCode;
  return {
    amount: amountProblem(amount, poPayable(order).balance),
    typedRate:
      paymentRate(order, typedRate) <= 0 &&
      lang(
        `Enter the exchange rate for this ${code} payment`,
        `Weka kiwango cha ubadilishaji cha malipo haya ya ${code}`,
      ),
    uploading: uploading && lang('Wait for the receipt to upload.', 'Subiri risiti imalize kupakiwa.'),
  };
}

/**
 * Shows the balance from the same poPayable that limits the amount in paymentProblems, so the
 * figure on screen is the one that the check uses. Tax and earlier payments are left out when they
 * are zero; an order with neither shows two rows.
 */
function Payable({ order }: { order: PurchaseOrder }) {
  const { gross, wht, paid, balance } = poPayable(order);
  const money = (amount: number) => formatMoney(amount, order.currencyCode);
  return (
    <Facts
      layout="rows"
      facts={[
        { label: lang('Invoiced', 'Jumla ya ankara'), value: money(gross) },
        wht > 0 && { label: lang('Less withholding tax', 'Toa kodi ya zuio'), value: `− ${money(wht)}` },
        paid > 0 && { label: lang('Paid so far', 'Imelipwa hadi sasa'), value: `− ${money(paid)}` },
        { label: lang('Outstanding balance', 'Salio linalodaiwa'), value: money(balance), strong: true },
      ]}
    />
  );
}

function RateFields({ order, fields }: PartProps) {
  // Asks for fresh rates once, when the fields first appear. The void matters: an effect may
  // return only a cleanup function, and reload's result is not meant as one.
  useEffect(() => void currentRates.reload(), []);
  // Worked out on each render and not stored in typedRate. Storing it would make a rate that
  // nobody typed count as typed, and it would then no longer follow the current one.
  const exchangeRate = paymentRate(order, fields.typedRate.value);
  return (
    <>
      <NumberField
        label={lang('Exchange rate', 'Kiwango cha ubadilishaji')}
        prefix={`1 ${order.currencyCode} =`}
        suffix="TZS"
        min={0}
        value={exchangeRate}
        onChange={(rate) => (fields.typedRate.value = rate)}
      />
      <ExchangeLine order={order} pending={{ amount: fields.amount.value, exchangeRate }} />
    </>
  );
}

/**
 * The uploading value serves as both the name to display and the busy flag: while it is not empty,
 * the drop zone is disabled and paymentProblems reports a problem.
 */
function ReceiptField({ order, fields: { receipt, uploading } }: PartProps) {
  async function uploadReceipt(file: File) {
    // A file without a name needs the substitute word, since an empty string would mean that no
    // upload is running.
    uploading.value = file.name || lang('receipt', 'risiti');
    // The proof is filed under the order's id with a prefix, so an order with the id 42 has its
    // receipts under po-42. Whatever lists them has to use the same form.
    const stored = await uploadProof(`po-${order.purchaseOrderId}`, file);
    // A payment names its receipt by address.
    if (stored && !stored.url) toast(lang('Upload failed: unknown', 'Imeshindwa kupakia: haijulikani'), 'error');
    // The receipt is set before the busy flag is cleared. In the other order there would be a
    // moment when the form passes validation without the receipt. After a failed upload stored is
    // undefined, and uploadProof has already told the member why.
    receipt.value = stored?.url ? stored : undefined;
    uploading.value = '';
  }

  // One payment takes one receipt, so the link replaces the drop zone. The remove button only
  // detaches the file from this payment and brings the drop zone back; it sends no request.
  if (receipt.value) {
    return (
      <Row>
        <ProofLink file={receipt.value} />
        <IconButton icon={X} size="small" label={WORDS.remove()} onClick={() => (receipt.value = undefined)} />
      </Row>
    );
  }
  // Of several files dropped together only the first is uploaded, and an empty selection is
  // ignored.
  return (
    <DropZone
      accept={PROOF_TYPES}
      input={{ disabled: uploading.value !== '' }}
      title={
        uploading.value
          ? lang(`⏳ Uploading ${uploading.value}…`, `⏳ Inapakia ${uploading.value}…`)
          : lang('Attach the receipt (optional)', 'Ambatisha risiti (si lazima)')
      }
      note={lang('A photo or a PDF, up to 10 MB', 'Picha au PDF, hadi MB 10')}
      onFiles={([file]) => file && void uploadReceipt(file)}
    />
  );
}

export function openPaySheet(order: PurchaseOrder, onPaid?: () => unknown): void {
  // Decides both whether the rate fields are shown and whether a rate is sent, so the two cannot
  // disagree.
  const isForeign = order.currencyCode !== BASE_CURRENCY;

  async function pay({ amount, paymentMethod, reference, typedRate, receipt }: PaymentValues) {
    // The order itself supplies the purchaseOrderId in the address. A blank reference, a missing
    // receipt and the rate of a base-currency order are passed as undefined, not as empty values.
    const result = await companyData.call('POST /procurement/purchase-orders/:purchaseOrderId/pay', {
      params: order,
      body: {
        branchId: writerBranch(),
        amount,
        paymentMethod,
        paidByUserId: actingUserId(),
        reference: reference.trim() || undefined,
        attachmentUrl: receipt?.url,
        attachmentName: receipt?.fileName,
        exchangeRate: isForeign ? paymentRate(order, typedRate) : undefined,
      },
    });
    return orFailedText(result);
  }

  // The initial values leave out typedRate, so the rate field starts at the current rate, and
  // leave out receipt, so the drop zone is shown first.
  void openFormDialog<PaymentValues, unknown>({
    title: lang('Pay supplier', 'Lipa msambazaji'),
    description: `${order.purchaseOrderNumber} · ${poSupplierName(order)}`,
    submitLabel: lang('Record Payment', 'Rekodi Malipo'),
    busyLabel: lang('Paying...', 'Inalipa...'),
    initial: { amount: poPayable(order).balance, paymentMethod: 'bank_transfer', reference: '', uploading: '' },
    validate: (values) => paymentProblems(order, values),
    submit: pay,
    // Wrapped so that onPaid may be missing and is called without arguments.
    onSaved: () => onPaid?.(),
    success: lang(
      'Supplier paid - cash account updated in accounting',
      'Msambazaji amelipwa - akaunti ya fedha imesasishwa kwenye uhasibu',
    ),
    // OwedBySupplier takes a record with customer fields, so the supplier's id and present name
    // are passed under those names. The reference field is wide only when no rate fields follow
    // it.
    body: ({ fields }) => (
      <>
        <Payable order={order} />
        <OwedBySupplier
          supplier={{
            customerId: order.supplierId,
            customerName: poSupplierName(order),
            currencyCode: order.currencyCode,
          }}
        />
        <MoneyField field={fields.amount} label={WORDS.amount()} currency={order.currencyCode} />
        <SelectField
          field={fields.paymentMethod}
          label={lang('Payment method', 'Njia ya malipo')}
          options={paymentMethods()}
        />
        <TextField field={fields.reference} wide={!isForeign} label={WORDS.reference()} />
        {isForeign && <RateFields order={order} fields={fields} />}
        <ReceiptField order={order} fields={fields} />
      </>
    ),
  });
}
