import { expect, type Locator, type Page } from '@playwright/test';

const MORE_ACTIONS = /^(More actions|Vitendo zaidi)$/;

export const topDialog = (page: Page) => page.getByRole('dialog').last();

export const toastOf = (page: Page) => page.locator('.toast');

export const rowOf = (page: Page, text: string) => page.getByRole('row').filter({ hasText: text });

export function press(within: Page | Locator, name: string): Promise<void> {
  return within.getByRole('button', { name, exact: true }).click();
}

/** Answers yes to the question that is open. */
export function agree(page: Page): Promise<void> {
  return page.locator('.overlay-question').getByRole('button').last().click();
}

/** Runs an action of a row, whether it stands there as a button or is folded into the menu. */
export async function rowAction(row: Locator, action: string): Promise<void> {
  const named = { name: action, exact: true };
  const control = row.getByRole('button', named).or(row.page().getByRole('menuitem', named));
  const closedMenu = row.getByRole('button', { name: MORE_ACTIONS, expanded: false });
  await expect(async () => {
    // A dialog that is still to open may cover the one in which the menu was found.
    if (!(await control.first().isVisible()) && (await closedMenu.isVisible()))
      await closedMenu.click({ timeout: 2000 });
    await control.click({ trial: true, timeout: 2000 });
  }).toPass({ timeout: 15_000 });
  // Outside the retries: a click whose page is slow to answer has been made all the same.
  await control.click();
}

/** Runs one of the actions beside the screen's title, which a phone folds into a menu. */
export function screenAction(page: Page, action: string): Promise<void> {
  return rowAction(page.locator('.screen-actions'), action);
}

/** Brings a list's filters into view. Only a phone folds them away. */
export async function unfoldFilters(page: Page): Promise<void> {
  await page.locator('.record-list :is(.table-scroll, .empty-state)').first().waitFor();
  const toggle = page.locator('.filter-toggle[aria-expanded="false"]');
  if (await toggle.isVisible()) await toggle.click();
}

export async function fromMenu(within: Locator, action: string, menu = 'More actions'): Promise<void> {
  if (menu === 'More actions') return rowAction(within, action);
  await within.getByRole('button', { name: menu }).click();
  await within.page().getByRole('menuitem', { name: action, exact: true }).click();
}

export function openTab(page: Page, name: string): Promise<void> {
  return page.getByRole('tab', { name }).click();
}

/** The window that `act` opens. */
export async function popupOf(page: Page, act: () => Promise<unknown>): Promise<Page> {
  const [popup] = await Promise.all([page.waitForEvent('popup'), act()]);
  return popup;
}
