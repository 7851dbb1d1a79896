/** A text in both languages, for the tables that describe a mode. */
export type Words = readonly [english: string, swahili: string];

/** A role that a company made for one mode. */
export interface ModeRole {
  key: string;
  label?: string;
  description?: string;
  /** Absent on a role that is older than permissions: they do not limit it, but it cannot certify. */
  permissions?: string[];
  tabs?: string[];
  /** Empty for whatever its tabs record. */
  flows?: string[];
  /** Empty for the reports of its work. */
  reports?: string[];
  kpis?: string[];
  /** Location ids. Empty for everywhere. */
  locations?: string[];
  /** `false` suspends it. */
  active?: boolean;
  basedOn?: string;
  approvalLimitKg?: number;
}

export interface UnitMeta {
  labelEn?: string;
  labelSw?: string;
  sortOrder?: number;
}

/** What the settings of every mode with a value chain hold. */
export interface ModeSettings {
  /** Empty for the whole chain. */
  enabledScope?: string[] | null;
  scopeUnitMeta?: Record<string, UnitMeta> | null;
  customRoles?: ModeRole[] | null;
}

/** A stage or a function that a company can switch off. */
export interface ScopeUnit {
  id: string;
  label: Words;
  description?: Words;
}

/** The units that the company has ordered come first; the others keep their built-in order. */
export function inTenantOrder<Unit extends ScopeUnit>(units: readonly Unit[], settings: ModeSettings): Unit[] {
  const place = ({ id }: Unit) => settings.scopeUnitMeta?.[id]?.sortOrder ?? Number.MAX_SAFE_INTEGER;
  return units.toSorted((one, other) => place(one) - place(other));
}

export function unitName({ id, label }: ScopeUnit, settings: ModeSettings): Words {
  const own = settings.scopeUnitMeta?.[id];
  return [own?.labelEn || label[0], own?.labelSw || label[1]];
}
