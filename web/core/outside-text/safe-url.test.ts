import { expect, it, vi } from 'vitest';
import { safeLinkUrl, safeWebUrl } from './safe-url.ts';

it.each([
  ['/careers/', 'https://app.example/careers/', 'https://app.example/careers/'],
  ['mailto:a@b.tz', null, 'mailto:a@b.tz'],
  [' Java\nScript:alert(1)', null, undefined],
  ['data:text/html,x', null, undefined],
  ['', null, undefined],
])('checks the scheme of %j', (address, asWebPage, asLink) => {
  vi.stubGlobal('location', new URL('https://app.example/crm/'));
  expect([safeWebUrl(address), safeLinkUrl(address)]).toEqual([asWebPage, asLink]);
});
