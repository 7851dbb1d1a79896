/*
 * Covers tasks from several sides: assignment with its text message, subtasks, groups, timers,
 * fiscal receipts and the calendar. The tests drive the pages and then look into the server's
 * task, document and outbox stores, polling where the server may finish after the click. Many of
 * them upset a save on purpose, by losing a reply, holding a request or failing one half, and
 * check that a second try leaves one consistent result.
 */
import { today } from '#contract/calendar-day.ts';
import { openTab, press, rowAction, rowOf, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { appointments } from '#server/attorneys/bookings/appointments.ts';
import { raiseCaptureTask } from '#server/fiscal/capture-tasks.ts';
import { hire, hireWithLogin } from '#server/hr-payroll/testing/staff.ts';
import { tasks } from '#server/teamwork/tasks.ts';

test('an assigned task reaches the colleague, and the board shows it done', async ({ page, company, signInAs }) => {
  const { login } = await hireWithLogin(company, { phone: '+255713555901' });
  await page.goto('/teamwork/?tab=board&action=openTaskModal');
  await topDialog(page).getByLabel('Title').fill('Count the cement');
  await choose(topDialog(page).getByLabel('Assignee'), 'Asha');
  await press(topDialog(page), 'Create Task');
  await expect(page.getByRole('region', { name: 'To Do' })).toContainText('Count the cement');
  // The message may leave some time after the task is created, so the outbox is polled; until then
  // find gives undefined. Comparing the end of the number leaves open how its prefix is written.
  await expect
    .poll(
      () =>
        company.context.outbox.messages().find(({ channel, to }) => channel === 'sms' && to.endsWith('713555901'))
          ?.text,
    )
    .toContain('Count the cement');

  await signInAs(login);
  await page.goto('/teamwork/?tab=mytasks');
  await expect(rowOf(page, 'Count the cement')).toBeVisible();
  await page.goto('/employee-portal/');
  await openTab(page, 'Tasks');
  // The portal moves a task on in two steps: it is marked as in progress first, and "Mark
  // completed" is pressed after that.
  await page.getByRole('button', { name: /^Mark in/i }).click();
  await press(page, 'Mark completed');
  // Waits for the server to have the new status, since the board is loaded afresh right after and
  // would otherwise show the task where it was.
  await expect.poll(() => tasks.list(company.context)[0]?.status).toBe('completed');
  await page.goto('/teamwork/?tab=board');
  await expect(page.getByRole('region', { name: 'Done' })).toContainText('Count the cement');
});

test('whoever was given a task by mistake, which was corrected after a lost reply, is sent no word of it', async ({
  page,
  company,
}) => {
  await hire(company, { fullName: 'Asha Mrisho', phone: '+255713555901' });
  await hire(company, { fullName: 'Juma Ally', phone: '+255713555902' });
  // Lists the text messages about this task as "number text" in one string, so that a single
  // pattern can check who got it and what it says.
  const told = () =>
    company.context.outbox
      .messages()
      .flatMap(({ channel, to, text }) =>
        channel === 'sms' && text.includes('Count the lime') ? `${to} ${text}` : [],
      );
  await page.goto('/teamwork/?tab=board&action=openTaskModal');
  const form = topDialog(page);
  await form.getByLabel('Title').fill('Count the lime');
  await choose(form.getByLabel('Assignee'), 'Asha');
  // fetch() lets the request reach the server, which creates the task, and abort() then keeps the
  // reply from the page. The user sees a network error for something that was in fact saved. This
  // happens once; later requests pass.
  await page.route('**/api/teamwork/tasks*', (route) => route.fetch().then(() => route.abort()), { times: 1 });
  await press(form, 'Create Task');
  await expect(form.getByRole('alert')).toContainText('Network error');
  await choose(form.getByLabel('Assignee'), 'Juma');
  await press(form, 'Create Task');
  // The second try does not make another task. It finds the one from the lost reply, still given
  // to Asha, and the toast says that the change to Juma is not in it, which is why the task is
  // edited next.
  await expect(toastOf(page)).toContainText('without the changes you made after it');

  await page.getByText('Count the lime').click();
  await rowAction(form, 'Edit');
  await choose(form.getByLabel('Assignee'), 'Juma');
  await press(form, 'Save Changes');
  // The list must come to hold exactly one message, the one to Juma. A message sent to Asha on the
  // first try would stay in it, and the comparison would never succeed.
  await expect.poll(told).toEqual([expect.stringMatching(/713555902 .*Count the lime/s)]);
});

test('a colleague finds a task that they were given before HR knew their login', async ({
  page,
  company,
  signInAs,
}) => {
  const colleague = company.addMember({ moduleAccess: ['teamwork'] });
  const { employeeId } = await hire(company, { email: colleague.member.email });
  // The task is given to the employee id, not to the colleague's user id. The email that the two
  // records share is the link by which it must turn up in "my tasks".
  await company.api.post('/api/teamwork/tasks', { title: 'Count the cement', assignedToUserId: employeeId });
  await signInAs(colleague);
  await page.goto('/teamwork/?tab=mytasks');
  await expect(rowOf(page, 'Count the cement')).toBeVisible();
});

test('the next subtask can be typed while one is being saved', async ({ page, company }) => {
  const { taskId } = await company.api.post<{ taskId: string }>('/api/teamwork/tasks', { title: 'Paint the shop' });
  const save = Promise.withResolvers<void>();
  await page.route('**/blob/teamwork-taskdetails', async (route) => {
    // Holds only the saving of the details. Reading them goes through, so the task can open as
    // usual.
    if (route.request().method() === 'PUT') await save.promise;
    await route.fallback();
  });
  await page.goto(`/teamwork/?taskId=${taskId}`);
  const [detail, box] = [topDialog(page), page.locator('#new-subtask')];
  await box.fill('Buy paint');
  await box.press('Enter');
  // Typed while the first subtask is still being saved. When that save ends, it must neither empty
  // the box nor replace it with a fresh one.
  await box.fill('Wash the wall');
  save.resolve();
  await expect(detail.getByRole('checkbox', { name: 'Buy paint' })).toBeVisible();
  // The button is enabled again once the save is over, so the box is checked after the moment at
  // which its text could have been lost.
  await expect(detail.getByRole('button', { name: 'Add', exact: true })).toBeEnabled();
  await expect(box).toHaveValue('Wash the wall');
});

test('a fiscal task is refused without a receipt, and sends the one that is fetched', async ({ page, company }) => {
  const { api, context } = company;
  const sale = {
    customerName: 'Juma',
    customerEmail: 'juma@shop.test',
    status: 'paid',
    lines: [{ description: 'Nails', unitPrice: 5000 }],
  };
  const { invoiceId } = await api.post<{ invoiceId: string }>('/api/accounting/invoices', sale);
  raiseCaptureTask(context, documents.get(context, invoiceId), 'pending', 'No device is connected.');

  await page.goto('/teamwork/?tab=mytasks');
  // click() and not check(): the page refuses, so the box does not stay ticked, and check() would
  // fail for that reason alone.
  await page.getByRole('checkbox', { name: /Done: Issue fiscal receipt/ }).click();
  await expect(toastOf(page)).toContainText('Upload the TRA receipt PDF first');

  await page.goto('/teamwork/?tab=list');
  await rowOf(page, 'Issue fiscal receipt').getByRole('checkbox').check();
  await press(page, 'Done');
  // The bulk action goes another way to the same rule. It must also refuse the task and say how
  // many were left unchanged.
  await expect(toastOf(page)).toContainText('1 of 1 not changed. ⚠ Upload the TRA receipt PDF first');

  await page.goto(`/teamwork/?taskId=${tasks.list(context)[0]?.taskId}`);
  const detail = topDialog(page);
  // Typed in small letters and stored in capitals, as the receipt number AB12CD34 on the invoice
  // shows at the end.
  await detail.getByLabel('Verification code').fill('ab12cd34');
  await detail.getByLabel('Time', { exact: true }).fill('18:23');
  await press(detail, 'Fetch from TRA');
  await expect(detail).toContainText('(attached)');
  await press(detail, 'Complete & send');
  await expect(detail).toContainText('Receipt sent to the customer');
  expect(documents.get(context, invoiceId).fiscalReceiptNumber).toBe('AB12CD34');

  await page.goto(`/teamwork/?taskId=${tasks.list(context)[0]?.taskId}`);
  await press(detail, 'Resend receipt');
  // One message came from "Complete & send" and the second from "Resend receipt". The count says
  // that resending does send again, and that nothing else went to this customer.
  await expect.poll(() => context.outbox.messages().filter(({ to }) => to === 'juma@shop.test').length).toBe(2);
});

test('tasks follow a renamed group, also at the second try, and a colleague’s new group is not overwritten', async ({
  page,
  company,
}) => {
  const { api } = company;
  const { taskId } = await api.post<{ taskId: string }>('/api/teamwork/tasks', { title: 'Paint the shop' });
  const group = (name: string) => ({ id: name, name, status: 'active', description: '', deadline: '', members: [] });
  const store = (name: string, data: object) => api.put(`/api/tenants/blob/teamwork-${name}`, { data });
  await store('taskdetails', { [taskId]: { project: 'Showroom' } });
  await store('projects', { _value: [group('Showroom')] });

  await page.goto('/teamwork/');
  await page.getByRole('button', { name: 'Showroom' }).click();
  // The colleague's group is added after this page has loaded its list. The page does not know of
  // it when it saves, so writing back its own list as it stands would wipe out "Audit".
  await store('projects', { _value: [group('Showroom'), group('Audit')] });
  await topDialog(page).getByLabel('Project Name').fill('Arusha');
  // Lets the page read the task details but refuses to store them, so the step that moves the
  // tasks to the new group name fails while the groups can still be written.
  await page.route('**/blob/teamwork-taskdetails*', (route) =>
    route.request().method() === 'GET'
      ? route.fallback()
      : route.fulfill({ status: 400, json: { message: 'Not now' } }),
  );
  await press(topDialog(page), 'Save Changes');
  await expect(topDialog(page).getByRole('alert')).toContainText('Not now');
  // Takes the refusal away and waits for handlers that are still running, so that none of them can
  // answer the second try.
  await page.unrouteAll({ behavior: 'wait' });
  // The second try uses yet another name. The task may still say "Showroom" after the failure, and
  // it must end up under "Arusha shop", not under the old name or the one in between.
  await topDialog(page).getByLabel('Project Name').fill('Arusha shop');
  await press(topDialog(page), 'Save Changes');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await expect(page.getByRole('button', { name: 'Audit' })).toBeVisible();
  await page.goto('/teamwork/?tab=list');
  await expect(rowOf(page, 'Paint the shop')).toContainText('Arusha shop');
});

test('a timer runs on while the page is closed, and asks for the hours after a night', async ({ page, company }) => {
  await company.api.post('/api/teamwork/tasks', { title: 'Paint the shop' });
  await page.clock.setFixedTime('2026-03-10T14:00:00Z');
  await page.goto('/teamwork/?tab=time');
  await choose(page.getByLabel('No task selected'), 'Paint');
  // From 14:00 to 05:00 the next day is 15 hours. The clock is set before the reload, so the timer
  // can only show 15:00:00 if its start was kept outside the page's memory.
  await page.clock.setFixedTime('2026-03-11T05:00:00Z');
  await page.reload();
  await expect(page.getByRole('timer')).toHaveText('15:00:00');
  await press(page, 'Stop & log');
  // After such a long run the page asks how many hours to log, and the 2.5 typed here are logged
  // instead of the 15 on the timer.
  await page.getByRole('alertdialog').getByRole('textbox').fill('2.5');
  await press(page, 'OK');
  await expect(rowOf(page, 'Timer logged')).toContainText('2.5h');
  await expect(page.getByRole('timer')).toHaveText('00:00:00');
});

test('starting another timer logs the time of a paused one', async ({ page, company }) => {
  for (const title of ['Paint the shop', 'Wash the lorry']) await company.api.post('/api/teamwork/tasks', { title });
  await page.goto('/teamwork/?tab=time');
  await choose(page.getByLabel('No task selected'), 'Paint');
  // Some time must have run before the pause, or there would be nothing to log for the first task.
  await expect(page.getByRole('timer')).not.toHaveText('00:00:00');
  await press(page, 'Pause');
  // The field's label changes with its state: "No task selected" before, "Tracking time for:" now.
  // Picking another task here must log the paused time under "Paint the shop".
  await choose(page.getByLabel('Tracking time for:'), 'Wash');
  await expect(rowOf(page, 'Timer logged')).toContainText('Paint the shop');
});

test('saving a new task again after a failure halfway makes one task', async ({ page, company }) => {
  await page.goto('/teamwork/?tab=list&action=openTaskModal');
  const form = topDialog(page);
  await form.getByLabel('Title').fill('Count the cement');
  await choose(form.getByLabel('Status'), 'Done');
  // A new task with the status "Done" takes two requests, one to create it and one to complete it.
  // Failing the second once leaves a task that exists on the server but is not completed.
  await page.route('**/complete', (route) => route.fulfill({ status: 409, json: { message: 'Busy.' } }), { times: 1 });
  await press(form, 'Create Task');
  await expect(form).toContainText('Busy.');
  await form.getByLabel('Title').fill('Count the nails');
  await press(form, 'Create Task');
  await expect(rowOf(page, 'Count the nails')).toBeVisible();
  // The array matches only if there is exactly one task. It must carry the title typed after the
  // failure and be completed, so the second save continued with the first task.
  await expect
    .poll(() => tasks.list(company.context))
    .toMatchObject([{ title: 'Count the nails', status: 'completed' }]);
});

test('the calendar opens a law firm’s booking, and adds a task without a day until one is picked', async ({
  page,
  company,
}) => {
  // Booked for today, so that it falls in the period that the calendar opens with.
  appointments.insert(company.context, { title: 'Briefing', startsAt: `${today()}T09:00:00Z`, matterId: 'a-case' });
  await page.goto('/teamwork/?tab=calendar');
  await press(page, '+ Add Task');
  // The button above the calendar names no day, so the form must leave the due date empty and not
  // fill in today.
  await expect(topDialog(page).getByLabel('Due Date')).toHaveValue('');
  await press(topDialog(page), 'Cancel');
  await page.getByRole('button', { name: 'Briefing' }).first().click();
  await page.getByRole('link', { name: 'Open', exact: true }).click();
  await expect(page).toHaveURL(/\/attorneys\//);
});
