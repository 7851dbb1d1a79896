import type { ComponentChildren } from 'preact';
import { renderToString } from 'preact-render-to-string';
import { openPrintableWindow, writePage } from '#documents/output/document-window.ts';
import styles from './print-page.css?inline';

/** Prints a plain page of headings, lists and tables. */
export function printPage(title: string, content: ComponentChildren): void {
  const target = openPrintableWindow();
  const head = `<meta charset="utf-8">${renderToString(<title>{title}</title>)}<style>${styles}</style>`;
  writePage(target, `<!doctype html><html><head>${head}</head>${renderToString(<body>{content}</body>)}</html>`);
  target.focus();
  target.print();
}
