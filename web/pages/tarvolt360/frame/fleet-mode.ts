import type { LucideIcon } from 'lucide-preact';
import type { FormKind, Mode, RecordType } from '#contract/fleet/record-types.ts';
import type { Label, PhoneHome, Section } from '#shell/page-declaration.ts';

interface FormEntry {
  kind: FormKind;
  label: Label;
  icon: LucideIcon;
  /** Where the entry is the highlighted one. */
  section?: string | undefined;
}

export interface SettingsCategory {
  id: string;
  label: Label;
  icon: LucideIcon;
  description?: Label;
}

/**
 * What a mode's folder declares in its `mode.ts`. Beside it, and loaded on first use, stand its `forms.tsx` (`Forms`),
 * its `drawers.tsx` (`Drawers`) and its `settings.tsx` (`SettingsScreens`).
 */
export interface FleetMode {
  id: Mode;
  /** The overview first. Settings are added after them. */
  sections: Section[];
  /** The NEW menu. */
  creates: { heading: Label; forms: FormEntry[] }[];
  /** Before "Team & locations" and "Reminders & alerts", which the frame adds. */
  settings: SettingsCategory[];
  /** What the global search looks through. */
  searched: RecordType[];
  phoneHome: PhoneHome['load'];
}

export const form = (kind: FormKind, label: Label, icon: LucideIcon, section?: string): FormEntry => ({
  kind,
  label,
  icon,
  section,
});
