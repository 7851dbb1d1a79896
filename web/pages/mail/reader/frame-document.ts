import { markupOf, sanitizeReceivedLetter } from '#core/outside-text/sanitise-mail.ts';
import { adaptToDarkPaper } from './dark-paper.ts';
import { bodyWithoutQuotedHistory } from './quoted-history.ts';

const PAPERS = {
  light: { paper: '#fff', ink: '#171d29', link: '#1857b8', guide: '#b4bccb' },
  dark: { paper: '#161a23', ink: '#e9ecf2', link: '#8ab9ff', guide: '#4b556a' },
};

export interface Reading {
  theme: keyof typeof PAPERS;
  withHistory: boolean;
  withRemoteImages: boolean;
}

function readingStyles(theme: Reading['theme']): string {
  const { paper, ink, link, guide } = PAPERS[theme];
  return `html { color-scheme: ${theme}; overflow: hidden; background: ${paper}; -webkit-text-size-adjust: none }
    body { display: flow-root; color: ${ink}; font: 14px/1.6 system-ui, sans-serif; overflow-wrap: break-word }
    a { color: ${link} }
    img { max-width: 100%; height: auto }
    pre { white-space: pre-wrap }
    blockquote.vx-cite, blockquote[type=cite] { margin: 4px 0; padding-left: 12px; border-left: 2px solid ${guide} }`;
}

/** The frame's own policy lets nothing load, whatever has slipped past the sanitisers. */
export function readFrameDocument(html: string, { theme, withHistory, withRemoteImages }: Reading): string {
  const body = sanitizeReceivedLetter(withHistory ? html : markupOf(bodyWithoutQuotedHistory(html)), withRemoteImages);
  for (const button of body.querySelectorAll('button')) button.replaceWith(...button.childNodes);
  if (theme === 'dark') adaptToDarkPaper(body);
  const policy = `default-src 'none'; style-src 'unsafe-inline'; img-src data:${withRemoteImages ? ' https:' : ''}`;
  return `<!doctype html><html><head><meta charset="utf-8">
    <meta http-equiv="Content-Security-Policy" content="${policy}"><meta name="referrer" content="no-referrer">
    <style>${readingStyles(theme)}</style></head><body>${markupOf(body)}</body></html>`;
}

/** Lays a wide letter out at its own width and scales it down to the frame, which gets the letter's height. */
export function fitHtmlMailToFrame(frame: HTMLIFrameElement, body: HTMLElement): number {
  const available = Math.max(1, frame.clientWidth);
  // Measured in a flat frame, or a letter as tall as its window would grow with every fit.
  frame.style.height = '0';
  const place = (width: number) =>
    (body.style.cssText = `margin:0!important;height:auto!important;box-sizing:border-box;width:${width}px!important;transform:scale(${available / width});transform-origin:0 0`);
  place(available);
  place(Math.max(available, body.scrollWidth));
  const height = Math.ceil(body.scrollHeight * (available / Math.max(1, body.offsetWidth)));
  frame.style.height = `${height}px`;
  return height;
}
