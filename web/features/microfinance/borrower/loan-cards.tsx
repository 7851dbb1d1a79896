/*
 * Draws a card per loan with its amounts, next payment, schedule, statement and a button to pay.
 * Paying asks the server for a link and opens it in another window; from then on, each return to
 * this page announces a change under '/mf' so that a finished payment can show up. The schedule is
 * mounted only while its card is open. LoanCards lists every loan held, and LoanCard can also be
 * used alone.
 */
import { useSignal } from '@preact/signals';
import { ChevronDown, ChevronUp, CreditCard, FileText, Wallet } from 'lucide-preact';
import type { BorrowerInstallment, BorrowerLoan } from '#contract/microfinance/portal/borrower-portal.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { announceChanges } from '#core/requests/changes.ts';
import { failureText } from '#core/requests/request.ts';
import { useFresh } from '#core/requests/resource.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { openAnsweredPage } from '#ui/actions/answered-page.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded, partOf } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { amountColumn, badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { statusLook } from '../terms.ts';
import { borrowerData, installmentOf, ownLoans, reasonOr } from './borrower-data.ts';
import { BORROWER_WORDS } from './borrower-words.ts';

/** The payment is made in another window. Whoever comes back before it, and again after it, sees it then. */
function readOnEachReturn(): void {
  // Focus covers coming back from another window, and visibilitychange covers coming back to this
  // tab. The latter also fires when the page is hidden, hence the check for 'visible'.
  const read = () => {
    if (document.visibilityState === 'visible') announceChanges('/mf');
  };
  addEventListener('focus', read);
  document.addEventListener('visibilitychange', read);
}

/**
 * Shared by all cards, as the listeners are never removed. Each call of readOnEachReturn makes a
 * new function, which the browser would not recognise as a duplicate, so without this flag every
 * payment would add another pair.
 */
let readsOnReturn = false;

/**
 * Runs in a fixed order: create the link, open it, then start listening for the return. A failure
 * in either of the first two steps shows an error and leaves the listeners alone.
 */
async function requestPaymentLink({ loanId }: BorrowerLoan): Promise<void> {
  toast(lang('Creating payment link...', 'Inaunda kiungo cha malipo...'), 'info');
  const result = await borrowerData.call('POST /mf/client-portal/payment-link', { body: { loanId } });
  if (!result.ok) return toast(failureText(result, reasonOr(lang('Payment error', 'Hitilafu ya malipo'))), 'error');
  const opened = lang('Payment link opened!', 'Kiungo cha malipo kimefunguliwa!');
  // The shortUrl is used when paymentLink is missing or empty. A falsy answer means the page was
  // not opened, and is reported as a failure.
  if (!openAnsweredPage(result.data.paymentLink || result.data.shortUrl, { opened })) {
    return toast(lang('Failed to create payment link', 'Imeshindikana kuunda kiungo cha malipo'), 'error');
  }
  if (!readsOnReturn) readOnEachReturn();
  readsOnReturn = true;
}

/**
 * Because the card mounts this only when opened, no schedule is requested for cards left closed.
 */
function Schedule({ loan }: { loan: BorrowerLoan }) {
  const reply = borrowerData.useResource('GET /mf/client-portal/loans/:loanId/schedule', {
    params: { loanId: loan.loanId },
  });
  // The lines may arrive under one of three names, and the first that is present wins, even when
  // it is an empty list. With none of them the result is [], which shows the empty text. Every
  // line passes through installmentOf before it reaches the table.
  const schedule = partOf(reply, ({ schedule: lines, installments, items = [] }) =>
    (lines ?? installments ?? items).map(installmentOf),
  );
  return (
    <RecordList<BorrowerInstallment>
      source={schedule}
      search={false}
      paged={false}
      rowKey={({ installmentNumber }) => String(installmentNumber)}
      columns={[
        textColumn('#', (line) => line.installmentNumber, { phone: 'hidden', saidElsewhere: () => true }),
        dateColumn(BORROWER_WORDS.dueDate(), (line) => line.dueDate, { phone: 'title' }),
        amountColumn(BORROWER_WORDS.principal(), (line) => line.principalDue, { phone: 'hidden' }),
        amountColumn(BORROWER_WORDS.interest(), (line) => line.interestDue),
        amountColumn(BORROWER_WORDS.totalDue(), (line) => line.totalDue, { strong: true }),
        amountColumn(BORROWER_WORDS.paid(), (line) => line.totalPaid),
        badgeColumn(WORDS.status(), (line) => statusLook(line.status)),
      ]}
      empty={lang('No schedule data', 'Hakuna data ya ratiba')}
      failed={lang('Failed to load schedule', 'Imeshindikana kupakia ratiba')}
    />
  );
}

/**
 * An amount that is null or undefined is left out of the facts, but 0 is kept, so a repaid loan
 * can still show a zero balance. The next payment puts amount and date on separate lines, or the
 * date alone when there is no amount. "Pay now" shows for any status except 'completed', including
 * a missing one.
 */
export function LoanCard({ loan }: { loan: BorrowerLoan }) {
  // Held per card, so opening one schedule leaves the others as they are.
  const isOpen = useSignal(false);
  const { label, tone } = statusLook(loan.status);
  // The list is only sure to tell a loan's number.
  const amounts = [
    { label: BORROWER_WORDS.outstanding(), amount: loan.outstandingBalance, strong: true },
    { label: BORROWER_WORDS.principal(), amount: loan.principalAmount },
    { label: BORROWER_WORDS.paid(), amount: loan.totalPaid },
  ].flatMap(({ amount, ...fact }) => (amount == null ? [] : { ...fact, value: formatMoney(amount) }));
  // The papers module is imported at the click. Nothing opens if forDialog yields no module.
  const openStatement = async () => (await forDialog(import('./loan-papers.tsx')))?.openLoanStatement(loan);
  return (
    <Card
      title={loan.loanNumber}
      description={dotted(loan.productName, formatCalendarDate(loan.disbursedAt))}
      actions={loan.status && <Badge tone={tone}>{label}</Badge>}
    >
      <Facts
        facts={[
          ...amounts,
          Boolean(loan.nextDueDate) && {
            label: BORROWER_WORDS.nextPayment(),
            value: [loan.nextDueAmount && formatMoney(loan.nextDueAmount), formatCalendarDate(loan.nextDueDate)]
              .filter(Boolean)
              .join('\n'),
          },
          Boolean(loan.daysInArrears) && {
            label: BORROWER_WORDS.daysLate(),
            value: loan.daysInArrears,
            tone: 'danger',
          },
        ]}
      />
      <Row>
        {loan.status !== 'completed' && (
          <Button variant="primary" icon={CreditCard} onClick={() => requestPaymentLink(loan)}>
            {lang('Pay now', 'Lipa sasa')}
          </Button>
        )}
        <Button
          icon={isOpen.value ? ChevronUp : ChevronDown}
          aria-expanded={isOpen.value}
          onClick={() => (isOpen.value = !isOpen.value)}
        >
          {lang('Schedule', 'Ratiba')}
        </Button>
        <Button icon={FileText} onClick={openStatement}>
          {lang('Statement', 'Taarifa')}
        </Button>
      </Row>
      {isOpen.value && <Schedule loan={loan} />}
    </Card>
  );
}

/**
 * The empty state is reached only once the loans have loaded, so it never stands in for a list
 * still on its way.
 */
export function LoanCards() {
  useFresh(ownLoans);
  const none = <EmptyState icon={Wallet}>{lang('You have no loans yet.', 'Bado huna mikopo.')}</EmptyState>;
  return (
    <Loaded resource={ownLoans}>
      {(held) => (held.length > 0 ? held.map((loan) => <LoanCard key={loan.loanId} loan={loan} />) : none)}
    </Loaded>
  );
}
