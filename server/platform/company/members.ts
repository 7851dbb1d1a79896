/*
 * Holds the company record and its members, and guards the rule that an e-mail address occurs once
 * within a company. The check works only because `addMember` stores addresses in the same normal
 * form that it searches by.
 */
import type { Company } from '#contract/company/company.ts';
import type { Member } from '#contract/company/member.ts';
import type { TenantContext } from '../context.ts';
import { refuse } from '../refuse.ts';
import { defineCollection, type Draft, type Stored } from '../store/collection.ts';

/** Each tenant holds one record: its own. */
export const companies = defineCollection<Company, 'tenantId'>({
  name: 'companies',
  module: 'tenant',
  noun: 'company',
  idField: 'tenantId',
  indexes: ['tenantKey'],
});

/** A person who works for two companies has a record in each, with the same e-mail address. */
export const members = defineCollection<Member, 'userId'>({
  name: 'members',
  module: 'tenant',
  noun: 'member',
  idField: 'userId',
  idPrefix: 'user',
  indexes: ['email', 'phone'],
  inBackups: false,
});

export type NewMember = Draft<Member, 'userId'>;

export function companyOf(context: TenantContext): Stored<Company> {
  return companies.get(context, context.tenantId);
}

export function addMember(context: TenantContext, draft: NewMember): Stored<Member> {
  const email = draft.email.trim().toLowerCase();
  // An empty address skips the check, so several members may go without one.
  if (email && members.findBy(context, { email })) {
    refuse(409, 'member_exists', [
      'A member with this e-mail address already exists.',
      'Mwanatimu mwenye barua pepe hii tayari yupo.',
    ]);
  }
  return members.insert(context, { ...draft, email });
}
