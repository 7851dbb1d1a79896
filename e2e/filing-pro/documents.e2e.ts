/*
 * Drives the two ways of writing a document, the step-by-step wizard and the smart create, and
 * checks the result mostly in the bytes of the downloaded PDF. Many tests are about timing: a
 * route handler loses a reply, refuses a request or holds it on a promise, the user does something
 * else meanwhile, and the late or repeated answer must not overwrite that work. Such a handler has
 * to be in place before the press that sends the request. Locators such as wizard and text are
 * looked up afresh at each use, so one constant serves through closing and reopening.
 */
import type { Page, Route } from '@playwright/test';
import { press, rowAction, rowOf, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { downloadedBy } from '#e2e/harness/downloads.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';

/**
 * Reads the file as latin1, which turns each byte into exactly one character, so binary parts do
 * no harm and plain text in the PDF can be searched.
 */
async function pdfFrom(page: Page, button: string): Promise<string> {
  return (await downloadedBy(page, () => press(topDialog(page), button))).bytes.toString('latin1');
}

/**
 * Lets the server do the work and then hides its answer, so the page sees a network error although
 * the change was made. A bare abort differs: there the request never reaches the server.
 */
async function loseReply(route: Route): Promise<void> {
  await route.fetch();
  await route.abort();
}

/**
 * Draws a 40 by 40 square on an otherwise transparent canvas and returns it as a PNG data URL.
 * Different colours give different images, so a seal and a signature can be told apart.
 */
function dot(page: Page, colour: string): Promise<string> {
  return page.evaluate((fillStyle) => {
    const canvas = document.createElement('canvas');
    const pen = canvas.getContext('2d');
    if (pen) Object.assign(pen, { fillStyle }).fillRect(20, 20, 40, 40);
    return canvas.toDataURL();
  }, colour);
}

test('without AI, the wizard writes a bank letter that is edited and sent', async ({ page, company }) => {
  // The wizard takes its P.O. Box and City from this address, which is why 1234 and Arusha are
  // expected below without being typed.
  await company.api.patch('/api/tenants/settings', { address: 'Plot 5, P.O. Box 1234, Arusha' });
  await page.goto('/filing-pro/?tab=letterhead&action=new-document');
  const wizard = topDialog(page);
  await wizard.getByRole('button', { name: 'Formal letter requesting to open' }).click();
  await press(wizard, 'Next');
  await wizard.getByRole('button', { name: 'Wave' }).click();
  await press(wizard, 'Next');
  await expect(wizard.getByLabel('P.O. Box')).toHaveValue('1234');
  await expect(wizard.getByLabel('City')).toHaveValue('Arusha');
  await press(wizard, 'Confirm ✓');
  // The details are typed as loose text: NMB has to become the institution NMB Bank, and the
  // branch has to turn up in the letter.
  await wizard.getByPlaceholder('Type the details').fill('A current account at NMB, branch: Clock Tower.');
  await page.keyboard.press('Enter');
  await expect(wizard.getByLabel('Recipient institution')).toHaveValue('NMB Bank');
  await press(wizard, 'Next');

  const text = wizard.getByLabel('Document text');
  await expect(text).toHaveValue(/Current Account in TZS with NMB Bank, Clock Tower Branch/u);
  await text.fill(`${await text.inputValue()}\n\nWe open on Saturdays.`);
  await press(wizard, 'Confirm & Continue');
  expect(await pdfFrom(page, 'Save & Download PDF')).toContain('We open on Saturdays.');

  await rowAction(rowOf(page, 'NMB Bank'), 'View');
  await expect(page.locator('#dgPdfPreviewWrap canvas')).toBeVisible();
  await press(topDialog(page), 'Edit');
  await press(wizard, 'Confirm & Continue');
  // The pattern [^]* also runs across line breaks, so this asks for the bank first and the edited
  // sentence somewhere after it.
  expect(await pdfFrom(page, 'Save & Download PDF')).toMatch(/NMB Bank[^]*We open on Saturdays/u);

  await rowAction(rowOf(page, 'NMB Bank'), 'View');
  await press(topDialog(page), 'Edit');
  await text.fill('We open on Sundays.');
  await press(wizard, 'Confirm & Continue');
  // The server receives the Sunday text but the page is told of a failure. The next save, with
  // Mondays, therefore meets a stored text the page never saw confirmed, and must not take its own
  // earlier write for somebody else's.
  await page.route('**/documents/*/text', loseReply, { times: 1 });
  await press(wizard, 'Save & Download PDF');
  await expect(toastOf(page)).toContainText('Network error');
  await press(wizard, 'Back');
  await text.fill('We open on Mondays.');
  await press(wizard, 'Confirm & Continue');
  expect(await pdfFrom(page, 'Save & Download PDF')).toContain('We open on Mondays.');

  await rowAction(rowOf(page, 'NMB Bank'), 'View');
  await press(topDialog(page), 'Send');
  await page.getByLabel('Recipient email').fill('manager@example.com');
  await topDialog(page).getByLabel('Phone').fill('0712345678');
  await page.getByLabel('Also send an SMS').check();
  await press(topDialog(page), '✉ Send Document');
  await expect(page.getByText('✓ Email sent • SMS sent')).toBeVisible();
});

test('a reviewed text outlives later details and a failed save, but not another type', async ({ page, company }) => {
  await page.goto('/filing-pro/?tab=letterhead&action=new-document');
  const wizard = topDialog(page);
  const text = wizard.getByLabel('Document text');
  await wizard.getByRole('button', { name: 'Formal letter requesting to open' }).click();
  // Type, design and details are passed with nothing filled in, which leads to the text step.
  for (const button of ['Next', 'Next', 'Next']) await press(wizard, button);
  // An emptied text is refused and the wizard stays on this step, so the next fill still finds the
  // field.
  await text.fill('');
  await press(wizard, 'Confirm & Continue');
  await expect(toastOf(page)).toContainText('Please write the document text');
  await text.fill('Karibu.');
  for (const button of ['Back', 'Confirm ✓']) await press(wizard, button);
  // Changing a detail after the text was reviewed raises the question whether to write it anew.
  // Keeping the text must carry Karibu through to the PDF.
  await wizard.getByLabel('Recipient institution').fill('NMB Bank');
  await press(wizard, 'Next');
  await press(page, 'Keep my text');
  await press(wizard, 'Confirm & Continue');
  // Only the request for the text fails, and only once; the pattern does not match the creation of
  // the document itself. The second press has to finish the half-done save.
  await page.route('**/documents/*/text', (route) => route.abort(), { times: 1 });
  await press(wizard, 'Save & Download PDF');
  await expect(toastOf(page)).toContainText('Network error');
  expect(await pdfFrom(page, 'Save & Download PDF')).toContain('Karibu.');

  await rowAction(rowOf(page, 'NMB Bank'), 'View');
  await press(topDialog(page), 'Edit');
  await text.fill('We open on Sundays.');
  await press(wizard, 'Confirm & Continue');
  await page.route('**/documents/*/text', (route) => route.abort(), { times: 1 });
  await press(wizard, 'Save & Download PDF');
  await expect(toastOf(page)).toContainText('Network error');
  const { documents } = await company.api.get<{ documents: { documentId: string }[] }>('/api/filing-pro/documents');
  const address = `/api/filing-pro/documents/${documents[0]?.documentId}/text`;
  // The aborted save never reached the server, so this is a real change by another hand between
  // the page's reading and its retry. The retry must be reported as a conflict, unlike the lost
  // reply in the first test.
  await company.api.patch(address, { text: 'A colleague wrote this.' });
  await press(wizard, 'Save & Download PDF');
  await expect(page.getByText('Somebody else has changed the same thing')).toBeVisible();
  await page.keyboard.press('Escape');
  // Four steps back lead from saving past the text, the details and the design to the choice of
  // type.
  for (const button of ['Back', 'Back', 'Back', 'Back']) await press(wizard, button);
  await wizard.getByRole('button', { name: 'General Resolution' }).click();
  // The first attempt to fetch the new type's text fails, so the third Next does not get beyond
  // the details, and one more Next is needed after the toast.
  await page.route('**/preview-text', (route) => route.abort(), { times: 1 });
  for (const button of ['Next', 'Next', 'Next']) await press(wizard, button);
  await expect(toastOf(page)).toContainText('Network error');
  await press(wizard, 'Next');
  // A text written for the letter must not survive the change of type: the resolution brings its
  // own wording.
  await expect(text).toHaveValue(/RESOLVED/u);
});

test('the smart create drafts a loan letter, signed and sealed', async ({ page, company }) => {
  await company.api.put('/api/ai-provider-auth/api-key', { provider: 'openrouter', apiKey: 'any' });
  // Both images are stored beforehand, so the PDF can be checked for a seal and a signature by
  // counting.
  await company.api.patch('/api/tenants/settings', {
    sealImageUrl: await dot(page, 'red'),
    mfStaffProfiles: [{ userId: company.member.userId, signatureUrl: await dot(page, 'blue') }],
  });
  await page.goto('/filing-pro/?tab=documents&action=smart-create');
  await page.getByLabel('What is the document for?').fill('Apply for a loan');
  // Generating without a recipient is refused with a message, and the purpose already typed stays
  // for the second attempt.
  await press(topDialog(page), 'Generate');
  await expect(page.getByText('Please pick a recipient before generating')).toBeVisible();
  await page.getByRole('combobox', { name: 'Recipient' }).click();
  await page.getByRole('option', { name: 'Add new recipient' }).click();
  await page.getByLabel('Display name').fill('CRDB');
  await page.getByLabel('Address block').fill('The Branch Manager\nCRDB Bank\nArusha');
  await press(topDialog(page), 'Save');
  // One dialog left means that the recipient's form has closed, so topDialog is the smart create
  // again.
  await expect(page.getByRole('dialog')).toHaveCount(1);
  await press(topDialog(page), 'Generate');
  await press(page, 'Skip — draft it anyway');
  // A gap in the draft is a button until it is pressed, and then a text box of the same name
  // without the brackets.
  await press(page, '[LOAN AMOUNT]');
  await page.getByRole('textbox', { name: 'LOAN AMOUNT' }).fill('50,000,000');
  await page.keyboard.press('Enter');

  const pdf = await pdfFrom(page, 'Download');
  expect(pdf).toContain('50,000,000');
  // In a PDF the operator Do paints a named object, so each line such as /I0 Do is one image
  // drawn. Two are expected: the seal and the signature.
  expect(pdf.match(/^\/I\d+ Do$/gmu)).toHaveLength(2);

  await press(topDialog(page), 'Legal');
  await page.getByLabel('What is the document for?').fill('An affidavit');
  await press(topDialog(page), 'Generate');
  await press(page, 'Skip — draft it anyway');
  await expect(page.getByText('AFFIDAVIT', { exact: true })).toBeVisible();
  // Choosing another kind while a draft stands raises a question. Keep editing must leave the
  // affidavit in place, as the download then shows.
  await press(topDialog(page), 'Board Resolution');
  await press(page, 'Keep editing');
  expect(await pdfFrom(page, 'Download')).toContain('AFFIDAVIT');

  await page.goto('/filing-pro/?tab=documents');
  await rowAction(rowOf(page, 'LOAN'), 'View');
  await press(topDialog(page), 'Edit');
  const wizard = topDialog(page);
  await wizard.getByLabel('Document text').fill('We ask for a loan of 60,000,000.');
  await press(wizard, 'Back');
  await press(wizard, 'Confirm ✓');
  await wizard.getByLabel('Recipient institution').fill('NMB Bank');
  await press(wizard, 'Next');
  await press(wizard, 'Confirm & Continue');
  // The order matters: the new bank's name stands between the first and last lines of the old
  // address block, so only the name was exchanged, and the text typed before that change is kept.
  expect(await pdfFrom(page, 'Save & Download PDF')).toMatch(/Branch Manager[^]*NMB Bank[^]*Arusha[^]*60,000,000/u);
});

test('a draft remembers who signs, with the signature on file', async ({ page, company }) => {
  await company.api.put('/api/ai-provider-auth/api-key', { provider: 'openrouter', apiKey: 'any' });
  await page.goto('/filing-pro/?tab=documents');
  const amina = { kind: 'signatory', personName: 'Amina Juma', title: 'Director' };
  await company.api.post('/api/filing-pro/recipients', { displayName: 'CRDB', rawBlock: 'CRDB Bank\nArusha' });
  await company.api.post('/api/filing-pro/signatures', { ...amina, signatureImage: await dot(page, 'blue') });
  await page.goto('/filing-pro/?tab=documents&action=smart-create');
  await page.getByLabel('What is the document for?').fill('Our new address');
  await choose(page.getByRole('combobox', { name: 'Recipient' }), 'CRDB');
  await page.getByText('More options', { exact: true }).click();
  await choose(page.getByRole('combobox', { name: 'Signatories' }), 'Amina Juma');
  await page.getByLabel('Header text').fill('Tender 5');
  await press(topDialog(page), 'Generate');
  await press(page, 'Skip — draft it anyway');
  await expect(page.getByRole('button', { name: 'Regenerate' })).toBeVisible();

  // The page is loaded anew, so the signatory and the header shown now must come from what was
  // stored, not from the state of the earlier screen.
  await page.goto('/filing-pro/?tab=documents&action=smart-create');
  await expect(page.getByText('Signed by Amina Juma')).toBeVisible();
  await page.getByText('More options', { exact: true }).click();
  await expect(page.getByLabel('Header text')).toHaveValue('Tender 5');
  const pdf = await pdfFrom(page, 'Download');
  expect(pdf).toContain('Amina Juma');
  // This company has been given a signature but no seal, so one image is drawn.
  expect(pdf.match(/^\/I\d+ Do$/gmu)).toHaveLength(1);
  // Image data is kept out of the browser's storage; the draft has to find the signature again
  // from the server.
  expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toContain('data:image');
});

test('a search that is overtaken by the choice does not fill the list that is opened next', async ({
  page,
  company: { api },
}) => {
  for (const displayName of ['CRDB', 'NMB'])
    await api.post('/api/filing-pro/recipients', { displayName, rawBlock: `${displayName} Bank\nArusha` });
  await page.goto('/filing-pro/?tab=documents&action=smart-create');
  const box = page.getByRole('combobox', { name: 'Recipient' });
  const found = page.getByRole('option', { name: 'NMB' });
  await box.click();
  await expect(found).toBeVisible();
  // Two gates decide the order of the answers: chosen holds the search for NM, reopened holds the
  // other recipient requests. The list was opened before the route exists, so its first load is
  // not held.
  const [chosen, reopened] = [Promise.withResolvers<void>(), Promise.withResolvers<void>()];
  await page.route('**/filing-pro/recipients?*', async (route) => {
    await (route.request().url().includes('q=NM') ? chosen : reopened).promise;
    await route.continue();
  });
  // The wait is set up before typing, since the request could otherwise pass unnoticed.
  const asked = page.waitForRequest(/recipients\?.*q=NM/u);
  await box.fill('NM');
  // The response is kept as a promise and not awaited here, because the request stays held until
  // chosen is resolved.
  const answered = (await asked).response();
  await found.click();
  chosen.resolve();
  // The overtaken answer must have arrived in full before the list is opened again, or the test
  // would prove nothing.
  await (await answered)?.finished();
  await box.click();
  // The new request is still held, so results shown now could only come from the old search.
  await expect(page.getByText('Searching…')).toBeVisible();
  reopened.resolve();
  // CRDB does not match NM, so seeing it shows that the list holds the answer to the new,
  // unfiltered request.
  await expect(page.getByRole('option', { name: 'CRDB' })).toBeVisible();
});

test('a header typed before the settings arrive stays', async ({ page, company }) => {
  await company.api.patch('/api/tenants/settings', {
    filingProDefaults: { corporate_letters: { template: 'formal', headerText: 'Since 1998', footerText: 'Karibu' } },
  });
  await page.goto('/filing-pro/?tab=documents');
  const arrival = Promise.withResolvers<void>();
  // The page is already open, so this holds the settings that are asked for from here on, when
  // Smart Create is pressed.
  await page.route('**/api/tenants/settings*', async (route) => {
    await arrival.promise;
    await route.continue();
  });
  await press(page, 'Smart Create');
  await page.getByText('More options', { exact: true }).click();
  await page.getByLabel('Header text').fill('Tender 5');
  arrival.resolve();
  // The footer shows that the settings have arrived and been applied. Only after that does the
  // unchanged header mean anything.
  await expect(page.getByLabel('Footer text')).toHaveValue('Karibu');
  await expect(page.getByLabel('Header text')).toHaveValue('Tender 5');
});

test('a draft that arrives late stays off a document of another kind, and off a text that was changed meanwhile', async ({
  page,
  company,
}) => {
  await company.api.put('/api/ai-provider-auth/api-key', { provider: 'openrouter', apiKey: 'any' });
  // The handler reads this variable when a request comes in. A resolved promise stays resolved, so
  // later drafts pass at once until a new one is assigned.
  let release = Promise.withResolvers<void>();
  await page.route('**/api/ai-agent/sessions/*/messages*', async (route) => {
    // Only the drafting message is held; other messages of the session go straight on.
    if (route.request().postData()?.includes('You are drafting')) await release.promise;
    await route.continue();
  });
  await page.goto('/filing-pro/?tab=documents&action=smart-create');
  await press(topDialog(page), 'Board Resolution');
  await page.getByLabel('What is the document for?').fill('A resolution to open on Saturdays');
  await press(topDialog(page), 'Generate');
  await press(page, 'Skip — draft it anyway');
  await expect(page.getByRole('button', { name: 'Drafting…' })).toBeVisible();
  // The kind is changed while the draft is under way. Once released, the draft must leave the
  // Legal document empty and its button back at Generate.
  await press(topDialog(page), 'Legal');
  release.resolve();
  await expect(page.getByRole('button', { name: 'Generate', exact: true })).toBeVisible();
  await expect(page.getByText('Your document will appear here.')).toBeVisible();

  await press(topDialog(page), 'Board Resolution');
  await press(topDialog(page), 'Generate');
  await press(page, 'Skip — draft it anyway');
  await press(page, 'Edit text');
  // The gate is closed again before Regenerate is pressed, so the text can be changed while the
  // new draft is waiting.
  release = Promise.withResolvers<void>();
  await press(topDialog(page), 'Regenerate');
  await page.getByLabel('Document text').fill('We open on Saturdays.');
  release.resolve();
  await expect(toastOf(page)).toContainText('You changed the text meanwhile');
  await expect(page.getByLabel('Document text')).toHaveValue('We open on Saturdays.');
});

test('a saved letter is not replaced by one to another bank, or by a document of another kind', async ({
  page,
  company,
}) => {
  await company.api.put('/api/ai-provider-auth/api-key', { provider: 'openrouter', apiKey: 'any' });
  for (const displayName of ['CRDB', 'NMB'])
    await company.api.post('/api/filing-pro/recipients', { displayName, rawBlock: `${displayName} Bank\nArusha` });
  await page.goto('/filing-pro/?tab=documents&action=smart-create');
  const purpose = page.getByLabel('What is the document for?');
  await purpose.fill('Apply for a loan');
  await choose(page.getByRole('combobox', { name: 'Recipient' }), 'CRDB');
  await press(topDialog(page), 'Generate');
  await press(page, 'Skip — draft it anyway');
  // This pattern matches the address that creates documents. The letter is stored, but the page
  // does not learn of it.
  await page.route('**/api/filing-pro/documents', loseReply, { times: 1 });
  await press(topDialog(page), 'Save');
  await expect(toastOf(page)).toContainText('Network error');
  await purpose.fill('Apply for a loan to buy a tractor');
  // The second save goes to an address below the list, that of a single document, and is stopped
  // before it reaches the server. The third one goes through.
  await page.route('**/api/filing-pro/documents/*', (route) => route.abort(), { times: 1 });
  // The wait begins before the press, and its end shows that the second save has failed before the
  // third starts.
  const corrected = page.waitForEvent('requestfailed');
  await press(topDialog(page), 'Save');
  await corrected;
  await press(topDialog(page), 'Save');
  await expect(toastOf(page)).toContainText('Document saved');
  // The table lies behind the open dialog and is hidden from the accessibility tree, so hidden
  // rows must be included.
  const rows = page.getByRole('row', { includeHidden: true });
  await choose(page.getByRole('combobox', { name: 'Recipient' }), 'NMB');
  await press(topDialog(page), 'Save');
  // Three rows are the heading, the letter to CRDB and the one to NMB. A duplicate left by the
  // lost reply would make four.
  await expect(rows).toHaveCount(3);

  await purpose.fill('An affidavit');
  await press(page, 'Regenerate');
  await expect(page.getByRole('button', { name: 'Skip — draft it anyway' })).toBeVisible();
  // Leaving the question must keep the loan letter, although the purpose now speaks of an
  // affidavit.
  await page.keyboard.press('Escape');
  await expect(page.getByText('Loan Application · Template')).toBeVisible();
  await press(page, 'Regenerate');
  await press(page, 'Skip — draft it anyway');
  await expect(page.getByText('AFFIDAVIT', { exact: true })).toBeVisible();
  await press(topDialog(page), 'Save');
  // The affidavit adds a row of its own: three become four, and neither letter is overwritten.
  await expect(rows).toHaveCount(4);
});

test('the companion resolution names the bank of its letter, and is signed by the directors', async ({
  page,
  company: _company,
}) => {
  await page.goto('/filing-pro/?tab=documents&action=new-document');
  const wizard = topDialog(page);
  await wizard.getByRole('button', { name: 'Formal letter requesting to open' }).click();
  for (const button of ['Next', 'Next', 'Confirm ✓']) await press(wizard, button);
  await wizard.getByLabel('Recipient institution').fill('NMB Bank');
  for (const button of ['Next', 'Confirm & Continue']) await press(wizard, button);
  // The button saves the letter as a download and goes on to the resolution. The bytes are not
  // needed, but waiting for them keeps the order. The bank is not typed again, so its name in the
  // last PDF must come from the letter.
  await pdfFrom(page, '+ Generate Bank Account Resolution');
  await wizard.getByLabel('Directors present').fill('Asha Mushi');
  for (const button of ['Next', 'Confirm & Continue']) await press(wizard, button);
  expect(await pdfFrom(page, 'Save & Download PDF')).toMatch(/NMB Bank[^]*Signed by the Directors[^]*Asha Mushi/u);
});

test('an AI edit that comes late leaves the text of another document alone', async ({ page, company }) => {
  await company.api.put('/api/ai-provider-auth/api-key', { provider: 'openrouter', apiKey: 'any' });
  // The reply is made up here and held until the wizard shows another type, so it was asked for
  // the letter but arrives at the resolution.
  const answer = Promise.withResolvers<void>();
  await page.route('**/api/ai-agent/sessions/*/messages*', async (route) => {
    await answer.promise;
    await route.fulfill({ json: { reply: 'We would like to open a savings account with your bank in Arusha.' } });
  });
  await page.goto('/filing-pro/?tab=documents&action=new-document');
  const wizard = topDialog(page);
  await wizard.getByRole('button', { name: 'Formal letter requesting to open' }).click();
  for (const button of ['Next', 'Next', 'Next']) await press(wizard, button);
  await wizard.getByLabel('Tell the AI what to change').fill('Shorter');
  await press(wizard, 'AI Edit');
  for (const button of ['Back', 'Back', 'Back']) await press(wizard, button);
  await wizard.getByRole('button', { name: 'General Resolution' }).click();
  for (const button of ['Next', 'Next', 'Next']) await press(wizard, button);
  await expect(wizard.getByLabel('Document text')).toHaveValue(/RESOLVED/u);
  answer.resolve();
  // The toast shows that the late reply has come and been turned away, so the check of the text
  // after it is not made too early.
  await expect(toastOf(page)).toContainText('You changed the text meanwhile');
  await expect(wizard.getByLabel('Document text')).toHaveValue(/RESOLVED/u);
});

test('what the AI read for one type of document is not put into the next', async ({ page, company }) => {
  await company.api.put('/api/ai-provider-auth/api-key', { provider: 'openrouter', apiKey: 'any' });
  const answer = Promise.withResolvers<void>();
  await page.route('**/api/ai-agent/sessions/*/messages*', async (route) => {
    await answer.promise;
    await route.fulfill({ json: { reply: '{"fields":{"recipientInstitution":"NMB Bank"}}' } });
  });
  await page.goto('/filing-pro/?tab=documents&action=new-document');
  const wizard = topDialog(page);
  await wizard.getByRole('button', { name: 'Formal letter requesting to open' }).click();
  for (const button of ['Next', 'Next']) await press(wizard, button);
  await wizard.getByPlaceholder('Type the details').fill('To NMB Bank');
  await page.keyboard.press('Enter');
  // The reading must have begun before going back, or there would be no late answer to turn away.
  await expect(wizard).toContainText('Reading…');
  for (const button of ['Back', 'Back']) await press(wizard, button);
  await wizard.getByRole('button', { name: 'General Letter' }).click();
  for (const button of ['Next', 'Next']) await press(wizard, button);
  await expect(wizard).not.toContainText('Reading…');
  // The wait is set up before the gate opens; afterwards the response might already have passed.
  const answered = page.waitForResponse('**/api/ai-agent/sessions/*/messages*');
  answer.resolve();
  await answered;
  await press(wizard, 'Confirm ✓');
  // The fields read for the first letter named NMB Bank, so an empty field shows that they were
  // dropped.
  await expect(wizard.getByLabel('Recipient institution')).toHaveValue('');
  await expect(wizard).not.toContainText('I filled in');
});

test('a letter whose type is changed there and back shows its own text, and nobody leaves one that is being written', async ({
  page,
  company: { api },
}) => {
  const documentType = 'loan_application_letter';
  // The heading and body are the letter's own, so they can be told from a text the wizard would
  // generate for the type.
  const draft = { documentType, aiGeneratedHeading: 'OUR LOAN', body: 'We ask for a loan.' };
  const input = { ...draft, recipient: { institution: 'CRDB Bank' } };
  await api.post('/api/filing-pro/documents', { documentType, templateDesign: 'formal', input });
  await page.goto('/filing-pro/?tab=documents');
  await rowAction(rowOf(page, 'CRDB Bank'), 'View');
  await press(topDialog(page), 'Edit');
  const wizard = topDialog(page);
  const text = wizard.getByLabel('Document text');
  // Each round goes three steps back to the types and three forward to the text. A pattern may
  // match part of the value, while the plain string must be the whole of it.
  for (const [type, written] of [
    ['General Resolution', /RESOLVED/u],
    ['Formal letter applying', 'We ask for a loan.'],
  ] as const) {
    for (const button of ['Back', 'Back', 'Back']) await press(wizard, button);
    await wizard.getByRole('button', { name: type }).click();
    for (const button of ['Next', 'Next', 'Next']) await press(wizard, button);
    await expect(text).toHaveValue(written);
  }

  const answer = Promise.withResolvers<void>();
  await page.route('**/preview-text', async (route) => {
    await answer.promise;
    await route.continue();
  });
  // While the new text is held, Back is disabled and the field is locked, so nothing can be typed
  // that the answer would overwrite.
  await press(wizard, 'Regenerate');
  await expect(wizard.getByRole('button', { name: 'Back', exact: true })).toBeDisabled();
  await expect(text).not.toBeEditable();
  answer.resolve();
  await expect(text).toBeEditable();
});
