/*
 * Gives a company its first branch when the loaded list is empty, and tells the user with a toast.
 * A save that fails is only logged, so callers can carry on.
 */
import { lang } from '#core/language.ts';
import { branches } from '#core/session/locations.ts';
import { actor } from '#core/session/session-store.ts';
import { saveBranch } from '#features/branch-form.tsx';
import { toast } from '#ui/feedback/toast.tsx';

let underWay: Promise<void> | undefined;

async function createIfNone(): Promise<void> {
  const listed = await branches.load();
  // A list that failed to load is not taken for an empty one; otherwise a default could be added
  // beside branches that already exist.
  if (!listed.ok || listed.data.length > 0) return;
  const main = {
    name: lang('Main', 'Tawi Kuu'),
    location: lang('Headquarters', 'Makao Makuu'),
    managerEmail: actor.peek()?.email ?? '',
  };
  const created = await saveBranch(main);
  if (created.ok)
    toast(lang('Default "Main" branch was auto-created', 'Tawi la "Tawi Kuu" limetengenezwa kiotomatiki'), 'info');
  else console.warn('[mf-branches] auto-create failed (non-fatal):', created.data);
}

/** Staff and reports need a branch, so a company without one gets one. Callers that overlap share one try. */
export function ensureMainBranchExists(): Promise<void> {
  // The shared promise is cleared on success and on failure, so a later call looks at the list
  // again.
  return (underWay ??= createIfNone().finally(() => (underWay = undefined)));
}
