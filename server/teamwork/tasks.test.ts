/*
 * Checks over HTTP who may see and change tasks, and that a repeated sync from a farm activity
 * keeps one task. Each test opens a company of its own, raises tasks as its owner or a member,
 * then lists or changes them as someone with fewer rights.
 */
import { expect, it } from 'vitest';
import type { ListedTask } from '#contract/teamwork/task.ts';
import { hire } from '#server/hr-payroll/testing/staff.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { tasks } from './tasks.ts';

const TASKS = '/api/teamwork/tasks';

/**
 * Returns the address of the new task rather than its id, so the result can go straight to put,
 * delete or the attachments route.
 */
const raise = async ({ api }: SignedIn, task: object) => `${TASKS}/${(await api.post<ListedTask>(TASKS, task)).taskId}`;
const listedBy = async ({ api }: SignedIn, query = '') => (await api.get<{ tasks: ListedTask[] }>(TASKS + query)).tasks;

it('gives another module only its own tasks, and an assignee only the status', async () => {
  const owner = await testCompany();
  const filer = owner.addMember({ roles: ['cashier'], moduleAccess: ['filing_pro'] });
  await raise(owner, { title: 'Order toner' });
  const given = await raise(owner, { title: 'Count the till', assignedToUserId: filer.member.userId });
  await raise(filer, { title: 'File VAT', sourceModule: 'filing-pro', priority: 'normal' });

  // The toner task is missing because the filer neither raised it nor is assigned to it.
  expect((await listedBy(filer)).map(({ title }) => title)).toEqual(['Count the till', 'File VAT']);
  await expect(raise(filer, { title: 'Anything' })).rejects.toMatchObject({ status: 403 });
  await expect(filer.api.put(given, { title: 'Rest' })).rejects.toMatchObject({ status: 403 });
  await expect(filer.api.delete(given)).rejects.toMatchObject({ status: 403 });
  // The request sends a status alone, so the server itself fills in who completed the task.
  expect(await filer.api.put(given, { status: 'completed' })).toMatchObject({ completedByUserId: filer.member.userId });
});

it('shows a Teamwork member every task without its files, and colleagues without their pay', async () => {
  const owner = await testCompany();
  await hire(owner);
  const member = owner.addMember({ roles: ['employee'] });
  const task = await raise(owner, { title: 'Keep the receipt', sourceModule: 'expenses' });
  await owner.api.post(`${task}/attachments`, { filename: 'a.pdf', fileData: 'JVBERi0=' });

  // A member's list gives attachments as a count, while the owner's filtered list below carries
  // the files themselves.
  expect(await listedBy(member)).toMatchObject([{ attachments: 1 }]);
  expect(await listedBy(owner, '?sourceModule=expenses')).toMatchObject([{ attachments: [{ fileData: 'JVBERi0=' }] }]);
  expect(JSON.stringify(await member.api.get('/api/hr-payroll/employees'))).not.toContain('Salary');
});

it('keeps one task for a farm activity', async () => {
  const { api, context } = await testCompany();
  for (const status of ['pending', 'in-progress', 'done']) {
    const details = { sourceModule: 'farm-manager', sourceId: 'weeding', title: 'Weeding — Plot 4', status };
    await api.post('/api/teamwork/actions', { actionType: 'farm-task-sync', details });
  }
  // Three syncs share one sourceId, and an array match also compares length, so a second task
  // would fail here. The last status sent, done, is stored as completed.
  expect(tasks.list(context)).toMatchObject([{ status: 'completed', sourceEntityId: 'weeding' }]);
});
