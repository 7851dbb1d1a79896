import { portal } from '../session/visit.ts';

export const legalSummary = portal.resource('GET /portals/customer/matters');
