/*
 * Shows one loan in a drawer: its standing, schedule, payments, terms, security and payment links,
 * with the actions that suit its status and the user's rights. `viewLoan` opens the drawer,
 * `readLoan` joins the loan and its schedule into one record, and `describe` turns that record
 * into what the drawer draws. Payments are not part of the record; they are picked out of the
 * module's shared list. The drawer's `close` is handed down as far as the delete action, which
 * needs it when the loan is gone.
 */
import { useMemo } from 'preact/hooks';
import { isLive, type Loan, type Payment, type ScheduleLine } from '#contract/microfinance/loans/loan.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { joined } from '#core/requests/joined.ts';
import { type Result, succeed } from '#core/requests/request.ts';
import { useFollow, useFresh, useResource } from '#core/requests/resource.ts';
import { statusLook } from '#features/microfinance/terms.ts';
import { Facts } from '#ui/display/facts.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { openDialog, forDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordDrawer, type RecordLook } from '#ui/overlay/record-drawer.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { Table } from '#ui/table/table.tsx';
import { mfCan } from '../access.ts';
import { historyAction } from '../audit/history-action.ts';
import { lendingData, payments } from '../lending-data.ts';
import { clientName } from '../names.ts';
import { recordPayment } from '../payments/payment-actions.tsx';
import { paymentActions, paymentColumns } from '../payments/payment-columns.ts';
import { deleteLoan, openEarlySettlement, rescheduleLoan, waivePenalty } from './loan-actions.tsx';
import { balanceFacts, termFacts } from './loan-facts.ts';
import { LOAN_WORDS } from './loan-words.ts';
import { PaymentLinks, sendPaymentReminder } from './payment-links.tsx';
import { repaymentPosition } from './repayment-position.ts';
import { scheduleColumns } from './schedule-columns.ts';
import { LoanSecurity } from './security/loan-security.tsx';

/**
 * A loan together with its schedule. The drawer and the printed statement both rely on the two
 * being present together.
 */
type LoanInFull = Loan & { schedule: ScheduleLine[] };

/**
 * Asks for the loan and its schedule at the same time and succeeds only when both do. If both
 * fail, the loan's failure is the one reported.
 */
async function readLoan(loanId: string): Promise<Result<LoanInFull>> {
  const input = { params: { loanId }, bare: true } as const;
  const [loan, schedule] = await Promise.all([
    lendingData.call('GET /mf/loans/:loanId', input),
    lendingData.call('GET /mf/loans/:loanId/schedule', input),
  ]);
  if (!loan.ok) return loan;
  if (!schedule.ok) return schedule;
  // The schedule is accepted as a bare array, under `schedule` or under `lines`. An object with
  // neither gives an empty list, so the code after this can always loop over it.
  const lines = Array.isArray(schedule.data) ? schedule.data : (schedule.data.schedule ?? schedule.data.lines ?? []);
  // The loan may come wrapped, as `{ loan: … }`, or bare. `schedule` is written last so that the
  // lines read above replace any field of that name on the loan itself.
  return succeed({ ...('loan' in loan.data ? loan.data.loan : loan.data), schedule: lines });
}

function Standing({ loan }: { loan: Loan }) {
  // Can be empty, in which case no notice is shown above the balances.
  const position = repaymentPosition(loan);
  const { paidInstallments, totalInstallments } = loan;
  return (
    <Stack>
      {position && <Notice tone={position.tone}>{position.line}</Notice>}
      <Facts facts={balanceFacts(loan)} />
      <Progress
        label={lang('Installments paid', 'Awamu zilizolipwa')}
        value={paidInstallments}
        max={totalInstallments}
        detail={`${paidInstallments} / ${totalInstallments}`}
      />
    </Stack>
  );
}

/**
 * Filters the shared payments list by loan instead of making a request of its own, so a loan's
 * payments are the same records as on the payments screen.
 */
function LoanPayments({ loanId }: { loanId: string }) {
  useFresh(payments);
  // Memoised so that the list keeps one and the same source between renders and gets a new one
  // only for another loan. Until the payments have loaded, the filter works on an empty array.
  const ofLoan = useMemo(
    () => joined([payments], () => (payments.data ?? []).filter((payment) => payment.loanId === loanId)),
    [loanId],
  );
  const { number, total, principal, interest, date, status } = paymentColumns();
  return (
    <RecordList<Payment>
      source={ofLoan}
      rowKey={({ paymentId }) => paymentId}
      search={false}
      paged={false}
      columns={[number, date, total, principal, interest, status]}
      rowActions={paymentActions}
      empty={lang('No payments yet.', 'Bado hakuna malipo.')}
      emptyAction={false}
    />
  );
}

/**
 * Builds the menu in the order shown. An action whose condition fails leaves `false` in the array
 * in place of an entry, so conditions can be written in line.
 */
function actionsFor(loan: LoanInFull, close: () => void): RecordLook['actions'] {
  // Wider than `isLive`: any status but completed counts. Recording a payment and sending a
  // reminder go by this, while early settlement and rescheduling ask `isLive`.
  const isOwed = loan.status !== 'completed';
  // The statement is printed from the loan already on screen, schedule included. Its code is
  // imported on first use, as is that of the documents dialog below.
  const printStatement = async () => (await import('./documents/loan-statement.tsx')).printStatement(loan);
  const showDocuments = async () =>
    (await forDialog(import('./documents/loan-documents.tsx')))?.viewLoanDocuments(loan.loanId);
  return [
    isOwed && mfCan('record_payment') && { label: LOAN_WORDS.recordPayment(), run: () => void recordPayment(loan) },
    { label: lang('Print / PDF', 'Chapisha / PDF'), run: printStatement },
    { label: lang('Documents', 'Nyaraka'), run: () => void showDocuments() },
    isOwed &&
      mfCan('follow_arrears') && {
        label: lang('Send reminder', 'Tuma kikumbusho'),
        run: () => void sendPaymentReminder(loan),
      },
    isLive(loan) &&
      mfCan('record_payment') && {
        label: lang('Early settlement', 'Maliza mkopo mapema'),
        run: () => void openEarlySettlement(loan),
      },
    isLive(loan) &&
      mfCan('reschedule_loan') && { label: lang('Reschedule', 'Panga upya'), run: () => void rescheduleLoan(loan) },
    loan.accruedPenalty > 0 &&
      mfCan('waive_penalty') && { label: lang('Remove penalty', 'Ondoa faini'), run: () => void waivePenalty(loan) },
    historyAction({ title: loan.loanNumber, entityIds: [loan.loanId] }),
    mfCan('delete_loan') && {
      label: lang('Delete loan', 'Futa mkopo'),
      danger: true,
      // `close` goes along as `onDeleted`, so the drawer does not stay open on a loan that is now
      // in Trash. Cancelling the dialog leaves the drawer as it is.
      run: () => void deleteLoan(loan, close),
    },
  ];
}

/**
 * Runs on a loaded loan, so it needs no loading or error states of its own. The schedule is passed
 * both as rows and to `scheduleColumns`, since the columns depend on the lines they will show.
 */
function describe(loan: LoanInFull, close: () => void): RecordLook {
  const { loanId, schedule } = loan;
  return {
    name: clientName(loan),
    description: dotted(loan.loanNumber, formatPhone(loan.clientPhone ?? loan.phoneNumber)),
    badge: statusLook(loan.status),
    actions: actionsFor(loan, close),
    summary: <Standing loan={loan} />,
    tabs: [
      {
        id: 'schedule',
        label: lang('Schedule', 'Ratiba'),
        content: <Table label={lang('Schedule', 'Ratiba')} rows={schedule} columns={scheduleColumns(schedule)} cards />,
      },
      { id: 'payments', label: lang('Payments', 'Malipo'), content: <LoanPayments loanId={loanId} /> },
      { id: 'terms', label: lang('Terms', 'Masharti'), content: <Facts facts={termFacts(loan)} /> },
      { id: 'security', label: lang('Security', 'Dhamana'), content: <LoanSecurity loan={loan} /> },
      { id: 'links', label: lang('Payment links', 'Viungo vya malipo'), content: <PaymentLinks loanId={loanId} /> },
    ],
  };
}

function LoanDrawer({ loanId, close }: { loanId: string; close: () => void }) {
  // `loanId` is the dependency, so another id reads another loan. Following the loans path ties
  // the open drawer to changes made there, such as a reschedule started from its own menu.
  const loan = useFollow(
    useResource(() => readLoan(loanId), [loanId]),
    '/mf/loans',
  );
  return (
    <RecordDrawer
      id="modal-loan-detail"
      size="large"
      kind={LOAN_WORDS.loan()}
      source={loan}
      describe={(shown) => describe(shown, close)}
    />
  );
}

/**
 * The entry point for other screens. It needs only an id, as the drawer reads the loan itself
 * instead of trusting a row that may lack the schedule.
 */
export function viewLoan(loanId: string): void {
  void openDialog((close) => <LoanDrawer loanId={loanId} close={close} />);
}
