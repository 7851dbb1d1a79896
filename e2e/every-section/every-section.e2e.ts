import { seriousAccessibilityFindings, sidewaysOverflow } from '../harness/screen-problems.ts';
import { MODULE_ADDRESSES, visitSections } from '../harness/sections.ts';
import { settled } from '../harness/settled.ts';
import { expect, PHONE, test } from '../harness/test.ts';

const WIDE = { width: 1360, height: 860 };

/** The slow accessibility scan runs in two of the four, which between them hold both widths, languages and themes. */
const VARIANTS = [
  { name: 'wide in English', viewport: WIDE, language: 'en', theme: 'light', scan: true },
  { name: 'wide in Swahili', viewport: WIDE, language: 'sw', theme: 'dark', scan: false },
  { name: 'on a phone in English', viewport: PHONE, language: 'en', theme: 'light', scan: false },
  { name: 'on a phone in Swahili', viewport: PHONE, language: 'sw', theme: 'dark', scan: true },
];

for (const address of MODULE_ADDRESSES) {
  for (const { name, viewport, language, theme, scan } of VARIANTS) {
    test(`every section of ${address} ${name}`, async ({ page, demo, signInAs }) => {
      test.setTimeout(480_000);
      await signInAs(demo, { 'vexla-lang': language, 'vexla-theme': theme });
      await page.setViewportSize(viewport);
      await page.goto(address);
      await settled(page);

      const problems: string[] = [];
      for await (const section of visitSections(page)) {
        const found = [
          ...(await page.locator('main .load-failure').allInnerTexts()),
          ...(await sidewaysOverflow(page)),
          ...(scan ? await seriousAccessibilityFindings(page) : []),
        ];
        problems.push(...found.map((problem) => `${section}: ${problem}`));
      }
      expect(problems).toEqual([]);
    });
  }
}
