import { expect, it, vi } from 'vitest';
import { safeLinkUrl, safeWebUrl, typedLink } from './safe-url.ts';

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

it.each([
  ['https://', ''],
  [' https://kilimo.test ', 'https://kilimo.test'],
  ['https://http://kilimo.test', 'http://kilimo.test'],
  ['https://mailto:asha@kilimo.test', 'mailto:asha@kilimo.test'],
  ['https://kilimo.test:8080', 'https://kilimo.test:8080'],
])('reads %j as typed behind the offered scheme', (answer, address) => expect(typedLink(answer)).toBe(address));
