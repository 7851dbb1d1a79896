import type { TenantSettings } from '#contract/tenants/settings.ts';
import { mapResult, type Result, succeed } from './requests/request.ts';
import { createResource } from './requests/resource.ts';
import { companyInQuery } from './session/company-data.ts';

/** The company's settings: one read, shared by the whole page. */
export const tenantSettings = createResource<TenantSettings>(async () => {
  // This resource is the page's memory, so when it does ask it wants the server's own answer.
  const result = await companyInQuery.call('GET /tenants/settings', { cache: 'reload' });
  return mapResult(result, (reply) => reply.settings ?? reply);
});

/** The first of the keys that holds a text, else empty. */
export function settingText(settings: TenantSettings | undefined, ...keys: string[]): string {
  for (const key of keys) {
    const value = settings?.[key];
    if (typeof value === 'string' && value) return value;
  }
  return '';
}

async function sendChanges(changes: TenantSettings): Promise<Result> {
  if (Object.keys(changes).length === 0) return succeed({});
  const result = await companyInQuery.call('PATCH /tenants/settings', { body: changes });
  if (result.ok) tenantSettings.update((settings) => ({ ...settings, ...changes }));
  return result;
}

let lastSave: Promise<unknown> = Promise.resolve();

function inTurn(save: () => Promise<Result>): Promise<Result> {
  const outcome = lastSave.then(save, save);
  lastSave = outcome;
  return outcome;
}

/**
 * Replaces the given keys and keeps the rest. While the read stands failed this fails too, and reads
 * again: a form filled without the stored values would save its blanks over them.
 */
export function saveTenantSettings(changes: TenantSettings): Promise<Result> {
  const state = tenantSettings.state.peek();
  if (state.status !== 'failed') return inTurn(() => sendChanges(changes));
  void tenantSettings.reload();
  return Promise.resolve(state.failure);
}

/** For a key that holds a list or an object: works out the change from a fresh read, and saves nothing without one. */
export function changeTenantSettings(change: (current: TenantSettings) => TenantSettings): Promise<Result> {
  return inTurn(async () => {
    const current = await tenantSettings.reload();
    return current.ok ? sendChanges(change(current.data)) : current;
  });
}
