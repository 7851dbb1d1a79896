import { type Ad, type Campaign, platformOf } from '#contract/ads-manager/campaign.ts';
import { deployment } from '#core/deployment.ts';
import { lang } from '#core/language.ts';
import { Card } from '#ui/card.tsx';
import { adsData } from '../ads-data.ts';
import { parseMetaPreview } from './campaign-rules.ts';

function OwnPreview({ ad: { name, creative } }: { ad: Ad }) {
  return <Card title={creative?.headline || name}>{creative?.primaryText}</Card>;
}

function MetaPreview({ ad }: { ad: Ad }) {
  const snippet = adsData.useResource('GET /ads-manager/ads/:id/preview', { params: { id: ad.adId } }).data?.body;
  const frame = parseMetaPreview(snippet ?? '', deployment.metaPreviewHosts);
  return frame ? (
    <iframe
      {...frame}
      title={lang('Preview from Meta', 'Mwonekano kutoka Meta')}
      style={{ maxWidth: '100%', border: 0 }}
    />
  ) : (
    <OwnPreview ad={ad} />
  );
}

/** Meta's own frame for an ad that is on Meta, and our mock-up for any other. */
export function AdPreview({ ad, campaign }: { ad: Ad; campaign: Campaign }) {
  return platformOf(campaign) === 'meta' && ad.externalId ? <MetaPreview ad={ad} /> : <OwnPreview ad={ad} />;
}
