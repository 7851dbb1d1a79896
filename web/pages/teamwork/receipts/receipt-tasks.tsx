/*
 * Lists the fiscal tasks of the shared task store, narrowed by status, receipt and creation date.
 * The filters are made once for the module but receive functions, so labels and tasks are read
 * when those functions run, not at import. View passes the matching rows and the filter key on to
 * the list. The receipt filter and the receipt badge both use receiptStateOf, so they cannot
 * disagree.
 */
import { today } from '#contract/calendar-day.ts';
import { isFiscalTask } from '#contract/teamwork/task-state.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { fileCount, type LocalTask } from '../tasks/local-task.ts';
import { createTaskFilters, FILTERS } from '../tasks/task-filters.tsx';
import { COLUMNS, TaskList } from '../tasks/task-list.tsx';
import { TaskScreen } from '../tasks/task-screen.tsx';
import { tasks } from '../tasks/task-store.ts';
import { amountOf, createdMatches, documentNumberOf, humanizeTaskNote } from './fiscal-task.ts';

/**
 * The keys must be the words that receiptStateOf returns, because both the filter and the badge
 * look states up by them.
 */
const receiptStates = vocabulary({
  attached: ['Attached', 'Imeambatishwa', 'success'],
  missing: ['Missing', 'Haipo', 'warning'],
});

/**
 * The file count alone decides: 0 is missing, 1 or more is attached, whatever the task's status.
 */
const receiptStateOf = (task: LocalTask) => (fileCount(task) > 0 ? 'attached' : 'missing');
const created = () => lang('Created', 'Iliundwa');

const filters = createTaskFilters(
  () => [
    FILTERS.status(),
    {
      id: 'traReceipt',
      label: WORDS.receipt(),
      all: lang('All Receipts', 'Risiti Zote'),
      options: receiptStates.options(),
      value: receiptStateOf,
    },
    {
      label: created(),
      all: lang('Any Date', 'Tarehe Yoyote'),
      options: [
        { value: 'today', label: lang('Today', 'Leo') },
        { value: 'week', label: lang('Last 7 days', 'Siku 7 zilizopita') },
        { value: 'overdue', label: lang('Overdue', 'Zimechelewa') },
      ],
      // The day is asked for at each test, so a page left open past midnight compares with the new
      // date.
      matches: (task, choice) => createdMatches(task, choice, today()),
    },
  ],
  () => tasks.all.filter(isFiscalTask),
);

export function View() {
  return (
    <TaskScreen
      title={lang('TRA Receipts', 'Risiti za TRA')}
      description={lang(
        'Paid invoices whose fiscal receipt is brought in by hand.',
        'Ankara zilizolipwa ambazo risiti yake ya kodi inaletwa kwa mkono.',
      )}
      moreActions={[]}
    >
      <filters.Bar />
      <TaskList
        source={filters.matching.value}
        filterKey={filters.key.value}
        columns={[
          textColumn(WORDS.invoice(), (task) => documentNumberOf(task) || task.title, { strong: true, nowrap: true }),
          textColumn(WORDS.amount(), amountOf, { align: 'end', nowrap: true }),
          dateColumn(created(), (task) => task.createdAt),
          badgeColumn(WORDS.receipt(), (task) => receiptStates.look(receiptStateOf(task))),
          COLUMNS.status(),
          textColumn(WORDS.notes(), (task) => humanizeTaskNote(task.description), {
            tone: () => 'neutral',
            phone: 'hidden',
          }),
        ]}
      />
    </TaskScreen>
  );
}
