import type { Locator, Page } from '@playwright/test';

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

export async function fromMenu(within: Locator, action: string, menu = 'More actions'): Promise<void> {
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
