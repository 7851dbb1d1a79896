/*
 * Shows the goals as cards, with a filter by owner and a button for a new goal. View keeps the
 * chosen employee in a signal and narrows the loaded list to that owner, and GoalCards draws what
 * remains. The changes themselves are made by the dialogs and requests of goal-actions.
 */
import { useSignal } from '@preact/signals';
import { Target, X } from 'lucide-preact';
import type { Goal } from '#contract/hr-payroll/goal.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { GoalCard } from '#features/hr/goal-card.tsx';
import { distinctName, employees } from '#features/hr/people.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { deleteGoal, goals, openGoalDialog, updateGoalProgress } from './goal-actions.tsx';

function GoalCards({ shown }: { shown: Goal[] }) {
  // Reached both when there are no goals at all and when the chosen employee has none.
  if (shown.length === 0) {
    return (
      <EmptyState icon={Target}>
        {lang(
          'No goals yet. Click “+ New Goal” to set one.',
          'Bado hakuna malengo. Bofya “+ Lengo Jipya” kuweka moja.',
        )}
      </EmptyState>
    );
  }
  // Built for each goal, so that each pair of buttons acts on its own card's goal.
  const buttons = (goal: Goal) => (
    <>
      <IconButton icon={X} size="small" label={lang('Delete goal', 'Futa lengo')} onClick={() => deleteGoal(goal)} />
      <Button size="small" onClick={() => void updateGoalProgress(goal)}>
        {lang('Update', 'Sasisha')}
      </Button>
    </>
  );
  return (
    <Grid id="goalsList" columns={3}>
      {shown.map((goal) => (
        <GoalCard key={goal.goalId} goal={goal} owner={distinctName(goal)} footer={buttons(goal)} />
      ))}
    </Grid>
  );
}

export function View() {
  useFresh(goals);
  // Holds an employeeId, or the empty string for everybody, which the filter below treats as no
  // restriction.
  const chosen = useSignal('');
  const owner = chosen.value;
  // Until the employees have loaded, the filter offers only "All Employees". Someone without a
  // full name is listed by employee number.
  const staff = (employees.data ?? []).map(({ employeeId, fullName, employeeNumber }) => ({
    value: employeeId,
    label: fullName || employeeNumber,
  }));
  const everybody = lang('All Employees', 'Wafanyakazi Wote');
  const ownerFilter = (
    <FilterSelect
      id="goalEmpFilter"
      label={everybody}
      options={[{ value: '', label: everybody }, ...staff]}
      value={owner}
      onChange={(id) => (chosen.value = id)}
    />
  );
  return (
    <Screen
      id="tab-performance"
      title={lang('Performance', 'Utendaji')}
      mainAction={{ label: lang('New Goal', 'Lengo Jipya'), run: () => void openGoalDialog() }}
      controls={ownerFilter}
    >
      <Loaded resource={goals}>
        {(all) => <GoalCards shown={all.filter(({ employeeId }) => !owner || employeeId === owner)} />}
      </Loaded>
    </Screen>
  );
}
