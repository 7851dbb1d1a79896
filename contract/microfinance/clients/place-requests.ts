/**
 * Types the lookups that narrow down a place step by step: regions need no query, districts a
 * region, wards a region and a district, streets the ward as well, and vitongoji also the street.
 */
export interface NamedPlace {
  name: string;
  postcode?: string;
}

interface InWard {
  region: string;
  district: string;
  ward: string;
}

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /mf/reference/regions': { reply: { regions?: NamedPlace[] } };
    'GET /mf/reference/districts': { query: Pick<InWard, 'region'>; reply: { districts?: NamedPlace[] } };
    'GET /mf/reference/wards': { query: Omit<InWard, 'ward'>; reply: { wards?: NamedPlace[] } };
    'GET /mf/reference/streets': { query: InWard; reply: { streets?: { name: string; hasVitongoji?: boolean }[] } };
    'GET /mf/reference/vitongoji': { query: InWard & { street: string }; reply: { vitongoji?: string[] } };
  }
}
