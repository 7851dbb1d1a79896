/*
 * Gathers the functions that `main.ts` hands to the shell as `published`, several under names
 * other than their own, so a rename at the source must keep the name given here.
 */
import { announceChanges } from '#core/requests/changes.ts';
import { patchModeRoles, splitRoles } from '#features/team/role-keys.ts';
import { toast } from '#ui/feedback/toast.tsx';

export { openFlow } from './forms/open-flow.ts';
export { chooseMode as setMfgMode, chooseSection as mfSwitchTab } from '#shell/sections/section-navigation.ts';
export { selectMode as mfSelectMode } from './frame/select-mode.ts';
export { printTable as mfOpenPrintWindow } from './reports/print-table.tsx';

export const VEXLA_MODULE = 'manufacturing';

export const VexlaMfgTeamRoles = { patchModeRoles, splitRoles };

/**
 * Loads nothing itself, but announces a change under this path.
 */
export const loadAll = () => announceChanges('/manufacturing');

export const showToast = (text: string, failed = false) => toast(text, failed ? 'error' : 'success');
