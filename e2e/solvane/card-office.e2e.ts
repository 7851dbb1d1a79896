/*
 * Drives the card side of an event in a browser: sending cards, exporting the list of holders,
 * raising the amounts that earn a card, and adding pictures. Card holders are planned on the
 * server before each test opens the invites tab, so a test starts from known guests and finds them
 * by name. Steps go through the shared harness controls, and outcomes are read from rows, toasts,
 * downloads and popups.
 */
import { agree, popupOf, press, rowAction, rowOf, screenAction, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { downloadedBy } from '#e2e/harness/downloads.ts';
import { choose, fileOf } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { planCardHolders } from '#server/solvane/testing/card-holders.ts';

const PICTURE = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAoAAAAKCAYAAACNMs+9AAAAFUlEQVR42mP8z8BQz0AEYBxVSF+FABJADveWkH6oAAAAAElFTkSuQmCC',
  'base64',
);

test.beforeEach(async ({ page, company }) => {
  await planCardHolders(company);
  await page.goto('/solvane/?tab=invites');
});

test('a card is given by hand, sent, and listed', async ({ page }) => {
  await rowAction(rowOf(page, 'Chausiku'), 'Edit');
  await topDialog(page).getByLabel('Double').check();
  // A double card with a second phone is sent to both numbers, so the toast below must report both
  // channels twice, the second time after "Second:".
  await topDialog(page).getByLabel('Phone 2').fill('0754000009');
  await press(topDialog(page), 'Save');
  await rowAction(rowOf(page, 'Chausiku'), 'Send');
  await press(topDialog(page), 'Send now');
  await expect(toastOf(page).last()).toContainText('WhatsApp ✓ · SMS ✓ — Second: WhatsApp ✓ · SMS ✓');
  await expect(rowOf(page, 'Chausiku')).toContainText('WhatsApp + SMS');

  await screenAction(page, 'Card list');
  // The PDF is also what goes out by WhatsApp.
  for (const [button, file] of Object.entries({
    Excel: /^card-holders-[\d-]+\.xlsx$/,
    PDF: /^orodha-ya-wenye-kadi-[\d-]+\.pdf$/,
  })) {
    // The press is handed over as a callback so that waiting for the download can begin before the
    // click.
    const { name } = await downloadedBy(page, () => press(topDialog(page), button));
    expect(name).toMatch(file);
  }
  await expect(toastOf(page).last()).toContainText('List PDF saved (3)');
  // Two entries are typed, so the button counts 2 although 123 is no phone number. It is refused
  // only after the press.
  await page.getByLabel('WhatsApp numbers').fill('0754000001, 123');
  await press(topDialog(page), 'Send on WhatsApp (2)');
  await expect(toastOf(page).last()).toContainText('Not a valid number: 123');
});

test('a raised amount says how many cards that guests hold will admit fewer people', async ({ page }) => {
  for (const name of ['Asha', 'Baraka']) {
    await rowAction(rowOf(page, name), 'Send');
    await press(topDialog(page), 'Send now');
    // Waits until the row shows the send, because the warning below counts these two cards as held
    // and leaving the page too soon could cut the send off.
    await expect(rowOf(page, name)).toContainText('WhatsApp + SMS');
  }
  await page.goto('/solvane/?tab=settings&section=committee');
  const single = page.getByLabel('Single card from');
  await single.fill('40000');
  await page.getByLabel('Double card from').fill('80000');
  await press(page, 'Save');
  await expect(page.getByText('2 cards that guests already hold will admit fewer people')).toBeVisible();
  // Cancelling the question must leave the new amounts unsaved but still in the form, so that the
  // second Save can ask again.
  await press(page, 'Cancel');
  await expect(page.getByText('Unsaved changes')).toBeVisible();
  await press(page, 'Save');
  await agree(page);
  await expect(toastOf(page).last()).toContainText('Saved');
});

test('a photo and a design are saved and drawn, and the SMS to all is stopped', async ({ page }) => {
  const addPhoto = async () => {
    await topDialog(page)
      .locator('[type=file]')
      .setInputFiles(fileOf('couple.png', PICTURE, 'image/png'));
    // Saving before the picture has loaded could store the form without it.
    await expect(topDialog(page)).toContainText('Photo loaded ✓');
    await press(topDialog(page), 'Save');
  };
  await press(page, 'Add photo');
  await addPhoto();
  await popupOf(page, () => press(page, 'Preview a card'));

  await press(page, 'New design');
  await topDialog(page).getByLabel('Name', { exact: true }).fill('Ombi');
  await choose(topDialog(page).getByLabel('Category'), 'Contribution call');
  await topDialog(page).getByLabel('Single').fill('50000');
  await addPhoto();
  await popupOf(page, () => rowAction(rowOf(page, 'Ombi'), 'Preview'));

  await screenAction(page, 'SMS to all');
  await press(topDialog(page), 'Start sending');
  // The digit is left open because sending moves on while the test looks. Stop has to be pressed
  // while the run is still going.
  await expect(page.getByText(/Card SMS to all: \d of 2 sent/)).toBeVisible();
  await press(page, 'Stop');
  await agree(page);
  await expect(page.getByText('Card SMS to all: ')).toBeHidden();
});
