import type { Listed } from '../requests.ts';
import type { Audience, AudienceMember, AudienceSources, AudienceType, NewAudience } from './audience.ts';
import type { AdsRead, AdsWrite } from './console-requests.ts';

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

/** The state of one ad account's tag on a website. */
export interface TagState {
  platform: string;
  account: string;
  adAccountId: string;
  /** `ok`, `other_account`, `missing`, or anything else where the check could not tell. */
  state: string;
  lastFired?: string | undefined;
  onSite?: string[];
  match?: string | undefined;
}

/** What fills a funnel's stage: a key, or one with its name. */
type FunnelSource = string | { value: string; label?: string };

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /ads-manager/geo/search': AdsRead<Listed<'results?', GeoResult>, { q: string; platform: string }>;
    'GET /ads-manager/targeting/search': { own: true } & AdsRead<
      Listed<'results', TargetingItem>,
      { q: string; platform: string; kind: string }
    >;
    'GET /ads-manager/site-tags': { own: true } & AdsRead<
      Listed<'accounts', TagState>,
      { url: string; /** Joined by commas. */ adAccountIds: string }
    >;

    'GET /ads-manager/audiences': AdsRead<Listed<'audiences?', Audience>>;
    'POST /ads-manager/audiences': AdsWrite<NewAudience, { audienceId?: string; name?: string }>;
    'POST /ads-manager/audiences/sync': AdsWrite<
      unknown,
      { fetched?: number; created?: number; updated?: number; errors?: unknown[] }
    >;
    'GET /ads-manager/audiences/catalog': AdsRead<{
      types?: Partial<Record<string, AudienceType[]>>;
      funnelSources?: Partial<Record<string, FunnelSource[]>>;
    }>;
    'GET /ads-manager/audiences/sources': AdsRead<AudienceSources, { adAccountId: string }>;
    'POST /ads-manager/audiences/:audienceId/members': AdsWrite<
      { members: AudienceMember[] },
      { dryRun?: boolean; hashed?: number; added?: number }
    >;
  }
}
