/*
 * Serves the audience routes and takes in the members of customer lists. Creation, sources and the
 * platform sync are handed to audiences.ts. Members are handled here: each needs an e-mail address
 * or a phone number, is reduced to a hash and is merged into one stored list per audience. The
 * list and the size on the audience record are updated in the same call, and the size grows by the
 * number of new hashes.
 */
import { createHash } from 'node:crypto';
import * as v from 'valibot';
import { AUDIENCE_KINDS, type AudienceMember, FUNNEL_STAGES } from '#contract/ads-manager/audience.ts';
import { inBoth } from '#contract/both-languages.ts';
import { optionalText, requiredName, shortText } from '#contract/field-shapes.ts';
import { defineArea } from '#server/platform/area.ts';
import { serve } from '#server/platform/serve.ts';
import { logActivity } from '../activity-log.ts';
import { isDryRun } from '../guardrails.ts';
import { accounts, adsCollection } from '../records.ts';
import { type AdsContext, getInScope, inScope, onlyScope, refuseAds, scopedBody } from '../scope.ts';
import { AUDIENCE_TYPES, FUNNEL_SOURCES } from './audience-types.ts';
import { audiences, createAudience, pullAudiences, sourcesOf } from './audiences.ts';

/** Only hashes are kept, never a name, a number or an address. */
export const memberLists = adsCollection<{ audienceId: string; hashes: string[] }, 'audienceId'>(
  'member list',
  'audienceId',
);

const audienceBody = scopedBody({
  adAccountId: shortText,
  platform: shortText,
  kind: v.pipe(shortText, v.values(AUDIENCE_KINDS)),
  name: requiredName(inBoth(['Give the audience a name.', 'Ipe hadhira jina.'])),
  spec: v.record(v.string(), v.unknown()),
  createdBy: v.picklist(['user', 'ai']),
  funnelStage: v.optional(v.picklist(FUNNEL_STAGES)),
});

const member = v.pipe(
  v.object({ email: optionalText, phone: optionalText }),
  v.check(
    ({ email, phone }) => Boolean(email || phone),
    inBoth(['A member needs an e-mail address or a phone number.', 'Weka barua pepe au namba ya simu ya kila mtu.']),
  ),
);

/** 0754 100 200 and +255754100200 are one person. */
function hashOf({ email, phone = '' }: AudienceMember): string {
  // An e-mail address wins and the phone is then ignored, so a person sent once with each counts
  // as two. For a phone, 0754 100 200 first loses its spaces, then its leading 0 becomes 255,
  // giving 255754100200. The plus sign of the other form is dropped as a non-digit, which leads to
  // the same text.
  const identity = email?.toLowerCase() || phone.replaceAll(/\D/g, '').replace(/^0/, '255');
  return createHash('sha256').update(identity).digest('hex');
}

function addMembers(context: AdsContext, audienceId: string, members: AudienceMember[]) {
  const audience = getInScope(context, audiences, audienceId);
  if (audience.kind !== 'custom_crm')
    refuseAds(422, 'ads_not_a_customer_list', [
      'Only a customer list takes members.',
      'Ni orodha ya wateja pekee inayopokea watu.',
    ]);
  // A Set, so a person who appears twice in one request counts once.
  const hashed = new Set(members.map(hashOf));
  logActivity(context, isDryRun() ? 'Audience members hashed (dry run)' : 'Audience members added', audience);
  // A dry run ends here, after its log entry and before any hash or size is stored.
  if (isDryRun()) return { dryRun: true, hashed: hashed.size };

  const known = memberLists.find(context, audienceId) ?? memberLists.insert(context, { audienceId, hashes: [] });
  // With 3 hashes known and 2 sent, of which 1 is known, the union holds 4 and added is 1. Sending
  // the same list again adds 0.
  const hashes = [...hashed.union(new Set(known.hashes))];
  const added = hashes.length - known.hashes.length;
  memberLists.update(context, audienceId, { hashes });
  // The size is raised by added, not set to the length of the hash list: a customer list that was
  // pulled can start at 860 with no hashes stored for it.
  audiences.update(context, audienceId, { size: (audience.size ?? 0) + added });
  return { hashed: hashed.size, added };
}

export const adsAudiencesArea = defineArea({
  modules: ['ads_manager'],
  routes: [
    serve('GET /ads-manager/audiences', (context) => ({ audiences: inScope(context, audiences.list(context)) })),
    serve('GET /ads-manager/audiences/catalog', () => ({ types: AUDIENCE_TYPES, funnelSources: FUNNEL_SOURCES })),
    serve('GET /ads-manager/audiences/sources', (context) =>
      sourcesOf(context, getInScope(context, accounts, context.query.adAccountId ?? '')),
    ),
    serve('POST /ads-manager/audiences', { body: audienceBody }, (context) => createAudience(context, context.body)),
    serve('POST /ads-manager/audiences/sync', onlyScope, pullAudiences),
    serve(
      'POST /ads-manager/audiences/:audienceId/members',
      { body: scopedBody({ members: v.array(member) }) },
      (context) => addMembers(context, context.params.audienceId, context.body.members),
    ),
  ],
});
