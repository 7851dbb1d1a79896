/*
 * Decides what can be done with money held for a customer, and shows that money with everything
 * drawn from it. The work runs on a `Held`, which joins the source document (`holder`) to the sums
 * held, drawn and left and to the single drawings. The source may be a deposit or a credit note,
 * and the document type settles both the wording and the actions. The list of advances and the
 * dialog share `advanceActions`; the dialog also passes its `close`, so that a finished action
 * leaves it.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { tenantId } from '#core/session/session-store.ts';
import { tenantSettings } from '#core/tenant-settings.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { heldActions } from '#features/held-money/held-actions.tsx';
import type { Held } from '#features/held-money/held-books.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { amountColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { accountingInQuery } from '../accounting-api.ts';
import { paymentMethodLabel } from '../cash-accounts/cash-accounts.ts';
import { deleteAction } from '../documents/delete-action.ts';
import { showRecord } from '../frame/record-dialog.tsx';
import { advStatusLabel } from './advance-rules.ts';

/**
 * Converts all that is left, not the sum first received: with 500 held and 200 drawn, both the
 * question and the request carry 300.
 */
function convertAdvanceToInvoice({ holder, left: amount }: Held): Promise<boolean> {
  const held = formatMoney(amount, holder.currencyCode);
  const customer = holder.customerName || lang('this customer', 'mteja huyu');
  return runRequest({
    confirm: lang(
      `Convert ${held} held for ${customer} into an invoice?\n\nThe invoice is raised and settled from the advance in one step.`,
      `Geuza ${held} zilizoshikiliwa kwa ajili ya ${customer} kuwa ankara?\n\nAnkara inatolewa na kulipwa kutoka malipo ya awali kwa hatua moja.`,
    ),
    // The source document's id names the advance in the path, while the amount travels in the
    // body.
    request: () =>
      accountingInQuery.call('POST /accounting/customer-advances/:advanceId/convert', {
        params: { advanceId: holder.invoiceId },
        body: { tenantId: tenantId(), amount },
      }),
    success({ invoice }) {
      // A reply without an invoice gives a message without a number instead of an error.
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
 * Supplies only the wording; `deleteAction` builds the action itself. The caller must first make
 * sure that nothing has been drawn, as `advanceActions` does.
 */
function deleteAdvance(advance: AccountingDocument, leave?: () => void): Action {
  const wording = {
    question: lang(
      `Delete advance ${advance.referenceNumber}? Its money comes out of the books.`,
      `Futa malipo ya awali ${advance.referenceNumber}? Pesa zake zitaondolewa kwenye vitabu.`,
    ),
    success: lang('Advance deleted.', 'Malipo ya awali yamefutwa.'),
  };
  return deleteAction(advance, wording, leave);
}

/** A credit note's money is for what was sold already, so only a deposit becomes an invoice. */
export function advanceActions(money: Held, leave?: () => void): (Action | false)[] {
  const { holder, drawn, left } = money;
  // Comes first, so money that is used up or confidential gets no action at all, not even the
  // general ones.
  if (left === 0 || holder.isConfidential) return [];
  // For a deposit of 500 with no source module and nothing drawn, all the entries apply. Once 200
  // is drawn, deleting falls away but converting the remaining 300 stays. A credit note gets only
  // what `heldActions` gives.
  return [
    ...heldActions(holder, leave),
    holder.documentType === 'customer_advance' && {
      label: lang('Convert to invoice', 'Geuza kuwa ankara'),
      // The dialog is left only when the conversion answers true.
      run: async () => (await convertAdvanceToInvoice(money)) && leave?.(),
    },
    // What came in through another module is given back there.
    holder.documentType === 'customer_advance' && !holder.sourceModule && drawn === 0 && deleteAdvance(holder, leave),
  ];
}

/**
 * Taken from `Held` itself, so the table's rows follow any change to that type.
 */
type Drawing = Held['drawings'][number];

/**
 * `leave` is required here, unlike in the other actions, because a refund is deleted from inside
 * the dialog, whose sums were worked out when it opened.
 */
function deleteRefund(refund: AccountingDocument, leave: () => void): Action {
  const wording = {
    question: lang(
      'Delete this refund? The money is held for the customer again.',
      'Futa urejeshaji huu wa pesa? Pesa zitashikiliwa tena kwa ajili ya mteja.',
    ),
    success: lang('Refund deleted.', 'Urejeshaji wa pesa umefutwa.'),
  };
  return deleteAction(refund, wording, leave);
}

export function viewAdvance(money: Held): void {
  const { holder, held, drawn, left, drawings } = money;
  // Chooses the title and the date's label, and drops the "Deposit To" fact for a credit note.
  const isDeposit = holder.documentType === 'customer_advance';
  // The facts are all shown in the holder's currency, and the drawings table below uses the same
  // one.
  const inCurrency = (amount: number) => formatMoney(amount, holder.currencyCode);
  // The drawings table is left out when nothing has been drawn. In it a refund is named as such
  // and can be deleted, while other drawings show their document's reference number and have no
  // action.
  showRecord((close) => ({
    id: 'advanceDetailModal',
    title: `${isDeposit ? lang('Advance', 'Malipo ya Awali') : lang('Credit note', 'Hati ya krediti')} ${holder.referenceNumber}`,
    badge: advStatusLabel(money),
    facts: [
      { label: WORDS.customer(), value: holder.customerName },
      {
        label: isDeposit ? lang('Received', 'Yalipokelewa') : WORDS.date(),
        value: formatCalendarDate(holder.issueDate),
      },
      isDeposit && { label: lang('Deposit To', 'Weka Kwenye'), value: paymentMethodLabel(holder.paymentMethod) },
      { label: WORDS.amount(), value: inCurrency(held) },
      { label: lang('Applied', 'Yaliyotumika'), value: inCurrency(drawn) },
      { label: WORDS.balance(), value: inCurrency(left), strong: true },
      holder.subject && { label: lang('For', 'Kwa ajili ya'), value: holder.subject, wide: true },
      holder.notes && { label: WORDS.notes(), value: holder.notes, wide: true },
    ],
    more: drawings.length > 0 && (
      <Table<Drawing>
        cards
        rows={drawings}
        columns={[
          dateColumn(WORDS.date(), ({ day }) => day),
          textColumn(lang('Used for', 'Yametumika kwa'), ({ isRefund, document }) =>
            isRefund ? lang('Refund', 'Kurudisha pesa') : document.referenceNumber,
          ),
          amountColumn(WORDS.amount(), ({ amount }) => amount, { currency: () => holder.currencyCode }),
        ]}
        rowActions={({ isRefund, document }) => [isRefund && deleteRefund(document, close)]}
      />
    ),
    actions: advanceActions(money, close),
  }));
}
