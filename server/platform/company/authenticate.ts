/*
 * Turns a request's bearer token into a grant, and that grant into the context a member's work
 * runs in. `requireGrant` comes first and settles whether the token covers this method and path;
 * `memberContext` then looks the member up again and works out the branches. A missing, unknown or
 * expired token and a grant whose member is not found end in the same 401, while a known token
 * used beyond its limits gets a 403.
 */
import type { Member } from '#contract/company/member.ts';
import { forTenant, type MemberContext, type Services, type TenantContext } from '../context.ts';
import { refuse } from '../refuse.ts';
import { mayUseBranch, mayUseWarehouse } from './branch-scope.ts';
import { branches, headOffice, warehouses } from './locations.ts';
import { members } from './members.ts';
import { findGrant, type TokenGrant } from './tokens.ts';

function refuseAsSignedOut(): never {
  refuse(401, 'unauthorized', ['Sign in to continue.', 'Ingia ili kuendelea.']);
}

/** The grant behind the request's bearer token, provided that it covers this request. */
export function requireGrant(services: Services, request: Request, kind: string): TokenGrant {
  const token = /^Bearer (.+)$/i.exec(request.headers.get('authorization') ?? '')?.[1];
  const grant = (token ? findGrant(services, token, kind) : undefined) ?? refuseAsSignedOut();
  const { pathname } = new URL(request.url);
  // A limit that is absent allows everything, but an empty list allows nothing. When both are
  // given, both must agree: `paths` by prefix, `routes` by exact method and path without the query
  // string.
  const isOpen =
    (grant.paths?.some((path) => pathname.startsWith(path)) ?? true) &&
    (grant.routes?.includes(`${request.method} ${pathname}`) ?? true);
  if (!isOpen) {
    refuse(403, 'token_scope', [
      'This link does not open this part of the system.',
      'Kiungo hiki hakifungui sehemu hii ya mfumo.',
    ]);
  }
  // `readOnly` outweighs `writePaths`. Every method but GET counts as a write, HEAD included.
  const mayWrite = !grant.readOnly && (grant.writePaths?.some((path) => pathname.startsWith(path)) ?? true);
  if (!mayWrite && request.method !== 'GET')
    refuse(403, 'read_only', ['You can only view here.', 'Hapa unaweza kutazama tu.']);
  return grant;
}

function ownBranchId(context: TenantContext, member: Member): string {
  // Only an explicit `false` restricts a member; an absent flag means all branches.
  const restrictedTo = member.accessAllBranches === false ? member.branchIds?.[0] : undefined;
  return branches.find(context, member.primaryBranchId)?.branchId ?? restrictedTo ?? headOffice(context).branchId;
}

/** The location headers are wishes: one that is stale or out of scope is ignored, so the member is not locked out. */
export function memberContext(services: Services, grant: TokenGrant, headers = new Headers()): MemberContext {
  const tenant = forTenant(services, grant.tenantId);
  const member = members.find(tenant, grant.subjectId) ?? refuseAsSignedOut();
  const branch = branches.find(tenant, headers.get('x-active-branch') ?? undefined);
  const warehouse = warehouses.find(tenant, headers.get('x-active-warehouse') ?? undefined);
  // An unusable branch becomes `undefined`, which leaves `homeBranchId` to fall back on the
  // member's own.
  const activeBranchId = branch && mayUseBranch(member, branch.branchId) ? branch.branchId : undefined;

  return {
    ...tenant,
    userId: member.userId,
    member,
    grant,
    activeBranchId,
    activeWarehouseId: warehouse && mayUseWarehouse(member, warehouse) ? warehouse.warehouseId : undefined,
    homeBranchId: activeBranchId ?? ownBranchId(tenant, member),
  };
}
