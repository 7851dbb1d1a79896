import type { Member } from '#contract/company/member.ts';

/** Whether a login has the role and the apps of every employee alone. Only the server knows of what else it may open. */
export const isPlainLogin = ({ roles, moduleAccess = [] }: Pick<Member, 'roles' | 'moduleAccess'>): boolean =>
  roles.every((role) => role === 'employee') && moduleAccess.length === 0;
