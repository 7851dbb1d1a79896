/*
 * Gives tasks their wording in English and Swahili, along with the tones and colours they are
 * shown in. The order of keys in the two vocabularies carries meaning, as lists and groupings may
 * follow it.
 */
import { lang } from '#core/language.ts';
import { vocabulary } from '#ui/vocabulary.ts';
import type { LocalTask, PagePriority, PageStatus } from './local-task.ts';

/** In the order of their cycle. */
export const statuses = vocabulary<PageStatus>({
  todo: ['To Do', 'Ya Kufanya', 'neutral'],
  progress: ['In Progress', 'Inaendelea', 'info'],
  review: ['In Review', 'Inakaguliwa', 'warning'],
  done: ['Done', 'Imekamilika', 'success'],
});

/** In the order of their rank. */
export const priorities = vocabulary<PagePriority>({
  urgent: ['Urgent', 'Dharura', 'danger'],
  high: ['High', 'Juu', 'warning'],
  medium: ['Medium', 'Wastani', 'info'],
  low: ['Low', 'Chini', 'neutral'],
});

/**
 * Functions, not plain strings, so that `lang` is asked at each use; a string would keep the
 * language that was set when the module loaded.
 */
export const TASK_WORDS = {
  task: () => lang('Task', 'Kazi'),
  project: () => lang('Project', 'Mradi'),
  discard: () => lang('Discard your changes and close this dialog?', 'Tupa mabadiliko yako na ufunge dirisha hili?'),
  priority: () => lang('Priority', 'Kipaumbele'),
  assignee: () => lang('Assignee', 'Mhusika'),
  dueDate: () => lang('Due Date', 'Tarehe ya Mwisho'),
  tags: () => lang('Tags', 'Lebo'),
  unassigned: () => lang('Unassigned', 'Haina mhusika'),
  newTask: () => lang('New Task', 'Kazi Mpya'),
  taskGroup: () => lang('Task Group', 'Kundi la Kazi'),
  noTasks: () => lang('No tasks found', 'Hakuna kazi zilizopatikana'),
};

/**
 * An assignee whose name is empty still counts as assigned: id u7 without a name reads "Teammate",
 * and only an empty assignee reads "Unassigned".
 */
export function assigneeLabel({ assignee, assigneeName }: LocalTask): string {
  return assigneeName || (assignee ? lang('Teammate', 'Mwenzako') : TASK_WORDS.unassigned());
}

export const PROJECT_COLORS = [
  '#408dfb',
  '#22b378',
  '#dc9d28',
  '#f7525a',
  '#8b5cf6',
  '#0ea5b7',
  '#ec4899',
  '#64748b',
] as const;
