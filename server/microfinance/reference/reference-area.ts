/*
 * Answers public lookups that walk down a place hierarchy, from regions to districts, wards,
 * streets and vitongoji. Each route passes the names chosen so far from the query to the place
 * search, so a lower list depends on the choices above it.
 */
import { defineArea } from '#server/platform/area.ts';
import { servePublic } from '#server/platform/serve.ts';
import { placesWithin } from './places.ts';

/**
 * Copies just the name and postcode, so other fields of a place, such as its nested `within` list,
 * stay out of the reply.
 */
const namesWithin = (...names: (string | undefined)[]) =>
  placesWithin(...names).map(({ name, postcode }) => ({ name, postcode }));

/** Public, since borrowers fill in their own address. */
export const referenceArea = defineArea({
  modules: [],
  routes: [
    servePublic('GET /mf/reference/regions', () => ({ regions: namesWithin() })),
    servePublic('GET /mf/reference/districts', ({ query }) => ({ districts: namesWithin(query.region) })),
    servePublic('GET /mf/reference/wards', ({ query }) => ({ wards: namesWithin(query.region, query.district) })),
    servePublic('GET /mf/reference/streets', ({ query }) => ({
      streets: placesWithin(query.region, query.district, query.ward).map(({ name, within }) => ({
        name,
        hasVitongoji: within.length > 0,
      })),
    })),
    servePublic('GET /mf/reference/vitongoji', ({ query }) => ({
      vitongoji: placesWithin(query.region, query.district, query.ward, query.street).map(({ name }) => name),
    })),
  ],
});
