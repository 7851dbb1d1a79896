/*
 * Serves the settings and the keyed blobs of a company to its members. Bodies are checked for
 * shape, then rights are judged by the keys or data sent, and the store is touched last.
 */
import * as v from 'valibot';
import type { TenantSettings } from '#contract/tenants/settings.ts';
import { defineArea } from '#server/platform/area.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { serve } from '#server/platform/serve.ts';
import { requireBlobReader, requireBlobWriter } from './blob-rights.ts';
import { readBlob, writeBlob } from './blobs.ts';
import { requireSettingRights } from './setting-rights.ts';
import { mergeSettings, readSettings, settingsChanges } from './settings.ts';

/**
 * Valibot's object schemas accept an array, as it is an object in JavaScript, so lists are turned
 * away before them with a 400.
 */
const isNoList = (value: unknown) => !Array.isArray(value);
const blobBody = v.object({ data: v.pipe(v.unknown(), v.check(isNoList), v.looseObject({})) });
const settingsBody = v.pipe(v.unknown(), v.check(isNoList), settingsChanges);

function changeSettings(context: MemberContext & { body: TenantSettings }) {
  // Throws on the first key that the member may not change, so a mixed request is refused before a
  // single key is saved.
  requireSettingRights(context, context.body);
  return { settings: mergeSettings(context, context.body) };
}

export const tenantsArea = defineArea({
  modules: 'any-member',
  routes: [
    serve('GET /tenants/settings', (context) => ({ settings: readSettings(context) })),
    serve('PATCH /tenants/settings', { body: settingsBody }, changeSettings),
    /** The tax pickers save to this shorter address. */
    serve('PATCH /settings', { body: settingsBody }, changeSettings),

    serve('GET /tenants/blob/:key', (context) => {
      requireBlobReader(context, context.params.key);
      return readBlob(context, context.params.key);
    }),
    serve('PUT /tenants/blob/:key', { body: blobBody }, (context) => {
      // The writer's check needs the new data as well, since the right required can depend on what
      // changes.
      requireBlobWriter(context, context.params.key, context.body.data);
      return writeBlob(context, context.params.key, context.body.data);
    }),
  ],
});
