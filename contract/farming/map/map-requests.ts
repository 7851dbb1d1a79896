import type { LandZone, NewZone } from './land-zone.ts';

export type ListedZone = Omit<LandZone, 'kind'> & Partial<Pick<LandZone, 'kind'>>;

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /contract-farming/land-zones': { query: { farmId: string }; reply: { zones?: ListedZone[] } };
    /** Stores all or none, and answers them in the order sent. A zone of the same folder and name is replaced. */
    'POST /contract-farming/land-zones': {
      body: { farmId: string; zones: NewZone[] };
      reply: { zones: LandZone[] };
      own: true;
    };
    'PATCH /contract-farming/land-zones/:zoneId': { body: { plotId: string }; reply: ListedZone };
    'DELETE /contract-farming/land-zones/:zoneId': {};

    'GET /contract-farming/map-settings': { reply: { live?: boolean; sandbox?: boolean }; own: true };
    'GET /contract-farming/map-tiles/:z/:x/:y': { reply: Blob };
    'GET /contract-farming/map-3d': { query: { u: string }; reply: Blob };
  }
}
