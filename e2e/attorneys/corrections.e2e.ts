/*
 * Drives the attorneys screens in a browser to show that mistakes can be put right and that late
 * or lost replies do no harm. Tests seed their records through the API, act on the page as a user
 * would, and then check what the page shows or, for logged activities, what the API returns. Tests
 * that need a case begin with mrishoCase and reach it by the paths it returns. Where timing
 * matters, a route is held on a promise: the request goes out, something is typed or chosen, and
 * only then is the reply released. That order is what those tests prove, so the steps can't be
 * swapped.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { PaymentLinkReply } from '#contract/attorneys/case-requests.ts';
import type { FirmClient } from '#contract/attorneys/firm.ts';
import type { Matter } from '#contract/attorneys/matter.ts';
import { addDays, instantOf, today } from '#contract/calendar-day.ts';
import { agree, openTab, press, rowAction, rowOf, topDialog } from '#e2e/harness/controls.ts';
import { choose, fileOf } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { textPdf } from '#server/outside/text-pdf.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';

const AT = '/api/attorneys';
/**
 * Counts from the day of the run, so hearings and deadlines stay in the future whenever the suite
 * is started. inDays(10) is nine in the morning ten days from today.
 */
const inDays = (days: number) => instantOf(`${addDays(today(), days)}T09:00`);

/**
 * The client is posted first because the matter needs its id. Of what is returned, file is the API
 * path for adding records to the case, while link gives the address of one section of its page.
 */
async function mrishoCase({ api }: SignedIn) {
  const client = { displayName: 'Asha Mrisho', clientKind: 'person', phone: '0754000111' };
  const { clientId } = await api.post<FirmClient>(`${AT}/clients`, client);
  const { matterId } = await api.post<Matter>(`${AT}/matters`, { title: 'Mrisho v Bahari', clientId });
  return {
    matterId,
    file: `${AT}/matters/${matterId}`,
    link: (tab: string) => `/attorneys/?tab=matter&id=${matterId}&section=${tab}`,
  };
}

// Follows money through one case: three time entries, one written off, one taken off the draft and
// one billed, with a payment made before the invoice is sent. The steps build on each other, down
// to the balance at the end.
test('work taken off a draft is billed next time, a wrong entry is written off, and money paid ahead counts', async ({
  page,
  company,
}) => {
  const { api, member } = company;
  const { matterId, file, link } = await mrishoCase(company);
  // Shared by the three entries, which differ in narrative and minutes alone. The rate is by the
  // hour: 20 minutes of Drafting at 200,000 come to 66,667.
  const time = { matterId, userId: member.userId, rateSnapshot: 200_000, startedAt: inDays(0), billable: true };
  // Research follows Drafting because the last line of the invoice is removed further down, and
  // that line has to be Research for the later checks to hold.
  for (const [narrative, minutes] of [
    ['Drafting', 20],
    ['Research', 60],
    ['Entered twice', 30],
  ])
    await api.post(`${AT}/time-entries`, { ...time, narrative, minutes });
  await page.goto(link('time'));
  // Written off before the draft is made, so that the entry stays out of it. Otherwise it could be
  // the last line of the invoice, and removing that line would leave Research billed.
  await rowAction(rowOf(page, 'Entered twice'), 'Write off');
  await agree(page);
  await expect(rowOf(page, 'Entered twice')).toContainText('Written off');

  const { invoice } = await api.post<{ invoice: AccountingDocument }>(`${file}/invoices/draft`, {});
  await page.goto(`/accounting/?tab=invoices&invoice=${invoice.invoiceId}`);
  await page.getByRole('dialog').getByRole('button', { name: 'Edit' }).click();
  const editor = page.getByRole('dialog', { name: 'Edit Invoice' });
  // Takes Research off the draft. The time tab must then show it as unbilled again, while Drafting
  // stays on the invoice.
  await editor.getByRole('button', { name: 'Remove line' }).last().click();
  await press(editor, 'Save as Draft');
  // The editor closing is the sign that the save is done. Leaving the page before that could cut
  // the request off.
  await expect(editor).toBeHidden();
  await page.goto(link('time'));
  await expect(rowOf(page, 'Drafting')).toContainText('On invoice');
  await expect(rowOf(page, 'Research')).toContainText('Unbilled');

  const credentials = { appName: 'Firm', clientId: 'sandbox-client', clientSecret: 'sandbox-secret' };
  await api.post('/api/payments/gateways/credentials', { provider: 'azampay', mode: 'sandbox', credentials });
  await api.post('/api/payments/gateways/credentials/verify', { provider: 'azampay' });
  // The empty default satisfies the type and still fails loudly: new URL('') throws on the next
  // step if the reply brings no checkout address.
  const { checkoutUrl = '' } = await api.post<PaymentLinkReply>(`${file}/payment-links`, { amountTzs: 50_000 });
  // The path alone is opened, so the checkout loads from the host under test whatever host the
  // link names.
  await page.goto(new URL(checkoutUrl).pathname);
  await press(page, 'Pay');
  await page.goto(link('finance'));
  // The payment has to be in before the invoice is sent, since the test is about money that was
  // already there.
  await expect(rowOf(page, 'Payment link')).toContainText('Paid');
  // The row is found by its total: 66,667 for Drafting with 18% added is 78,667. The locator is
  // looked up again at each use, so it still finds the row after its status changes.
  const drafted = rowOf(page, '78,667');
  await rowAction(drafted, 'Send');
  await expect(drafted).toContainText('Part paid');
  // What is left to pay is 78,667 less the 50,000 paid ahead, which makes 28,667.
  await expect(page.getByRole('dialog')).toContainText('TSh 28,667');
});

// Each correction is made on the same case, tab by tab. The status change comes last.
test('a case that closes, a filing that is done, a wrong wall and a wrong party are put right', async ({
  page,
  company,
}) => {
  const { api } = company;
  const { file, link } = await mrishoCase(company);
  const colleague = company.addMember({ roles: ['attorneys_partner'] });
  await api.post(`${file}/hearings`, { scheduledAt: inDays(10), kind: 'mention' });
  // Kept as an object because the later patch sends the same fields again with another title.
  const reply = { title: 'Reply', type: 'pleading', dueAt: inDays(9) };
  const { filingId } = await api.post<{ filingId: string }>(`${file}/filings`, reply);
  await api.post(`${file}/parties`, { partyName: 'Bahari Ltd', role: 'defendant' });
  await api.post(`${file}/ethical-walls`, { userId: colleague.member.userId, reason: 'Wrong colleague' });

  await page.goto(link('filings'));
  await rowAction(rowOf(page, 'Reply'), 'Mark as filed');
  // The title changes on the server while the dialog for filing is open with the old one. Saving
  // that dialog must set the status without writing the old title back.
  await api.patch(`/api/attorneys/filings/${filingId}`, { ...reply, title: 'Reply and set-off' });
  await press(topDialog(page), 'Save');
  // An exact match is needed, since getByText otherwise ignores case and accepts part of a text,
  // so wording such as Mark as filed would do as well.
  await expect(rowOf(page, 'Reply and set-off').getByText('Filed', { exact: true })).toBeVisible();
  // The new title contains the old one, so this finds the renamed row. A count of one shows that
  // both changes landed on a single filing.
  await expect(rowOf(page, 'Reply')).toHaveCount(1);

  await openTab(page, 'Parties');
  await rowAction(rowOf(page, 'Bahari Ltd'), 'Remove');
  await agree(page);
  await expect(page.getByText('No parties linked to this case yet')).toBeVisible();

  await openTab(page, 'Overview');
  await press(page.getByRole('region', { name: 'Ethical wall' }), 'Remove');
  await agree(page);
  await expect(page.getByText('Everyone in the firm can see this case.')).toBeVisible();

  const log = page.getByRole('region', { name: 'Client reminders' });
  // Withdrawing the case must leave no reminder planned, and opening it again must bring two back.
  // The order matters: the second pass starts from the withdrawn case. With as const, status stays
  // a string and planned a number; otherwise each would be typed as either.
  for (const [status, planned] of [
    ['Withdrawn', 0],
    ['Open', 2],
  ] as const) {
    await openTab(page, 'Overview');
    await press(page, 'Edit case');
    await choose(topDialog(page).getByLabel('Status'), status);
    await press(topDialog(page), 'Save');
    await openTab(page, 'Proceedings');
    await expect(log.getByText('Planned', { exact: true })).toHaveCount(planned);
  }
});

// The same deed is posted twice: one is deleted by the first member, the other is there for the
// clerk to see without being able to delete it.
test('a clerk adds to the evidence of a case and deletes none of it, and a deletion stays on the timeline', async ({
  page,
  company,
  signInAs,
}) => {
  const { file, link } = await mrishoCase(company);
  const deed = { title: 'Title deed', category: 'evidence', externalUrl: 'https://example.com/deed' };
  await company.api.post(`${file}/documents`, deed);
  await page.goto(link('documents'));
  // Describes the paper by its text rather than holding on to one element, so it serves for the
  // second deed and the second user too.
  const paper = page.getByRole('listitem').filter({ hasText: 'Title deed' });
  await press(paper, 'Delete');
  await expect(page.getByRole('alertdialog')).toContainText(
    'It is removed from the client file and the client portal.',
  );
  await agree(page);
  await expect(paper).toBeHidden();
  await openTab(page, 'Timeline');
  await expect(page.getByText('Document deleted: Title deed')).toBeVisible();

  // The first deed is gone by now, and the clerk needs one on the page for a missing Delete button
  // to mean anything.
  await company.api.post(`${file}/documents`, deed);
  await signInAs(company.addMember({ roles: ['attorneys_clerk'] }));
  await page.goto(link('documents'));
  await expect(paper).toBeVisible();
  await expect(page.getByRole('button', { name: 'Add document' })).toBeVisible();
  // Checked after the paper and the Add button have shown, because a page that is still loading
  // has no Delete button either.
  await expect(paper.getByRole('button', { name: 'Delete' })).toHaveCount(0);
});

// The form is used twice. The first round leaves a draft behind, and the second asks the AI and
// then switches to that draft before the answer comes.
test('a logged activity takes nothing from the client or the draft chosen before it', async ({ page, company }) => {
  const { api, member } = company;
  for (const displayName of ['Asha Mrisho', 'Baraka Chande']) {
    const { clientId } = await api.post<FirmClient>(`${AT}/clients`, { displayName, clientKind: 'person' });
    const task = { title: `File for ${displayName}`, sourceModule: 'attorneys', assignedToUserId: member.userId };
    const { taskId } = await api.post<{ taskId: string }>('/api/teamwork/tasks', task);
    // The empty matterId ties the task to the client without a case, so choosing the client is
    // enough for the form to offer it.
    await api.put(`${AT}/task-links/${taskId}`, { clientId, matterId: '' });
  }
  const answer = Promise.withResolvers<void>();
  await page.route('**/attorneys/dictation/fill', async (route) => {
    await answer.promise;
    await route.fulfill({ json: { fields: { purpose: 'Served the plaint' }, question: 'How long did it take?' } });
  });
  await page.goto('/attorneys/?tab=fieldlog&action=activity');
  const form = page.getByRole('dialog', { name: 'Log activity' });
  const task = form.getByLabel('Task (optional)');
  await press(form, 'Fill details manually');
  await form.getByLabel('What was done').fill('Called the registry');
  await choose(form.getByLabel('Client', { exact: true }), 'Asha Mrisho');
  await choose(task, 'File for Asha Mrisho');
  await choose(form.getByLabel('Client', { exact: true }), 'Baraka Chande');
  // Changing the client must clear the task of the former one, or the activity would carry Asha's
  // task under Baraka's name.
  await expect(task).toHaveText('—');
  await choose(task, 'File for Baraka Chande');
  await form.getByLabel('The firm’s own').check();
  await expect(task).toBeHidden();
  // Closing without saving keeps what was typed as a draft, which the second round picks up by its
  // text.
  await press(form, 'Close');

  await page.getByRole('button', { name: 'Log activity' }).click();
  await form.getByLabel('Say or type what you did').fill('Served it');
  await press(form, 'Fill from the note');
  await openTab(page, 'Drafts');
  // The AI's answer to the other note is still held back at this point, so it arrives while this
  // draft is the one on the form.
  await press(topDialog(page), 'Called the registry');
  // The wait is set up before the reply is released, as a response that came earlier would be
  // missed.
  const answered = page.waitForResponse('**/attorneys/dictation/fill');
  answer.resolve();
  await (await answered).finished();
  await press(form, 'Save');
  // Had the late answer been written into the open draft, the row would read Served the plaint
  // instead.
  await expect(rowOf(page, 'Called the registry')).toBeVisible();
});

test('a task is offered once it is known whose it is, and the AI leaves what was typed meanwhile', async ({
  page,
  company: { api, member },
}) => {
  const { clientId } = await api.post<FirmClient>(`${AT}/clients`, {
    displayName: 'Asha Mrisho',
    clientKind: 'person',
  });
  const task = { title: 'File the reply', sourceModule: 'attorneys', assignedToUserId: member.userId };
  const { taskId } = await api.post<{ taskId: string }>('/api/teamwork/tasks', task);
  await api.put(`${AT}/task-links/${taskId}`, { clientId, matterId: '' });
  // Two separate gates: one holds the links between tasks and clients, the other holds the AI's
  // answer.
  const [links, answer] = [Promise.withResolvers<void>(), Promise.withResolvers<void>()];
  await page.route('**/attorneys/task-links*', async (route) => {
    await links.promise;
    await route.continue();
  });
  await page.route('**/attorneys/dictation/fill', async (route) => {
    await answer.promise;
    await route.fulfill({ json: { fields: { purpose: 'Served it', findings: 'Nobody in', durationMinutes: 30 } } });
  });
  // Set up before the page is opened, because the task list is asked for while it loads.
  const tasks = page.waitForResponse('**/teamwork/tasks?*assignedToUserId*');
  await page.goto('/attorneys/?tab=fieldlog&action=activity');
  const form = page.getByRole('dialog', { name: 'Log activity' });
  await press(form, 'Fill details manually');
  await (await tasks).finished();
  // The tasks have arrived and their links have not, so the field is hidden for want of an owner.
  // Without the wait above, it could be hidden merely because no task had loaded.
  await expect(form.getByLabel('Task (optional)')).toBeHidden();
  links.resolve();
  await expect(form.getByLabel('Task (optional)')).toBeVisible();

  await form.getByLabel('Say or type what you did').fill('Served it');
  const asked = page.waitForRequest('**/attorneys/dictation/fill');
  await press(form, 'Fill from the note');
  // Makes sure the request has left before the minutes are typed, so that 90 counts as typed
  // meanwhile.
  await asked;
  await form.getByLabel('Minutes').fill('90');
  answer.resolve();
  // Findings was left empty, so its new value proves that the answer was applied. The check on the
  // minutes means something only after that: the answer said 30, and the typed 90 stays.
  await expect(form.getByLabel('Findings')).toHaveValue('Nobody in');
  await expect(form.getByLabel('Minutes')).toHaveValue('90');
});

// The first save fails at the activity itself, the text is corrected, and the second save must
// store one activity with one file.
test('an activity with a file reaches the client as it was corrected after a lost request', async ({
  page,
  company,
}) => {
  await mrishoCase(company);
  await page.goto('/attorneys/?tab=fieldlog&action=activity');
  const form = page.getByRole('dialog', { name: 'Log activity' });
  await press(form, 'Fill details manually');
  await choose(form.getByLabel('Client', { exact: true }), 'Asha Mrisho');
  await choose(form.getByLabel('Case', { exact: true }), 'Mrisho v Bahari');
  await form.getByLabel('What was done').fill('Lost the case');
  await form.locator('input[type=file]').setInputFiles(fileOf('ruling.pdf', textPdf(['Ruling']), 'application/pdf'));
  await form.getByLabel('Publish to client portal').check();
  const uploads: string[] = [];
  // Listens through both saves and notes each upload request, so that a second upload on the retry
  // would show.
  page.on('request', (request) => request.url().includes('/documents/upload') && uploads.push(request.url()));
  // Cuts off the request that creates the activity. Reads of the same address fall through and
  // keep working.
  await page.route('**/attorneys/activities*', (route) =>
    route.request().method() === 'POST' ? route.abort() : route.fallback(),
  );
  await press(form, 'Save');
  await expect(form.getByRole('alert')).toContainText('Network error');
  // Takes the block away and waits for handlers still running, so the second save reaches the
  // server.
  await page.unrouteAll({ behavior: 'wait' });
  await form.getByLabel('What was done').fill('Won the case');
  await press(form, 'Save');
  await expect(form).toBeHidden();
  // An array in toMatchObject must have the same length, so this also rules out a second activity
  // left over from the failed try.
  expect(await company.api.get(`${AT}/activities`)).toMatchObject({
    activities: [{ purpose: 'Won the case', attachmentFileIds: [expect.any(String)] }],
  });
  // Two saves, one upload: the file is not sent again with the corrected text.
  expect(uploads).toHaveLength(1);
});
