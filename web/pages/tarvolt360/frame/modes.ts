/*
 * Gathers the modes declared in the sibling folders and tells which one is current. The `mode.ts`
 * of each folder is loaded at start and put in the contract's order, while names and icons come
 * from a table here, so they are known even for a mode without a folder. `settingsCategories` adds
 * the shared settings after a mode's own.
 */
import { Bell, CarFront, HandCoins, Ship, Truck, Users } from 'lucide-preact';
import { type Mode, MODE_ORDER } from '#contract/fleet/record-types.ts';
import { lang } from '#core/language.ts';
import { tenantText } from '#core/storage/tenant-storage.ts';
import { activeMode } from '#shell/current-page.ts';
import { mode as fleet } from '../fleet/mode.ts';
import type { FleetMode, SettingsCategory } from './fleet-mode.ts';

/**
 * Vite resolves the pattern at build time, so it has to stay a literal. `eager` loads the modules
 * at once, which lets `MODES` be a plain list.
 */
const folders = Object.values(import.meta.glob<{ mode: FleetMode }>('../*/mode.ts', { eager: true }));

/**
 * An id without a folder gives an empty list, which `flatMap` drops, so `MODES` has no gaps.
 */
export const MODES = MODE_ORDER.flatMap((id) => folders.find(({ mode }) => mode.id === id)?.mode ?? []);

export const MODE_LOOKS = {
  fleet: { icon: Truck, name: ['Fleet Management', 'Usimamizi wa Magari'], short: ['Fleet', 'Magari'] },
  clearing: {
    icon: Ship,
    name: ['Clearing & Forwarding', 'Ugomboaji na Usafirishaji'],
    short: ['Clearing', 'Ugomboaji'],
  },
  rental: { icon: CarFront, name: ['Car Rental', 'Ukodishaji wa Magari'], short: ['Rental', 'Ukodishaji'] },
  sales: {
    icon: HandCoins,
    name: ['Vehicle Sales on Contract', 'Mauzo ya Magari kwa Mkataba'],
    short: ['Contract Sales', 'Mauzo'],
  },
} as const;

export function modeName(id: Mode): string {
  const [english, swahili] = MODE_LOOKS[id].name;
  return lang(english, swahili);
}

export const primaryMode = tenantText('tarvolt360.primaryMode:');

/**
 * Falls back to fleet when the page has no active mode or its id is not among `MODES`, so callers
 * need no check.
 */
export const currentMode = (): FleetMode => MODES.find(({ id }) => id === activeMode.value?.id) ?? fleet;

const TEAM: SettingsCategory = {
  id: 'team',
  // A function, so the language is read when the label is shown and not when the module loads.
  label: () => lang('Team & locations', 'Timu na maeneo'),
  icon: Users,
  description: () =>
    lang('Offices and who can do what in Tarvolt.', 'Ofisi na nani anaruhusiwa kufanya nini katika Tarvolt.'),
};

const ALERTS: SettingsCategory = {
  id: 'alerts',
  label: () => lang('Reminders & alerts', 'Vikumbusho na tahadhari'),
  icon: Bell,
  description: () =>
    lang(
      'Reminders Tarvolt raised, and links to other modules.',
      'Vikumbusho vya Tarvolt, na viungo vya moduli nyingine.',
    ),
};

export function settingsCategories({ id, settings }: FleetMode): SettingsCategory[] {
  return id === 'sales' ? [...settings, TEAM] : [...settings, TEAM, ALERTS];
}
