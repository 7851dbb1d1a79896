import { html } from 'hono/html';
import type { Language } from '#contract/wording.ts';
import { drawnPage } from '#server/platform/drawn-page.ts';
import { readersLanguage } from '#server/platform/language.ts';

/** A visitor has no session that tells it, so it comes from the page's own link, else from the browser. */
export function pageLanguage(asked: string | undefined): Language {
  if (asked === undefined) return readersLanguage();
  return asked.startsWith('sw') ? 'sw' : 'en';
}

/** A link to such a page, which then opens in the language of whoever was given it. */
export const sandboxLink = (path: string): string => `${path}?lang=${readersLanguage()}`;

export interface SandboxPage {
  /** Given by a page that speaks both. It then links to the other one. */
  language?: Language;
  title: string;
  facts: [label: string, value: string][];
  /** Texts to fill in, which are posted with the decision. */
  inputs?: [name: string, label: string][];
  /** Each button posts its `decision` back to the page's own address. */
  buttons: [decision: string, label: string, needs?: 'without-inputs'][];
}

/** Stands in for an outside service's own page, such as a hosted checkout, and says plainly that it does. */
export function sandboxPage({ language, title, facts, inputs = [], buttons }: SandboxPage): Response {
  const isSwahili = (language ?? readersLanguage()) === 'sw';
  const page = html`<!doctype html>
    <html lang="${isSwahili ? 'sw' : 'en'}">
      <meta charset="utf-8" />
      <meta name="viewport" content="width=device-width, initial-scale=1" />
      <title>${title} (sandbox)</title>
      <style>
        * {
          box-sizing: border-box;
        }
        body {
          display: grid;
          place-items: center;
          min-height: 100vh;
          margin: 0;
          padding: 1rem;
          background: #f5f6f9;
          color: #1b2230;
          font:
            16px/1.5 system-ui,
            sans-serif;
          overflow-wrap: anywhere;
        }
        main {
          width: min(100%, 28rem);
          padding: 2rem;
          border: 1px solid #e3e6ec;
          border-radius: 16px;
          background: #fff;
          box-shadow: 0 8px 24px rgb(27 34 48 / 8%);
        }
        h1 {
          margin: 0 0 0.5rem;
          font-size: 1.5rem;
          line-height: 1.25;
        }
        p {
          margin: 0;
          color: #5b6475;
        }
        dl {
          display: grid;
          grid-template-columns: auto 1fr;
          gap: 0.5rem 1rem;
          margin-block: 1.5rem;
        }
        dd {
          margin: 0;
          font-weight: 600;
          text-align: right;
        }
        label,
        input {
          display: block;
          width: 100%;
          margin-bottom: 1rem;
          font: inherit;
        }
        input,
        button {
          min-height: 44px;
          padding-inline: 0.75rem;
          border: 1px solid #8a93a5;
          border-radius: 8px;
        }
        button {
          width: 100%;
          margin-bottom: 0.5rem;
          background: #fff;
          color: inherit;
          font: inherit;
          font-weight: 600;
          cursor: pointer;
        }
        button:first-of-type {
          border-color: #1f5fdb;
          background: #1f5fdb;
          color: #fff;
        }
        a {
          color: #1f5fdb;
        }
      </style>
      <main>
        <h1>${title}</h1>
        <p>
          ${
            isSwahili
              ? 'Huu ni ukurasa wa majaribio wa seva ya ndani. Hakuna huduma ya nje inayofikiwa wala pesa inayohama.'
              : 'This is a sandbox of the local server. No outside service is reached and no money moves.'
          }
        </p>
        <dl>
          ${facts.map(
            ([label, value]) =>
              html`<dt>${label}</dt>
                <dd>${value}</dd>`,
          )}
        </dl>
        <form method="post" enctype="multipart/form-data">
          ${inputs.map(([name, label]) => html`<label>${label}<input name="${name}" required /></label>`)}
          ${buttons.map(([decision, label, needs]) => html`<button name="decision" value="${decision}" ${needs && 'formnovalidate'}>${label}</button> `)}
        </form>
        ${language && html`<a href="?lang=${isSwahili ? 'en' : 'sw'}">${isSwahili ? 'English' : 'Kiswahili'}</a>`}
      </main>
    </html>`;
  return drawnPage(page);
}

/** What the query says to whoever refused, by the name that such services use. */
export const REFUSED = { error: 'access_denied' };

/** Sends the browser back to one of our own pages. Whatever host the address names is dropped. */
export function returnFromSandbox(address: string, query: Record<string, string> = {}): Response {
  const target = URL.parse(address, 'http://localhost') ?? new URL('http://localhost');
  for (const [name, value] of Object.entries(query)) target.searchParams.set(name, value);
  const path = target.pathname.replace(/^[/\\]*/, '/');
  return new Response(null, { status: 303, headers: { location: path + target.search + target.hash } });
}
