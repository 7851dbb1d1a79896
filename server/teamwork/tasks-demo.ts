/*
 * Fills a demo company with tasks for its staff, posted through the API so that they pass the same
 * checks as a member's own. The loop also gathers details and time entries under the new task ids,
 * and these are saved as blobs at the end together with the project groups. Dates count from the
 * day of the run, so there is finished, late and coming work whenever it is filled.
 */
import { addDays, today } from '#contract/calendar-day.ts';
import type { TaskInput, TeamworkTask } from '#contract/teamwork/task.ts';
import { staffDemo } from '#server/hr-payroll/demo/staff-demo.ts';
import { employees } from '#server/hr-payroll/people/employees.ts';
import { defineDemo } from '#server/platform/demo.ts';
import { tasks } from './tasks.ts';

/**
 * Tasks and groups are tied by these names, so both must take them from here.
 */
const [STOCK, SHOWROOM, OFFICE] = ['Quarterly stock count', 'Arusha showroom', 'Office and compliance'];

type Work = [
  title: string,
  holder: string,
  group: string,
  dueIn: number,
  status: TaskInput['status'],
  priority: TaskInput['priority'],
];

/**
 * The holders must match full names from the staff demo, which is why that one is needed first.
 * The number is the due day from today: -24 was due 24 days ago, 18 is still to come.
 */
const WORK: Work[] = [
  ['Renew the fire safety certificate', 'Zawadi Kileo', OFFICE, -24, 'completed', 'normal'],
  ['Sign the showroom lease', 'Neema Mushi', SHOWROOM, -16, 'completed', 'high'],
  ['Print the count sheets', 'Godfrey Mollel', STOCK, -9, 'completed', 'low'],
  ['Reconcile the M-Pesa till', 'Rehema Massawe', OFFICE, -7, 'completed', 'normal'],
  ['Count cement and iron sheets at Vingunguti', 'Godfrey Mollel', STOCK, -1, 'completed', 'high'],
  ['Follow up the overdue account of Bahari Estates', 'Baraka Mwakyusa', '', -3, 'in_progress', 'high'],
  ['Service the delivery lorry', 'Juma Kondo', '', -1, 'pending', 'normal'],
  ['Approve the signboard design', 'Neema Mushi', SHOWROOM, 1, 'in_progress', 'normal'],
  ['Count paints and plumbing fittings', 'Said Mfaume', STOCK, 2, 'in_progress', 'normal'],
  ['Get three quotes for display shelving', 'Emmanuel Laizer', SHOWROOM, 5, 'in_progress', 'high'],
  ['Review the count differences', 'Neema Mushi', STOCK, 8, 'pending', 'high'],
  ['Update staff contracts', 'Zawadi Kileo', OFFICE, 12, 'pending', 'low'],
  ['Invite contractors to the opening day', 'Asha Mrisho', SHOWROOM, 18, 'pending', 'normal'],
];

/**
 * Given to the task whose title contains `signboard` in small letters, so renaming that task would
 * lose these details.
 */
const SIGNBOARD = {
  inReview: true,
  tags: ['branding'],
  subtasks: [
    { text: 'Check the Swahili wording', done: true },
    { text: 'Confirm the size with the landlord', done: false },
  ],
};

const inDays = (days: number) => addDays(today(), days);

export const tasksDemo = defineDemo({
  name: 'teamwork-tasks',
  needs: [staffDemo],
  async fill({ api, context }) {
    const createdAt = new Date().toISOString();
    const details: Record<string, object> = {};
    const time: object[] = [];

    for (const [place, [title, fullName, project, dueIn, status, priority]] of WORK.entries()) {
      // A name that is not found leaves the task without an assignee instead of stopping the fill.
      const assignedToUserId = employees.findBy(context, { fullName })?.employeeId;
      // The start lies four to eight days before the due day, varied by position: the fourth task
      // is due at -7 and starts at -7 - 4 - 3 = -14.
      const dates = { startDate: inDays(dueIn - 4 - (place % 5)), dueDate: inDays(dueIn) };
      const { taskId } = await api.post<TeamworkTask>('/api/teamwork/tasks', {
        title,
        assignedToUserId,
        status,
        priority,
        ...dates,
      });
      // Completion through the API is stamped with the present moment, so it is set back to noon
      // UTC on the due day. This has to follow the post, which would otherwise write over it.
      if (status === 'completed') tasks.update(context, taskId, { completedAt: `${dates.dueDate}T12:00:00.000Z` });
      details[taskId] = { project, ...(title.includes('signboard') && SIGNBOARD) };
      // Pending work has no hours yet. The details are stored above this line because pending
      // tasks need them too.
      if (status === 'pending') continue;
      // Hours fall on the due day when it has passed and on today otherwise: -9 gives nine days
      // ago, 5 gives today.
      const date = inDays(dueIn < 0 ? dueIn : 0);
      // One entry for each started task, with 1.5, 2.5 or 3.5 hours in turn by position.
      time.push({
        id: taskId,
        taskId,
        taskTitle: title,
        project,
        hours: 1.5 + (place % 3),
        date,
        description: '',
        createdAt,
      });
    }

    const groups = Object.entries({ [STOCK]: '#22b378', [SHOWROOM]: '#408dfb', [OFFICE]: '#dc9d28' }).map(
      ([name, color], place) => {
        // The deadlines are two weeks apart: 10, 24 and 38 days from today.
        return {
          id: `group-${place}`,
          name,
          color,
          status: 'active',
          description: '',
          deadline: inDays(10 + place * 14),
          members: [],
          createdAt,
        };
      },
    );
    // The details are an object keyed by task id already, while the two lists are wrapped in
    // `_value`, so what is sent as `data` is an object each time. The keys become the ends of the
    // blob names, as in `teamwork-time`.
    const mirrored = { taskdetails: details, projects: { _value: groups }, time: { _value: time } };
    for (const [name, data] of Object.entries(mirrored)) await api.put(`/api/tenants/blob/teamwork-${name}`, { data });
  },
});
