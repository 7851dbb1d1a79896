import type { LucideIcon } from 'lucide-preact';
import type { FormKind, Mode, RecordType } from '#contract/fleet/record-types.ts';
import type { Label, PhoneHome, Section } from '#shell/page-declaration.ts';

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
  /** The NEW menu. `section` is where an entry is the highlighted one. */
  creates: { heading: Label; forms: { kind: FormKind; label: Label; icon?: LucideIcon; section?: string }[] }[];
  /** Before "Team & locations" and "Reminders & alerts", which the frame adds. */
  settings: SettingsCategory[];
  /** What the global search looks through. */
  searched: RecordType[];
  phoneHome: PhoneHome['load'];
}
