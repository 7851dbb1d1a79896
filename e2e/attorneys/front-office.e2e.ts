/*
 * Walks through the daily work of a law office in the browser: clients, bookings, referrals,
 * conflict checks, settings and the invoice editor. Setup goes through the API, mostly by
 * clientWithCase, and the actions go through the page. Some checks read the server's own records
 * with company.context, which shows what was stored and not just what is displayed. Such reads
 * don't wait, so a sign on the page comes before them, or they are polled. Routes are made to fail
 * or held back where a test is about a broken or late reply.
 */
import { writeFileSync } from 'node:fs';
import type { FirmClient } from '#contract/attorneys/firm.ts';
import type { Matter } from '#contract/attorneys/matter.ts';
import { agree, fromMenu, openTab, press, rowAction, rowOf, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { choose, fileOf } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { appointments } from '#server/attorneys/bookings/appointments.ts';
import { clients, firmSettings } from '#server/attorneys/firm-records.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';

const AT = '/api/attorneys';

/**
 * The notes hold a TIN line followed by free text, which lets the workspace test see where an
 * edited field is put between them. The client is made first, as the matter refers to it.
 */
async function clientWithCase({ api }: SignedIn) {
  const { clientId } = await api.post<FirmClient>(`${AT}/clients`, {
    displayName: 'Asha Mrisho',
    clientKind: 'person',
    phone: '0754000111',
    email: 'asha@example.com',
    notes: 'TIN: 100-200-300\nPrefers calls after five',
  });
  const { matterId } = await api.post<Matter>(`${AT}/matters`, { title: 'Mrisho v Bahari', clientId });
  return { clientId, matterId };
}

// One client is carried through the whole workspace. Later steps lean on earlier ones: the emptied
// e-mail decides how the link is sent, and the file on the task shows up among the client's files.
test('a client is edited, given a task and a file, and sent a link, all from their workspace', async ({
  page,
  company,
}) => {
  const { clientId } = await clientWithCase(company);
  await page.goto('/attorneys/?tab=clients');
  await rowAction(rowOf(page, 'Asha Mrisho'), 'Open');
  const workspace = page.getByRole('dialog', { name: 'Asha Mrisho' });
  // Stands for whichever dialog is on top when it is used, so the same name serves the edit form,
  // the task form and the upload form in turn.
  const form = topDialog(page);

  await fromMenu(workspace, 'Edit');
  await form.getByLabel('Email').fill('');
  await form.getByLabel('Address').fill('Plot 4, Msasani');
  await press(form, 'Save');
  // The number typed as 0754000111 is shown in its international form, and the dash stands for the
  // e-mail that was just emptied.
  await expect(workspace).toContainText('+255 754 000 111 · —');
  // The address is kept as a line of its own inside the notes, after the TIN and before the free
  // text. An edit must leave the other lines as they were.
  expect(clients.get(company.context, clientId).notes).toBe(
    'TIN: 100-200-300\nAddress: Plot 4, Msasani\nPrefers calls after five',
  );

  await press(workspace, 'Add task');
  await form.getByLabel('Title').fill('Collect the ID copy');
  await press(form, 'Save');
  await openTab(page, 'Tasks');
  await workspace.getByText('Collect the ID copy').click();
  const task = page.getByRole('dialog', { name: 'Collect the ID copy' });
  await task.getByLabel('Note').fill('Both sides');
  await task.locator('input[type=file]').setInputFiles(fileOf('nida.txt', 'ID'));
  await press(task, 'Post');
  await expect(task.getByRole('listitem').filter({ hasText: 'Both sides' })).toContainText('nida.txt');
  await press(task, 'Mark done');
  await expect(task).toContainText('Status changed to Done');
  // Closes the task, so that the workspace beneath it can be used again.
  await page.keyboard.press('Escape');

  await fromMenu(workspace, 'Upload file');
  // From the disk: a busy machine takes half a minute to hand 8 MB to the browser.
  const letter = test.info().outputPath('letter.txt');
  // Eight million bytes exceed the limit of 7 MB, whether a megabyte is counted as 1,000,000 or
  // 1,048,576 bytes.
  const scan = test.info().outputPath('scan.bin');
  writeFileSync(letter, 'Dear');
  writeFileSync(scan, new Uint8Array(8e6));
  await form.locator('input[type=file]').setInputFiles([letter, scan]);
  // The file that is too large is named and left out, and the form stays usable for the other one.
  // Of the two chosen, the message after saving counts one.
  await expect(form).toContainText('Too large (max 7 MB): scan.bin');
  await press(form, 'Save');
  await expect(toastOf(page).last()).toContainText('Files saved to the client (1)');
  // The file posted on the task is listed for the client as well, marked with the task it came
  // from.
  await expect(workspace).toContainText('Task: Collect the ID copy');
  await fromMenu(workspace.getByRole('listitem').filter({ hasText: 'letter.txt' }), 'Show on portal');
  await expect(workspace).toContainText('On portal');
  await workspace.getByRole('button', { name: 'More actions' }).first().click();
  await page.getByRole('menuitem', { name: 'Send login link' }).click();
  // The e-mail address was removed at the start, which leaves the phone, so the link goes out by
  // SMS.
  await expect(toastOf(page).last()).toContainText('Progress link sent — SMS');
  await workspace.getByRole('button', { name: 'More actions' }).first().click();
  await page.getByRole('menuitem', { name: 'Message' }).click();
  await expect(topDialog(page)).toContainText('Dear Asha Mrisho');
});

// Opens the editor with no country set, with Tanzania set, and with the settings out of reach,
// since the default tax and the notice depend on what is known of the firm.
test('the invoice editor gives its notice on legal fees only to a Tanzanian firm', async ({ page, company }) => {
  const notice = page.getByText(/legal fees/);
  // A function, because the failure is set up twice: once before the country is known and once
  // after.
  const failRead = () => page.route('**/api/attorneys/settings', (route) => route.fulfill({ status: 503, json: {} }));
  // The first pass reads the settings normally and the second gets a 503. Without a country on
  // record, neither may show the notice.
  for (const isUp of [true, false]) {
    if (!isUp) await failRead();
    const settingsRead = page.waitForResponse('**/api/attorneys/settings');
    await page.goto('/accounting/?tab=invoices&action=openNewInvoiceModal');
    // The notice hangs on this reply, so its absence says nothing until the reply is in. The wait
    // itself is created before the page is opened, or a quick reply would be missed.
    await settingsRead;
    await expect(page.getByRole('dialog', { name: 'New Invoice' })).toBeVisible();
    await expect(notice).toBeHidden();
  }
  // Removes the failing route, so that the next opening of the editor reads the real settings.
  await page.unroute('**/api/attorneys/settings');
  await company.api.patch(`${AT}/settings`, { barCountry: 'TZ' });
  await page.goto('/accounting/?tab=invoices&action=openNewInvoiceModal');
  await expect(page.getByText('Legal fee lines default to VAT 18%')).toBeVisible();
  const editor = page.getByRole('dialog', { name: 'New Invoice' });
  // Counts the tax fields that show VAT 18% and not every tax field, so the number tells how many
  // lines took the default.
  const taxes = editor.getByRole('combobox', { name: 'Tax' }).filter({ hasText: 'VAT 18%' });
  await expect(taxes).toHaveCount(1);
  await page.keyboard.press('Escape');
  await expect(editor).toBeHidden();

  // The editor is opened anew, and an added line must get the same default as the first: one field
  // before, two after.
  await page.goto('/accounting/?tab=invoices&action=openNewInvoiceModal');
  await expect(taxes).toHaveCount(1);
  await press(editor, 'Add line');
  await expect(taxes).toHaveCount(2);

  await failRead();
  await page.goto('/accounting/?tab=invoices&action=openNewInvoiceModal');
  // The same 503 was met with silence before the country was set. Now the user is told that the
  // check could not be made.
  await expect(notice).toHaveText('Could not check whether legal fees need VAT here.');
});

// The name is entered as the defendant in an existing case, and the screening has to find it
// there.
test('an opposing party is blocked, and the decision is kept', async ({ page, company }) => {
  const { matterId } = await clientWithCase(company);
  await company.api.post(`${AT}/matters/${matterId}/parties`, { partyName: 'Bahari Ltd', role: 'defendant' });
  await page.goto('/attorneys/?tab=conflict');
  await press(page, 'Run conflict check');
  // An empty search is refused with a hint, so it can't be taken for a check that found no
  // conflict.
  await expect(page.getByText('Enter a name, phone, or TIN to screen.')).toBeVisible();
  await page.getByLabel('Name to screen').fill('Bahari Ltd');
  await press(page, 'Run conflict check');
  await expect(page.getByText('Exact match')).toBeVisible();
  await expect(rowOf(page, 'Bahari Ltd')).toContainText('Blocked');
  await press(page, 'Keep under review');
  // The verdict in the row changes from Blocked to Potential, which shows that the user's decision
  // has replaced the one worked out by the check.
  await expect(rowOf(page, 'Bahari Ltd')).toContainText('Potential');
});

// Takes one booking through its life: made with a case, freed from the case, then deleted.
test('a booking takes its client from its case, loses a cleared link, and is deleted', async ({ page, company }) => {
  const { clientId, matterId } = await clientWithCase(company);
  await page.goto('/attorneys/?tab=calendar&action=appointment');
  const form = page.getByRole('dialog', { name: /appointment/ });
  await form.getByLabel('Title').fill('Briefing');
  await choose(form.getByRole('combobox', { name: 'Case' }), 'Mrisho v Bahari');
  await form.getByLabel('The client attends').check();
  await press(form, 'Save');
  // The message is awaited first, because the check on the stored booking reads once and doesn't
  // retry.
  await expect(toastOf(page)).toContainText('Appointment booked');
  // Reads the records afresh on each call, which is what lets the later check poll it.
  const stored = () => appointments.list(company.context);
  // Only the case was chosen on the form, so the client must have come from the case. The member
  // who made the booking is assigned without being named.
  expect(stored()).toMatchObject([
    { matterId, clientId, clientAttends: true, assignedUserIds: [company.member.userId] },
  ]);

  await page.getByRole('button', { name: 'Briefing' }).first().click();
  await press(page, 'Edit');
  await form.getByRole('combobox', { name: 'Case' }).fill('');
  // Clicking another field takes the focus out of the emptied box, so the form can take the case
  // as cleared before it is saved.
  await form.getByLabel('Title').click();
  await press(form, 'Save');
  // Polled, since nothing on the page is awaited after this save. The case is gone, but the client
  // it brought in stays.
  await expect.poll(stored).toMatchObject([{ matterId: '', clientId }]);

  await press(page, 'Edit');
  await press(form, 'Delete');
  await agree(page);
  await expect(page.getByText('No appointments this month.')).toBeVisible();
});

test('a booking that ends before it starts is refused at once, and another day keeps its time', async ({
  page,
  company,
}) => {
  await page.goto('/attorneys/?tab=calendar&action=appointment');
  const form = page.getByRole('dialog', { name: /appointment/ });
  await form.getByLabel('Title').fill('Briefing');
  await form.getByLabel('Starts').fill('05/05/2027');
  const ends = form.getByLabel('Ends');
  await ends.fill('04/05/2027');
  // Both Starts and Ends have a field called Time, and the last one belongs to Ends.
  await form.getByLabel('Time').last().fill('15:30');
  await press(form, 'Save');
  await expect(form.locator('.field-error')).toHaveText('The end time is before the start time.');
  // The form itself refuses the booking, so nothing has reached the records.
  expect(appointments.list(company.context)).toEqual([]);

  // The day is emptied and typed again to show that the time beside it doesn't go with it: 15:30
  // must still be there.
  await ends.fill('');
  await ends.fill('05/05/2027');
  await expect(form.getByLabel('Time').last()).toHaveValue('15:30');
  await press(form, 'Save');
  await expect(toastOf(page)).toContainText('Appointment booked');
});

// The company is not used by name but has to be listed, because Playwright sets up a fixture only
// for tests that ask for it.
test('a referral to a new partner earns a fee that is pushed to Accounting', async ({ page, company: _company }) => {
  await page.goto('/attorneys/?tab=referrals&action=referral');
  const form = topDialog(page);
  await form.getByLabel('Subject').fill('Probate in Arusha');
  await form.getByLabel('Fixed fee').fill('900000');
  await press(form, 'Save');
  // The first save is refused for want of a partner and leaves the form open with what was typed.
  await expect(form).toContainText('Please select Partner firm');
  await form.getByRole('combobox', { name: 'Partner firm' }).fill('Mollel Advocates');
  await page.getByRole('option', { name: 'Create' }).click();
  await press(page.getByRole('dialog', { name: 'New partner firm' }), 'Save');
  // Waits until the partner's dialog is gone. Until then the top dialog, and so form, would be the
  // wrong one to save.
  await expect(page.getByRole('dialog')).toHaveCount(1);
  await press(form, 'Save');
  await rowAction(rowOf(page, 'Probate in Arusha'), 'Accrue fee');
  // By now form stands for the dialog of the fee, as the referral's own has closed.
  await press(form, 'Save');
  await openTab(page, 'Fees');
  await rowAction(rowOf(page, '900,000'), 'Push to Accounting');
  await expect(rowOf(page, '900,000')).toContainText('Linked to Accounting');
});

test('settings are saved tab by tab, and the AI test tells why it failed', async ({ page, company }) => {
  await page.goto('/attorneys/?tab=settings');
  // The spaces in front and the line break are there on purpose: the letterhead must be stored
  // exactly as typed.
  await page.getByLabel('Letterhead').fill('  Mrisho & Co\nDar es Salaam');
  await press(page, 'Save settings');
  await expect(toastOf(page)).toContainText('Settings saved');
  await openTab(page, 'Integrations');
  await page.getByLabel('Number for legal inquiries').fill('0754 123 456');
  await press(page, 'Save');
  // Spaces are dropped and the leading 0 becomes 255, so 0754 123 456 turns into 255754123456.
  await expect(page.getByLabel('Number for legal inquiries')).toHaveValue('255754123456');
  // Both tabs are checked together, because saving the second must not undo what the first stored.
  expect(firmSettings.read(company.context)).toMatchObject({
    barCountry: 'TZ',
    letterhead: '  Mrisho & Co\nDar es Salaam',
    legalInquiryWhatsapp: '255754123456',
  });
  await press(page, 'Test AI');
  await expect(page.getByRole('alert')).toContainText('AI');
});

test('a failed search or task load is never shown as nothing', async ({ page, company }) => {
  await clientWithCase(company);
  const broken = { status: 500, json: { error: 'internal_error' } };
  // Matches the client list only when it carries a search text, so the plain list still loads and
  // there is a row to keep.
  await page.route('**/api/attorneys/clients?*q=*', (route) => route.fulfill(broken));
  await page.route('**/api/teamwork/tasks?*', (route) => route.fulfill(broken));
  await page.goto('/attorneys/?tab=clients');
  await page.getByPlaceholder('Search name, phone, email or TIN…').fill('100-200');
  await expect(page.getByText('The search failed')).toBeVisible();
  // The row from the earlier list stays beside the error. An empty list would look like an answer
  // that nobody matched.
  await expect(rowOf(page, 'Asha Mrisho')).toBeVisible();
  await page.goto('/attorneys/?tab=tasks');
  await expect(page.getByText('Could not load tasks')).toBeVisible();
});

// The search reply is read from the server before the edit and shown to the page after it, so it
// arrives carrying the old phone number.
test('a search that answers late leaves a client as it was saved meanwhile', async ({ page, company }) => {
  await clientWithCase(company);
  const [searched, saved] = [Promise.withResolvers<void>(), Promise.withResolvers<void>()];
  await page.route('**/api/attorneys/clients?*q=*', async (route) => {
    // Fetches the real reply at once and keeps it. Fetching it after the save would bring the new
    // number and prove nothing.
    const response = await route.fetch();
    searched.resolve();
    await saved.promise;
    await route.fulfill({ response });
  });
  await page.goto('/attorneys/?tab=clients');
  const answered = page.waitForResponse('**/api/attorneys/clients?*q=*');
  await page.getByPlaceholder('Search name, phone, email or TIN…').fill('Asha');
  // The edit may start only when the old data has been read.
  await searched.promise;
  await rowAction(rowOf(page, 'Asha Mrisho'), 'Edit');
  await topDialog(page).getByLabel('Phone').fill('0765000222');
  await press(topDialog(page), 'Save');
  await expect(rowOf(page, 'Asha Mrisho')).toContainText('+255 765 000 222');
  saved.resolve();
  await (await answered).finished();
  // The same check as before the release: the stale reply is in, and the row must not fall back to
  // 0754 000 111.
  await expect(rowOf(page, 'Asha Mrisho')).toContainText('+255 765 000 222');
});

test('a task that moves to another client leaves the former one’s case', async ({ page, company }) => {
  const { clientId, matterId } = await clientWithCase(company);
  await company.api.post(`${AT}/clients`, { displayName: 'Bahari Ltd', clientKind: 'org' });
  const { taskId } = await company.api.post<{ taskId: string }>('/api/teamwork/tasks', {
    tenantId: company.tenantId,
    title: 'Collect the deed',
    sourceModule: 'attorneys',
  });
  // The task starts out tied to both the client and the case, so there is a case to lose when the
  // client changes.
  await company.api.put(`${AT}/task-links/${taskId}`, { clientId, matterId });

  await page.goto('/attorneys/?tab=tasks');
  await page.getByText('Collect the deed').click();
  const task = page.getByRole('dialog', { name: 'Collect the deed' });
  await fromMenu(task, 'Edit');
  await choose(topDialog(page).getByLabel('Client'), 'Bahari Ltd');
  await press(topDialog(page), 'Save');
  await expect(toastOf(page).last()).toContainText('Task saved');
  await expect(task).toContainText('Bahari Ltd');
  // Only the client was changed, and the case has to go with the old one. The new name is awaited
  // first, so the text is looked for in the updated dialog.
  await expect(task).not.toContainText('Mrisho v Bahari');
});
