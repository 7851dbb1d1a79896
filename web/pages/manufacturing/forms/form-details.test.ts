import { expect, test } from 'vitest';
import { fillIn } from './form-details.ts';

test('the next choice takes back what the last one filled in, and leaves what was typed', () => {
  // Nothing is written for a choice that brings nothing, so that its first values may still come.
  expect(fillIn({}, 'Ticket', { Vehicle: '' })).toEqual({});

  const first = { Destination: 'Tegeta' };
  const second = { ...first, ...fillIn(first, 'Ticket', { Vehicle: 'T1', Invoice: 'INV-1', Destination: '' }) };
  expect(second).toMatchObject({ Vehicle: 'T1', Invoice: 'INV-1', Destination: 'Tegeta' });
  const third = { ...second, Vehicle: 'T9' };
  const other = { Vehicle: 'T2', Invoice: '', Destination: '' };
  expect({ ...third, ...fillIn(third, 'Ticket', other) }).toMatchObject({ ...other, ...first, Vehicle: 'T9' });
  expect(fillIn(third, 'Ticket', other, true)).toMatchObject({ Vehicle: 'T2', Invoice: '' });
});
