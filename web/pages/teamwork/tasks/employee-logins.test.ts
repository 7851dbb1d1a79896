/*
 * Checks how employees are joined to member logins: by address, then phone, then name, and not at
 * all where a match is ambiguous.
 */
import { expect, test } from 'vitest';
import { employeeLogins, type Person } from './employee-logins.ts';

/**
 * The two Jumas share a name and nothing else, which makes the name alone ambiguous.
 */
const asha = { userId: 'asha', email: 'asha@shop.test', phone: '255712000111', fullName: 'Asha Said' };
const juma = { userId: 'juma', email: 'juma@shop.test', phone: '255754000222', fullName: 'Juma Ng’ombe' };
const otherJuma = { userId: 'juma-2', email: 'j2@shop.test', fullName: 'Juma Ng’ombe' };

// Each row holds employees, members and the expected member ids, in the order of the employees. In
// the last row the second employee's name matches Asha, yet gives nothing, because a member has
// that address.
test.each<[string, Person[], (typeof asha | typeof otherJuma)[], (string | undefined)[]]>([
  ['the address', [{ email: 'ASHA@shop.test', fullName: 'A. Said' }], [asha, juma], ['asha']],
  ['the phone number before the name', [{ phone: '0712 000 111', fullName: 'Juma Ng’ombe' }], [asha, juma], ['asha']],
  ['the name', [{ email: 'home@mail.test', fullName: "juma  ng'ombe" }], [asha, juma], ['juma']],
  ['no name that two members have', [{ fullName: 'Juma Ng’ombe' }], [juma, otherJuma], [undefined]],
  [
    'no name that two employees have',
    [juma, juma].map(({ fullName }) => ({ fullName })),
    [juma],
    [undefined, undefined],
  ],
  [
    'no member who is somebody else',
    [{ email: 'asha@shop.test' }, { phone: '0712000111', fullName: 'Neema' }],
    [asha],
    ['asha', undefined],
  ],
  [
    'no address that is shared',
    [{ email: asha.email }, { email: asha.email, fullName: 'Asha Said' }],
    [asha],
    [undefined, undefined],
  ],
])('an employee is joined to a member by %s', (_by, employees, members, expected) => {
  const logins = employeeLogins(employees, members);
  // Looked up by object, not by content, so two equal employees are still told apart.
  expect(employees.map((employee) => logins.get(employee))).toEqual(expected);
});
