/*
 * Opens a wide drawer on one branch and shows its clients, loans, payments and staff in tabs. The
 * drawer gets loadRecords as its source, and once the records are there, describe turns them and
 * the branch into a heading and tabs. The same loaded records are spread into the key figures and
 * the lists, so the counts on the tabs and the rows below them come from one load. The reports tab
 * takes only the branch id and fetches nothing until a report is run.
 */
import type { Branch } from '#contract/company/location.ts';
import { type Client, clientDisplayName } from '#contract/microfinance/clients/client.ts';
import { isLive, type Loan, type Payment } from '#contract/microfinance/loans/loan.ts';
import { sumBy } from '#contract/money.ts';
import { memberDisplayName, type TeamMember } from '#contract/team/team-member.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { paymentMethods, statusLook } from '#features/microfinance/terms.ts';
import { teamMembers } from '#features/team/team-members.ts';
import { WORDS } from '#ui/common-words.ts';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { openDialog, forDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordDrawer, type RecordLook } from '#ui/overlay/record-drawer.tsx';
import { amountColumn, badgeColumn, dateColumn, numberColumn, phoneColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { type BranchBook, readBranchBook } from '../../branch-book.ts';
import { LOAN_WORDS } from '../../loans/loan-words.ts';
import { clientName } from '../../names.ts';
import { profileOf, roleLabel, roleOf } from '../staff/staff-profile.ts';
import { BranchReports } from './branch-reports.tsx';

interface BranchRecords extends BranchBook {
  /**
   * Staff are not in the branch book. loadRecords picks them out of the team list and adds them
   * here.
   */
  staff: TeamMember[];
}

/**
 * The two reads start together, so the wait is as long as the slower one and not the sum of both.
 * The book is checked first: if both reads fail, its failure is the one returned.
 */
async function loadRecords(branchId: string): Promise<Result<BranchRecords>> {
  const [book, team] = await Promise.all([readBranchBook(branchId), teamMembers.load()]);
  if (!book.ok) return book;
  // The team list covers more than this branch, so it is cut down to the members whose profile
  // names this branch id. Someone with no branch, or with another one, does not appear in the
  // staff tab or its count.
  return mapResult(team, (members) => ({
    ...book.data,
    staff: members.filter((member) => profileOf(member).branchId === branchId),
  }));
}

function Overview({ clients, loans, payments }: BranchRecords) {
  // The loan count, the arrears count and the outstanding principal all start from live loans. A
  // loan that isLive turns down adds nothing to them, even if it still carries days in arrears or
  // a principal. Arrears begin at one day: 0 or a missing number fails the test.
  const live = loans.filter(isLive);
  // Only confirmed payments count as collected, while the payments tab lists every status. With
  // 50,000 and 20,000 confirmed and 10,000 in another status, the card shows 70,000 and the tab
  // shows three rows.
  const received = payments.filter(({ status }) => status === 'confirmed');
  return (
    <KpiStrip compact>
      <KpiCard label={lang('Clients', 'Wateja')} value={clients.length} />
      <KpiCard label={lang('Active loans', 'Mikopo hai')} value={live.length} />
      <KpiCard
        label={lang('Loans in arrears', 'Mikopo iliyochelewa')}
        value={live.filter(({ daysInArrears }) => daysInArrears > 0).length}
      />
      <KpiCard
        label={lang('Outstanding principal', 'Deni la mtaji')}
        value={formatMoney(sumBy(live, (loan) => loan.outstandingPrincipal))}
      />
      <KpiCard
        label={lang('Collected to date', 'Zilizokusanywa hadi leo')}
        value={formatMoney(sumBy(received, (payment) => payment.totalAmount))}
      />
    </KpiStrip>
  );
}

function Clients({ clients }: BranchRecords) {
  // The client profile is imported when a client is opened, so its code does not have to load with
  // this drawer. If forDialog gives nothing back, the optional call makes the action end quietly.
  const open = async ({ clientId }: Client) =>
    void (await forDialog(import('../../clients/profile/client-profile.tsx')))?.viewClientFullProfile(clientId);
  // A client whose status is empty or absent is shown as active, since the fallback here also
  // catches an empty string.
  return (
    <RecordList<Client>
      source={clients}
      rowKey={({ clientId }) => clientId}
      columns={[
        textColumn<Client>(WORDS.name(), clientDisplayName, { strong: true, detail: (client) => client.clientNumber }),
        phoneColumn((client) => client.phoneNumber),
        badgeColumn(WORDS.status(), (client) => statusLook(client.status || 'active')),
      ]}
      rowActions={(client) => [{ label: WORDS.open(), run: () => open(client) }]}
      empty={lang('No clients in this branch', 'Hakuna wateja katika tawi hili')}
    />
  );
}

/**
 * Lists the loans whatever their status, so this tab's count can be higher than the active loans
 * in the overview.
 */
function Loans({ loans }: BranchRecords) {
  return (
    <RecordList<Loan>
      source={loans}
      rowKey={({ loanId }) => loanId}
      columns={[
        textColumn<Loan>(LOAN_WORDS.client(), clientName, {
          strong: true,
          detail: (loan) => dotted(loan.loanNumber, loan.productName),
        }),
        amountColumn(lang('Principal', 'Mtaji'), (loan) => loan.principalAmount),
        amountColumn(LOAN_WORDS.outstanding(), (loan) => loan.outstandingPrincipal),
        numberColumn(lang('Days', 'Siku'), (loan) => loan.daysInArrears ?? 0, {
          // A missing number of days is shown as 0 and gets no danger tone, because undefined is
          // not greater than 0. One day late is enough for the tone.
          tone: (loan) => loan.daysInArrears > 0 && 'danger',
        }),
        badgeColumn(WORDS.status(), (loan) => statusLook(loan.status)),
      ]}
      empty={lang('No loans', 'Hakuna mikopo')}
    />
  );
}

function Payments({ payments, loans }: BranchRecords) {
  // A payment carries only the id of its loan. This map gives each row the readable loan number
  // without searching the loans again for every payment.
  const loanNumbers = new Map(loans.map(({ loanId, loanNumber }) => [loanId, loanNumber]));
  return (
    <RecordList<Payment>
      source={payments}
      rowKey={({ paymentId }) => paymentId}
      columns={[
        textColumn(lang('Payment #', 'Malipo'), (payment) => payment.paymentNumber, {
          strong: true,
          // A payment for a loan that is not among the branch's loans finds no entry, so its
          // detail is undefined.
          detail: (payment) => loanNumbers.get(payment.loanId),
        }),
        dateColumn(WORDS.date(), (payment) => payment.paymentDate),
        amountColumn(WORDS.total(), (payment) => payment.totalAmount),
        textColumn(WORDS.method(), (payment) => paymentMethods.label(payment.method)),
        badgeColumn(WORDS.status(), (payment) => statusLook(payment.status)),
      ]}
      empty={lang('No payments', 'Hakuna malipo')}
    />
  );
}

/**
 * A member for whom roleOf finds no role is labelled with the role 'staff', so the badge has a
 * role to name.
 */
function Staff({ staff }: BranchRecords) {
  return (
    <RecordList<TeamMember>
      source={staff}
      rowKey={({ userId }) => userId}
      columns={[
        textColumn<TeamMember>(WORDS.name(), memberDisplayName, { strong: true }),
        textColumn(WORDS.email(), (member) => member.email, { phone: 'wide' }),
        badgeColumn(lang('Role', 'Jukumu'), (member) => ({ label: roleLabel(roleOf(member) || 'staff') })),
      ]}
      empty={lang('No staff', 'Hakuna watumishi')}
    />
  );
}

/**
 * The heading comes from the branch given by the caller, and the tabs from the loaded records. The
 * counts are the full lengths of the lists, before anything a list may filter. A branch without a
 * status takes the active look.
 */
function describe(branch: Branch, records: BranchRecords): RecordLook {
  const { clients, loans, payments, staff } = records;
  return {
    name: branch.name,
    description: dotted(branch.location, branch.managerEmail),
    badge: statusLook(branch.status ?? 'active'),
    tabs: [
      { id: 'overview', label: WORDS.overview(), content: <Overview {...records} /> },
      { id: 'clients', label: lang('Clients', 'Wateja'), count: clients.length, content: <Clients {...records} /> },
      { id: 'loans', label: lang('Loans', 'Mikopo'), count: loans.length, content: <Loans {...records} /> },
      { id: 'payments', label: lang('Payments', 'Malipo'), count: payments.length, content: <Payments {...records} /> },
      { id: 'staff', label: lang('Staff', 'Wafanyakazi'), count: staff.length, content: <Staff {...records} /> },
      { id: 'reports', label: WORDS.reports(), content: <BranchReports branchId={branch.branchId} /> },
    ],
  };
}

/**
 * The resource hook is called inside the function given to openDialog, so that it runs while the
 * dialog renders. Called straight from a click, it would have no component to belong to. The
 * function returns at once and does not tell its caller when the drawer closes.
 */
export function viewBranchProfile(branch: Branch): void {
  void openDialog(() => (
    <RecordDrawer
      size="wide"
      kind={WORDS.branch()}
      source={useResource(() => loadRecords(branch.branchId))}
      describe={(records) => describe(branch, records)}
    />
  ));
}
