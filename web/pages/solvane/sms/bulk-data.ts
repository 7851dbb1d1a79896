/*
 * Holds the shared data access for bulk SMS: the module client, its common resources, the signing
 * of write bodies and file downloads. The client supplies the tenant to requests, while bodies get
 * it through signed.
 */
import type { OfTenant } from '#contract/requests.ts';
import { lang } from '#core/language.ts';
import { createModuleData } from '#core/requests/module-data.ts';
import type { Result } from '#core/requests/request.ts';
import { memberName, tenantId } from '#core/session/session-store.ts';
import { toast } from '#ui/feedback/toast.tsx';

export const bulkData = createModuleData({
  supplies: () => ({ tenantId: tenantId() }),
  alwaysInQuery: true,
  changes: {
    '/solvane/bulk/preview': [],
    '/solvane/bulk/campaigns': ['/solvane', '/sms-credits'],
  },
});

/** A write's body, with the company and the acting member's name. */
export function signed<const Body extends object>(body: Body): OfTenant & Body {
  // The body is spread last, so a field of the same name in it would win. An empty member name
  // becomes undefined, which JSON leaves out.
  return { tenantId: tenantId(), actorDisplayName: memberName() || undefined, ...body };
}

export const overview = bulkData.resource('GET /solvane/bulk/overview');
export const groupsData = bulkData.resource('GET /solvane/bulk/groups');
export const templates = bulkData.list('GET /solvane/bulk/templates', 'templates');

/**
 * Gives an empty list until the groups have loaded.
 */
export const groupOptions = () => (groupsData.data?.groups ?? []).map(({ id, name }) => ({ value: id, label: name }));

/**
 * The request is already under way when passed in, and the saving code loads alongside it. A
 * refused reply, a failed import and a failed save all end in the same toast. A save the user
 * cancels still resolves to an object, so it counts as no failure.
 */
export async function download(asked: Promise<Result<Blob>>, fileName: string): Promise<void> {
  const [reply, files] = await Promise.all([asked, import('#core/files/save-file.ts').catch(() => undefined)]);
  const saved = reply.ok && (await files?.saveFile(reply.data, fileName).catch(() => undefined));
  if (!saved) toast(lang('Download failed', 'Imeshindwa kupakua'), 'error');
}
