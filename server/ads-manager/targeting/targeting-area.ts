/*
 * Answers what the targeting form looks up. Places and catalogue entries come from fixed lists and
 * are the same for each company, while the site tags are read from the company's own accounts and
 * stay within the client's scope.
 */
import type { TargetingItem } from '#contract/ads-manager/targeting-requests.ts';
import { defineArea } from '#server/platform/area.ts';
import { serve } from '#server/platform/serve.ts';
import { accounts } from '../records.ts';
import { getInScope } from '../scope.ts';
import { searchPlaces } from './places.ts';
import { tagState } from './site-tags.ts';

const LARGEST_AUDIENCE = 6_400_000;

/**
 * The order within a list counts, since both the id and the size of an entry come from its
 * position.
 */
const CATALOGUES: Partial<Record<string, string[]>> = {
  interests: [
    'Small business',
    'Online shopping',
    'Mobile money',
    'Football',
    'Agriculture',
    'Food and restaurants',
    'Fashion',
    'Beauty',
    'Travel and safari',
    'Education',
    'Real estate',
    'Construction',
    'Cars',
    'Solar energy',
    'Health and fitness',
    'Music',
    'Technology',
  ],
  locales: ['Swahili', 'English', 'French', 'Arabic', 'Portuguese'],
  industries: ['Agriculture', 'Banking', 'Construction', 'Education', 'Hospitality', 'Logistics', 'Mining', 'Retail'],
  titles: ['Accountant', 'Business owner', 'Engineer', 'Managing director', 'Procurement officer', 'Sales manager'],
  seniorities: ['Entry', 'Senior', 'Manager', 'Director', 'Owner'],
  companySizes: ['1–10', '11–50', '51–200', '201–1,000', '1,001+'],
};

/**
 * Numbering comes before filtering, so an entry keeps its id whatever was typed: 'Football' is
 * 'interests-4', with a size of 6,400,000 / 4 = 1,600,000. Blank text lists the whole catalogue,
 * unlike `searchPlaces`, and an unknown kind gives an empty list.
 */
function searchCatalogue(kind: string, text: string): TargetingItem[] {
  return (CATALOGUES[kind] ?? [])
    .map((name, index) => ({
      id: `${kind}-${index + 1}`,
      name,
      size: kind === 'interests' ? Math.round(LARGEST_AUDIENCE / (index + 1)) : undefined,
    }))
    .filter(({ name }) => name.toLowerCase().includes(text.trim().toLowerCase()));
}

export const adsTargetingArea = defineArea({
  modules: ['ads_manager'],
  routes: [
    serve('GET /ads-manager/geo/search', ({ query }) => ({
      results: searchPlaces(query.platform ?? 'meta', query.q ?? ''),
    })),
    serve('GET /ads-manager/targeting/search', ({ query }) => ({
      results: searchCatalogue(query.kind ?? '', query.q ?? ''),
    })),
    serve('GET /ads-manager/site-tags', (context) => {
      const ids = context.query.adAccountIds?.split(',') ?? [];
      // One account of another client refuses the whole request, as `getInScope` throws inside the
      // map.
      return { accounts: ids.map((id) => tagState(context, getInScope(context, accounts, id))) };
    }),
  ],
});
