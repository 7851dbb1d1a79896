/*
 * Shows what an ad looks like, choosing between Meta's own preview frame and a mock-up drawn from
 * the stored ad. The mock-up is also the fallback whenever Meta's preview gives no usable frame.
 */
import { type Ad, type Campaign, platformOf } from '#contract/ads-manager/campaign.ts';
import { deployment } from '#core/deployment.ts';
import { lang } from '#core/language.ts';
import { adsData } from '../ads-data.ts';
import { StoredAdPreview } from '../preview/stored-ad.tsx';
import { parseMetaPreview } from './campaign-rules.ts';

interface PreviewProps {
  ad: Ad;
  campaign: Campaign;
}

function MetaPreview({ ad, campaign }: PreviewProps) {
  const snippet = adsData.useResource('GET /ads-manager/ads/:id/preview', { params: { id: ad.adId } }).data?.body;
  // The hosts come from the deployment's settings and are handed to the parser along with the
  // snippet. The frame's attributes are the parser's result; the raw snippet is never put on the
  // page.
  const frame = parseMetaPreview(snippet ?? '', deployment.metaPreviewHosts);
  return frame ? (
    <iframe
      {...frame}
      title={lang('Preview from Meta', 'Mwonekano kutoka Meta')}
      style={{ maxWidth: '100%', border: 0 }}
    />
  ) : (
    <StoredAdPreview ad={ad} campaign={campaign} />
  );
}

/** Meta's own frame for an ad that is on Meta, and our mock-up for any other. */
export function AdPreview({ ad, campaign }: PreviewProps) {
  // The preview request lives in `MetaPreview`, so ads without an `externalId` never start it.
  return platformOf(campaign) === 'meta' && ad.externalId ? (
    <MetaPreview ad={ad} campaign={campaign} />
  ) : (
    <StoredAdPreview ad={ad} campaign={campaign} />
  );
}
