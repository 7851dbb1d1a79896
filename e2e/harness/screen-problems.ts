import { AxeBuilder } from '@axe-core/playwright';
import type { Page } from '@playwright/test';

/** Whatever makes the page, or the area that holds its content, scroll sideways. */
export function sidewaysOverflow(page: Page): Promise<string[]> {
  return page.evaluate(() =>
    [document.documentElement, ...document.querySelectorAll('main')]
      .filter((area) => area.scrollWidth > area.clientWidth + 1)
      .map((area) => `<${area.localName}> is ${area.scrollWidth} px wide in ${area.clientWidth} px`),
  );
}

export async function seriousAccessibilityFindings(page: Page): Promise<string[]> {
  const { violations } = await new AxeBuilder({ page })
    .options({ iframes: false, resultTypes: ['violations'] })
    .withTags(['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa', 'wcag22aa'])
    .setLegacyMode()
    .analyze();
  return violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .map(({ id, nodes }) => `${id}: ${nodes[0]?.html.slice(0, 160)} (${nodes[0]?.any[0]?.message ?? nodes.length})`);
}
