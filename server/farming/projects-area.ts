/*
 * Answers a GET request with the farming projects held in a collection keyed on projectId; a
 * project needs a name, while its code may be absent.
 */
import { defineArea } from '#server/platform/area.ts';
import { serve } from '#server/platform/serve.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

const projects = defineCollection<{ projectId: string; code?: string; name: string }, 'projectId'>({
  name: 'farming-projects',
  module: 'contract_farming',
  noun: 'project',
  idField: 'projectId',
});

defineArea({
  modules: ['contract_farming'],
  routes: [serve('GET /contract-farming/projects', (context) => ({ projects: projects.list(context) }))],
});
