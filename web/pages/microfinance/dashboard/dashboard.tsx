/*
 * Draws the dashboard for the signed-in user's role. The roles are turned into a lens, and the
 * lens decides the title, the work figures and which optional blocks appear. The same dashboard
 * resource feeds the branch picker in the header and the blocks below it. Picking a branch goes
 * through `viewBranch`, which stores the choice and reloads the resource.
 */
import { rolesOf } from '#contract/auth/role-access.ts';
import { type Dashboard, type Lens, lensOf } from '#contract/microfinance/reports/portfolio.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { actor } from '#core/session/session-store.ts';
import { WORDS } from '#ui/common-words.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { ScreenNextStep } from '#ui/feedback/next-step.tsx';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { mfCan } from '../access.ts';
import { LOAN_WORDS } from '../loans/loan-words.ts';
import { branchName } from '../names.ts';
import { branchView, dashboard, viewBranch } from './dashboard-data.ts';
import { nextStep } from './home-figures.ts';
import { LENSES, scopeNote } from './lenses.ts';
import { BranchContribution, PortfolioCharts, PortfolioFigures } from './portfolio-cards.tsx';
import { ApprovedCard, PendingCard } from './waiting-applications.tsx';
import { WorkFigures } from './work-figures.tsx';

/**
 * These three import their forms when pressed, so opening the dashboard does not load the forms of
 * other folders.
 */
const newApplication = async () => void (await import('../applications/application-form.tsx')).newApplication();
const newClient = async () => void (await import('../clients/client-form.tsx')).newClient();
const recordPayment = async () => void (await import('../payments/payment-actions.tsx')).recordPayment();

/**
 * The empty value stands for all branches, matching the empty `branchView`. Reading the signal
 * here keeps the picker on the branch in force, even when a reply resets it.
 */
function BranchPicker({ branchIds }: { branchIds: string[] }) {
  return (
    <FilterSelect
      id="dash-branch-filter"
      label={WORDS.branch()}
      value={branchView.value}
      onChange={viewBranch}
      options={[
        { value: '', label: lang('All branches', 'Matawi yote') },
        ...branchIds.map((value) => ({ value, label: branchName(value) })),
      ]}
    />
  );
}

/**
 * The portfolio figures, work figures and pending applications appear under every lens; the rest
 * depend on `shows`.
 */
function Blocks({ lens, data }: { lens: Lens; data: Dashboard }) {
  const { kpis, shows } = LENSES[lens];
  // The institution lens gets the branch table even with a single branch. The branch lens needs at
  // least two rows, since one row would only repeat the cards above.
  const comparesBranches = shows.includes('branches') && (lens === 'institution' || data.branches.length > 1);
  return (
    <>
      <PortfolioFigures data={data} withProfit={shows.includes('profit')} />
      <WorkFigures keys={kpis} figures={data.figures} />
      {shows.includes('charts') && <PortfolioCharts data={data} />}
      {shows.includes('approved') && <ApprovedCard approved={data.approved} />}
      <PendingCard pending={data.pending} />
      {comparesBranches && <BranchContribution rows={data.branches} />}
    </>
  );
}

export function View() {
  useFresh(dashboard);
  // Reads the `actor` signal, so the lens is worked out from the roles of the current session.
  const lens = lensOf(rolesOf(actor.value));
  const { title, shows } = LENSES[lens];
  // Empty until the figures arrive, which also keeps the picker away: it needs more than one
  // branch.
  const branchIds = dashboard.data?.branches.map(({ branchId }) => branchId) ?? [];
  // Governs both the new application and the new client action. Recording a payment has a
  // permission of its own.
  const mayRegister = mfCan('manage_clients');
  return (
    <Screen
      title={title()}
      description={branchView.value ? branchName(branchView.value) : scopeNote(lens, branchIds.map(branchName))}
      controls={shows.includes('picker') && branchIds.length > 1 && <BranchPicker branchIds={branchIds} />}
      mainAction={mayRegister && { label: lang('New application', 'Ombi jipya'), run: newApplication }}
      moreActions={[
        mayRegister && { label: lang('New client', 'Mteja mpya'), run: newClient },
        mfCan('record_payment') && { label: LOAN_WORDS.recordPayment(), run: recordPayment },
      ]}
    >
      <ScreenNextStep step={nextStep()} />
      <Loaded resource={dashboard}>{(data) => <Blocks lens={lens} data={data} />}</Loaded>
    </Screen>
  );
}
