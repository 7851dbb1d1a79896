import * as v from 'valibot';
import { defineArea } from '#server/platform/area.ts';
import { branches, warehouses } from '#server/platform/company/locations.ts';
import { route } from '#server/platform/route.ts';
import { readBlob, writeBlob } from './blobs.ts';
import { requireSettingRights } from './setting-rights.ts';
import { mergeSettings, readSettings, settingsChanges } from './settings.ts';

const isNoList = (value: unknown) => !Array.isArray(value);
const blobBody = v.object({ data: v.pipe(v.unknown(), v.check(isNoList), v.looseObject({})) });
const settingsBody = v.pipe(v.unknown(), v.check(isNoList), settingsChanges);

const changeSettings = route('PATCH /settings', { body: settingsBody }, (context) => {
  requireSettingRights(context.member, context.body);
  return { settings: mergeSettings(context, context.body) };
});

export const tenantsArea = defineArea({
  prefix: '/api/tenants',
  routes: [
    route('GET /settings', (context) => ({ settings: readSettings(context) })),
    changeSettings,
    route('GET /blob/:key', (context) => readBlob(context, context.params.key)),
    route('PUT /blob/:key', { body: blobBody }, (context) => writeBlob(context, context.params.key, context.body.data)),
    // Whole lists, whatever the member's scope: a record of another branch must still show that branch's name.
    route('GET /branches', (context) => ({ branches: branches.list(context) })),
    route('GET /warehouses', (context) => ({ warehouses: warehouses.list(context) })),
  ],
});

/** The tax pickers save to this shorter address. */
export const settingsAliasArea = defineArea({ prefix: '/api', routes: [changeSettings] });
