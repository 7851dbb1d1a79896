/*
 * Shows the dashboard's screen: a greeting, a branch filter, the business overview and, further
 * down, the operations map. The sources are fetched once per render and shared by the overview and
 * the map, so both show the same data. The year's results also serve as the test of access: if the
 * server refuses them, one message replaces all the figures.
 */
import { LockKeyhole } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { getActiveBranchId } from '#core/session/active-location.ts';
import { companyName, memberName } from '#core/session/session-store.ts';
import { BusinessOverview } from '#features/business-overview/business-overview.tsx';
import { applyBranchChange, knownBranches } from '#shell/switchers/scope-change.ts';
import { WORDS } from '#ui/common-words.ts';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { ScreenNextStep } from '#ui/feedback/next-step.tsx';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { WhenNear } from '#ui/when-near.tsx';
import { dashboardSources, yearsResults } from './dashboard-sources.ts';
import { nextStep } from './next-step.ts';
import { OperationsMap } from './operations-map/operations-map.tsx';

function BranchFilter() {
  // A branch without a name is listed under its id, so that no option is blank.
  const branches = knownBranches.value.map(({ branchId, name }) => ({
    value: branchId,
    label: name || branchId,
  }));
  // With fewer than two branches there is nothing to choose between.
  if (branches.length < 2) return null;
  // No active branch is shown as the option "all", because the select needs a value that matches
  // one of its options. The same word goes to applyBranchChange when that option is chosen.
  return (
    <div class="vxmh-repeat">
      <FilterSelect
        id="branch-filter"
        label={lang('Branch filter', 'Chuja kwa tawi')}
        options={[{ value: 'all', label: lang('All Branches', 'Matawi Yote') }, ...branches]}
        value={getActiveBranchId() || 'all'}
        onChange={applyBranchChange}
      />
    </div>
  );
}

/** One sentence in place of a refusal on every card. */
function NoFigures() {
  return (
    <EmptyState
      icon={LockKeyhole}
      title={lang('These figures are not open to you', 'Huna ruhusa ya kuona takwimu hizi')}
    >
      {lang(
        'They come from the company’s books. Choose an app from the menu to start your work.',
        'Zinatoka kwenye vitabu vya kampuni. Chagua programu kwenye menyu uanze kazi yako.',
      )}
    </EmptyState>
  );
}

export function View() {
  const sources = dashboardSources();
  const books = yearsResults.state.value;
  // Only a 403 counts as a refusal. After any other failure the cards stay, and each source can
  // still show what it has.
  const isRefused = books.status === 'failed' && books.failure.status === 403;
  // Takes the part before the first space. A name without a space is used whole.
  const [firstName] = memberName().split(' ');
  // The export code is imported on the first download, so opening the dashboard does not load it.
  // The map is wrapped in WhenNear because it stands below the overview.
  return (
    <Screen
      title={WORDS.dashboard()}
      description={lang(
        `Welcome, ${firstName}. This is how ${companyName()} stands today.`,
        `Karibu, ${firstName}. Hii ndiyo hali ya ${companyName()} leo.`,
      )}
      controls={<BranchFilter />}
    >
      {isRefused ? (
        <NoFigures />
      ) : (
        <>
          <ScreenNextStep step={nextStep()} />
          <BusinessOverview
            sources={sources}
            onDownload={async (type) => (await import('./report-downloads.ts')).exportReport(type)}
          />
          <WhenNear>
            <OperationsMap sources={sources} />
          </WhenNear>
        </>
      )}
    </Screen>
  );
}
