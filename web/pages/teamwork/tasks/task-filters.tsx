/*
 * Narrows a list of tasks by chosen filters and a typed search, and draws the bar that sets them.
 * A caller picks entries from FILTERS and hands them to createTaskFilters, which keeps the search
 * text and the choices in signals of its own. The tasks flow from the source through narrowed,
 * which applies the filters, to matching, which applies the search. The Bar component writes the
 * signals, and the computed lists follow. Search texts are cached for each task object and shared
 * by all sets of filters.
 */
import { computed, signal } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { useEffect } from 'preact/hooks';
import { today } from '#contract/calendar-day.ts';
import { forEachInSlices } from '#core/in-slices.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { SearchBox } from '#ui/screen/search-box.tsx';
import { type ListFilter, passesFilter } from '#ui/table/list-filters.ts';
import { ListToolbar } from '#ui/table/list-toolbar.tsx';
import { documentNumberOf, humanizeTaskNote } from '../receipts/fiscal-task.ts';
import { dueMatches, isAssignedTo, type LocalTask } from './local-task.ts';
import { taskGroups, tasks } from './task-store.ts';
import { priorities, statuses, TASK_WORDS } from './task-terms.ts';
import { assigneeOptions, team } from './team.ts';

type TaskFilter = (id?: string) => ListFilter<LocalTask>;

const named = (name: string) => ({ value: name, label: name });
/**
 * Duplicates are removed by exact spelling, so "VAT" and "vat" are both offered, although choosing
 * either one finds tasks with both.
 */
const allTags = computed(() => [...new Set(tasks.all.flatMap((task) => task.tags))].sort());

/**
 * Each entry is a function, so its labels and options are read when a filter set is computed.
 * Reading the signals there makes the options follow newly loaded groups, teammates and tags.
 */
export const FILTERS = {
  project: (id) => ({
    id,
    label: TASK_WORDS.project(),
    all: lang('All Projects', 'Miradi Yote'),
    options: (taskGroups.data ?? []).map(({ name }) => named(name)),
    value: (task) => task.project,
  }),
  assignee: (id) => ({
    id,
    label: TASK_WORDS.assignee(),
    all: lang('All Assignees', 'Wahusika Wote'),
    // Old tasks are found by whoever had them.
    options: assigneeOptions((team.data ?? []).map((teammate) => teammate.id)),
    matches: isAssignedTo,
  }),
  priority: () => ({
    label: TASK_WORDS.priority(),
    all: lang('All Priorities', 'Vipaumbele Vyote'),
    options: priorities.options(),
    value: (task) => task.priority,
  }),
  status: () => ({
    label: WORDS.status(),
    all: lang('All Status', 'Hali Zote'),
    options: statuses.options(),
    value: (task) => task.status,
  }),
  tag: (id) => ({
    id,
    label: TASK_WORDS.tags(),
    all: lang('All Tags', 'Lebo Zote'),
    options: allTags.value.map(named),
    matches: (task, tag) => task.tags.some((own) => own.toLowerCase() === tag.toLowerCase()),
  }),
  due: () => {
    // Read once for the whole filter, so every task in a pass is compared with the same day.
    const day = today();
    return {
      label: TASK_WORDS.dueDate(),
      all: lang('Any Date', 'Tarehe Yoyote'),
      options: [
        { value: 'overdue', label: lang('Overdue', 'Zimechelewa') },
        { value: 'today', label: lang('Due today', 'Za leo') },
        { value: 'week', label: lang('Next 7 days', 'Siku 7 zijazo') },
        { value: 'none', label: lang('No due date', 'Bila tarehe') },
      ],
      matches: (task, due) => dueMatches(task, due, day),
    };
  },
} satisfies Record<string, TaskFilter>;

/**
 * Keyed by the task object, not its id. A task replaced by a new object gets a fresh text, and the
 * old text goes with the old object; changing a task in place would leave its text stale.
 */
const searchTexts = new WeakMap<LocalTask, string>();

export function searchTextOf(task: LocalTask): string {
  let text = searchTexts.get(task);
  if (text === undefined) {
    const parts = [
      task.title,
      humanizeTaskNote(task.description),
      documentNumberOf(task),
      ...task.tags,
      task.assigneeName,
    ];
    // The parts are joined into one lower-case string, so the search in matching, which lowers its
    // own text too, ignores case.
    text = parts.join(' ').toLowerCase();
    searchTexts.set(task, text);
  }
  return text;
}

/** One tab's search and filters. They last until the page is left. */
export function createTaskFilters(describe: () => ListFilter<LocalTask>[], source = () => tasks.all) {
  // Both signals belong to this one call, so two tabs with their own filters do not affect each
  // other.
  const search = signal('');
  // Keyed by a filter's place in the described list, not by its name. The describe function must
  // keep its order, or a stored choice would pass to another filter.
  const choices = signal<Partial<Record<number, string>>>({});

  // A choice that is no longer offered, such as a deleted group, filters nothing.
  const filters = computed(() =>
    describe().map((filter, place) => ({
      ...filter,
      choice: filter.options.find(({ value }) => value === choices.value[place])?.value ?? '',
      // A new object is assigned each time, because a signal notices only a new value, not a
      // change within the old one.
      choose: (choice: string) => void (choices.value = { ...choices.value, [place]: choice }),
    })),
  );
  const narrowed = computed(() => {
    const chosen = filters.value.filter(({ choice }) => choice);
    // With nothing chosen the source list itself is passed on, uncopied.
    if (chosen.length === 0) return source();
    // A task has to pass all chosen filters: a project and a priority together leave only the
    // tasks that have both.
    return source().filter((task) => chosen.every((filter) => passesFilter(task, filter)));
  });
  const matching = computed(() => {
    // Trimmed first, so a search of spaces alone counts as no search.
    const text = search.value.trim().toLowerCase();
    return text ? narrowed.value.filter((task) => searchTextOf(task).includes(text)) : narrowed.value;
  });

  // Defined once for each createTaskFilters call. Calling that function on every render would give
  // a new component type each time, and the search box would be mounted anew and lose its focus.
  function Bar({ controls, onClear }: { controls?: ComponentChildren; onClear?: () => void }) {
    // Prepared ahead, so that the first keystroke is as quick as the next.
    const searchable = narrowed.value;
    useEffect(() => forEachInSlices(searchable, searchTextOf), [searchable]);
    // Looks at the filters only, so typed search text alone does not bring up the Clear button,
    // though clearing empties the search as well.
    const isNarrowed = filters.value.some(({ choice }) => choice);
    function clear() {
      search.value = '';
      choices.value = {};
      onClear?.();
    }
    return (
      <ListToolbar
        searchBox={
          <SearchBox
            value={search.value}
            onInput={(text) => (search.value = text)}
            placeholder={lang('Search tasks…', 'Tafuta kazi…')}
          />
        }
        filters={filters.value}
        moreActions={[]}
        controls={
          <>
            {controls}
            {isNarrowed && (
              <Button variant="ghost" onClick={clear}>
                {lang('Clear', 'Ondoa vichujio')}
              </Button>
            )}
          </>
        }
      />
    );
  }

  // The key changes with the search or a choice, for example from ["",{}] to ["vat",{"0":"Shop"}],
  // so a view can tell that its list was narrowed differently.
  return { Bar, matching, key: computed(() => JSON.stringify([search.value, choices.value])) };
}
