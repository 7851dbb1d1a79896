/*
 * Runs the kit's contacts, notifications and widgets tabs against a live server and a real
 * browser. Tests that need data put it in through the company's API or server context before the
 * page loads, then check the page and, for wording, the server's own answer as well. Pictures are
 * drawn in the browser by a shared helper and handed to file inputs, so no image files are kept.
 * Time zone and camera are replaced where the result depends on them, and both must be in place
 * before the widget opens.
 */
import type { Page } from '@playwright/test';
import { agree, rowAction } from '#e2e/harness/controls.ts';
import { fileOf } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { announcements } from '#server/notifications/notifications-area.ts';

const WIDGETS = '/kit/?tab=widgets';

/** A PNG with a mark in the middle, on the given background. */
async function stamp(page: Page, background: string) {
  // The callback runs inside the page and can't see this function's variables, so the colour goes
  // in as an argument. A data URL comes back because a canvas can't cross to the test.
  const dataUrl = await page.evaluate((fill) => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 2000, height: 1500 });
    const context = canvas.getContext('2d');
    if (!context) return '';
    context.fillRect(500, 400, 1000, 700);
    context.fillStyle = fill;
    context.fillRect(0, 0, 2000, 1500);
    return canvas.toDataURL();
  }, background);
  // A data URL carries its base64 bytes after the first comma. If the page had no 2D context there
  // is no second part, and the file is made empty instead of throwing.
  return fileOf('stamp.png', Buffer.from(dataUrl.split(',')[1] ?? '', 'base64'), 'image/png');
}

test('the directory keeps picks across pages, groups them, and steps back from an emptied page', async ({
  page,
  company,
}) => {
  // Index 0 to 25 gives Person 10 to Person 35. Two-digit numbers keep the substring filter in
  // row() to one person, as "Person 1" would also match "Person 10". With 25 to a page, Person 35
  // is alone on the second.
  const contacts = Array.from({ length: 26 }, (_, index) => ({ fullName: `Person ${index + 10}` }));
  await company.api.post('/api/crm/contacts/import', { contacts });
  await company.api.post('/api/crm/contact-groups', { groupName: 'Fundis' });
  await page.goto('/kit/?tab=contacts');
  const row = (name: string) => page.getByRole('row').filter({ hasText: name });

  await row('Person 10').getByRole('checkbox').check();
  await page.getByRole('button', { name: 'Next page' }).click();
  await row('Person 35').getByRole('checkbox').check();
  await page.locator('#vcd-assign').selectOption({ label: 'Fundis (0)' });
  await page.getByRole('button', { name: 'Add', exact: true }).click();
  // 26 less the two picks is 24. Had the tick on the first page been lost on moving to the next,
  // this would read 25.
  await expect(page.getByRole('button', { name: 'Ungrouped (24)' })).toBeVisible();

  await rowAction(row('Person 35'), 'Trash');
  await page.getByRole('button', { name: 'Move to trash' }).click();
  // Trashing Person 35 empties the second page, so the list has to fall back to the first and not
  // show an empty one.
  await expect(page.getByText('Showing 1–25 of 25')).toBeVisible();
  await page.getByRole('searchbox').fill('nobody');
  await expect(page.getByText('No contact matches.')).toBeVisible();
});

test('the bell counts announcements and activity until they have been seen', async ({ page, company }) => {
  announcements.insert(company.context, { level: 'info', title: 'Maintenance tonight', body: 'From 23:00.' });
  await company.api.post('/api/crm/contacts', { fullName: 'Asha' });
  await page.goto('/kit/?tab=notifications');
  const badge = page.locator('#vexla-notif-badge');
  await expect(badge).toHaveText('2');

  await page.getByRole('button', { name: 'Notifications' }).click();
  await expect(page.locator('#vexla-notif-panel')).toContainText(/Maintenance tonight.*Added contact Asha.*just now/);
  // Opening the panel takes one of the two off the badge. The other goes after Escape, so the two
  // kinds are not marked as seen at the same moment.
  await expect(badge).toHaveText('1');
  await page.keyboard.press('Escape');
  await expect(badge).toBeHidden();
});

test("a notification's wording is refused, saved and restored", async ({ page, company }) => {
  await page.goto('/kit/?tab=notifications');
  const card = page.getByRole('region', { name: 'Campaign finished' });
  const text = card.getByLabel('WhatsApp');
  // Read from the page before any edit, so the last check holds whatever the default wording is.
  const original = await text.inputValue();

  await text.fill('Habari {{jina}}');
  await card.getByRole('button', { name: 'Save' }).click();
  await expect(card.getByRole('alert')).toHaveText('Use only the placeholders listed above.');
  await text.fill('{{campaign}} imekwisha');
  await card.getByRole('button', { name: 'Save' }).click();
  await expect(card).toContainText('Saved. The next notification uses this wording.');
  // A reload drops what was typed in the field, so the text found afterwards has to come from what
  // was saved.
  await page.reload();
  await expect(text).toHaveValue('{{campaign}} imekwisha');

  await card.getByRole('button', { name: 'Restore default' }).click();
  await agree(page);
  await expect(text).toHaveValue(original);
  expect(JSON.stringify(await company.api.get('/api/notifications/catalog?module=messaging'))).not.toContain(
    'imekwisha',
  );
});

test.describe('west of UTC', () => {
  // A bare date read as midnight UTC falls on the evening before in New York: 5 March would show
  // as 4 March. A zone east of UTC would not reveal that.
  test.use({ timezoneId: 'America/New_York' });

  test('the activity drawer takes a bare day as written and gives a script no link', async ({ page }) => {
    await page.goto(WIDGETS);
    await page.getByRole('button', { name: 'Activity drawer' }).click();
    const drawer = page.getByRole('dialog', { name: 'CRDB Bank' });
    await expect(drawer.locator('.ad-row-date')).toHaveText('MAR5');
    // An array makes this check the number of links too, so a second link, such as one to a
    // script, would fail it.
    await expect(drawer.getByRole('link')).toHaveText(['Bank advice']);
    await expect(drawer.getByRole('button', { name: 'Unsafe attachment' })).toHaveCount(0);
    await drawer.getByRole('button', { name: 'Record repayment' }).click();
    await expect(drawer).toBeHidden();
  });

  test("the calendar shows a day's bookings and expands one", async ({ page }) => {
    await page.goto(WIDGETS);
    await page.getByRole('button', { name: 'Today' }).click();
    const cards = page.locator('.vbc-card');
    // Two patterns mean exactly two cards, in this order. The end anchors also fail a card that
    // shows anything after the name or the place.
    await expect(cards).toHaveText([/Juma Mrisho$/, /^Hearing · Adjourned.*9:05 AM – 11:00 AM · Kisutu$/]);
    await cards.last().click();
    await cards.last().getByRole('button', { name: 'Open' }).click();
    await expect(page.getByText('Open matter-1')).toBeVisible();
  });
});

test('a seal is accepted only on a transparent background', async ({ page }) => {
  await page.goto(WIDGETS);
  const input = page.getByLabel('Company seal', { exact: true });
  const refusals = [
    [await stamp(page, 'white'), 'not transparent'],
    [fileOf('seal.jpg', 'x', 'image/jpeg'), 'A JPEG cannot'],
    [fileOf('seal.png', '', 'image/png'), 'not a readable image'],
  ] as const;
  for (const [file, reason] of refusals) {
    // The same input is used each time, and the dialog is closed before the next file so that its
    // text can't be taken for the next reason.
    await input.setInputFiles(file);
    await expect(page.getByRole('dialog')).toContainText(reason);
    await page.getByRole('button', { name: 'OK', exact: true }).click();
  }
  await input.setInputFiles(await stamp(page, 'transparent'));
  await expect(page.getByAltText('Accepted picture')).toBeVisible();
});

test('a photo comes from the camera, which then stops, or from the gallery once it is refused', async ({ page }) => {
  await page.goto(WIDGETS);
  const camera = await page.evaluateHandle(() => {
    const canvas = document.createElement('canvas');
    // A canvas is 300 by 150 unless told otherwise, which is where the width of 300 below comes
    // from. The timer keeps drawing because a captured stream sends a new frame when its canvas is
    // painted.
    const stream = canvas.captureStream();
    setInterval(() => canvas.getContext('2d')?.fillRect(0, 0, 9, 9), 50);
    // Once the page has stopped the tracks, the stream is inactive and the next request is
    // rejected. One replacement thus serves both the working camera and the refused one at Retake.
    navigator.mediaDevices.getUserMedia = async () => (stream.active ? stream : Promise.reject(new Error('Refused')));
    return stream;
  });
  await page.getByRole('button', { name: 'Photo capture' }).click();
  const dialog = page.getByRole('dialog', { name: 'Passport photo' });
  await expect(dialog.locator('video')).toHaveJSProperty('videoWidth', 300);
  await dialog.getByRole('button', { name: 'Take photo' }).click();
  await expect(dialog.getByAltText('Passport photo')).toHaveJSProperty('naturalWidth', 300);
  await expect.poll(() => camera.evaluate((stream) => stream.active)).toBe(false);

  await dialog.getByRole('button', { name: 'Retake' }).click();
  await expect(dialog).toContainText('Camera blocked — use Gallery instead.');
  await dialog.locator('[type=file]').setInputFiles(await stamp(page, 'white'));
  await dialog.getByRole('button', { name: 'Use photo' }).click();
  // The stamp is 2000 by 1500, and a height of 768 is that shape at 1024 wide. The camera's
  // picture would be 150 high, so this also shows which one was used.
  await expect(page.getByAltText('Accepted picture')).toHaveJSProperty('naturalHeight', 768);
});
