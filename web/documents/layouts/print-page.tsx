/*
 * Turns content and a few style choices into one HTML string for a whole page. pageStyles derives
 * the paper size, font and accent properties, and renderPrintPage puts them ahead of the shared
 * and the page's own style sheets. The font is the one file that these styles refer to by address.
 */
import interUrl from '@fontsource-variable/inter/files/inter-latin-wght-normal.woff2?url';
import type { ComponentChildren } from 'preact';
import { renderToString } from 'preact-render-to-string';
import { escapeHtml } from '#core/outside-text/escape-html.ts';
import { accentProperties } from '../letterhead/colours.ts';
import { type DocumentTemplate, TEMPLATE_FONTS } from '../templates/template-settings.ts';
import paperStyles from './paper.css?inline';

/**
 * The shorter side comes first. Landscape swaps them: A4 then has a width of 297mm and a height of
 * 210mm.
 */
const PAPER_MILLIMETRES = { A4: [210, 297], A5: [148, 210], Letter: [216, 279], Legal: [216, 356] } as const;

export interface PrintPage extends Partial<Pick<DocumentTemplate, 'paperSize' | 'fontFamily'>> {
  title: string;
  /** `#rrggbb`. Styles read it as `--accent`, `--accent-band`, `--on-accent`, `--accent-ink` and `--accent-wash`. */
  accent: string;
  /** The page's own style sheet, imported with `?inline`. Never text from data. */
  styles: string;
  landscape?: boolean;
  bodyClass?: string;
  content: ComponentChildren;
}

function pageStyles({ accent, paperSize = 'A4', fontFamily = TEMPLATE_FONTS.default, landscape }: PrintPage): string {
  const [short, long] = PAPER_MILLIMETRES[paperSize];
  // The style sheets read these as custom properties, so paper and colours can change without
  // touching their rules. A5 also gets smaller text.
  const properties = Object.entries({
    ...accentProperties(accent),
    '--font': fontFamily,
    '--text-size': paperSize === 'A5' ? '7pt' : '9.5pt',
    '--paper-width': `${landscape ? long : short}mm`,
    '--paper-height': `${landscape ? short : long}mm`,
  });
  return `
    @font-face { font-family: 'Inter Print'; font-weight: 100 900; font-display: swap; src: url('${interUrl}') }
    @page {
      size: ${paperSize} ${landscape ? 'landscape' : 'portrait'};
      margin: 13mm 13mm 15mm;
      @bottom-right { content: counter(page) ' / ' counter(pages); color: #5b6676; font: 7.5pt ${fontFamily} }
    }
    :root { ${properties.map(([name, value]) => `${name}: ${value}`).join(';')} }`;
}

/** A complete printable page round any content: a sheet of paper on screen, numbered pages in print. */
export function renderPrintPage(page: PrintPage): string {
  // The title is escaped because it is pasted into raw HTML; the styles are pasted as they are.
  // Their order matters: at equal specificity the page's own rules override the shared paper
  // styles.
  const head = [
    '<meta charset="utf-8">',
    '<meta name="viewport" content="width=device-width, initial-scale=1">',
    `<title>${escapeHtml(page.title)}</title>`,
    `<style>${pageStyles(page)}${paperStyles}${page.styles}</style>`,
  ];
  // The renderer escapes text inside the content, so it must not be escaped beforehand.
  const body = renderToString(
    <body class={page.bodyClass}>
      <main class="sheet">{page.content}</main>
    </body>,
  );
  return `<!doctype html><html lang="en"><head>${head.join('')}</head>${body}</html>`;
}
