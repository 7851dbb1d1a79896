import { isAdministrator } from '#contract/auth/role-access.ts';
import { actor } from '#core/session/session-store.ts';
import { tenantSettings } from '#core/tenant-settings.ts';

/** Only administrators may change the workspace, so only they are offered its sections. */
export const managesWorkspace = () => actor.value !== null && isAdministrator(actor.value);

export const moduleSwitchKey = (appKey: string) => `modules-${appKey}`;

/** A module is shown until its switch is turned off. Takes the underscore form, as `hr_payroll`. */
export const isModuleShown = (appKey: string) => tenantSettings.data?.[moduleSwitchKey(appKey)] !== false;
