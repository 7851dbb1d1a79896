/*
 * Checks how mail failures are worded and which servers a lookup may fill in.
 */
import { expect, test } from 'vitest';
import { discoveredServers, explainEmailFailure } from './mail-rules.ts';

// "auth timeout" fits both the refused and the unreachable patterns, and pins that unreachable is
// tested first. The anchored rows expect the text back unchanged.
test.each([
  ['535 5.7.8 rejected', /^The mail server refused the username/],
  ['auth timeout', /^Could not reach the mail server \(auth timeout\)/],
  ['Could not reach mail.example.com', /^Could not reach mail.example.com$/],
  ['ETIMEDOUT', /^ETIMEDOUT$/],
])('the failure "%s" is explained', (error, explanation) => {
  expect(explainEmailFailure(error)).toMatch(explanation);
});

test('a lookup fills only the servers that were not typed by hand', () => {
  const found = { smtpHost: 'smtp.example.com', imapHost: 'imap.example.com' };
  // Only the outgoing fields appear, because `toEqual` would reject an `imapHost` with a value.
  expect(discoveredServers(found, { incoming: true })).toEqual({ host: 'smtp.example.com', port: 465, secure: false });
  expect(discoveredServers(found, { outgoing: true })).toEqual({ imapHost: 'imap.example.com', imapPort: 993 });
});
