import type { Page } from '@playwright/test';
import axe from 'axe-core';

/** Whatever makes the page, or the area that holds its content, scroll sideways. */
export function sidewaysOverflow(page: { evaluate(run: () => string[]): Promise<string[]> }): Promise<string[]> {
  return page.evaluate(() =>
    [document.documentElement, ...document.querySelectorAll('main')]
      .filter((area) => area.scrollWidth > area.clientWidth + 1)
      .map((area) => `<${area.localName}> is ${area.scrollWidth} px wide in ${area.clientWidth} px`),
  );
}

const SCAN_OPTIONS: axe.RunOptions = {
  runOnly: ['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa', 'wcag22aa'],
  resultTypes: ['violations'],
  iframes: false,
};

/** Scans the page, or only what `within` selects. The scanner is loaded once a page, for that takes as long as a scan. */
export async function seriousAccessibilityFindings(page: Page, within = 'html'): Promise<string[]> {
  if (!(await page.evaluate(() => 'axe' in window))) await page.evaluate(axe.source);
  const violations = await page.evaluate(
    async ({ selector, options }) => {
      const scanner: typeof axe = Reflect.get(window, 'axe');
      return (await scanner.run(selector, options)).violations;
    },
    { selector: within, options: SCAN_OPTIONS },
  );
  return violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .map(({ id, nodes }) => `${id}: ${nodes[0]?.html.slice(0, 160)} (${nodes[0]?.any[0]?.message ?? nodes.length})`);
}
