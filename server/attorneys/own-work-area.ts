import type { LegalWork } from '#contract/attorneys/own-work.ts';
import { defineArea } from '#server/platform/area.ts';
import { route } from '#server/platform/route.ts';

/** This server keeps no law-firm records, so nobody has legal work and the employee portal offers no tab for it. */
export const ownWorkArea = defineArea({
  prefix: '/api/attorneys/me',
  modules: 'any-member',
  routes: [
    route('GET /work', (): LegalWork => ({ matters: [], tasks: [], hearings: [], appointments: [], fieldLog: [] })),
  ],
});
