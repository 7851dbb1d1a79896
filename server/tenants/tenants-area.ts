import * as v from 'valibot';
import { defineArea } from '#server/platform/area.ts';
import { route } from '#server/platform/route.ts';
import { requireBlobReader, requireBlobWriter } from './blob-rights.ts';
import { readBlob, writeBlob } from './blobs.ts';
import { requireSettingRights } from './setting-rights.ts';
import { mergeSettings, readSettings, settingsChanges } from './settings.ts';

const isNoList = (value: unknown) => !Array.isArray(value);
const blobBody = v.object({ data: v.pipe(v.unknown(), v.check(isNoList), v.looseObject({})) });
const settingsBody = v.pipe(v.unknown(), v.check(isNoList), settingsChanges);

const changeSettings = route('PATCH /settings', { body: settingsBody }, (context) => {
  requireSettingRights(context, context.body);
  return { settings: mergeSettings(context, context.body) };
});

export const tenantsArea = defineArea({
  prefix: '/api/tenants',
  modules: 'any-member',
  routes: [
    route('GET /settings', (context) => ({ settings: readSettings(context) })),
    changeSettings,
    route('GET /blob/:key', (context) => {
      requireBlobReader(context, context.params.key);
      return readBlob(context, context.params.key);
    }),
    route('PUT /blob/:key', { body: blobBody }, (context) => {
      requireBlobWriter(context, context.params.key, context.body.data);
      return writeBlob(context, context.params.key, context.body.data);
    }),
  ],
});

/** The tax pickers save to this shorter address. */
export const settingsAliasArea = defineArea({ prefix: '/api', modules: 'any-member', routes: [changeSettings] });
