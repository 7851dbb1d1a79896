/*
 * Lists payments with search, a method filter, a period picker and totals. Payment rows are
 * matched with the loaded loans to show and search by loan number, borrower and phone. The period
 * lives in the screen's own state and starts at "all", while the columns and row actions are the
 * shared ones. Recording is offered as the main action to those permitted, and its dialog code is
 * fetched on the click.
 */
import { computed, useSignal } from '@preact/signals';
import { inPeriodOrUndated } from '#contract/ledger/report-period.ts';
import type { Payment } from '#contract/microfinance/loans/loan.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { paymentMethods } from '#features/microfinance/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { chosenPeriod, initialPeriod, PERIODS } from '#ui/period/period-options.ts';
import { PeriodPicker } from '#ui/period/period-picker.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { mfCan } from '../access.ts';
import { loans, payments } from '../lending-data.ts';
import { LOAN_WORDS } from '../loans/loan-words.ts';
import { ResultCount } from '../result-count.tsx';
import { paymentActions, paymentColumns } from './payment-columns.ts';

/**
 * Built once per change of the loans, so each row finds its loan by key instead of walking the
 * list. Until the loans arrive the map is simply empty.
 */
const loansById = computed(() => new Map(loans.data?.map((loan) => [loan.loanId, loan])));

const recordPayment = async () => (await forDialog(import('./payment-actions.tsx')))?.recordPayment();

export function View() {
  useFresh(payments);
  const periods = [PERIODS.all(), PERIODS.today(), PERIODS.thisWeek(), PERIODS.thisMonth(), PERIODS.custom()];
  const period = useSignal(initialPeriod('all'));
  // Turns the picked option into actual days. No days means no limit, which is why their presence
  // alone decides whether the list counts as narrowed.
  const days = chosenPeriod(periods, period.value);
  const known = loansById.value;
  // The loaded loan comes first, then the number stored with the payment, so a row keeps a loan
  // number while the loans are still loading. The borrower has no such substitute and stays blank
  // until then.
  const loanNumber = (payment: Payment) => known.get(payment.loanId)?.loanNumber ?? payment.loanNumber;
  const borrower = (payment: Payment) => known.get(payment.loanId)?.clientName;
  const { number, total, principal, interest, penalty, method, date, status } = paymentColumns();
  // On a phone the loan serves as the title of the row, with the borrower as its detail.
  const loan = textColumn(LOAN_WORDS.loan(), loanNumber, { detail: borrower, nowrap: true, phone: 'title' });

  return (
    <Screen
      title={lang('Payments', 'Malipo')}
      mainAction={mfCan('record_payment') && { label: LOAN_WORDS.recordPayment(), run: () => void recordPayment() }}
    >
      <RecordList<Payment>
        id="payments-table"
        source={payments}
        rowKey={({ paymentId }) => paymentId}
        searchId="payment-loan-filter"
        search={lang('Number, client or reference', 'Namba, mteja au rejea')}
        searchText={(payment) => [
          payment.paymentNumber,
          payment.loanId,
          loanNumber(payment),
          borrower(payment),
          known.get(payment.loanId)?.clientPhone,
          payment.method,
          payment.status,
          payment.reference,
          payment.notes,
          payment.totalAmount,
        ]}
        filters={[
          {
            id: 'payment-method-filter',
            label: WORDS.method(),
            all: lang('All methods', 'Njia zote'),
            options: paymentMethods.options(),
            // Must give the same codes that paymentMethods.options() offers, not the translated
            // labels, or choosing a method would match nothing.
            value: (payment) => payment.method,
          },
        ]}
        controls={
          <PeriodPicker options={periods} value={period.value} onChange={(chosen) => (period.value = chosen)} />
        }
        filter={({ paymentDate }) => inPeriodOrUndated(paymentDate, days)}
        isNarrowed={Boolean(days)}
        filterKey={JSON.stringify(days)}
        actions={(shown) => (
          <ResultCount shown={shown.length} total={payments.data?.length ?? 0} noun={['payment', 'malipo']} />
        )}
        columns={[number, loan, total, principal, interest, penalty, method, date, status]}
        rowActions={paymentActions}
        empty={lang('No payments yet.', 'Bado hakuna malipo.')}
      />
    </Screen>
  );
}
