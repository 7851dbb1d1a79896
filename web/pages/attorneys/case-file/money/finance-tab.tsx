/*
 * Shows the money of one case: three figures, the action buttons, then the invoices and payments,
 * the expenses and the trust movements. Everything is computed from the pack, where a list that is
 * absent counts as empty. One rule, `isDue`, decides what is still to be billed, both for the
 * figures and for the hint after drafting an invoice. The buttons and row actions depend on the
 * user's permissions, and each change goes through `runRequest`, which words its success and
 * failure.
 */
import type { CaseExpense, FinanceLink, MatterPack, TrustIntent } from '#contract/attorneys/case-records.ts';
import { trustBalance } from '#contract/attorneys/matter.ts';
import { sumBy } from '#contract/money.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { moduleLink } from '#core/page-navigation.ts';
import { hasAppAccess } from '#core/session/landing/access.ts';
import { statusWords } from '#features/business-overview/invoice-statuses.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { copyLink } from '#ui/actions/copy-text.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { amountColumn, badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { may } from '../../access.ts';
import { firm } from '../../firm-data.ts';
import { firmFailure } from '../../firm-failures.ts';
import { shownName } from '../../labels/human-label.ts';
import { formAction, type TabProps } from '../case-actions.tsx';
import { printCaseInvoice, sendCaseInvoice } from './invoice-delivery.ts';
import {
  financeLinkKinds,
  financeNotes,
  linkStatuses,
  trustKinds,
  trustStatuses,
  withReference,
} from './money-terms.ts';
import { billingColumns } from './time-tab.tsx';
import { writeOffAction } from './write-off.ts';

/**
 * Fits time entries and expenses alike, as it needs just these two fields. A missing status counts
 * as unbilled, so a billable record without one is due, while a record that isn't billable never
 * is.
 */
const isDue = ({ billable, billingStatus = 'unbilled' }: Pick<CaseExpense, 'billable' | 'billingStatus'>) =>
  billable && billingStatus === 'unbilled';

function draftInvoice({ detail, expenses = [] }: MatterPack) {
  // Read from the pack as it stood at the click, before the new invoice can change what counts as
  // unbilled.
  const laidOut = expenses.some(isDue);
  return runRequest({
    request: () =>
      firm.call('POST /attorneys/matters/:matterId/invoices/draft', {
        params: { matterId: detail.matterId },
        body: {},
      }),
    // The reminder about the account is added only when the case had an expense due. Time alone
    // yields the short text, without the closing stop.
    success({ invoice }) {
      const created = withReference(lang('Draft invoice created', 'Rasimu ya ankara imeundwa'), invoice);
      if (!laidOut) return created;
      return `${created}. ${lang(
        'The payment of its expenses belongs on the account “Paid for Clients” too.',
        'Malipo ya gharama zake pia yawe kwenye akaunti “Malipo kwa Niaba ya Wateja”.',
      )}`;
    },
    failure: firmFailure(),
  });
}

/**
 * The two kinds of link that stand for an invoice. Links of other kinds stay out of the sum owed
 * and don't show an invoice's status.
 */
const isInvoice = ({ kind }: FinanceLink) => kind === 'invoice' || kind === 'recurring_retainer';

function Figures({ pack: { timeEntries = [], expenses = [], trustIntents = [], financeLinks = [] } }: TabProps) {
  // The rate is per hour and the time in minutes, hence the division by 60: 90 minutes at 200,000
  // make 300,000, and a due expense of 50,000 brings the figure to 350,000.
  const unbilled =
    sumBy(timeEntries.filter(isDue), (entry) => (entry.minutes * entry.rateSnapshot) / 60) +
    sumBy(expenses.filter(isDue), (expense) => expense.amountTzs);
  // Keeps the gaps: a link whose invoice wasn't delivered with the pack leaves undefined here,
  // which the card below tests for.
  const invoices = financeLinks.filter(isInvoice).map((link) => link.invoice);
  // Drafts count as nothing, since they aren't owed yet. Other sums are converted before they are
  // added: 100 outstanding at a rate of 2,500 adds 250,000, and an invoice without a rate is taken
  // at 1.
  const owed = sumBy(invoices, (invoice) =>
    !invoice || invoice.status === 'draft' ? 0 : invoice.outstandingAmount * (invoice.exchangeRate ?? 1),
  );
  // The sum owed appears only if each invoice link brought its invoice, because a total with gaps
  // would look too low. A case without invoice links passes that test as well and shows a zero.
  return (
    <KpiStrip compact>
      <KpiCard
        label={lang('Unbilled work, before VAT', 'Kazi isiyotozwa, kabla ya VAT')}
        value={formatMoney(unbilled)}
        tone="warning"
      />
      {invoices.every(Boolean) && (
        <KpiCard label={lang('Owed on invoices', 'Deni la ankara')} value={formatMoney(owed)} tone="info" />
      )}
      <KpiCard
        label={lang('Held in trust', 'Amana iliyopo')}
        value={formatMoney(trustBalance(trustIntents))}
        tone="success"
      />
    </KpiStrip>
  );
}

function linkActions({ accountingInvoiceId: invoiceId, checkoutUrl }: FinanceLink, { detail }: MatterPack) {
  // All three actions need the invoice's id, so a link without one gets none of them. The last
  // also needs access to Accounting, or false stands in its place.
  const ofInvoice = invoiceId
    ? [
        { label: lang('View / Print', 'Tazama / Chapisha'), run: () => printCaseInvoice(invoiceId) },
        { label: WORDS.send(), run: () => sendCaseInvoice(invoiceId, detail.clientId) },
        hasAppAccess('accounting') && {
          label: lang('Open in Accounting', 'Fungua kwenye Uhasibu'),
          // Opens a new tab, so the case stays where it is, and `noopener` keeps that tab from
          // reaching back to this window.
          run: () => open(moduleLink('accounting', { tab: 'invoices', invoice: invoiceId }), '_blank', 'noopener'),
        },
      ]
    : [];
  if (!checkoutUrl) return ofInvoice;
  const copy = () => copyLink(checkoutUrl, lang('Payment link copied', 'Kiungo cha malipo kimenakiliwa'));
  // Copying comes first, ahead of whatever the invoice offers. A link with an address but no
  // invoice has this action alone.
  return [{ label: lang('Copy link', 'Nakili kiungo'), run: copy }, ...ofInvoice];
}

function FinanceLinks({ pack }: TabProps) {
  const title = lang('Invoices and payments', 'Ankara na malipo');
  // Falls back in steps: the invoice's reference, then a general text if only the id is known, and
  // no name where the link has neither.
  const invoiceName = ({ invoice, accountingInvoiceId }: FinanceLink) =>
    invoice?.referenceNumber ?? (accountingInvoiceId && lang('Invoice linked', 'Ankara imeunganishwa'));
  return (
    <RecordList<FinanceLink>
      label={title}
      heading={title}
      source={pack.financeLinks ?? []}
      rowKey={(link) => link.financeLinkId}
      search={false}
      emptyAction={false}
      empty={lang(
        'Nothing has been invoiced or received on this case yet',
        'Bado hakuna ankara wala malipo kwenye shauri hili',
      )}
      columns={[
        textColumn(WORDS.type(), (link) => dotted(financeLinkKinds.label(link.kind), invoiceName(link)), {
          strong: true,
          // The notes pass through `financeNotes` before they are shown, not straight from the
          // record.
          detail: (link) => financeNotes(link.notes),
        }),
        dateColumn(WORDS.date(), (link) => link.date ?? link.createdAt),
        amountColumn(WORDS.amount(), (link) => link.amountTzs ?? link.invoice?.totalAmount, {
          // Goes with the amount above it. A link with its own shilling sum names no currency, and
          // only where `amountTzs` is undefined, so that the invoice's total is shown, does the
          // invoice's currency apply.
          currency: ({ amountTzs, invoice }) => (amountTzs === undefined ? invoice?.currencyCode : undefined),
        }),
        badgeColumn(WORDS.status(), (link) => {
          // A payment status wins over the invoice's. Without it, an invoice link shows the status
          // of its invoice, and other links show none.
          if (link.paymentStatus) return linkStatuses.look(link.paymentStatus);
          return isInvoice(link) && link.invoice ? statusWords(link.invoice.status) : undefined;
        }),
      ]}
      expanded={({ checkoutUrl }) =>
        checkoutUrl && <TextField readOnly value={checkoutUrl} aria-label={financeLinkKinds.label('payment_link')} />
      }
      rowActions={(link) => linkActions(link, pack)}
    />
  );
}

function Expenses({ pack }: TabProps) {
  const title = lang('Expenses', 'Gharama');
  // The billing columns are the same ones that the time tab uses, so a change to them shows in
  // both places. FinanceTab leaves this list out when it has no rows, which is why no text for an
  // empty list is given.
  return (
    <RecordList<CaseExpense>
      label={title}
      heading={title}
      source={pack.expenses ?? []}
      rowKey={(expense) => expense.expenseId}
      search={false}
      columns={[
        textColumn(WORDS.description(), (expense) => shownName(expense.description), { strong: true }),
        dateColumn(WORDS.date(), (expense) => expense.incurredAt),
        amountColumn(WORDS.amount(), (expense) => expense.amountTzs),
        ...billingColumns(),
      ]}
      rowActions={(expense) => [writeOffAction(pack, expense)]}
    />
  );
}

/** For one that was entered wrongly. What paid an invoice goes back with its payment in Accounting. */
function cancelAction({ detail: { matterId } }: MatterPack, { trustIntentId, ...intent }: TrustIntent): Action | false {
  // Only posted movements can be cancelled, and only by those who may write trust entries. In the
  // other cases the row receives false instead of an action.
  if (intent.status !== 'posted' || intent.kind === 'apply_to_invoice' || !may('trust.write')) return false;
  const label = lang('Cancel movement', 'Ghairi muamala');
  // Kind and amount go into the question, so that the user can tell which of several similar rows
  // is about to be cancelled.
  const [kind, amount] = [trustKinds.label(intent.kind), formatMoney(intent.amountTzs)];
  return {
    label,
    danger: true,
    run: () =>
      runRequest({
        confirm: {
          message: lang(
            `Cancel this movement (${kind}, ${amount})? Do so if it was entered wrongly, then enter it as it was.`,
            `Ghairi muamala huu (${kind}, ${amount})? Fanya hivyo kama uliingizwa kimakosa, kisha uuweke ulivyokuwa.`,
          ),
          okText: label,
          cancelText: lang('Keep it', 'Iache'),
          danger: true,
        },
        request: () =>
          firm.call('DELETE /attorneys/matters/:matterId/trust-intents/:trustIntentId', {
            params: { matterId, trustIntentId },
          }),
        success: lang('Movement cancelled', 'Muamala umeghairiwa'),
        failure: firmFailure(),
      }),
  };
}

function TrustMovements({ pack }: TabProps) {
  const title = lang('Trust money', 'Fedha za amana');
  // The kind decides the sign in the amount column: a deposit of 50,000 shows as 50,000, while a
  // movement of another kind for the same sum shows as -50,000.
  return (
    <RecordList<TrustIntent>
      label={title}
      heading={title}
      source={pack.trustIntents ?? []}
      rowKey={(intent) => intent.trustIntentId}
      search={false}
      columns={[
        textColumn(WORDS.type(), (intent) => trustKinds.label(intent.kind), {
          strong: true,
          detail: (intent) => shownName(intent.notes),
        }),
        dateColumn(WORDS.date(), (intent) => intent.date ?? intent.createdAt),
        amountColumn(WORDS.amount(), ({ kind, amountTzs }) => (kind === 'deposit' ? amountTzs : -amountTzs)),
        badgeColumn(WORDS.status(), (intent) => trustStatuses.look(intent.status)),
      ]}
      rowActions={(intent) => [cancelAction(pack, intent)]}
    />
  );
}

export function FinanceTab({ pack }: TabProps) {
  const { expenses = [], trustIntents = [] } = pack;
  // Asked once for the three billing buttons. The trust button has a permission of its own, so a
  // user may see either group without the other.
  const mayBill = may('billing.write');
  // The links list is shown even when empty, with its own text, whereas expenses and trust
  // movements appear only once they have rows.
  return (
    <>
      <Figures pack={pack} />
      <ActionButtons
        actions={[
          mayBill && { label: lang('Draft invoice', 'Andaa ankara'), run: () => draftInvoice(pack) },
          may('trust.write') && formAction(lang('Trust movement', 'Muamala wa amana'), 'trust', pack),
          mayBill && formAction(lang('Payment link', 'Kiungo cha malipo'), 'payment-link', pack),
          mayBill && formAction(lang('Recurring invoice', 'Ankara ya kujirudia'), 'recurring', pack),
        ]}
      />
      <FinanceLinks pack={pack} />
      {expenses.length > 0 && <Expenses pack={pack} />}
      {trustIntents.length > 0 && <TrustMovements pack={pack} />}
    </>
  );
}
