import type { PageRole } from '#contract/auth/permissions.ts';
import type { UnitSettings } from '#contract/company/scope-units.ts';

/** A role that a company made for one mode. */
export interface ModeRole extends PageRole {
  /** Absent on a role that is older than permissions: they do not limit it, but it cannot certify. */
  permissions?: string[];
  /** Location ids. Empty for everywhere. */
  locations?: string[];
  approvalLimitKg?: number | undefined;
}

/** What the settings of every mode with a value chain hold. */
export interface ModeSettings extends UnitSettings {
  /** Empty for the whole chain. */
  enabledScope?: string[] | null;
  customRoles?: ModeRole[] | null;
}
