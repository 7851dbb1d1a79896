/*
 * Fills the demo company with creative material on top of the ads demo: three pictures, a picture
 * for each ad of one account, five audiences and a draft for two platforms. The pictures are
 * painted first because the ads and the draft refer to them by id. Everything goes through the
 * same functions and collections as real use.
 */
import { defineDemo } from '#server/platform/demo.ts';
import { adsDemo } from '../ads-demo.ts';
import { createAudience } from '../audiences/audiences.ts';
import { paintIntoLibrary } from '../media/media-library.ts';
import { draftOmni } from '../omni/omni-drafts.ts';
import { accounts, ads } from '../records.ts';

/**
 * Each row is name, kind, funnel stage and spec, in the order in which the loop below unpacks it.
 * `as const` keeps the literal types, which would otherwise widen to string.
 */
const AUDIENCES = [
  ['Home builders in Dar es Salaam', 'saved_interest', 'cold', {}],
  ['Like our contractors (2%)', 'lookalike', 'cold', { sizePct: 2, country: 'TZ' }],
  ['Looked at roofing sheets', 'custom_pixel', 'warm', { type: 'website', urlContains: 'mabati', retentionDays: 30 }],
  ['Engaged with our Page', 'custom_engagement', 'warm', { type: 'page', retentionDays: 90 }],
  ['Contractors with an account', 'custom_crm', 'hot', { type: 'customer_list' }],
] as const;

export const adsCreativeDemo = defineDemo({
  name: 'ads-manager-creatives',
  needs: [adsDemo],
  fill({ context }) {
    // The order of the shapes matters, since the ids are later picked by position: the last is the
    // square, and all but the first are the vertical and the square.
    const pictures = (['landscape', 'vertical', 'square'] as const).map((shape) =>
      paintIntoLibrary(context, 'mabati', shape),
    );
    const mediaIds = pictures.map(({ mediaId }) => mediaId);
    const { adAccountId = '' } = accounts.findBy(context, { platform: 'meta', currency: 'TZS' }) ?? {};
    for (const { adId, creative } of ads.list(context, { adAccountId })) {
      // The old creative is spread first, so its texts stay and only the media change.
      ads.update(context, adId, { creative: { ...creative, mediaIds: mediaIds.slice(-1) } });
    }
    for (const [name, kind, funnelStage, spec] of AUDIENCES) {
      createAudience(context, { adAccountId, platform: 'meta', name, kind, funnelStage, spec, createdBy: 'user' });
    }
    draftOmni(context, {
      name: 'Water tanks for the dry season',
      brief: 'Matanki ya maji lita 1,000 hadi 10,000. Tunaleta na kufunga bure ndani ya Arusha.',
      objective: 'sales',
      budgetTzs: 60_000,
      budgetType: 'daily',
      geoLocations: ['TZ'],
      geoSpec: { countries: ['TZ'] },
      language: 'sw',
      platforms: ['meta', 'google'],
      mediaIds: mediaIds.slice(1),
    });
  },
});
