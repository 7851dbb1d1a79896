/*
 * Sums up how an employee stands: their assigned and completed tasks, the share completed, and
 * their goals. Goals and tasks are loaded together as one resource, so Standing is drawn only when
 * both are there and needs no half-loaded state. Goals pass through goalOf first, which brings the
 * served records to the shape that GoalCard takes.
 */
import { Target } from 'lucide-preact';
import type { Goal } from '#contract/hr-payroll/goal.ts';
import type { OwnGoal } from '#contract/hr-payroll/self-service-requests.ts';
import { wholePercentOf } from '#contract/numbers.ts';
import type { ListedTask } from '#contract/teamwork/task.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { Text } from '#ui/display/text.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import type { Tone } from '#ui/theme/tone.ts';
import { GoalCard } from '../goal-card.tsx';
import { loadTasks, selfService, type PanelProps } from './portal-data.ts';

/**
 * Both limits belong to the better tone: 70 is success, 69 and 40 are warning, 39 is danger.
 */
function completionTone(percent: number): Tone {
  if (percent >= 70) return 'success';
  return percent >= 40 ? 'warning' : 'danger';
}

function Standing({ goals, tasks }: { goals: Goal[]; tasks: ListedTask[] }) {
  const completed = tasks.filter(({ status }) => status === 'completed').length;
  // The share is of all listed tasks, failed and cancelled ones included. With 3 of 4 completed it
  // is 75, which completionTone shows as success.
  const completion = wholePercentOf(completed, tasks.length);
  return (
    <>
      <KpiStrip>
        <KpiCard label={lang('Tasks assigned', 'Kazi ulizopangiwa')} value={tasks.length} />
        <KpiCard label={lang('Tasks completed', 'Kazi zilizokamilika')} value={completed} />
        <KpiCard
          label={lang('Completion', 'Ukamilishaji')}
          value={<Text tone={completionTone(completion)}>{completion}%</Text>}
        />
        <KpiCard label={lang('Active goals', 'Malengo yaliyopo')} value={goals.length} />
      </KpiStrip>
      <h2>{lang('My goals & OKRs', 'Malengo yangu')}</h2>
      {goals.length === 0 && (
        <EmptyState compact icon={Target}>
          {lang(
            'No goals set yet. Your manager assigns these in HR & Payroll → Performance.',
            'Bado hakuna malengo. Meneja wako huyaweka kwenye Wafanyakazi na Mishahara → Utendaji.',
          )}
        </EmptyState>
      )}
      <Grid>
        {goals.map((goal) => (
          <GoalCard key={goal.goalId} goal={goal} />
        ))}
      </Grid>
    </>
  );
}

/**
 * Progress that was not served counts as 0. The value reached may come as current or currentValue;
 * current wins even when it is 0, and currentValue is taken out so that it does not travel on in
 * the result.
 */
const goalOf = ({ progress = 0, current, currentValue, ...goal }: OwnGoal): Goal => ({
  ...goal,
  progress,
  current: current ?? currentValue,
});

export function Performance({ me }: PanelProps) {
  const performance = useResource(async () => {
    // The two requests run side by side. For a profile without a user id or tenant, loadTasks
    // succeeds with an empty list, so the goals still show.
    const [goals, tasks] = await Promise.all([selfService.rows('GET /hr-payroll/me/goals', 'goals?'), loadTasks(me)]);
    // A failure of the tasks is returned as it stands, and is the one reported if both fail. Only
    // after this check may tasks.data be read.
    return tasks.ok ? mapResult(goals, (own) => ({ goals: own.map(goalOf), tasks: tasks.data })) : tasks;
  });
  return <Loaded resource={performance}>{(figures) => <Standing {...figures} />}</Loaded>;
}
