/*
 * Writes 30,000 weighbridge tickets straight to the store, then times one page turn of the ticket
 * list and typing in the vehicle picker of a new ticket.
 */
import { TYPE } from '#contract/manufacturing/crushing/chain.ts';
import { press, topDialog } from '#e2e/harness/controls.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { actions } from '#server/manufacturing/action-records.ts';
import { slowProcessor, timeSteps, timeTyping } from './measure.ts';

const TICKETS = 30_000;

test('a weighbridge with 30,000 tickets', async ({ page, company: { context, branchId } }) => {
  context.db.transaction(() => {
    for (let number = 1; number <= TICKETS; number += 1) {
      // The 900 plates repeat, so a vehicle has 33 or 34 tickets; ticket 901 carries T 1 DXA
      // again.
      const details = { 'Ticket ID': `WB-${number}`, Vehicle: `T ${number % 900} DXA`, 'Net (kg)': '20250' };
      actions.insert(context, { actionType: TYPE.ticket, details, branchId, isVoided: false });
    }
  });
  await page.goto('/manufacturing/?tab=crushing-weighbridge');
  await expect(page.getByText(`WB-${TICKETS}`)).toBeVisible();
  await slowProcessor(page);
  const next = page.getByRole('button', { name: /^Next/ });
  await timeSteps(page, 'page turn of the tickets', [next], (button) => button.click());

  await press(page, 'New ticket');
  const vehicle = topDialog(page).getByLabel('Vehicle');
  await vehicle.click();
  // Opening the picker may fetch its choices; waiting for a quiet network keeps that out of the
  // keystroke times.
  await page.waitForLoadState('networkidle');
  await timeTyping(page, 'keystroke in the vehicle picker', 'T 274');
});
