/*
 * Builds the dialog for one customer advance, kept as an accounting document, and the actions on
 * it. `advBalance` decides what is offered: converting needs some balance left, and refunding
 * needs the whole amount untouched. Both actions hand their question, request and messages to
 * `runRequest`, and its boolean answer decides whether the dialog closes.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { tenantId } from '#core/session/session-store.ts';
import { tenantSettings } from '#core/tenant-settings.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { accountingInQuery } from '../accounting-api.ts';
import { paymentMethodLabel } from '../cash-accounts/cash-accounts.ts';
import { updateDocument } from '../documents/document-requests.ts';
import { showRecord } from '../frame/record-dialog.tsx';
import { advBalance, advStatusLabel } from './advance-rules.ts';

/**
 * `||` rather than `??`, so an empty name gets the fallback wording as well as a missing one.
 */
const holderOf = ({ customerName }: AccountingDocument) => customerName || lang('this customer', 'mteja huyu');

function convertAdvanceToInvoice(advance: AccountingDocument): Promise<boolean> {
  // Worked out once and used for both the question and the request body, so the sum the user
  // agrees to is the sum sent. With a balance of 300, the question names 300 and the body carries
  // 300.
  const amount = advBalance(advance);
  const [held, holder] = [formatMoney(amount, advance.currencyCode), holderOf(advance)];
  return runRequest({
    confirm: lang(
      `Convert ${held} held for ${holder} into an invoice?\n\nThe invoice is raised and settled from the advance in one step.`,
      `Geuza ${held} zilizoshikiliwa kwa ajili ya ${holder} kuwa ankara?\n\nAnkara inatolewa na kulipwa kutoka malipo ya awali kwa hatua moja.`,
    ),
    request: () =>
      accountingInQuery.call('POST /accounting/customer-advances/:advanceId/convert', {
        params: { advanceId: advance.invoiceId },
        body: { tenantId: tenantId(), amount },
      }),
    // The reply may come without an invoice; the message then lacks its number but still reports
    // success.
    success({ invoice }) {
      const reference = invoice?.referenceNumber ?? '';
      return lang(
        `Invoice ${reference} raised from the advance.`,
        `Ankara ${reference} imetolewa kutoka malipo ya awali.`,
      );
    },
    failure: lang('Could not convert this advance.', 'Imeshindwa kugeuza malipo haya ya awali.'),
    // The invoice takes the company's next number.
    reload: tenantSettings,
  });
}

/**
 * The question names the total, not the balance. That holds because `viewAdvance` offers a refund
 * only while the two are equal.
 */
function refundAdvance(advance: AccountingDocument): Promise<boolean> {
  const [held, holder] = [formatMoney(advance.totalAmount, advance.currencyCode), holderOf(advance)];
  return runRequest({
    confirm: {
      message: lang(
        `Refund ${held} to ${holder}? The deposit is reversed in the books.`,
        `Rejesha ${held} kwa ${holder}? Amana itaondolewa kwenye vitabu.`,
      ),
      danger: true,
    },
    // There is no separate refund request here: the advance's own document is set to voided.
    request: () => updateDocument(advance.invoiceId, { status: 'voided' }),
    success: lang('Advance refunded.', 'Malipo ya awali yamerejeshwa.'),
    failure: lang('Could not refund this advance.', 'Imeshindwa kurejesha malipo haya ya awali.'),
  });
}

/**
 * Answers false instead of an action when the advance is confidential or has nothing left, so
 * callers can put the result straight into a list of actions. `leave` is optional, for callers
 * with no dialog to close.
 */
export function convertAction(advance: AccountingDocument, leave?: () => void): Action | false {
  return (
    !advance.isConfidential &&
    advBalance(advance) > 0 && {
      label: lang('Convert to invoice', 'Geuza kuwa ankara'),
      // `leave` runs only after `runRequest` answers true; on false the dialog stays open.
      run: async () => (await convertAdvanceToInvoice(advance)) && leave?.(),
    }
  );
}

export function viewAdvance(advance: AccountingDocument): void {
  const money = (amount: number) => formatMoney(amount, advance.currencyCode);
  // Any use of the advance takes the refund away. With 500 received and 500 left it is offered;
  // with 300 left, only the conversion remains.
  const mayRefund = !advance.isConfidential && advBalance(advance) === advance.totalAmount;
  // Facts and actions may hold falsy entries, which is how an empty subject, empty notes or an
  // action that does not apply is left out.
  showRecord((close) => ({
    id: 'advanceDetailModal',
    title: `${lang('Advance', 'Malipo ya Awali')} ${advance.referenceNumber}`,
    badge: advStatusLabel(advance),
    facts: [
      { label: WORDS.customer(), value: advance.customerName },
      { label: lang('Received', 'Yalipokelewa'), value: formatCalendarDate(advance.issueDate) },
      { label: lang('Deposit To', 'Weka Kwenye'), value: paymentMethodLabel(advance.paymentMethod) },
      { label: WORDS.amount(), value: money(advance.totalAmount) },
      { label: lang('Applied', 'Yaliyotumika'), value: money(advance.paidAmount) },
      { label: WORDS.balance(), value: money(advBalance(advance)), strong: true },
      advance.subject && { label: lang('For', 'Kwa ajili ya'), value: advance.subject, wide: true },
      advance.notes && { label: WORDS.notes(), value: advance.notes, wide: true },
    ],
    actions: [
      convertAction(advance, close),
      mayRefund && {
        label: lang('Refund', 'Rejesha'),
        danger: true,
        run: async () => (await refundAdvance(advance)) && close(),
      },
    ],
  }));
}
