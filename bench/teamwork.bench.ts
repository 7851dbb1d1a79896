import { expect, test } from '#e2e/harness/test.ts';
import { tasks } from '#server/teamwork/tasks.ts';
import { slowProcessor, timeTyping } from './measure.ts';

const TASK_COUNT = 5000;
const STATUSES = ['pending', 'in_progress', 'completed'] as const;

for (const tab of ['board', 'list']) {
  test(`searching 5,000 tasks on the ${tab}`, async ({ page, company }) => {
    for (let number = 1; number <= TASK_COUNT; number += 1) {
      const status = STATUSES[number % STATUSES.length] ?? 'pending';
      tasks.insert(company.context, { title: `Deliver order ${number}`, status, dueDate: '2026-03-02' });
    }
    await page.goto(`/teamwork/?tab=${tab}`);
    await expect(page.getByText(`Deliver order ${TASK_COUNT}`)).toBeVisible();
    await slowProcessor(page);
    await page.getByPlaceholder('Search tasks…').focus();
    await timeTyping(page, `search keystroke on the task ${tab}`, 'order 123');
  });
}
