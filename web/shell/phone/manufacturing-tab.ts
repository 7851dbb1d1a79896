/*
 * Picks the label and icon of the manufacturing tab from the first known mode among several
 * sources. The sources are read at each call, so a changed choice shows at the next one.
 */
import { Coffee, CookingPot, Factory, type LucideIcon, Pickaxe } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { tenantChoice, tenantText } from '#core/storage/tenant-storage.ts';
import { manufacturingModeSlot } from '../slots.ts';

const starredMode = tenantText('vexla-mfg-default-mode:');
const lastMode = tenantChoice('vexla-mfg-mode:');
const crushingInUse = tenantText('vexla-crushing-in-use-');

/** The tab is named for the kind of plant that the company runs. */
export function manufacturingTab(): { label: string; icon: LucideIcon } {
  const factory = { label: lang('Factory', 'Kiwanda'), icon: Factory };
  const tabs = new Map([
    ['factory', factory],
    ['restaurant', { label: lang('Kitchen', 'Jiko'), icon: CookingPot }],
    ['coffee', { label: lang('Coffee', 'Kahawa'), icon: Coffee }],
    ['crushing-minerals', { label: lang('Crushing', 'Machimbo'), icon: Pickaxe }],
  ]);
  const hinted = crushingInUse.read() === '1' ? 'crushing-minerals' : null;
  // The order is the precedence: the slot's mode, the starred one, the last one, then the crushing
  // hint. A missing or unknown mode is passed over and does not end the search, and the factory
  // tab is the fallback.
  const modes = [manufacturingModeSlot.value, starredMode.read(), lastMode.read(), hinted];
  return modes.map((mode) => tabs.get(mode ?? '')).find(Boolean) ?? factory;
}
