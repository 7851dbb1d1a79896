/*
 * Republishes the events mode and the assistant's access check for importers.
 */
import { canUseAssistant } from './page-actions.ts';

export { VexlaEventsMode } from '#features/events-mode/events-mode.tsx';

export const VexlaSolvaneAi = { canUse: canUseAssistant };
