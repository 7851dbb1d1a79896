import type { Words } from '../wording.ts';

interface UnitMeta {
  labelEn?: string;
  labelSw?: string;
  sortOrder?: number;
}

/** What a company calls the units of its work, and in which order it lists them. */
export interface UnitSettings {
  scopeUnitMeta?: Record<string, UnitMeta> | null | undefined;
}

/** A stage or a function that a company can switch off. */
export interface ScopeUnit {
  id: string;
  label: Words;
  description?: Words | undefined;
}

/** The units that the company has ordered come first; the others keep their built-in order. */
export function inTenantOrder<Unit extends ScopeUnit>(units: readonly Unit[], settings: UnitSettings): Unit[] {
  const place = ({ id }: Unit) => settings.scopeUnitMeta?.[id]?.sortOrder ?? Number.MAX_SAFE_INTEGER;
  return units.toSorted((one, other) => place(one) - place(other));
}

export function unitName({ id, label }: ScopeUnit, settings: UnitSettings): Words {
  const own = settings.scopeUnitMeta?.[id];
  return [own?.labelEn || label[0], own?.labelSw || label[1]];
}
