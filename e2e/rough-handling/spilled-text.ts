import type { Page } from '@playwright/test';

/** Long names and huge amounts that run out of their card, cell or dialog, or stretch it wider than the screen. */
export function spilledText(page: Page): Promise<string[]> {
  return page.evaluate(() => {
    const found = new Set<string>();
    const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
    const range = document.createRange();
    while (texts.nextNode()) {
      const { parentElement: holder, textContent } = texts.currentNode;
      if (!holder?.checkVisibility() || !/\S{60}|(,\d{3}){3}/.test(textContent ?? '')) continue;
      // A row of tabs scrolls, and so does a home's line of figures, so one may stand beyond the edge.
      if (holder.closest('.visually-hidden, svg, option, .tabs, .vxmh-ticker')) continue;

      const box = holder.closest('td, .card, .dialog, main') ?? document.body;
      let shortener: Element | null = holder;
      while (shortener && getComputedStyle(shortener).textOverflow !== 'ellipsis') shortener = shortener.parentElement;
      range.selectNode(texts.currentNode);
      const { right, width } = (shortener ?? range).getBoundingClientRect();
      if (right > box.getBoundingClientRect().right + 1 || width > innerWidth) {
        found.add(`"${textContent?.slice(0, 12)}" in ${holder.closest('[class]')?.className}`);
      }
    }
    return [...found];
  });
}
