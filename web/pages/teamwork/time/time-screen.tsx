/*
 * Shows the member's own working time as a timer, totals, a weekly timesheet and a list of
 * entries, and lets hours be entered by hand. Timer and dialog both end in `logTime`, which
 * changes `timeEntries`. The summary, the timesheet and the list read the member's share of those
 * through `ownEntries`, so a logged or deleted entry reaches all three. What is being timed lives
 * in signals outside the components, so it does not depend on this screen staying open.
 */
import { ClockPlus, Pause, Play, Square } from 'lucide-preact';
import { today } from '#contract/calendar-day.ts';
import { inOrder } from '#contract/in-order.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { randomUuid } from '#core/uuid.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Text } from '#ui/display/text.tsx';
import { dataOf, Loaded, partOf } from '#ui/feedback/loaded.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { SearchSelectField } from '#ui/form/search-select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { Grid, Row, Stack } from '#ui/screen/layout.tsx';
import { dateColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { isDone } from '../tasks/local-task.ts';
import { TaskScreen } from '../tasks/task-screen.tsx';
import { findTask, tasks } from '../tasks/task-store.ts';
import { TASK_WORDS } from '../tasks/task-terms.ts';
import { logTime, ownEntries, timeEntries } from './time-entries.ts';
import { clockText, hoursOn, type TimeEntry, totalHours, weekOf } from './time-rules.ts';
import { elapsedSeconds, isRunning, startTimerForTask, stopTimer, timed, toggleTimer } from './timer.ts';
import { Timesheet } from './timesheet.tsx';
import './time-screen.css';

/**
 * Finished tasks are not offered for logging. The titles are read at each call, so the list
 * follows the tasks.
 */
const openTaskOptions = () =>
  tasks.all.filter((task) => !isDone(task)).map(({ id, title }) => ({ value: id, label: title }));
const selectTask = () => lang('Select task...', 'Chagua kazi...');
const logLabel = () => lang('Log time', 'Rekodi muda');
const hoursLabel = () => lang('Hours', 'Saa');

export function logTimeManual(): void {
  // Drawn once for each opened dialog, not for each submit. If a reply is lost and the member
  // sends again, `logTime` finds the same id and replaces the entry instead of counting the hours
  // twice.
  const id = randomUuid();
  void openFormDialog({
    title: logLabel(),
    initial: { taskId: '', hours: 0, date: today(), description: '' },
    submit({ taskId, hours, date, description }) {
      const task = findTask(taskId);
      // The initial `taskId` is empty and finds no task, so this covers a choice never made as
      // well as a task that has gone since. Zero hours, the initial value, are turned down too. In
      // either case a sentence is returned and nothing is logged.
      if (!task || hours <= 0)
        return lang('Please select a task and enter hours.', 'Tafadhali chagua kazi na uweke saa.');
      // A date that was cleared falls back to today.
      return logTime(task, { id, hours, date: date || today(), description: description.trim() });
    },
    body: ({ fields }) => (
      <>
        <SearchSelectField
          id="logTask"
          field={fields.taskId}
          label={TASK_WORDS.task()}
          placeholder={selectTask()}
          options={openTaskOptions()}
          wide
        />
        <NumberField id="logHours" field={fields.hours} label={hoursLabel()} />
        <DateField id="logDate" field={fields.date} label={WORDS.date()} />
        <TextField id="logDesc" field={fields.description} label={WORDS.description()} wide />
      </>
    ),
  });
}

/**
 * A component of its own, because it alone reads `elapsedSeconds`. While the timer runs, the tick
 * each second then redraws this span and not the whole card with its task options.
 */
function Clock() {
  return (
    <span id="timerDisplay" class="task-clock figure" role="timer">
      {clockText(elapsedSeconds.value)}
    </span>
  );
}

function TimerCard() {
  // The copy held by the timer, taken when timing began. If that task has been finished meanwhile,
  // `openTaskOptions` leaves it out, so the field below puts it back in front; otherwise its value
  // would match no option.
  const task = timed.value?.task;
  // Switching tasks does not lose time: `startTimerForTask` first stops the timer and logs what
  // has run for the former task. If that cannot be logged, the former task stays on the clock, and
  // the field goes on showing it since its value comes from `timed`. An id that finds no task
  // changes nothing.
  function start(taskId: string) {
    const chosen = findTask(taskId);
    if (chosen) void startTimerForTask(chosen);
  }
  return (
    <Card title={lang('Timer', 'Kipima muda')}>
      <Stack gap="small">
        <Row justify="between">
          <Clock />
          <Row>
            <Button id="timerBtn" icon={isRunning.value ? Pause : Play} onClick={toggleTimer}>
              {isRunning.value ? lang('Pause', 'Sitisha') : lang('Start', 'Anza')}
            </Button>
            <Button icon={Square} disabled={!task} onClick={stopTimer}>
              {lang('Stop & log', 'Simamisha na urekodi')}
            </Button>
          </Row>
        </Row>
        <SearchSelectField
          label={
            task
              ? lang('Tracking time for:', 'Unapima muda wa:')
              : lang('No task selected', 'Hakuna kazi iliyochaguliwa')
          }
          placeholder={selectTask()}
          options={
            task && isDone(task) ? [{ value: task.id, label: task.title }, ...openTaskOptions()] : openTaskOptions()
          }
          value={task?.id ?? ''}
          onChange={start}
        />
      </Stack>
    </Card>
  );
}

function Summary({ entries }: { entries: readonly TimeEntry[] }) {
  if (entries.length === 0)
    return <Text tone="neutral">{lang('No time entries yet', 'Bado hakuna muda uliorekodiwa')}</Text>;
  // One decimal is kept here, while the list of entries shows hours as logged: 7.75 reads 7.8h in
  // the summary and 7.75h in its row. Sums are taken before rounding, so the shown figures need
  // not add up exactly.
  const fact = (label: string, hours: number) => ({ label, value: `${hours.toFixed(1)}h` });
  return (
    <Facts
      layout="rows"
      facts={[
        fact(lang('Today', 'Leo'), hoursOn(entries, [today()])),
        fact(lang('This Week', 'Wiki Hii'), hoursOn(entries, weekOf(today()))),
        { ...fact(lang('All Time', 'Muda Wote'), totalHours(entries)), strong: true },
      ]}
    />
  );
}

export function deleteTimeEntry(id: string) {
  return runRequest({
    confirm: { message: lang('Delete this time entry?', 'Futa muda huu?'), danger: true, okText: WORDS.delete() },
    // The filter runs over everybody's entries, not only the member's, because the changed list
    // replaces the whole. Passing `ownEntries` here would drop the others.
    request: () => timeEntries.change((all) => all.filter((entry) => entry.id !== id)),
  });
}

/**
 * The second entry is compared with the first, which turns the order round to latest first. It
 * goes by when an entry was logged, not by the day worked: hours entered today for last Monday
 * stand on top. `toSorted` copies, so the array shared with the summary and timesheet keeps its
 * order.
 */
const newestFirst = partOf(ownEntries, (all) =>
  all.toSorted((first, second) => inOrder(second.createdAt, first.createdAt)),
);

export function View() {
  useFresh(timeEntries.pulled);
  // The timesheet takes plain entries rather than a resource, so it is left out while there are
  // none to hand over. The summary and the list are given the resource itself.
  const own = dataOf(ownEntries);
  return (
    <TaskScreen title={lang('Time', 'Muda')} moreActions={[{ label: logLabel(), icon: ClockPlus, run: logTimeManual }]}>
      <Grid columns="main-side">
        <TimerCard />
        <Card id="timeSummary" title={lang('Summary', 'Muhtasari')}>
          <Loaded resource={ownEntries}>{(entries) => <Summary entries={entries} />}</Loaded>
        </Card>
      </Grid>
      {own && <Timesheet entries={own} />}
      <RecordList<TimeEntry>
        heading={<Text strong>{lang('Time entries', 'Muda uliorekodiwa')}</Text>}
        source={newestFirst}
        rowKey={(entry) => entry.id}
        filterKey={String(own?.length)}
        empty={lang(
          'No time entries yet. Start a timer or log time manually.',
          'Bado hakuna muda uliorekodiwa. Anza kipima muda au rekodi mwenyewe.',
        )}
        emptyAction={{ label: logLabel(), run: logTimeManual }}
        columns={[
          textColumn(TASK_WORDS.task(), (entry) => entry.taskTitle, { strong: true }),
          textColumn(TASK_WORDS.project(), (entry) => entry.project),
          numberColumn(hoursLabel(), (entry) => entry.hours, { strong: true, format: (hours) => `${hours}h` }),
          dateColumn(WORDS.date(), (entry) => entry.date),
          textColumn(WORDS.description(), (entry) => entry.description, { phone: 'wide' }),
        ]}
        rowActions={(entry) => [{ label: WORDS.delete(), danger: true, run: () => deleteTimeEntry(entry.id) }]}
      />
    </TaskScreen>
  );
}
