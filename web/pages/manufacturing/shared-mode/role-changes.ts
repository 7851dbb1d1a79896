import type { ModeRole } from '#contract/manufacturing/shared-mode/mode-settings.ts';

/**
 * The ticks that were changed, laid over the list as it now stands. With none left there would be no limit at all, so
 * that is only the outcome when it was picked.
 */
export function withTicks(stored: readonly string[], shown: readonly string[], picked: readonly string[]): string[] {
  const kept = stored.filter((key) => picked.includes(key) || !shown.includes(key));
  const ticked = [...kept, ...picked.filter((key) => !shown.includes(key) && !kept.includes(key))];
  return ticked.length > 0 ? ticked : [...picked];
}

const isList = (value: unknown): value is string[] => Array.isArray(value);

/** What a form changed of a role, laid over the role as it now stands: a right taken away meanwhile stays away. */
export function withRoleChanges(stored: ModeRole, shown: object, edited: object): ModeRole {
  const [was, present] = [new Map<string, unknown>(Object.entries(shown)), new Map(Object.entries(stored))];
  const changes = Object.entries(edited).flatMap(([name, value]: [string, unknown]) => {
    const [before, held] = [was.get(name), present.get(name)];
    if (JSON.stringify(value) === JSON.stringify(before)) return [];
    return [[name, isList(value) && isList(before) && isList(held) ? withTicks(held, before, value) : value] as const];
  });
  return { ...stored, ...Object.fromEntries(changes) };
}
