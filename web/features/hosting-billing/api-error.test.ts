/*
 * Checks the sentences that `humanizeApiError` makes of raw failures. The expected texts are the
 * English ones and are written out by hand, so a change of wording in api-error.ts has to be made
 * here too.
 */
import { expect, test } from 'vitest';
import { fail } from '#core/requests/request.ts';
import { humanizeApiError } from './api-error.ts';

const missing = (action: string) =>
  `WHMCS API role is missing ${action}. Enable it in WHMCS → System Settings → Manage API Credentials → API Roles.`;
const busy = 'This office IP is busy. Wait a few seconds and open the client again.';

// The raw message names each case. The `DeleteOrder` row expects "this action", because an action
// is read only from the quoted form `API action "…"`, not from the code in front.
test.each([
  ['whmcs_api_error:AddClient:Your phone number is not valid', 'Your phone number is not valid'],
  ['whmcs_api_http_error:GetClients:502:Bad gateway', 'Bad gateway'],
  ['whmcs_api_role_missing:GetInvoices', missing('GetInvoices')],
  ['Invalid Permissions: API action "AcceptOrder" is not allowed', missing('AcceptOrder')],
  ['whmcs_api_error:DeleteOrder:This is not allowed', missing('this action')],
  ['429:{"message":"Too many connector requests"}', busy],
  ['The client has no e-mail address.', 'The client has no e-mail address.'],
])('%s', (message, worded) => {
  expect(humanizeApiError(fail(message))).toBe(worded);
});

test('a page of HTML tells its status, and does not blame the network', () => {
  // No fallback is passed, so the default sentence with the status is expected.
  const page = { ok: false as const, status: 500, data: { error: 'unreadable_response' } };
  expect(humanizeApiError(page)).toBe('Request failed (500)');
});

test('a refusal that comes as a bare code says where to set the server up', () => {
  const refusal = { ok: false as const, status: 409, data: { error: 'migration_destination_not_configured' } };
  expect(humanizeApiError(refusal)).toContain('add its WHM token under Settings → Migrations');
});
