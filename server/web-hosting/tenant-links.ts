/*
 * Ties companies on this server to clients of the hosting business and lets the operator manage
 * those ties. A link is stored in the host's tenant and keyed by the company it serves, so the
 * account area can go from a company to its host and client. The routes here first check that the
 * caller is an admin of the operator's tenant, and then work in that tenant's own records.
 */
import * as v from 'valibot';
import { optionalText, requiredText } from '#contract/field-shapes.ts';
import { idInput, requireConnection } from '#server/hosting-connector/connection.ts';
import { hostingClients } from '#server/outside/hosting/provider.ts';
import { companies, members } from '#server/platform/company/members.ts';
import { requireAdmin } from '#server/platform/company/rights.ts';
import { forTenant, type MemberContext, type Services } from '#server/platform/context.ts';
import { OWNER } from '#server/platform/demo.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { defineCollection, refuseAsMissing } from '#server/platform/store/collection.ts';

/** Kept by the hosting business. A company has one client; a client may serve several companies. */
export const tenantLinks = defineCollection<{ targetTenantId: string; clientId: string }, 'targetTenantId'>({
  module: 'whmcs_connector',
  inBackups: false,
  name: 'hosting-tenant-links',
  noun: 'link',
  idField: 'targetTenantId',
  indexes: ['targetTenantId'],
});

/**
 * A blank setting counts as unset, since it is trimmed and tested with `||`. If no owner is found
 * either, the result is undefined, which matches no tenant in `requireOperator`.
 */
export function operatorTenantId(services: Services): string | undefined {
  return (
    process.env.VEXLA_OPERATOR_TENANT_ID?.trim() || members.acrossTenants(services, { email: OWNER.email })[0]?.tenantId
  );
}

function requireOperator(context: MemberContext): void {
  requireAdmin(context.member);
  if (context.tenantId !== operatorTenantId(context))
    refuse(403, 'operator_required', [
      'Only the operator of this server can see and link its companies.',
      'Mwendeshaji wa seva hii pekee ndiye anayeweza kuona na kuunganisha kampuni zake.',
    ]);
}

/**
 * A company's record is read from within its own tenant, so the operator's context has to be
 * switched first.
 */
const findCompany = (services: Services, tenantId: string) => companies.find(forTenant(services, tenantId), tenantId);

const link = serve(
  'POST /web-hosting/admin/link',
  { body: v.object({ targetTenantId: requiredText(), whmcsClientId: idInput, tin: optionalText }) },
  (context) => {
    requireOperator(context);
    // The connection, the client and the company are all checked before the first write, so a
    // refused request changes no link.
    const { tinCustomFieldId } = requireConnection(context);
    const { targetTenantId, whmcsClientId, tin } = context.body;
    const { clientId } = hostingClients.get(context, whmcsClientId);
    if (!findCompany(context, targetTenantId)) refuseAsMissing('tenant');
    // The company is the key, so linking it again replaces its client: a move from client 7 to 9
    // leaves one link, to 9.
    if (tenantLinks.find(context, targetTenantId)) tenantLinks.update(context, targetTenantId, { clientId });
    else tenantLinks.insert(context, { targetTenantId, clientId });

    // The link is already saved at this point. `ok: false` speaks only of the tax number: an
    // absent `tin` gives `tenant_tin_empty`, whether or not the field is configured.
    if (!tin || !tinCustomFieldId)
      return { tinBackfill: { ok: false, reason: tin ? 'tin_field_id_not_configured' : 'tenant_tin_empty' } };
    hostingClients.update(context, clientId, { tin });
    return { tinBackfill: { ok: true } };
  },
);

export const linkRoutes = [
  serve('GET /tenants', (context) => {
    requireOperator(context);
    return {
      tenants: companies
        .acrossTenants(context, {})
        .map(({ tenantId, displayName, tin }) => ({ tenantId, displayName, tin })),
    };
  }),
  serve('GET /web-hosting/admin/mappings', (context) => {
    requireOperator(context);
    return {
      mappings: tenantLinks.list(context).map(({ targetTenantId, clientId }) => ({
        tenantId: targetTenantId,
        whmcsClientId: Number(clientId),
        companyName: findCompany(context, targetTenantId)?.displayName,
      })),
    };
  }),
  link,
  serve('DELETE /web-hosting/admin/link/:targetTenantId', (context) => {
    requireOperator(context);
    tenantLinks.remove(context, tenantLinks.get(context, context.params.targetTenantId).targetTenantId);
    return { unlinked: true };
  }),
];
