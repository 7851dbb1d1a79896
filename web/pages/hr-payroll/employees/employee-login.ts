/*
 * Tells HR where an employee's login does not follow the employee record: when its address
 * differs, and when it stays open after a dismissal.
 */
import type { Employee } from '#contract/hr-payroll/employee.ts';
import { isPlainLogin } from '#contract/hr-payroll/portal-login.ts';
import { lang } from '#core/language.ts';
import { hasHotelOnlyRole } from '#core/session/landing/access.ts';
import { readMember, teamMembers } from '#features/team/team-members.ts';
import { addToToast } from '#ui/feedback/toast.tsx';

/** HR's address moves a plain employee's login alone, and then the two are the same. */
export function otherAddressHint(stored: Employee | undefined, typed: string): string | undefined {
  // Reads only members already loaded; without them there is no hint.
  const login = stored?.userId && teamMembers.data?.find(({ userId }) => userId === stored.userId);
  if (!login || !login.email || login.email === typed.trim().toLowerCase()) return undefined;
  // Compares with the saved HR address, not the typed one: if those match, a plain login will move
  // along with the edit.
  if (isPlainLogin(login) && login.email === stored.email?.trim().toLowerCase()) return undefined;
  return lang(
    `Signs in with ${login.email}. An administrator adds another address under Settings → Team.`,
    `Anaingia kwa ${login.email}. Msimamizi huongeza anwani nyingine kwenye Mipangilio → Timu.`,
  );
}

/** After a dismissal, which closes a plain employee's login alone. */
export async function tellOfOpenLogin({ userId = '' }: Employee): Promise<void> {
  const login = userId ? await readMember(userId) : undefined;
  // Stays silent if the login cannot be read. An absent moduleAccess is not an empty one, so it
  // does lead to the warning.
  if (!login?.ok || (login.data.moduleAccess?.length === 0 && !hasHotelOnlyRole(userId))) return;
  addToToast(
    lang(
      'Their login is still open. An administrator closes it under Settings → Team.',
      'Akaunti yake ya kuingia bado iko wazi. Msimamizi huifunga kwenye Mipangilio → Timu.',
    ),
    'warning',
  );
}
