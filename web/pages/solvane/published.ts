/*
 * Gathers what the Solvane page offers to code outside it, under fixed export names.
 */
import { language } from '#core/language.ts';
import { activeSection, runPageAction } from '#core/page-navigation.ts';
import { workspace } from './event-data.ts';
import { isAccountOwner } from './frame/access.ts';
import { createGroups } from './frame/page-actions.ts';

export { VexlaEventsMode } from '#features/events-mode/events-mode.tsx';
export { SolvaneGate } from './gate/solvane-gate.ts';
export { offerEventsInstall as vexlaSolvaneOfferInstall } from './settings/install-card.tsx';

export const VexlaSolvaneAi = { canUse: isAccountOwner };

export const SolvaneHome = {
  actions: createGroups,
  run: runPageAction,
  // The state is read through functions, so a caller gets the value at the time of the call and
  // not the one from loading.
  lang: () => language.value,
  tab: () => activeSection.value,
  hasEvent: () => workspace.data !== undefined,
};
