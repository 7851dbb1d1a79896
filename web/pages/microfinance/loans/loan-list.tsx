/*
 * Shows loans, and approved applications not yet paid out, in one searchable and filterable table.
 * The two lists are requested separately and merged in rows, where an application is reshaped to
 * look like a loan. The loansTab signal is both the chosen status filter and what decides which
 * request the table waits for. Clicks and row actions tell the two kinds apart by the application
 * field, and open their dialogs through imports made on demand.
 */
import { computed, signal } from '@preact/signals';
import { inOrder } from '#contract/in-order.ts';
import type { LoanApplication } from '#contract/microfinance/applications/application.ts';
import { clientDisplayName } from '#contract/microfinance/clients/client.ts';
import { isLive, type Loan } from '#contract/microfinance/loans/loan.ts';
import { lang } from '#core/language.ts';
import { type ResourceState, useFresh } from '#core/requests/resource.ts';
import { branches } from '#core/session/locations.ts';
import { statusLook, statusOptions } from '#features/microfinance/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { Text } from '#ui/display/text.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { Segmented } from '#ui/screen/tabs.tsx';
import { amountColumn, badgeColumn, type Column, numberColumn, textColumn } from '#ui/table/columns.tsx';
import type { ListFilter } from '#ui/table/list-filters.ts';
import { RecordList } from '#ui/table/record-list.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { mfCan } from '../access.ts';
import { lendingData, loans, products } from '../lending-data.ts';
import { clientName, clientsById, productName } from '../names.ts';
import { ResultCount } from '../result-count.tsx';
import { LOAN_WORDS, parBuckets } from './loan-words.ts';
import { loansTab } from './loans-tab.ts';
import { repaymentPosition } from './repayment-position.ts';

/** A loan, or an approved application that stands among the loans until it is paid out. */
type LoanRow =
  | (Loan & { application?: undefined })
  | (Partial<Omit<Loan, 'status'>> & { status: 'approved'; application: LoanApplication });

const approved = lendingData.list('GET /mf/applications', 'applications?', { query: { status: 'approved' } });
/**
 * Kept outside the component, so the chosen layout outlives the screen being closed and opened
 * again.
 */
const layout = signal<'summary' | 'detailed'>('summary');

/**
 * The named fields come after the spread and so win over the application's own. Its number and
 * requested amount move to the loan's field names, which lets the same columns and search serve
 * both kinds of row. The untouched application stays under application, the mark by which other
 * functions recognise such a row.
 */
function asRow(application: LoanApplication): LoanRow {
  const { applicationNumber: loanNumber, requestedAmount: principalAmount } = application;
  return { ...application, purpose: undefined, status: 'approved', loanNumber, principalAmount, application };
}

/**
 * Stands in for a single resource as the table's source, so a reload has to refresh both lists.
 */
const rows = {
  reload: () => Promise.all([loans.reload(), approved.reload()]),
  state: computed((): ResourceState<LoanRow[]> => {
    // Only one list has to be ready: the applications under the approved tab, the loans under any
    // other. The other list counts as empty below until it arrives, so it doesn't hold up the
    // table.
    const { value: needed } = loansTab.value === 'approved' ? approved.state : loans.state;
    // A state that isn't loaded is handed on as it is, so the table receives the request's own
    // state.
    if (needed.status !== 'loaded') return needed;
    // toSorted copies, which leaves the list held by the resource in its own order. The swapped
    // arguments reverse what inOrder gives by approval time. Loans follow after the applications,
    // in the order they came.
    const waiting = (approved.data ?? []).toSorted((one, other) => inOrder(other.approvedAt, one.approvedAt));
    return { status: 'loaded', data: [...waiting.map(asRow), ...(loans.data ?? [])] };
  }),
};

/** A new function once the clients have come, so that the list makes its search texts again. */
const searchText = computed(() => {
  // Read here and not inside the returned function, because this read is what makes the computed
  // value depend on the clients.
  const known = clientsById.value;
  return (row: LoanRow) => {
    const client = known.get(row.clientId ?? '');
    const person = [row.clientName, clientDisplayName(client), client?.phoneNumber, client?.nationalId];
    // Status and PAR bucket are searched by their codes, such as written_off, not by the
    // translated labels on the badges.
    return [row.loanNumber, ...person, row.productName, row.status, row.parBucket, row.clientId, row.loanOfficerUserId];
  };
});

/**
 * A waiting application has its own dialog, so it must be tested for before loanId is used. When
 * forDialog gives nothing, the call is skipped.
 */
async function open(row: LoanRow) {
  if (row.application)
    return (await forDialog(import('../applications/application-view.tsx')))?.viewApplication(row.application);
  return (await forDialog(import('./loan-detail.tsx')))?.viewLoan(row.loanId);
}

/**
 * A row's action passes its loan; the screen's main button passes none.
 */
async function recordPayment(loan?: Loan) {
  return (await forDialog(import('../payments/payment-actions.tsx')))?.recordPayment(loan);
}

/**
 * An application can be disbursed and a loan repaid, never the other way round. An action the user
 * has no permission for becomes false in the array, while viewing is offered on every row.
 */
function rowActions(row: LoanRow) {
  const view = { label: WORDS.view(), run: () => void open(row) };
  if (row.application) {
    const disburse = async () =>
      (await forDialog(import('../applications/next-steps.ts')))?.disburseApp(row.application);
    return [mfCan('disburse_loan') && { label: lang('Disburse', 'Toa mkopo'), run: disburse }, view];
  }
  // The early return above leaves only real loans here, which recordPayment needs. The action is
  // then offered only while the loan is live.
  const repay = { label: lang('Repay', 'Lipa'), run: () => void recordPayment(row) };
  return [isLive(row) && mfCan('record_payment') && repay, view];
}

/**
 * The wording names the field of the repayment position to show: short for the detailed table,
 * where it stays on one line, and line for the summary, where the sentence may wrap.
 */
function positionColumn(wording: 'short' | 'line'): Column<LoanRow> {
  return {
    header: lang('Repayment', 'Rejesho'),
    phone: 'wide',
    nowrap: wording === 'short',
    // The column's value is a date, although its cell shows words: the day something fell due if
    // there is one, otherwise the next due date.
    value: (row) => row.dueNowSince ?? row.nextDueDate,
    cell(row) {
      // No position comes back for a loan that isn't live, or for one with nothing due and no next
      // date; the cell then shows a dash.
      const position = repaymentPosition(row);
      return position ? <Text tone={position.tone}>{position[wording]}</Text> : '—';
    },
  };
}

function columns(isDetailed: boolean) {
  const lent = isPhoneLayout.value ? WORDS.amount() : lang('Amount approved', 'Kiasi kilichoidhinishwa');
  const amounts: Column<LoanRow>[] = [
    amountColumn(lent, (row) => row.principalAmount),
    amountColumn(LOAN_WORDS.outstanding(), (row) => row.outstandingPrincipal),
  ];
  // A missing paid count reads as 0, giving "0 / 12" for twelve instalments. Without a total no
  // fraction is built.
  const installments = textColumn<LoanRow>(
    LOAN_WORDS.installments(),
    (row) => row.totalInstallments && `${row.paidInstallments ?? 0} / ${row.totalInstallments}`,
    { nowrap: true },
  );
  const status = badgeColumn<LoanRow>(WORDS.status(), (row) => statusLook(row.status));
  // The summary has no columns for number and product, so both go under the client's name as its
  // detail.
  if (!isDetailed) {
    const detail = (row: LoanRow) => `${row.loanNumber} · ${productName(row)}`;
    const client = textColumn<LoanRow>(LOAN_WORDS.client(), clientName, { strong: true, detail });
    return [client, ...amounts, positionColumn('line'), status];
  }
  return [
    textColumn<LoanRow>(LOAN_WORDS.number(), (row) => row.loanNumber, { strong: true, nowrap: true }),
    textColumn<LoanRow>(LOAN_WORDS.client(), clientName, { nowrap: true }),
    textColumn<LoanRow>(WORDS.product(), productName, { nowrap: true }),
    ...amounts,
    badgeColumn<LoanRow>('PAR', (row) => (row.parBucket ? parBuckets.look(row.parBucket) : undefined)),
    numberColumn<LoanRow>(lang('Days Overdue', 'Siku za Uchelewaji'), (row) => row.daysInArrears),
    installments,
    positionColumn('short'),
    status,
  ];
}

function filters(): (ListFilter<LoanRow> | false)[] {
  // Three waiting applications add " (3)" to the approved option; none, or a list not yet loaded,
  // adds nothing.
  const waiting = approved.data?.length ? ` (${approved.data.length})` : '';
  const allBranches = branches.data ?? [];
  return [
    {
      label: WORDS.status(),
      all: lang('All Status', 'Hali Zote'),
      chosen: loansTab,
      // This filter's choice lives in loansTab, so picking a status also changes which request
      // rows.state waits for, and mfOpenLoansTab can set it from outside. The branch filter that
      // follows appears only when there is more than one branch to choose from.
      value: (row) => row.status,
      options: [
        { value: 'approved', label: statusLook('approved').label + waiting },
        ...statusOptions(['active', 'rescheduled', 'completed', 'defaulted', 'written_off']),
      ],
    },
    allBranches.length > 1 && {
      id: 'loan-branch-filter',
      label: WORDS.branch(),
      all: lang('All branches', 'Matawi yote'),
      value: (row) => row.branchId,
      options: allBranches.map(({ branchId, name }) => ({ value: branchId, label: name || branchId })),
    },
    {
      id: 'loan-product-filter',
      label: WORDS.product(),
      all: lang('All products', 'Bidhaa zote'),
      value: (row) => row.productId,
      options: (products.data ?? []).map(({ productId, name }) => ({ value: productId, label: name || productId })),
    },
  ];
}

function LayoutSwitch() {
  return (
    <Segmented
      id="loan-view-toggle"
      label={lang('Layout', 'Mpangilio')}
      value={layout.value}
      onChange={(chosen) => (layout.value = chosen)}
      options={[
        { value: 'summary', label: lang('Summary', 'Muhtasari') },
        { value: 'detailed', label: lang('Detailed', 'Kwa kina') },
      ]}
    />
  );
}

/**
 * Both requests start together, and the promise rejects if either one does.
 */
export const load = () => Promise.all([loans.load(), approved.load()]);

export function View() {
  useFresh(loans, 1000);
  useFresh(approved, 1000);
  // Counts both lists before any filter: 40 loans and 3 applications give 43, against which the
  // number of shown rows is set.
  const total = (loans.data?.length ?? 0) + (approved.data?.length ?? 0);
  // The layout is the list's key, so switching it mounts a new RecordList instead of updating the
  // old one. On a phone the switch is hidden and the summary columns are used, even if detailed
  // was chosen earlier.
  return (
    <Screen
      title={lang('Loans', 'Mikopo')}
      controls={!isPhoneLayout.value && <LayoutSwitch />}
      mainAction={mfCan('record_payment') && { label: LOAN_WORDS.recordPayment(), run: () => void recordPayment() }}
    >
      <RecordList<LoanRow>
        key={layout.value}
        source={rows}
        rowKey={(row) => row.application?.applicationId ?? row.loanId ?? ''}
        searchId="loan-search"
        search={lang('Number, client, phone or ID', 'Namba, mteja au simu')}
        searchText={searchText.value}
        filters={filters()}
        columns={columns(layout.value === 'detailed' && !isPhoneLayout.value)}
        actions={(shown) => <ResultCount shown={shown.length} total={total} noun={['loan', 'mikopo']} />}
        onRowClick={(row) => void open(row)}
        rowActions={rowActions}
        empty={lang(
          'No loans yet. A loan appears here once its application is approved.',
          'Bado hakuna mikopo. Mkopo huonekana hapa ombi lake likiidhinishwa.',
        )}
        emptyAction={false}
      />
    </Screen>
  );
}
