import { randomUUID } from 'node:crypto';
import type { Company } from '#contract/company/company.ts';
import type { Member } from '#contract/company/member.ts';
import { createApiClient, type ApiClient } from './api-client.ts';
import type { Backend } from './backend.ts';
import { memberContext } from './company/authenticate.ts';
import { createCompany, type NewCompany } from './company/create-company.ts';
import { defaultWarehouse } from './company/locations.ts';
import { addMember, companyOf, members } from './company/members.ts';
import { issueToken, tokenGrants, type IssuedToken } from './company/tokens.ts';
import { forTenant, type MemberContext } from './context.ts';
import { runDueWork } from './scheduler.ts';
import { refuseAsMissing } from './store/collection.ts';

/** A member with an open session, for demo data, tests and journeys. */
export interface SignedIn extends IssuedToken {
  tenantId: string;
  company: Company;
  member: Member;
  /** The member's home branch and its default shop. */
  branchId: string;
  warehouseId: string;
  api: ApiClient;
  /** For calling server functions directly. */
  context: MemberContext;
  /** One round of the scheduler for this company, now or with the clock moved. A failure is thrown. */
  runDueWork(moment?: Date | string): void;
  /** Adds a colleague and signs them in. */
  addMember(member: Partial<Member>): SignedIn;
}

const uniqueEmail = (name: string) => `${name}-${randomUUID().slice(0, 8)}@example.test`;

export function signIn(backend: Backend, tenantId: string, userId: string): SignedIn {
  const tenant = forTenant(backend.services, tenantId);
  const session = issueToken(tenant, userId, { details: { provedIdentifier: members.get(tenant, userId).email } });
  const grant = tokenGrants.list(tenant, { subjectId: userId }).at(-1) ?? refuseAsMissing('token');
  const context = memberContext(backend.services, grant);

  return {
    ...session,
    tenantId,
    company: companyOf(context),
    member: context.member,
    branchId: context.homeBranchId,
    warehouseId: defaultWarehouse(context, context.homeBranchId).warehouseId,
    api: createApiClient(backend.handle, { authorization: `Bearer ${session.token}` }),
    context,
    runDueWork(moment = new Date()) {
      runDueWork(backend.services, tenantId, new Date(moment), (failure) => {
        throw failure;
      });
    },
    addMember(member) {
      const draft = { fullName: 'Juma Mrisho', email: uniqueEmail('member'), roles: ['employee'], ...member };
      return signIn(backend, tenantId, addMember(context, draft).userId);
    },
  };
}

export interface CompanyChoices {
  company?: Partial<NewCompany['company']>;
  owner?: Partial<Member>;
}

/** Founds a company and signs its owner in. */
export function foundCompany(backend: Backend, choices: CompanyChoices = {}): SignedIn {
  const { company, owner } = createCompany(backend.services, {
    company: { displayName: 'Amani Traders Ltd', ...choices.company },
    owner: { fullName: 'Amina Hassan', email: uniqueEmail('owner'), ...choices.owner },
  });
  return signIn(backend, company.tenantId, owner.userId);
}
