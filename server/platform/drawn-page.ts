import type { html } from 'hono/html';
import { readable } from './language.ts';

interface PageOptions {
  /** What the page may load and where its forms may go. The pages share the app's origin, so no script ever runs. */
  policy?: string;
  status?: number;
  headers?: Record<string, string>;
}

/** Sends a page that the server has drawn. */
export function drawnPage(page: string | ReturnType<typeof html>, options: PageOptions = {}): Response {
  const { policy = '', status = 200, headers } = options;
  if (page instanceof Promise) throw new TypeError('A drawn page holds only text.');
  return new Response(readable(page.toString()), {
    status,
    headers: {
      'content-type': 'text/html; charset=utf-8',
      'content-security-policy': `default-src 'none'; style-src 'unsafe-inline'; ${policy}`,
      'cache-control': 'no-store',
      ...headers,
    },
  });
}
