import type {
  AccountingDocument,
  DocumentInput,
  DocumentPayment,
  PaymentInput,
} from '#contract/accounting/document.ts';
import { fiscalState } from '#contract/accounting/fiscal-state.ts';
import { isMoneyMoved, withheldOn } from '#contract/accounting/held-money.ts';
import { ledgerSource } from '#contract/accounting/payment-source.ts';
import { calendarDay } from '#contract/calendar-day.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { isPassing, mapResult } from '#core/requests/request.ts';
import { READ_AGAIN, type SubmitOutcome } from '#ui/form/form-save.ts';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import type { EditorDescription } from '../documents/document-editor.tsx';
import { fetchDocument, payDocument, saveDocument } from '../documents/document-requests.ts';
import { bringPaymentsBack, deletePaymentsOf, isTillSale } from '../documents/paid-question.tsx';

/** The one payment that covers an invoice of Accounting's own. In any other case a new total is no mere slip. */
function paymentInFull(invoice: AccountingDocument): DocumentPayment | undefined {
  const [payment, ...others] = invoice.payments;
  const isOwnSale = !invoice.sourceModule && !isTillSale(invoice) && fiscalState(invoice) !== 'submitted';
  const isInFull = invoice.outstandingAmount <= 0 && invoice.creditedAmount === 0 && withheldOn(invoice) === 0;
  const isPlain = payment && others.length === 0 && isMoneyMoved(payment);
  return isPlain && isOwnSale && isInFull ? payment : undefined;
}

const isOnTheSpot = ({ paymentDate }: DocumentPayment, { issueDate }: AccountingDocument) =>
  calendarDay(paymentDate) === calendarDay(issueDate);

function askAboutSum({ amount }: DocumentPayment, { currencyCode }: AccountingDocument, total: number) {
  const [recorded, meant] = [formatMoney(amount, currencyCode), formatMoney(total, currencyCode)];
  const no = total > amount ? lang('No, the rest is owed', 'Hapana, iliyobaki ni deni') : lang('No', 'Hapana');
  return vxConfirm(
    lang(
      `${recorded} is recorded as received. Was it ${meant}?`,
      `${recorded} zimerekodiwa kuwa zimepokelewa. Je, zilikuwa ${meant}?`,
    ),
    { okText: lang('Yes', 'Ndiyo'), cancelText: no },
  );
}

function receivedText({ amount }: DocumentPayment, { currencyCode }: AccountingDocument) {
  const received = formatMoney(amount, currencyCode);
  return lang(
    `Not saved, since ${received} was received. For goods that came back, write a credit note.`,
    `Haijahifadhiwa, kwa kuwa ${received} zilipokelewa. Kwa bidhaa zilizorudishwa, andika hati ya krediti.`,
  );
}

/** The same payment, of another sum. */
function repeated(payment: DocumentPayment, { outstandingAmount, currencyCode }: AccountingDocument): PaymentInput {
  const { paymentDate, paymentReference, exchangeRate } = payment;
  return {
    paidAmount: outstandingAmount,
    paymentMethod: payment.paymentMethod || ledgerSource(payment.accountCode),
    ...(paymentDate && { paymentDate }),
    ...(paymentReference && { paymentReference }),
    ...(currencyCode !== BASE_CURRENCY && { exchangeRate }),
  };
}

/**
 * Lets a lower total take the payment along, and a higher one that of a sale that was paid on the spot: the payment is
 * deleted, the invoice saved, and its new total paid. Each step goes by the invoice as it now stands, so that a save
 * after a lost connection does only what is missing.
 */
export function withPaymentCorrected(editor: EditorDescription, invoice: AccountingDocument): EditorDescription {
  let current = invoice;
  let agreed: { payment: DocumentPayment; total: number } | undefined;
  let owedTotal: number | undefined;

  async function agreesTo(payment: DocumentPayment, total: number): Promise<boolean> {
    const isAgreed = agreed?.total === total || (await askAboutSum(payment, current, total));
    agreed = isAgreed ? { payment, total } : undefined;
    return isAgreed;
  }

  async function save(input: DocumentInput): Promise<SubmitOutcome<AccountingDocument>> {
    const { totalAmount: total = 0 } = input;
    const isLower = total < current.totalAmount;
    const isChanged = total !== current.totalAmount && input.currencyCode === current.currencyCode;
    const recorded = isChanged && total !== owedTotal ? paymentInFull(current) : undefined;
    if (recorded && (isLower || isOnTheSpot(recorded, current))) {
      if (await agreesTo(recorded, total)) {
        const deleted = await deletePaymentsOf(current);
        // Without them it is another version of the invoice.
        return deleted.ok ? READ_AGAIN : deleted;
      }
      if (isLower) return receivedText(recorded, current);
      owedTotal = total;
    }
    const isDeleted = agreed && current.payments.length === 0;
    if (agreed && isDeleted && !(await agreesTo(agreed.payment, total))) {
      await bringPaymentsBack(current);
      return undefined;
    }
    const saved = await saveDocument(current, input);
    if (!saved.ok && isDeleted && !isPassing(saved) && saved.data.error !== READ_AGAIN.data.error) {
      agreed = undefined;
      await bringPaymentsBack(current);
    }
    if (!saved.ok || agreed?.total !== total || saved.data.outstandingAmount <= 0) return saved;
    const paid = await payDocument(current.invoiceId, repeated(agreed.payment, saved.data));
    return mapResult(paid, () => saved.data);
  }

  return {
    ...editor,
    read: async (invoiceId) => {
      const found = await fetchDocument(invoiceId);
      if (found.ok) current = found.data;
      return found;
    },
    save,
  };
}
