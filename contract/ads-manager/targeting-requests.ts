import type { Listed } from '../requests.ts';
import type { AdsRead, AdsWrite } from './ads-requests.ts';
import type { Audience, AudienceMember, AudienceSources, AudienceType, NewAudience } from './audience.ts';

export interface GeoResult {
  key: string;
  name: string;
  label?: string;
  type: string;
  region?: string;
  countryName?: string;
  countryCode?: string;
  latitude?: number;
  longitude?: number;
}

/** An interest, a language or a value of a LinkedIn facet. */
export interface TargetingItem {
  id: string;
  name: string;
  size?: number | undefined;
}

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /ads-manager/geo/search': AdsRead<Listed<'results?', GeoResult>, { q: string; platform: string }>;
    'GET /ads-manager/targeting/search': { own: true } & AdsRead<
      Listed<'results', TargetingItem>,
      { q: string; platform: string; kind: string }
    >;

    'GET /ads-manager/audiences': AdsRead<Listed<'audiences?', Audience>>;
    'POST /ads-manager/audiences': AdsWrite<NewAudience, { audienceId?: string; name?: string }>;
    'POST /ads-manager/audiences/sync': AdsWrite<
      unknown,
      { fetched?: number; created?: number; updated?: number; errors?: unknown[] }
    >;
    'GET /ads-manager/audiences/catalog': AdsRead<{ types?: Partial<Record<string, AudienceType[]>> }>;
    'GET /ads-manager/audiences/sources': AdsRead<AudienceSources, { adAccountId: string }>;
    'POST /ads-manager/audiences/:audienceId/members': AdsWrite<
      { members: AudienceMember[] },
      { dryRun?: boolean; hashed?: number; added?: number }
    >;
  }
}
