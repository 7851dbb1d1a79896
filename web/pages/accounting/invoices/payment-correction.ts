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
import { formatCalendarDate } from '#core/time/dates.ts';
import { READ_AGAIN, type SubmitOutcome } from '#ui/form/form-save.ts';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { payDocument, saveDocument } from '../documents/document-changes.ts';
import type { EditorDescription } from '../documents/document-editor.tsx';
import { fetchDocument } from '../documents/document-requests.ts';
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

/** What the invoice is to say from now on. */
interface Terms {
  total: number;
  day: string;
}

const isSame = (one: Terms | undefined, other: Terms) => one?.total === other.total && one.day === other.day;

function askAboutPayment({ amount, paymentDate }: DocumentPayment, currencyCode: string, { total, day }: Terms) {
  const [recorded, meant] = [formatMoney(amount, currencyCode), formatMoney(total, currencyCode)];
  const no = total > amount ? lang('No, the rest is owed', 'Hapana, iliyobaki ni deni') : lang('No', 'Hapana');
  const [before, after] = [formatCalendarDate(paymentDate), formatCalendarDate(day)];
  return vxConfirm(
    recorded === meant
      ? lang(
          `${recorded} is recorded as received on ${before}. Was it on ${after}?`,
          `${recorded} zimerekodiwa kuwa zimepokelewa ${before}. Je, ilikuwa ${after}?`,
        )
      : lang(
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

/** The same payment, of what is now owed. */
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
 * Lets a lower total take the payment along. That of a sale that was paid on the spot also follows a higher total and
 * another day. The payment is deleted, the invoice saved, and its total paid again. Each step goes by the invoice as it
 * now stands, so that a save after a lost connection does only what is missing.
 */
export function withPaymentCorrected(editor: EditorDescription, invoice: AccountingDocument): EditorDescription {
  let current = invoice;
  let agreed: { payment: DocumentPayment; followsDay: boolean; terms: Terms } | undefined;
  /** With these the payment stays as it is. */
  let declined: Terms | undefined;

  async function agreesTo(payment: DocumentPayment, followsDay: boolean, terms: Terms): Promise<boolean> {
    const isAgreed = isSame(agreed?.terms, terms) || (await askAboutPayment(payment, current.currencyCode, terms));
    agreed = isAgreed ? { payment, followsDay, terms } : undefined;
    return isAgreed;
  }

  async function save(input: DocumentInput): Promise<SubmitOutcome<AccountingDocument>> {
    const terms = { total: input.totalAmount ?? 0, day: input.issueDate || calendarDay(current.issueDate) };
    // A server may reckon the cents otherwise, which nobody typed.
    const shown = (amount: number) => formatMoney(amount, current.currencyCode);
    const isOtherSum = shown(terms.total) !== shown(current.totalAmount);
    const isLower = isOtherSum && terms.total < current.totalAmount;
    const isChanged = isOtherSum || terms.day !== calendarDay(current.issueDate);
    const mayFollow = isChanged && input.currencyCode === current.currencyCode && !isSame(declined, terms);
    const recorded = mayFollow ? paymentInFull(current) : undefined;
    const followsDay = recorded !== undefined && isOnTheSpot(recorded, current);
    if (recorded && (isLower || followsDay)) {
      if (await agreesTo(recorded, followsDay, terms)) {
        const deleted = await deletePaymentsOf(current);
        // Without them it is another version of the invoice. A colleague may have deleted them just before.
        return deleted.ok || deleted.data.error === 'no_payments' ? READ_AGAIN : deleted;
      }
      if (isLower) return receivedText(recorded, current);
      declined = terms;
    }
    const isDeleted = agreed && current.payments.length === 0;
    if (agreed && isDeleted && !(await agreesTo(agreed.payment, agreed.followsDay, terms))) {
      await bringPaymentsBack(current);
      return undefined;
    }
    const saved = await saveDocument(current, input);
    if (!saved.ok && isDeleted && !isPassing(saved) && saved.data.error !== READ_AGAIN.data.error) {
      agreed = undefined;
      await bringPaymentsBack(current);
    }
    if (!saved.ok || !agreed || !isSame(agreed.terms, terms) || saved.data.outstandingAmount <= 0) return saved;
    const payment = agreed.followsDay ? { ...agreed.payment, paymentDate: terms.day } : agreed.payment;
    const paid = await payDocument(current.invoiceId, repeated(payment, saved.data));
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
