import { signal } from '@preact/signals';
import { today } from '#contract/calendar-day.ts';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { randomUuid } from '#core/uuid.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { vxAlert } from '#ui/overlay/questions.tsx';
import type { LocalTask } from '../tasks/local-task.ts';
import { findTask } from '../tasks/task-store.ts';
import { logTime } from './time-entries.ts';
import { hoursFrom } from './time-rules.ts';

export const timed = signal<{ task: LocalTask; entryId: string }>();
export const elapsedSeconds = signal(0);
export const isRunning = signal(false);

let tick: ReturnType<typeof setInterval> | undefined;

function pauseTimer(): void {
  clearInterval(tick);
  isRunning.value = false;
}

/** The clock is read, not the ticks counted: a hidden window gets few of those. */
export function toggleTimer(): void {
  if (!timed.value) {
    return void vxAlert(
      lang('Select a task first by clicking on it in the task list.', 'Chagua kazi kwanza kwa kuibofya kwenye orodha.'),
    );
  }
  if (isRunning.value) return pauseTimer();
  const startedAt = Date.now() - elapsedSeconds.value * 1000;
  tick = setInterval(() => (elapsedSeconds.value = Math.floor((Date.now() - startedAt) / 1000)), 1000);
  isRunning.value = true;
}

/** Answers false when the time could not be logged; it then stays on the clock. */
export async function stopTimer(): Promise<boolean> {
  if (!timed.value || elapsedSeconds.value === 0) return true;
  const { task, entryId: id } = timed.value;
  const logged = { id, hours: hoursFrom(elapsedSeconds.value), date: today(), description: 'Timer logged' };
  pauseTimer();
  const isLogged = await runRequest({
    // It may have been renamed while it was timed.
    request: () => logTime(findTask(task.id) ?? task, logged),
    success: lang('Time logged successfully!', 'Muda umerekodiwa!'),
  });
  if (!isLogged) return false;
  // Start may have been pressed again while the time was being logged.
  pauseTimer();
  timed.value = undefined;
  elapsedSeconds.value = 0;
  return true;
}

export async function startTimerForTask(task: LocalTask): Promise<void> {
  showSection('time');
  if (!(await stopTimer())) return;
  pauseTimer();
  timed.value = { task, entryId: randomUuid() };
  toggleTimer();
}
