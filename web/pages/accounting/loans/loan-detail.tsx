/*
 * Shows one loan in a dialog, with its key figures, repayment schedule and recorded repayments,
 * and lets the user record or delete a repayment or edit the loan. showLoan creates one resource
 * for each opened dialog, and its data flows down through Detail to the tables. Changes flow back
 * through onChanged, which invalidates that resource, so the figures, schedule and repayments are
 * renewed together from one reply and not patched one by one.
 */
import { Plus } from 'lucide-preact';
import { inPaidOrder } from '#contract/accounting/loan-repayments.ts';
import type { Loan, LoanDetail, Repayment, ScheduleRow } from '#contract/accounting/loan.ts';
import { today } from '#contract/calendar-day.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import { createResource } from '#core/requests/resource.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { Text } from '#ui/display/text.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { dateColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { showLoanActivity } from './loan-activity.ts';
import { editLoan } from './loan-dialog.tsx';
import { percentText } from './loan-labels.ts';
import { deleteRepayment, fetchLoan } from './loan-requests.ts';
import { recordRepayment, repaymentMethods } from './repayment-dialog.tsx';

/**
 * The first five cards come from the schedule, but the outstanding sum comes from progress, so its
 * card has no value when the server sent no progress. All are formatted in the loan's own
 * currency.
 */
function Figures({ loan, schedule, progress }: LoanDetail) {
  const money = (amount: number) => formatMoney(amount, loan.currencyCode);
  return (
    <KpiStrip compact>
      <KpiCard label={lang('Borrowed', 'Kilichokopwa')} value={money(schedule.principal)} />
      <KpiCard label={lang('Actually received', 'Kilichopokelewa')} value={money(schedule.netDisbursed)} />
      <KpiCard label={lang('Total repayable', 'Jumla ya kurejesha')} value={money(schedule.totalRepayable)} />
      <KpiCard label={lang('True cost', 'Gharama halisi')} value={money(schedule.totalCostOfBorrowing)} />
      <KpiCard
        label={lang('Effective rate', 'Riba halisi')}
        value={percentText(schedule.effectiveAnnualRatePercent) + lang(' p.a.', ' kwa mwaka')}
      />
      <KpiCard label={lang('Outstanding', 'Deni')} value={progress && money(progress.balanceOutstanding)} />
    </KpiStrip>
  );
}

/**
 * Marks rows by comparing the schedule with progress, as the rows themselves don't say whether
 * they were paid.
 */
function Schedule({ loan, schedule, progress }: LoanDetail) {
  // Paid periods are counted from the first on. With periodsPaid at 3, rows 1 to 3 are paid and
  // row 4 is not. Without progress the count is 0, so rows numbered from 1 all stand as unpaid.
  const isPaid = (row: ScheduleRow) => row.periodNumber <= (progress?.periodsPaid ?? 0);
  // Only an active loan can have overdue rows. The blank check is needed because '' sorts before
  // any day and would otherwise count as late. An instalment due today isn't overdue until
  // tomorrow.
  const isOverdue = (row: ScheduleRow) =>
    loan.status === 'active' && !isPaid(row) && row.dueDate !== '' && row.dueDate < today();
  // Table figures leave out the currency to save width; shillings are shown without decimals and
  // other currencies with two.
  const figure = { format: (amount: number) => formatNumber(amount, loan.currencyCode === 'TZS' ? 0 : 2) };
  const [repayable, interest, charges] = [schedule.totalRepayable, schedule.totalInterest, schedule.totalCharges].map(
    (amount) => formatMoney(amount, schedule.currencyCode),
  );

  // Paid is tested first; a row that is neither paid nor late gets an empty status, which covers
  // those still to come.
  function standing(row: ScheduleRow) {
    if (isPaid(row)) return lang('✅ Paid', '✅ Imelipwa');
    return isOverdue(row) ? lang('⚠️ Overdue', '⚠️ Imechelewa') : '';
  }

  return (
    <>
      <Table<ScheduleRow>
        label={lang('Repayment schedule', 'Ratiba ya marejesho')}
        cards
        rows={schedule.rows}
        rowKind={(row) => isOverdue(row) && 'danger'}
        empty={schedule.unavailableReason ?? lang('No schedule to show.', 'Hakuna ratiba ya kuonyesha.')}
        columns={[
          textColumn('#', (row) => row.periodNumber, {
            // Marks the periods in which the principal isn't yet being repaid.
            detail: (row) => (row.isGrace ? lang('grace', 'neema') : ''),
          }),
          dateColumn(lang('Due', 'Tarehe'), (row) => row.dueDate, { phone: 'title' }),
          numberColumn(lang('Opening', 'Mwanzo'), (row) => row.openingBalance, { ...figure, phone: 'hidden' }),
          numberColumn(lang('Principal', 'Mtaji'), (row) => row.principal, figure),
          numberColumn(lang('Interest', 'Riba'), (row) => row.interest, figure),
          numberColumn(lang('Charges', 'Tozo'), (row) => row.charges, figure),
          numberColumn(lang('Instalment', 'Rejesho'), (row) => row.total, { ...figure, strong: true }),
          numberColumn(lang('Closing', 'Mwisho'), (row) => row.closingBalance, figure),
          textColumn(WORDS.status(), standing, { nowrap: true, phone: 'status' }),
        ]}
      />
      <Text tone="neutral">
        {lang(
          `Total repayable ${repayable} · interest ${interest} · charges ${charges}`,
          `Jumla ya kurejesha ${repayable} · riba ${interest} · tozo ${charges}`,
        )}
      </Text>
    </>
  );
}

/** What was paid, so that a slip can be taken back. A server need not tell it. */
function Repayments({ loan, onChanged }: { loan: Loan; onChanged: () => void }) {
  // The type promises repayments, but the cast to Partial admits that they may be missing. Missing
  // and empty lists both leave out the whole section, heading included.
  const repayments = (loan as Partial<Loan>).repayments ?? [];
  if (repayments.length === 0) return null;

  // The sum and day are formatted first so that the question names the exact repayment about to
  // go.
  async function remove(repayment: Repayment) {
    const [sum, day] = [formatMoney(repayment.amount, loan.currencyCode), formatCalendarDate(repayment.paidOn)];
    const isDeleted = await runRequest({
      confirm: {
        message: lang(
          `Delete the repayment of ${sum} on ${day}? It comes out of the books, and its sum is owed again.`,
          `Futa rejesho la ${sum} la ${day}? Litaondolewa kwenye vitabu, na deni lake litarudi.`,
        ),
        danger: true,
      },
      request: () => deleteRepayment(loan, repayment),
      success: lang('Repayment deleted.', 'Rejesho limefutwa.'),
      failure: lang('Could not delete the repayment.', 'Imeshindwa kufuta rejesho.'),
    });
    // A refused question or a failed request leaves the data as it is, so there is nothing to read
    // again.
    if (isDeleted) onChanged();
  }

  const label = lang('Repayments recorded', 'Marejesho yaliyorekodiwa');
  return (
    <>
      <Text strong>{label}</Text>
      <Table<Repayment>
        label={label}
        cards
        rows={inPaidOrder(repayments)}
        rowActions={(repayment) => [{ label: WORDS.delete(), danger: true, run: () => remove(repayment) }]}
        columns={[
          dateColumn(lang('Paid on', 'Tarehe ya malipo'), (row) => row.paidOn, { phone: 'title' }),
          textColumn(lang('Instalment number', 'Namba ya rejesho'), (row) => row.periodNumber),
          textColumn(WORDS.method(), (row) => repaymentMethods.label(row.paymentMethod)),
          textColumn(WORDS.reference(), (row) => row.reference),
          numberColumn(lang('Amount paid', 'Kiasi kilicholipwa'), (row) => row.amount, {
            // The currency is given here, unlike in the schedule, whose figures are bare numbers.
            format: (amount) => formatMoney(amount, loan.currencyCode),
            strong: true,
          }),
        ]}
      />
    </>
  );
}

/**
 * Lays out what was loaded and ties the dialogs opened from here back to it.
 */
function Detail({ detail, onChanged }: { detail: LoanDetail; onChanged: () => void }) {
  const { loan, progress } = detail;
  // Both dialogs resolve to something truthy after a save. A falsy result means that nothing was
  // saved, and the loan isn't read again. The promise is left unawaited, because a click handler
  // has no use for it.
  const afterSave = (saving: Promise<unknown>) => void saving.then((saved) => saved && onChanged());
  return (
    <Stack>
      <Figures {...detail} />
      {progress && progress.overduePeriods > 0 && (
        <Notice tone="warning">
          {lang(`${progress.overduePeriods} instalment(s) overdue`, `Marejesho ${progress.overduePeriods} yamechelewa`)}
          {` · ${formatMoney(progress.overdueAmount, loan.currencyCode)}`}
        </Notice>
      )}
      <Row>
        <Button variant="primary" icon={Plus} onClick={() => afterSave(recordRepayment(detail))}>
          {lang('Record repayment', 'Rekodi rejesho')}
        </Button>
        <Button onClick={() => showLoanActivity(loan)}>
          {lang('Activity & progress →', 'Matukio na maendeleo →')}
        </Button>
        <Button onClick={() => afterSave(editLoan(loan))}>{lang('Edit loan', 'Hariri mkopo')}</Button>
      </Row>
      <Schedule {...detail} />
      <Repayments loan={loan} onChanged={onChanged} />
    </Stack>
  );
}

/**
 * Takes the loan as the list knows it, which is enough to open the dialog at once and to fetch the
 * rest.
 */
export function showLoan(listed: Loan) {
  // Created outside LoanDialog so that a new render reuses the resource; inside, each render would
  // make another and lose the data already read.
  const detail = createResource(() => fetchLoan(listed));

  function LoanDialog() {
    // The title uses the listed loan until the detail arrives, then the loaded one, so a lender's
    // name changed through Edit loan shows here after the reload.
    const { providerName, reference } = detail.data?.loan ?? listed;
    return (
      <Dialog id="lnModal" title={dotted(providerName, reference)} size="wide">
        <Loaded resource={detail}>{(data) => <Detail detail={data} onChanged={() => detail.invalidate()} />}</Loaded>
      </Dialog>
    );
  }
  return openDialog(() => <LoanDialog />);
}
