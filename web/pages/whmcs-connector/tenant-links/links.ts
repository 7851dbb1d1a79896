/*
 * Keeps track of which company is linked to which WHMCS client, and makes or ends those links
 * through the server. Two resources hold the state, and companiesOfClient joins them by company
 * id. Before a new link is made, the mappings and the client roster are searched for an older link
 * that it would end. Both changes take the same path through act: a question, a running text, the
 * request, and a text for success or failure. Client ids are compared as strings, so 7 and "7"
 * mean the same client.
 */
import type { Id } from '#contract/hosting/billing.ts';
import type { HostingClientState, ListedTenant } from '#contract/hosting/records.ts';
import { deployment } from '#core/deployment.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { tenantId } from '#core/session/session-store.ts';
import { roster } from '../clients/roster.ts';
import { act } from '../frame/act.ts';
import { connector } from '../frame/connector.ts';

/**
 * Reasons that tinRemark passes over in silence; others are shown to the user.
 */
const ORDINARY_REASONS = new Set(['tenant_tin_empty', 'tin_field_id_not_configured', 'skipped']);

/**
 * An empty tin means that none is known, and linkTenant then neither mentions nor sends one.
 */
export interface Company {
  id: string;
  label: string;
  tin: string;
}

function companyOf(listed: ListedTenant): Company {
  // The id may come in either of two fields. With neither present it is empty, and the companies
  // resource drops the record.
  const id = listed.tenantId ?? listed.id ?? '';
  // The names are tried with ||, so an empty one is passed over like a missing one. An empty
  // companyName with the tenantName "Duka" gives the label "Duka", and a record without names is
  // shown by its id.
  return {
    id,
    label: listed.companyName || listed.tenantName || listed.name || listed.businessName || listed.displayName || id,
    tin: listed.tin?.trim() ?? '',
  };
}

export const mappings = connector.list('GET /web-hosting/admin/mappings', 'mappings?');

/**
 * The filter runs after companyOf because only there are the two possible id fields merged.
 * Without it, a record with no id could be offered for linking.
 */
export const companies = createResource(async () =>
  mapResult(await connector.rows('GET /tenants', 'tenants?', { bare: true }), (tenants) =>
    tenants.map(companyOf).filter(({ id }) => id),
  ),
);

/**
 * A mapping whose company is not in the loaded list still gives an entry, built from the mapping
 * itself, so the link stays visible and can be ended. Before the mappings have loaded the result
 * is an empty list.
 */
export function companiesOfClient(clientId: Id): Company[] {
  return (mappings.data ?? [])
    .filter((link) => String(link.whmcsClientId) === String(clientId))
    .map(
      (link) =>
        companies.data?.find(({ id }) => id === link.tenantId) ?? {
          id: link.tenantId,
          label: link.companyName || link.tenantId,
          tin: '',
        },
    );
}

/**
 * Each remark begins with a space because it is appended to the success message. A reason such as
 * "timeout" gives " (TIN backfill skipped — timeout.)", while a missing or ordinary reason adds
 * nothing.
 */
function tinRemark(backfill?: { ok: boolean; reason?: string }): string {
  if (backfill?.ok) return lang(' TIN backfilled to WHMCS.', ' TIN imeandikwa WHMCS.');
  const reason = backfill?.reason;
  return !reason || ORDINARY_REASONS.has(reason)
    ? ''
    : lang(` (TIN backfill skipped — ${reason}.)`, ` (TIN haikuandikwa — ${reason}.)`);
}

/** A client without a name is listed by its address or number. */
function namesOf({ name, email, whmcsClientId }: HostingClientState): string[] {
  return name === email || name === `#${whmcsClientId}` ? [] : name.trim().split(/\s+/);
}

/** A company has one client. Whose hosting and passwords it stops seeing must not be found out afterwards. */
function endedLink(companyId: string, next: Id): string | false {
  const former = mappings.data?.find((link) => link.tenantId === companyId)?.whmcsClientId;
  // Without a former link, or with one to the same client, nothing ends. The false is filtered out
  // of the question in linkTenant.
  if (former === undefined || String(former) === String(next)) return false;
  const client = roster.data?.clients.find(({ whmcsClientId }) => String(whmcsClientId) === String(former));
  // Gives "#12 Duka" for a known client with that name. A client missing from the roster, or named
  // only by its number, gives "#12" without repeating it.
  const name = [`#${former}`, client && client.name !== `#${former}` && client.name].filter(Boolean).join(' ');
  return lang(
    `Its link to client ${name} ends: it no longer sees that client's hosting and domains.`,
    `Kiungo chake na mteja ${name} kitakoma: haitaona tena hosting na vikoa vya mteja huyo.`,
  );
}

export function linkTenant(client: HostingClientState, { id, tin }: Company) {
  const number = client.whmcsClientId;
  // The name "A B C" gives A as first name and "B C" as last name, and a single word leaves the
  // last name to the company id. An empty list or a blank name makes firstName falsy, so "Tenant"
  // is used below.
  const [firstName, ...otherNames] = namesOf(client);
  // The email, first name and last name have fallbacks, so these three are filled even for a
  // client listed only by number. An empty company name or TIN becomes undefined, which JSON text
  // leaves out.
  const body = {
    ownerTenantId: tenantId(),
    targetTenantId: id,
    whmcsClientId: Number(number),
    email: client.email || `${id}@${deployment.hostingFallbackDomain}`,
    firstName: firstName || 'Tenant',
    lastName: otherNames.join(' ') || id,
    companyName: client.companyName || undefined,
    tin: tin || undefined,
  };
  // The details are worked out before the question appears, from the mappings and roster as they
  // stand then. Filtering removes the false and empty entries, so between zero and two paragraphs
  // are shown.
  return act({
    ask: {
      title: lang(`Link client #${number} to ${id}?`, `Unganisha mteja #${number} na ${id}?`),
      message: lang(
        "They will see this client's hosting and domains in Web Hosting. One WHMCS login can link to several companies.",
        'Wataona hosting na vikoa vya mteja huyu. Akaunti moja inaweza kuunganishwa na kampuni kadhaa.',
      ),
      detail: [
        endedLink(id, number),
        tin &&
          lang(
            `The tenant TIN (${tin}) is pushed to WHMCS at the same time.`,
            `TIN ya kampuni (${tin}) inatumwa WHMCS pia.`,
          ),
      ]
        .filter(Boolean)
        .join('\n\n'),
      okText: lang('Link tenant', 'Unganisha kampuni'),
    },
    running: lang(`Linking WHMCS client #${number} to tenant ${id}…`, `Inaunganisha mteja #${number} na ${id}…`),
    request: () => connector.call('POST /web-hosting/admin/link', { bare: true, mayBeEmpty: true, body }),
    done: ({ tinBackfill }) =>
      lang(
        `Linked — tenant ${id} can now see their hosting services.`,
        `Imeunganishwa — kampuni ${id} sasa inaona huduma zake.`,
      ) + tinRemark(tinBackfill),
    failed: lang(`Could not link tenant ${id}`, `Imeshindwa kuunganisha kampuni ${id}`),
  });
}

/**
 * Uses only the two ids, so it also works for an entry that companiesOfClient built from a mapping
 * alone.
 */
export function unlinkTenant({ whmcsClientId: number }: HostingClientState, { id }: Company) {
  return act({
    ask: {
      title: lang(`Unlink tenant ${id}?`, `Tenganisha kampuni ${id}?`),
      message: lang(
        `Tenant ${id} stops seeing WHMCS client #${number}.`,
        `Kampuni ${id} haitamwona tena mteja #${number}.`,
      ),
      detail: lang(
        'Their Web Hosting module loses access until you re-link. Nothing is deleted in WHMCS.',
        'Hawataona hosting yao hadi uwaunganishe tena. Hakuna kinachofutwa WHMCS.',
      ),
      okText: lang('Unlink tenant', 'Tenganisha kampuni'),
      danger: true,
    },
    running: lang(`Unlinking tenant ${id}…`, `Inatenganisha kampuni ${id}…`),
    // Names the company in the path and the session's own tenant in the query; linkTenant sends
    // the same pair in its body. The client number is not sent, as it serves only the question.
    request: () =>
      connector.call('DELETE /web-hosting/admin/link/:targetTenantId', {
        bare: true,
        mayBeEmpty: true,
        params: { targetTenantId: id },
        query: { ownerTenantId: tenantId() },
      }),
    done: () => lang(`Tenant ${id} unlinked.`, `Kampuni ${id} imetenganishwa.`),
    failed: lang(`Could not unlink tenant ${id}`, `Imeshindwa kutenganisha kampuni ${id}`),
  });
}
