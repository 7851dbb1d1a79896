import type { TagState } from '#contract/ads-manager/targeting-requests.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { type Account, trackingObjects } from '../records.ts';

/** The site is never fetched: in the sandbox it carries every tag that the company has on a platform. */
export function tagState(context: TenantContext, { platform, adAccountId, name }: Account): TagState {
  const tags = trackingObjects.list(context, { platform }).filter(({ externalId }) => externalId);
  const own = tags.find((tag) => tag.adAccountId === adAccountId);
  const without = tags.length > 0 ? 'other_account' : 'missing';
  return { platform, adAccountId, account: name, state: own ? 'ok' : without, match: own?.externalId };
}
