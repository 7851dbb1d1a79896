import type { BrowserContext, Response } from '@playwright/test';

export interface Faults {
  /** Declares a fault that this journey provokes on purpose. */
  allow(pattern: RegExp): void;
  unexpected(): string[];
}

async function asksForUnknownPath(response: Response): Promise<boolean> {
  if (response.status() !== 404) return false;
  if (!new URL(response.url()).pathname.startsWith('/api/')) return true;
  const body = await response.text().catch(() => '');
  return body.includes('unknown_path');
}

/** Collects what no journey may cause: uncaught errors, policy violations and requests to paths that do not exist. */
export function watchForFaults(browser: BrowserContext): Faults {
  const found: string[] = [];
  const allowed: RegExp[] = [];

  browser.on('weberror', (event) => found.push(`Uncaught: ${event.error().stack ?? event.error().message}`));
  browser.on('console', (message) => {
    if (/Content[- ]Security[- ]Policy/i.test(message.text())) found.push(`Policy: ${message.text()}`);
  });
  browser.on('response', async (response) => {
    if (await asksForUnknownPath(response))
      found.push(`Unknown path: ${response.request().method()} ${response.url()}`);
  });

  return {
    allow: (pattern) => void allowed.push(pattern),
    unexpected: () => found.filter((fault) => !allowed.some((pattern) => pattern.test(fault))),
  };
}
