export type Printable = string | number | boolean | null | undefined;

const ESCAPES: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
  '`': '&#96;',
};

/** For the few texts that are built as markup, such as an e-mail body. Screens draw with JSX and need none of this. */
export function escapeHtml(value: Printable): string {
  return String(value ?? '').replaceAll(/[&<>"'`]/g, (character) => ESCAPES[character] ?? character);
}
