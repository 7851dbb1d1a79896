import type { AudienceType } from '#contract/ads-manager/audience.ts';

const days = (max: number) => ({ min: 1, max, default: 30 });

const contacts: AudienceType = {
  type: 'customer_list',
  label: 'Customer list',
  hint: 'Phone numbers and e-mail addresses that you already have.',
  kind: 'custom_crm',
  upload: true,
};

const visitors: AudienceType = {
  type: 'website',
  label: 'Website visitors',
  hint: 'People who opened your website.',
  kind: 'custom_pixel',
  source: 'pixel',
  urlRule: { required: false },
  retention: days(180),
};

const buyersLeftOut: AudienceType = {
  ...visitors,
  type: 'exclusion',
  label: 'People to leave out',
  hint: 'Those who reached a page such as your thank-you page.',
  kind: 'exclusion',
  urlRule: { required: true },
};

const engaged = { kind: 'custom_engagement', retention: days(365), actions: ['engaged', 'visited', 'messaged'] };

export const AUDIENCE_TYPES: Record<string, AudienceType[]> = {
  meta: [
    contacts,
    visitors,
    { ...engaged, type: 'page', source: 'page', label: 'Facebook Page', hint: 'People who engaged with your Page.' },
    {
      ...engaged,
      type: 'instagram',
      source: 'instagram',
      label: 'Instagram account',
      hint: 'People who engaged with your profile or posts.',
    },
    {
      type: 'video',
      label: 'Video viewers',
      hint: 'People who watched your videos.',
      kind: 'custom_video',
      source: 'video',
      retention: days(365),
      actions: ['watched_25', 'watched_50', 'watched_95'],
    },
    {
      type: 'lookalike',
      label: 'Lookalike',
      hint: 'New people who resemble an audience of yours.',
      kind: 'lookalike',
      source: 'seed',
    },
    buyersLeftOut,
  ],
  google: [contacts, { ...visitors, retention: days(540) }, buyersLeftOut],
  x: [contacts, { ...visitors, retention: days(90) }],
  linkedin: [contacts, visitors],
};

export const FUNNEL_SOURCES: Partial<Record<string, string[]>> = {
  meta: ['page_engagement', 'video_views', 'website_visitors', 'lead_form'],
  google: ['website_visitors'],
  x: ['website_visitors'],
  linkedin: ['website_visitors', 'lead_form'],
};
