import { nameKey } from '#contract/name-key.ts';
import { normalizePhone } from '#contract/phone-number.ts';

export interface Person {
  userId?: string | undefined;
  email?: string | undefined;
  phone?: string | undefined;
  fullName?: string | undefined;
}

const addressOf = ({ email }: Person) => email?.trim().toLowerCase() ?? '';

/**
 * The member id with which each employee signs in. Where HR has not linked the two, the e-mail address tells it; for an
 * employee whose address no member has, the phone number does, else the full name. What two people share tells nothing.
 */
export function employeeLogins<Employee extends Person>(
  employees: readonly Employee[],
  members: readonly (Person & { userId: string })[],
): Map<Employee, string> {
  const logins = new Map<Employee, string>();
  for (const employee of employees) if (employee.userId) logins.set(employee, employee.userId);

  const addresses = new Set(members.map(addressOf));
  const steps = [addressOf, ({ phone }: Person) => normalizePhone(phone), ({ fullName }: Person) => nameKey(fullName)];
  for (const keyOf of steps) {
    const known = Map.groupBy(members, keyOf);
    const taken = new Set(logins.values());
    for (const [key, [employee, ...sharers]] of Map.groupBy(employees, keyOf)) {
      const [member, ...others] = known.get(key) ?? [];
      if (!key || !employee || !member || sharers.length + others.length > 0) continue;
      if (logins.has(employee) || taken.has(member.userId)) continue;
      if (keyOf === addressOf || !addresses.has(addressOf(employee))) logins.set(employee, member.userId);
    }
  }
  return logins;
}
