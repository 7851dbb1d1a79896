/*
 * Shows an employee's onboarding or offboarding checklist in a dialog, with a progress bar and a
 * box to tick for each task. The dialog holds the chosen journey, Checklist reads the tasks for
 * it, and Task saves one tick at a time. After a saved tick the list is reloaded, so the progress
 * is counted from stored statuses and not from the boxes. A journey without tasks offers a button
 * to start it.
 */
import { useSignal } from '@preact/signals';
import type { JourneyType, LifecycleTask } from '#contract/hr-payroll/checklist.ts';
import type { Employee } from '#contract/hr-payroll/employee.ts';
import { wholePercentOf } from '#contract/numbers.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { dueText } from '#features/hr/detail-line.ts';
import { SLIMMEST_BAR } from '#features/hr/goal-card.tsx';
import { hrData } from '#features/hr/hr-data.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { Segmented } from '#ui/screen/tabs.tsx';
import { vocabulary } from '#ui/vocabulary.ts';

const journeys = vocabulary<JourneyType>({
  onboarding: ['Onboarding', 'Kuanza Kazi'],
  offboarding: ['Offboarding', 'Kuacha Kazi'],
});

function Task({ task, onSaved }: { task: LifecycleTask; onSaved: () => Promise<unknown> }) {
  // Holds the tick the user has just made, so the box answers before the server does. Undefined
  // means that the stored status decides.
  const wanted = useSignal<boolean | undefined>(undefined);
  const isDone = wanted.value ?? task.status === 'completed';

  async function tick(ticked: boolean) {
    wanted.value = ticked;
    const isSaved = await runRequest({
      request: () =>
        hrData.call('POST /hr-payroll/lifecycle-tasks/:taskId/status', {
          params: task,
          body: { status: ticked ? 'completed' : 'pending', completedByUserId: actingUserId() },
        }),
      failure: () => lang('Update failed', 'Imeshindwa kusasisha'),
    });
    // The wish is dropped only after the reload has finished; dropped earlier, the box would fall
    // back to the old status for a moment. If saving failed the reload is skipped, and clearing
    // the wish returns the box to what is stored.
    if (isSaved) await onSaved();
    wanted.value = undefined;
  }

  return (
    <CheckboxField value={isDone} onChange={tick} hint={dotted(task.assigneeRole, dueText(task.dueDate))}>
      {isDone ? <s>{task.title}</s> : task.title}
    </CheckboxField>
  );
}

function Checklist({ employeeId, journeyType }: { employeeId: string; journeyType: JourneyType }) {
  // The same pair is the query that reads the tasks and the body that starts the journey, so both
  // concern the same checklist.
  const journey = { employeeId, journeyType };
  const tasks = hrData.useList('GET /hr-payroll/lifecycle-tasks', 'tasks?', { query: journey });
  const name = journeys.label(journeyType);

  const start = () =>
    runRequest({
      request: () => hrData.call('POST /hr-payroll/lifecycle-journeys', { body: journey }),
      success: lang(`${journeyType} checklist created`, `Orodha ya ${name} imeundwa`),
      failure: lang('Failed to start', 'Imeshindwa kuanza'),
    });
  const notStarted = (
    <EmptyState
      compact
      action={
        <Button variant="primary" onClick={start}>
          {lang(`Start ${name} Checklist`, `Anza Orodha ya ${name}`)}
        </Button>
      }
    >
      {lang(`No ${journeyType} checklist yet.`, `Bado hakuna orodha ya ${name}.`)}
    </EmptyState>
  );

  return (
    <Loaded resource={tasks}>
      {(all) => {
        // No tasks is taken to mean that the journey was not started. Returning here also keeps
        // the division below from having a total of zero.
        if (all.length === 0) return notStarted;
        const done = all.filter(({ status }) => status === 'completed').length;
        // With 1 of 4 tasks completed this is 25, and the detail reads 1/4 (25%). The minimum
        // applies to the bar alone, so with nothing done the text still says 0%.
        const percent = wholePercentOf(done, all.length);
        return (
          <Stack id="lc-body" gap="small">
            <Progress
              label={lang('Progress', 'Maendeleo')}
              tone="success"
              value={Math.max(SLIMMEST_BAR, percent)}
              detail={`${done}/${all.length} (${percent}%)`}
            />
            {all.map((task) => (
              <Task key={task.taskId} task={task} onSaved={() => tasks.reload()} />
            ))}
          </Stack>
        );
      }}
    </Loaded>
  );
}

function ChecklistDialog({ employee }: { employee: Employee }) {
  // The status only picks the journey shown first: offboarding for a terminated employee,
  // onboarding for the rest. After that the switch decides.
  const journeyType = useSignal<JourneyType>(employee.status === 'terminated' ? 'offboarding' : 'onboarding');
  const title = lang('Checklists', 'Orodha za Hatua');
  return (
    <Dialog title={title} description={employee.fullName}>
      <Segmented
        label={title}
        options={journeys.options()}
        value={journeyType.value}
        onChange={(type) => (journeyType.value = type)}
      />
      <Checklist employeeId={employee.employeeId} journeyType={journeyType.value} />
    </Dialog>
  );
}

/**
 * The dialog keeps the employee record it was opened with; only the tasks are read anew.
 */
export function openChecklist(employee: Employee) {
  return openDialog(() => <ChecklistDialog employee={employee} />);
}
