import { afterFirstReads } from '#core/requests/page-reads.ts';
import type { DocumentWindow } from './document-window.ts';

let code: typeof import('./document-window.ts') | undefined;

async function fetchCode() {
  code = await import('./document-window.ts');
  return code;
}

void afterFirstReads()
  .then(fetchCode)
  // A click asks for it again.
  .catch(() => undefined);

/**
 * `openDocumentWindow` for a list, which should not load that code before its data. Call it inside the click: the window
 * opens at once, or as soon as the code has come.
 */
export async function openWindowInClick(): Promise<DocumentWindow> {
  return (code ?? (await fetchCode())).openDocumentWindow();
}
