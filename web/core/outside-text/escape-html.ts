import { escapeHtml, type Printable } from '#contract/escape-html.ts';

export { escapeHtml };

export const VexlaSafe = {
  escapeHtml,
  escapeAttr: escapeHtml,
  setText(element: Element | null | undefined, value: Printable): void {
    if (element) element.textContent = String(value ?? '');
  },
};
