/*
 * Checks the rules for passwords in handover messages: they stay out of the mail apps text, edited
 * messages follow later changes, and a slow reply does not overwrite typing. The first two work on
 * plain texts, the last on a held-back request.
 */
import { signal } from '@preact/signals';
import { expect, test, vi } from 'vitest';
import {
  buildHandoverMessage,
  buildMailAppsMessage,
  type Handover,
  withLogins,
  withoutPasswordLines,
} from './messages.ts';
import { createPanelLogin, factsOf } from './panel-login.ts';

const BLANK: Handover = {
  ...factsOf({}),
  portalUrl: '',
  portalUser: 'asha@duka.test',
  portalPassword: '',
  mailLoginUrl: 'https://vexla.test/mail/',
  androidUrl: '',
  windowsUrl: '',
};

test('no password leaves with the message about the mail apps', () => {
  const message = buildMailAppsMessage(BLANK);
  // Different shapes of a line with a password, in both languages, with a colon, an equals sign or
  // neither. All must go while the built message stays whole.
  const typed = [
    'password : s3cret',
    '*cPanel Password* : s3cret',
    'Nenosiri lako ni s3cret',
    'webmail password = s3cret',
  ];
  expect(withoutPasswordLines([message, ...typed].join('\n')).trim()).toBe(message);
  expect(withoutPasswordLines(buildHandoverMessage({ ...BLANK, panelPassword: 's3cret' }))).not.toContain('s3cret');
});

test('an edited message carries the passwords that were set after the edit', () => {
  // The $ signs are deliberate: '$&' in a replacement text means the whole match, and '$' in a
  // pattern means the end, so both passwords must be taken literally.
  const facts = { ...BLANK, panelUser: 'duka', panelPassword: 'first-1$' };
  const now = { ...facts, panelPassword: 'second$&', portalPassword: 'third-3' };
  const edited = (each: Handover) => `Habari Asha,\n${buildHandoverMessage(each)}\nKaribu.`;
  expect(withLogins({ text: edited(facts), facts }, now)).toBe(edited(now));
  // Here the text holds none of the built lines, and the bare password is still exchanged.
  expect(withLogins({ text: 'Nenosiri ni first-1$', facts }, now)).toBe('Nenosiri ni second$&');
});

test('a password typed while the stored one is on its way stays', async () => {
  // Keeps the resolver of the stubbed request, so that the test can type first and let the reply
  // come afterwards.
  let answer: (reply: Response) => void = () => {};
  vi.stubGlobal('fetch', () => new Promise<Response>((resolve) => (answer = resolve)));
  const facts = signal(BLANK);
  createPanelLogin([{ id: 5, domain: 'duka.test' }], facts).pick('5');

  facts.value = { ...facts.value, panelPassword: 'typed' };
  answer(Response.json({ service: { username: 'duka', password: 'stored' } }));
  // The username shows that the reply has been handled; checked earlier, the password would prove
  // nothing.
  await vi.waitFor(() => expect(facts.value.panelUser).toBe('duka'));
  expect(facts.value.panelPassword).toBe('typed');
});
