import { computed, effect, signal } from '@preact/signals';
import { calendarDay, today } from '#contract/calendar-day.ts';
import { keepSignals } from '#core/drafts/keep-signals.ts';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { randomUuid } from '#core/uuid.ts';
import { askAndSend } from '#ui/actions/ask-and-send.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { vxAlert } from '#ui/overlay/questions.tsx';
import type { LocalTask } from '../tasks/local-task.ts';
import { findTask } from '../tasks/task-store.ts';
import { logTime } from './time-entries.ts';
import { hoursFrom } from './time-rules.ts';

interface Timed {
  task: LocalTask;
  entryId: string;
  /** Before the last start. */
  seconds: number;
  /** Absent while it is paused. */
  startedAt?: number | undefined;
  /** The day on which it was started, if it then ran past midnight. */
  overnightSince?: string | undefined;
}

/** It runs on while the page is closed. */
export const timed = signal<Timed>();
keepSignals('task-timer', { timed }, { isOnlyOne: true });

const moment = signal(Date.now());
export const isRunning = computed(() => timed.value?.startedAt !== undefined);
export const elapsedSeconds = computed(() => {
  const { seconds = 0, startedAt = Infinity } = timed.value ?? {};
  return seconds + Math.max(0, Math.floor((moment.value - startedAt) / 1000));
});

/** The clock is read, not the ticks counted: a hidden window gets few of those. */
const readClock = () => void (moment.value = Date.now());

effect(() => {
  if (!isRunning.value) return undefined;
  const tick = setInterval(readClock, 1000);
  return () => clearInterval(tick);
});

function pauseTimer(): void {
  const { value } = timed;
  if (value?.startedAt === undefined) return;
  readClock();
  const startDay = calendarDay(new Date(value.startedAt));
  timed.value = {
    ...value,
    seconds: elapsedSeconds.value,
    startedAt: undefined,
    overnightSince: value.overnightSince ?? (startDay === today() ? undefined : startDay),
  };
}

export function toggleTimer(): void {
  if (!timed.value) {
    return void vxAlert(
      lang('Select a task first by clicking on it in the task list.', 'Chagua kazi kwanza kwa kuibofya kwenye orodha.'),
    );
  }
  if (isRunning.value) return pauseTimer();
  readClock();
  timed.value = { ...timed.value, startedAt: Date.now() };
}

/** Nobody works through the night, so the clock says little. */
async function askAndLog({ entryId: id, overnightSince: date = today() }: Timed, task: LocalTask): Promise<boolean> {
  const sent = await askAndSend({
    title: lang('The timer ran overnight', 'Kipima muda kiliendelea usiku kucha'),
    question: lang(`How many hours did you work on ${task.title}?`, `Ulifanya kazi ya ${task.title} kwa saa ngapi?`),
    check: (answer) =>
      !(Number(answer) > 0 && Number(answer) <= 24) && lang('Enter the hours, such as 2.5.', 'Weka saa, mfano 2.5.'),
    request: (answer) => logTime(task, { id, hours: Number(answer), date, description: 'Timer logged' }),
    success: lang('Time logged successfully!', 'Muda umerekodiwa!'),
  });
  return sent !== undefined;
}

/** Answers false when the time could not be logged; it then stays on the clock. */
export async function stopTimer(): Promise<boolean> {
  readClock();
  if (!timed.value || elapsedSeconds.value === 0) return true;
  pauseTimer();
  const stopped = timed.value;
  // It may have been renamed while it was timed.
  const task = findTask(stopped.task.id) ?? stopped.task;
  const logged = { id: stopped.entryId, hours: hoursFrom(elapsedSeconds.value), date: today() };
  const isLogged = stopped.overnightSince
    ? await askAndLog(stopped, task)
    : await runRequest({
        request: () => logTime(task, { ...logged, description: 'Timer logged' }),
        success: lang('Time logged successfully!', 'Muda umerekodiwa!'),
      });
  if (isLogged) timed.value = undefined;
  return isLogged;
}

export async function startTimerForTask(task: LocalTask): Promise<void> {
  showSection('time');
  if (!(await stopTimer())) return;
  timed.value = { task, entryId: randomUuid(), seconds: 0 };
  toggleTimer();
}
