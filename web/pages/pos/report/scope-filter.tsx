/*
 * Draws the period and branch pickers and writes each choice to the shared scope, from which the
 * dashboard is loaded anew. Both handlers copy the old scope first, so a new period keeps the
 * branch and a new branch keeps the period.
 */
import { BranchSelect } from '#features/branch-select.tsx';
import { chosenPeriod, type PeriodChoice } from '#ui/period/period-options.ts';
import { PeriodPicker } from '#ui/period/period-picker.tsx';
import { periodOptions, scope, scopeBranchId } from './pos-data.ts';

/** A custom range starts from the days last shown, and needs both of its days. */
function choosePeriod(choice: PeriodChoice): void {
  if (!choice.start || !choice.end) return;
  // A preset's days are worked out afresh and spread last, over those in the choice. For a custom
  // range this is undefined, which spreads to nothing and leaves the chosen days alone.
  const days = choice.type === 'custom' ? undefined : chosenPeriod(periodOptions(), choice);
  scope.value = { ...scope.value, ...choice, ...days };
}

export function ScopeFilter() {
  return (
    <>
      <PeriodPicker
        ids={{ type: 'preset', start: 'dateFrom', end: 'dateTo' }}
        options={periodOptions()}
        value={scope.value}
        onChange={choosePeriod}
      />
      <BranchSelect
        id="branchFilter"
        value={scopeBranchId()}
        onChange={(branchId) => (scope.value = { ...scope.value, branchId })}
      />
    </>
  );
}
