import { activeLocations } from '#contract/company/location.ts';
import { lang } from '#core/language.ts';
import { getActiveBranchId } from '#core/session/active-location.ts';
import { companyName, memberName } from '#core/session/session-store.ts';
import { BusinessOverview } from '#features/business-overview/business-overview.tsx';
import { applyBranchChange, knownBranches } from '#shell/switchers/scope-change.ts';
import { WORDS } from '#ui/common-words.ts';
import { FilterSelect } from '#ui/filter-select.tsx';
import { Screen } from '#ui/screen.tsx';
import { WhenNear } from '#ui/when-near.tsx';
import { dashboardSources } from './dashboard-sources.ts';
import { OperationsMap } from './operations-map/operations-map.tsx';

function BranchFilter() {
  const branches = activeLocations(knownBranches.value).map(({ branchId, name }) => ({
    value: branchId,
    label: name || branchId,
  }));
  if (branches.length < 2) return null;
  return (
    <FilterSelect
      id="branch-filter"
      label={lang('Branch filter', 'Chuja kwa tawi')}
      options={[{ value: 'all', label: lang('All Branches', 'Matawi Yote') }, ...branches]}
      value={getActiveBranchId() || 'all'}
      onChange={applyBranchChange}
    />
  );
}

export function View() {
  const sources = dashboardSources();
  const [firstName] = memberName().split(' ');
  return (
    <Screen
      title={WORDS.dashboard()}
      description={lang(
        `Welcome, ${firstName}. This is how ${companyName()} stands today.`,
        `Karibu, ${firstName}. Hii ndiyo hali ya ${companyName()} leo.`,
      )}
      controls={<BranchFilter />}
    >
      <BusinessOverview
        sources={sources}
        onDownload={async (type) => (await import('./report-downloads.ts')).exportReport(type)}
      />
      <WhenNear>
        <OperationsMap sources={sources} />
      </WhenNear>
    </Screen>
  );
}
