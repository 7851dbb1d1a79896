/*
 * Holds the catalog of audience types for each ad platform as plain data, with its labels and
 * hints in two languages. The audiences area sends both tables to the client as they stand, while
 * createAudience looks a type up by platform and spec.type to learn which source the account must
 * have. Platforms share the same type objects, so one with another limit spreads a copy instead of
 * changing the shared object.
 */
import type { AudienceType } from '#contract/ads-manager/audience.ts';
import { inBoth } from '#contract/both-languages.ts';

/**
 * Retention runs from 1 day to the given limit. The default is 30 whatever the limit, so max must
 * not go below 30.
 */
const days = (max: number) => ({ min: 1, max, default: 30 });

const contacts: AudienceType = {
  type: 'customer_list',
  label: inBoth(['Customer list', 'Orodha ya wateja']),
  hint: inBoth([
    'Phone numbers and e-mail addresses that you already have.',
    'Namba za simu na barua pepe ulizonazo tayari.',
  ]),
  kind: 'custom_crm',
  upload: true,
};

const visitors: AudienceType = {
  type: 'website',
  label: inBoth(['Website visitors', 'Waliotembelea tovuti']),
  hint: inBoth(['People who opened your website.', 'Watu waliofungua tovuti yako.']),
  kind: 'custom_pixel',
  source: 'pixel',
  urlRule: { required: false },
  retention: days(180),
};

/**
 * Spreading visitors keeps source 'pixel' and the 180-day limit, so an exclusion needs a pixel on
 * the account as well. The URL rule turns strict, because without a page nothing would tell these
 * people from other visitors.
 */
const buyersLeftOut: AudienceType = {
  ...visitors,
  type: 'exclusion',
  label: inBoth(['People to leave out', 'Watu wasiohusika']),
  hint: inBoth(['Those who reached a page such as your thank-you page.', 'Waliofika ukurasa kama ule wa shukrani.']),
  kind: 'exclusion',
  urlRule: { required: true },
};

const engaged = { kind: 'custom_engagement', retention: days(365), actions: ['engaged', 'visited', 'messaged'] };

/**
 * Keyed by platform. createAudience finds no type for a platform that is not listed here, and then
 * skips its source check.
 */
export const AUDIENCE_TYPES: Record<string, AudienceType[]> = {
  meta: [
    contacts,
    visitors,
    {
      ...engaged,
      type: 'page',
      source: 'page',
      label: inBoth(['Facebook Page', 'Ukurasa wa Facebook']),
      hint: inBoth(['People who engaged with your Page.', 'Watu walioitikia Ukurasa wako.']),
    },
    {
      ...engaged,
      type: 'instagram',
      source: 'instagram',
      label: inBoth(['Instagram account', 'Akaunti ya Instagram']),
      hint: inBoth(['People who engaged with your profile or posts.', 'Watu walioitikia wasifu au machapisho yako.']),
    },
    {
      type: 'video',
      label: inBoth(['Video viewers', 'Waliotazama video']),
      hint: inBoth(['People who watched your videos.', 'Watu waliotazama video zako.']),
      kind: 'custom_video',
      source: 'video',
      retention: days(365),
      actions: ['watched_25', 'watched_50', 'watched_95'],
    },
    {
      type: 'lookalike',
      label: inBoth(['Lookalike', 'Wanaofanana']),
      hint: inBoth(['New people who resemble an audience of yours.', 'Watu wapya wanaofanana na hadhira yako.']),
      kind: 'lookalike',
      source: 'seed',
    },
    buyersLeftOut,
  ],
  google: [contacts, { ...visitors, retention: days(540) }, buyersLeftOut],
  x: [contacts, { ...visitors, retention: days(90) }],
  linkedin: [contacts, visitors],
};

/**
 * These names are a vocabulary of their own and do not match the type values above:
 * website_visitors here, website there.
 */
export const FUNNEL_SOURCES: Partial<Record<string, string[]>> = {
  meta: ['page_engagement', 'video_views', 'website_visitors', 'lead_form'],
  google: ['website_visitors'],
  x: ['website_visitors'],
  linkedin: ['website_visitors', 'lead_form'],
};
