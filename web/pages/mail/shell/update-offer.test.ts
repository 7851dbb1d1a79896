/*
 * Checks updateOffer for an installed 1.9.0 against pairs of hint and policy. Each row ends with
 * the installer address expected, or undefined where no offer may be made.
 */
import { expect, test } from 'vitest';
import { updateOffer } from './update-offer.ts';

const defaultUrl = 'https://files.test/Vexla_Mail.apk';
const forced = { product: 'mail', forceUpdate: true, downloadUrl: 'https://policy.test/mail.apk' };

// The first row needs a comparison by number: as text, 1.10.0 would sort before 1.9.0.
test.each([
  ['a newer hint', { android: '1.10.0' }, {}, defaultUrl],
  ['a hint with only `version`', { version: '1.9.1' }, {}, defaultUrl],
  ['a forced policy', { android: '1.9' }, forced, forced.downloadUrl],
  ['the same version', { android: '1.9.0-beta' }, {}, undefined],
  ['no answers', {}, {}, undefined],
  ["another app's policy", { android: '2' }, { product: 'pos' }, undefined],
  ["another app's installer", { android: '2', downloadUrl: 'https://files.test/Vexla_POS.apk' }, {}, undefined],
  ['an installer without HTTPS', {}, { ...forced, downloadUrl: 'http://policy.test/mail.apk' }, undefined],
])('version 1.9.0 and %s', (_, hint, policy, installer) => {
  expect(updateOffer('1.9.0', { hint, policy, defaultUrl })?.downloadUrl).toBe(installer);
});
