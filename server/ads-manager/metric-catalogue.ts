import { PLATFORMS } from '#contract/ads-manager/account.ts';
import type { Metric, MetricCatalogue } from '#contract/ads-manager/insight.ts';

const metric = (
  key: string,
  group: string,
  label: string,
  labelSw: string,
  hint: string,
  more?: Partial<Metric>,
): Metric => ({
  key,
  group,
  label,
  labelSw,
  hint,
  platforms: [...PLATFORMS],
  ...more,
});

const RESULT_TYPES = [
  ['link_clicks', 'Link clicks', 'Mibofyo ya kiungo', 'Cost per link click', 'Gharama kwa mbofyo'],
  [
    'conversations',
    'Conversations started',
    'Mazungumzo yaliyoanzishwa',
    'Cost per conversation',
    'Gharama kwa mazungumzo',
  ],
  ['leads', 'Leads', 'Wateja watarajiwa', 'Cost per lead', 'Gharama kwa mteja mtarajiwa'],
  ['purchases', 'Purchases', 'Manunuzi', 'Cost per purchase', 'Gharama kwa ununuzi'],
  ['reach', 'People reached', 'Watu waliofikiwa', 'Cost per 1,000 reached', 'Gharama kwa watu 1,000'],
  ['thruplays', 'ThruPlays', 'Video zilizotazamwa', 'Cost per ThruPlay', 'Gharama kwa utazamaji'],
  ['engagements', 'Engagements', 'Miitikio', 'Cost per engagement', 'Gharama kwa mwitikio'],
  ['installs', 'App installs', 'Usakinishaji wa programu', 'Cost per install', 'Gharama kwa usakinishaji'],
  ['conversions', 'Conversions', 'Hatua zilizokamilika', 'Cost per conversion', 'Gharama kwa hatua'],
] as const;

export const METRIC_CATALOGUE: MetricCatalogue = {
  metrics: [
    metric('reach', 'delivery', 'People reached', 'Watu waliofikiwa', 'Each person counts once.', { additive: false }),
    metric('frequency', 'delivery', 'Frequency', 'Marudio', 'How often one person saw it.', {
      additive: false,
      format: 'decimal',
    }),
    metric('linkClicks', 'engagement', 'Link clicks', 'Mibofyo ya kiungo', 'Clicks that opened your link.'),
    metric('reactions', 'engagement', 'Reactions', 'Miitikio', 'Likes and the like.', {
      platforms: ['meta', 'x', 'linkedin'],
    }),
    metric('videoViews', 'video', 'Video views', 'Mitazamo ya video', 'Watched for three seconds or more.'),
    metric('purchaseValue', 'conversions', 'Purchase value', 'Thamani ya manunuzi', 'What the purchases were worth.', {
      format: 'money',
    }),
  ],
  resultTypes: RESULT_TYPES.map(([key, label, labelSw, costLabel, costLabelSw]) => ({
    key,
    label,
    labelSw,
    costLabel,
    costLabelSw,
  })),
  perThousand: ['reach'],
};
