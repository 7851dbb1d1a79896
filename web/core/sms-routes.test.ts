/*
 * Checks which gateways get a balance text, and in what form.
 */
import { expect, test } from 'vitest';
import { gatewayBalanceParts } from './sms-routes.ts';

const twilio = { connected: true, balance: '12.40 USD' };

// Twilio as the main provider is listed once; `12.40 USD` is no number, so it stays as written;
// zero is left out.
test.each([
  [null, []],
  [{ provider: 'twilio', balance: 12.4, twilio }, ['Twilio 12.4']],
  [{ provider: 'nextsms', balance: 1500, twilio }, ['NextSMS 1,500', 'Twilio 12.40 USD']],
  [{ provider: 'other', balance: 20, twilio: { ...twilio, connected: false } }, ['Tanzania 20']],
  [{ provider: 'nextsms', balance: 0 }, []],
])('the balances of %j', (reply, parts) => {
  expect(gatewayBalanceParts(reply)).toEqual(parts);
});
