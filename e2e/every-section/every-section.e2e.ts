import type { Page } from '@playwright/test';
import { linkableActionOpener } from '../harness/linkable-actions.ts';
import { seriousAccessibilityFindings, sidewaysOverflow } from '../harness/screen-problems.ts';
import { MODULE_TOURS, visitSections } from '../harness/sections.ts';
import { expect, PHONE, test } from '../harness/test.ts';

const WIDE = { width: 1360, height: 860 };

/**
 * The slow work, the accessibility scan and the actions, is done in two of the four, which between them hold both
 * widths, languages and themes.
 */
const VARIANTS = [
  { name: 'wide in English', viewport: WIDE, language: 'en', theme: 'light', thorough: true },
  { name: 'wide in Swahili', viewport: WIDE, language: 'sw', theme: 'dark', thorough: false },
  { name: 'on a phone in English', viewport: PHONE, language: 'en', theme: 'light', thorough: false },
  { name: 'on a phone in Swahili', viewport: PHONE, language: 'sw', theme: 'dark', thorough: true },
];

async function problemsIn(page: Page, area: string, scan: boolean): Promise<string[]> {
  return [
    ...(await page.locator(`${area} .load-failure`).allInnerTexts()),
    ...(await sidewaysOverflow(page)),
    ...(scan ? await seriousAccessibilityFindings(page, area) : []),
  ];
}

for (const tour of MODULE_TOURS) {
  for (const { name, viewport, language, theme, thorough } of VARIANTS) {
    test(`every section of ${tour.name} ${name}`, async ({ page, demo, signInAs }) => {
      test.setTimeout(240_000);
      await signInAs(demo, { 'vexla-lang': language, 'vexla-theme': theme });
      await page.setViewportSize(viewport);

      const openNewActions = linkableActionOpener(page, tour);
      // The frame is the same around every section, so it is scanned with the first only.
      let area = 'html';
      for await (const section of visitSections(page, tour)) {
        expect.soft(await problemsIn(page, area, thorough), section).toEqual([]);
        area = 'main';
        if (!thorough) continue;
        for await (const action of openNewActions()) {
          expect.soft(await problemsIn(page, '[role="dialog"]', true), action).toEqual([]);
        }
      }
    });
  }
}
