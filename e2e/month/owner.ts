import type { Locator, Page } from '@playwright/test';
import { swahiliAccountName } from '#contract/ledger/standard-accounts.ts';
import { choose } from '#e2e/harness/fields.ts';
import { sidewaysOverflow } from '#e2e/harness/screen-problems.ts';
import { settled } from '#e2e/harness/settled.ts';
import { expect, test } from '#e2e/harness/test.ts';

const literal = (text: string) => text.replaceAll(/[$()*+.?[\\\]^{|}]/g, '\\$&');

/** Somebody at the screens. Steps name controls in English; `phrases` gives the names in the language on screen. */
export function ownerAt(page: Page, phrases = new Map<string, string[]>()) {
  const dialog = page.getByRole('dialog').last();
  const wordings = (english: string) => (phrases.get(english) ?? [english]).map(literal).join('|');
  const named = (english: string) => new RegExp(`^(${wordings(english)})( ?\\*)?$`);
  const button = (name: string, within: Page | Locator) => within.getByRole('button', { name: named(name) });
  const field = (label: string, within = dialog) => within.getByLabel(named(label)).filter({ visible: true });
  const press = (name: string, within: Page | Locator = dialog) => button(name, within).last().click();
  const account = (stored: string) => (phrases.size > 0 ? swahiliAccountName(stored) : stored);
  let looks = 0;

  /** Checks that the screen loaded and fits. With `PICTURES=1` it is also kept in `test-results/`. */
  async function look(name: string, at = page): Promise<void> {
    await settled(at);
    if (process.env.PICTURES) {
      await at.screenshot({ path: test.info().outputPath(`${String((looks += 1)).padStart(2, '0')}-${name}.png`) });
    }
    await expect(at.locator('.load-failure'), name).toHaveCount(0);
    expect.soft(await sidewaysOverflow(at), name).toEqual([]);
  }

  return {
    page,
    dialog,
    named,
    account,
    field,
    press,
    look,
    /** In either language, since the names of records are not translated. */
    words: (english: string) => new RegExp(`${literal(english)}|${wordings(english)}|${literal(account(english))}`),
    row: (text: string) => page.getByRole('main').getByRole('row').filter({ hasText: text }),
    pick: (label: string, option: string) =>
      choose(dialog.getByRole('combobox', { name: named(label) }), account(option)),
    agree: () => page.locator('.overlay-question').getByRole('button').last().click(),

    async fill(values: Record<string, string>, within = dialog): Promise<void> {
      for (const [label, value] of Object.entries(values)) await field(label, within).fill(value);
    },

    /** Saves the dialog on top with its named button, and waits until it has closed. */
    async save(name: string): Promise<void> {
      await look(name.toLowerCase().replaceAll(/\W+/g, '-'));
      const saving = await button(name, dialog).last().elementHandle();
      await saving?.click();
      await saving?.waitForElementState('hidden');
    },

    /** Runs an action of a row or a dialog, from its menu when there is no room for a button. */
    async act(within: Locator, action: string): Promise<void> {
      await within.waitFor();
      await settled(page);
      if (await button(action, within).isVisible()) return press(action, within);
      await press('More actions', within);
      await page.getByRole('menuitem', { name: named(action) }).click();
    },
  };
}

export type Owner = ReturnType<typeof ownerAt>;
