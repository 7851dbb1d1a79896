// Pictures of the built pages in the demo company:
//   npm run screenshots -- "/inventory/?tab=items" /dashboard/ [--phone] [--dark] [--swahili] [--full] [--signed-out]
import path from 'node:path';
import { parseArgs } from 'node:util';
import { chromium } from '@playwright/test';
import { watchForFaults } from '#e2e/harness/faults.ts';
import { storeSession } from '#e2e/harness/sign-in.ts';
import { findChromium } from './chromium.ts';
import seedDemoData, { startOnDemoData } from './demo-data.ts';

const flag = { type: 'boolean' } as const;
const { values: options, positionals: addresses } = parseArgs({
  allowPositionals: true,
  options: { phone: flag, dark: flag, swahili: flag, full: flag, 'signed-out': flag },
});

await seedDemoData();
const server = await startOnDemoData(path.resolve('dist/web'));
const browser = await chromium.launch({ executablePath: findChromium() });
const context = await browser.newContext({
  baseURL: server.url,
  viewport: options.phone ? { width: 360, height: 740 } : { width: 1360, height: 860 },
  reducedMotion: 'reduce',
  serviceWorkers: 'block',
});
/**
 * Watches from before the first page opens, so that faults during its load count too.
 */
const faults = watchForFaults(context);

if (!options['signed-out']) await storeSession(context, server.url, await server.demoOwner());
// Runs in each document ahead of the page's own scripts, so theme and language are stored before
// anything reads them. The function is sent to the browser as text and cannot see this module's
// variables, hence `options` as its argument.
await context.addInitScript(({ dark, swahili }) => {
  // An opaque origin, such as that of a sandboxed frame, has no `localStorage`: touching it would
  // throw.
  if (origin === 'null') return;
  localStorage.setItem('vexla-theme', dark ? 'dark' : 'light');
  localStorage.setItem('vexla-lang', swahili ? 'sw' : 'en');
}, options);

const page = await context.newPage();
for (const address of addresses) {
  // `options` holds only the flags that were given: `/inventory/?tab=items` with `--phone` becomes
  // `inventory-tab-items-phone`.
  const name = [...(address.match(/[a-z\d]+/gi) ?? []), ...Object.keys(options)].join('-');
  const file = path.resolve('dist/screenshots', `${name}.png`);
  await page.goto(address);
  // `goto` returns at the load event; this leaves time for what the page draws after it.
  await page.waitForTimeout(1200);
  await page.screenshot({ path: file, fullPage: options.full });
  console.log(file);
}

for (const fault of new Set(faults.unexpected())) console.error(fault);
await browser.close();
await server.close();
