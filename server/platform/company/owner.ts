import type { Member } from '#contract/company/member.ts';
import type { TenantContext } from '../context.ts';
import { defineCompanyValue } from '../store/company-value.ts';
import { members } from './members.ts';
import { isAdmin } from './rights.ts';

export const ownership = defineCompanyValue<{ ownerId?: string }>('ownership', {}, { inBackups: false });

/** The administrator whom the company was last handed to, else its first: the founder. */
export function ownerOf(context: TenantContext): Member | undefined {
  const administrators = members.list(context).filter(isAdmin);
  const { ownerId } = ownership.read(context);
  return administrators.find(({ userId }) => userId === ownerId) ?? administrators[0];
}
