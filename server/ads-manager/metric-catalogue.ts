/*
 * Lists the ad metrics and result types, with their labels in English and Swahili. Metrics pass
 * through a helper that fills in defaults, while result types are written as compact rows and
 * turned into objects at the end. It is plain data, built once when the module loads.
 */
import { PLATFORMS } from '#contract/ads-manager/account.ts';
import type { Metric, MetricCatalogue } from '#contract/ads-manager/insight.ts';
import { inBoth } from '#contract/both-languages.ts';

/**
 * Gives a metric all platforms unless `more` says otherwise; as `more` is spread last, its list
 * replaces the default instead of adding to it, as for reactions. PLATFORMS is copied so that no
 * two metrics share one array.
 */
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

/**
 * Each row is key, English label, Swahili label, English cost label, Swahili cost label. The rows
 * are read by position and all parts are text, so a swapped pair would raise no type error.
 */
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

/**
 * `additive: false` marks figures that must not be summed over days: someone reached on Monday and
 * again on Tuesday is still one person. Reach is in perThousand to match its cost label: 6,000
 * shillings for 20,000 people is 300 per 1,000.
 */
export const METRIC_CATALOGUE: MetricCatalogue = {
  metrics: [
    metric(
      'reach',
      'delivery',
      'People reached',
      'Watu waliofikiwa',
      inBoth(['Each person counts once.', 'Kila mtu huhesabiwa mara moja.']),
      { additive: false },
    ),
    metric(
      'frequency',
      'delivery',
      'Frequency',
      'Marudio',
      inBoth(['How often one person saw it.', 'Mtu mmoja ameliona mara ngapi.']),
      {
        additive: false,
        format: 'decimal',
      },
    ),
    metric(
      'linkClicks',
      'engagement',
      'Link clicks',
      'Mibofyo ya kiungo',
      inBoth(['Clicks that opened your link.', 'Mibofyo iliyofungua kiungo chako.']),
    ),
    metric(
      'reactions',
      'engagement',
      'Reactions',
      'Miitikio',
      inBoth(['Likes and the like.', '"Likes" na miitikio mingine.']),
      {
        platforms: ['meta', 'x', 'linkedin'],
      },
    ),
    metric(
      'videoViews',
      'video',
      'Video views',
      'Mitazamo ya video',
      inBoth(['Watched for three seconds or more.', 'Ilitazamwa kwa sekunde tatu au zaidi.']),
    ),
    metric(
      'purchaseValue',
      'conversions',
      'Purchase value',
      'Thamani ya manunuzi',
      inBoth(['What the purchases were worth.', 'Thamani ya vilivyonunuliwa.']),
      {
        format: 'money',
      },
    ),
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
