/*
 * Pins down the rules for navigation, new windows, page permissions and zoom. Most cases are
 * tables of plain inputs and results; the last test runs the zoom against a scratch folder to
 * cover saving and a second start.
 */
import { expect, it } from 'vitest';
import { scratchFolder } from '../testing/scratch-folder.ts';
import { allowsPermission, planNavigation, planWindow } from './navigation.ts';
import { createZoom, resolveAutoZoom } from './zoom.ts';

const APP = 'vexla-app://-';

// The query and fragment survive the added `index.html`, and a slash that ends the query does not
// count as one that ends the path. An address handed over keeps its spelling, hence the capital
// `HTTPS`.
it.each([
  [
    `${APP}/login/?redirect=%2Fdashboard#a`,
    { action: 'load', address: `${APP}/login/index.html?redirect=%2Fdashboard#a` },
  ],
  [`${APP}/login/index.html?redirect=/dashboard/`, { action: 'proceed' }],
  ['HTTPS://example.com/', { action: 'hand-over', address: 'HTTPS://example.com/' }],
  ['tel:+255712000000', { action: 'hand-over', address: 'tel:+255712000000' }],
  ['http://example.com/', { action: 'drop' }],
  ['file:///etc/passwd', { action: 'drop' }],
  ['vexla-app://elsewhere/index.html', { action: 'drop' }],
])('plans the navigation to %s', (address, plan) => {
  expect(planNavigation(address, APP)).toEqual(plan);
});

// An application page that would proceed in place is loaded in the existing window instead. The
// blob address is dropped because its protocol is `blob:` and its host is empty, although it
// contains the application's origin.
it.each([
  [`${APP}/accounting/?tab=invoices`, { action: 'load', address: `${APP}/accounting/index.html?tab=invoices` }],
  [`${APP}/accounting?invoice=1`, { action: 'load', address: `${APP}/accounting?invoice=1` }],
  [`${APP}/media/a.png?v=1`, { action: 'hand-over', address: 'https://app.test/media/a.png?v=1' }],
  ['https://example.com/', { action: 'hand-over', address: 'https://example.com/' }],
  [`blob:${APP}/1`, { action: 'drop' }],
])('plans the new window asked for with %s', (address, plan) => {
  expect(planWindow(address, APP, 'https://app.test')).toEqual(plan);
});

// Permission and page must both fit: the last case fails on the permission alone.
it('grants only our own pages the permissions that they use', () => {
  expect(allowsPermission('media', `${APP}/hr-payroll/index.html`, APP)).toBe(true);
  expect(allowsPermission('media', 'https://example.com/', APP)).toBe(false);
  expect(allowsPermission('openExternal', `${APP}/`, APP)).toBe(false);
});

// 1280 / 1440 rounds to 0.89, and 960 / 1440 is 0.67, raised to 0.8. An unscaled display stays at
// 1 however narrow it is.
it.each([
  [1, 1024, 1],
  [1.5, 1280, 0.89],
  [2, 960, 0.8],
  [2, 1920, 1],
])('zooms a display scaled by %d with %d px of room to %d', (scaleFactor, workAreaWidth, zoom) => {
  expect(resolveAutoZoom(() => ({ scaleFactor, workAreaWidth }))).toBe(zoom);
});

it('bounds the zoom, and prefers the saved one to the automatic one at the next start', () => {
  const folder = scratchFolder();
  const paths = { userData: folder, downloads: folder, temp: folder, installerWebRoot: folder };
  const host = { paths, primaryDisplay: () => ({ scaleFactor: 1.5, workAreaWidth: 1280 }) };
  const factors: number[] = [];
  const startZoom = () => createZoom(host, (factor) => factors.push(factor));

  const zoom = startZoom();
  zoom.reapplyZoom();
  for (const factor of [2.345, 0.333, 1.004]) zoom.applyZoom(factor);
  zoom.nudgeZoom(0.2);
  startZoom().reapplyZoom();
  // In order: the automatic 0.89, 2.345 capped at 2, 0.333 raised to 0.5, 1.004 rounded to 1, the
  // nudge to 1.2, and 1.2 read back from the file.
  expect(factors).toEqual([0.89, 2, 0.5, 1, 1.2, 1.2]);
});
