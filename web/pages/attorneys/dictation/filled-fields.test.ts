/*
 * Checks the rules behind a dictated fill: filledFields, which cleans what the model answers, and
 * keptTogether, which settles client and case between them.
 */
import { expect, test } from 'vitest';
import { fieldsOf } from '#contract/fields.ts';
import { keptTogether } from '../field-log/draft-rules.ts';
import { filledFields } from './filled-fields.ts';

test('a fill is read whatever form its ticks and numbers come in', () => {
  const told = {
    purpose: 'Call',
    findings: null,
    billable: 'false',
    minutes: '30',
    amountTzs: 'a lot',
    rateSnapshot: '',
  };
  // The null, the blank rate and the amount that is no number are left out.
  expect(filledFields(fieldsOf(told))).toEqual({ purpose: 'Call', billable: false, minutes: 30 });
  expect([1, '1', 'true', true].map((billable) => filledFields(fieldsOf({ billable })).billable)).not.toContain(false);
});

test.each([
  ['another client lets go of the case', { clientId: 'B' }, { matterId: '' }],
  ['its own client keeps it', { clientId: 'A' }, {}],
  ['a case brings its client', { clientId: 'A', matterId: 'of-B' }, { clientId: 'B' }],
  ['a case without a client brings none', { matterId: 'of-nobody' }, {}],
])('%s', (_rule, said, changes) => {
  // Case of-B belongs to client B, so choosing it overrules client A even when both are said
  // together.
  const cases = [{ matterId: 'of-A', clientId: 'A' }, { matterId: 'of-B', clientId: 'B' }, { matterId: 'of-nobody' }];
  expect(keptTogether(said, { clientId: 'A', matterId: 'of-A' }, cases)).toEqual(changes);
});
