import { isAdministrator } from '#contract/auth/role-access.ts';
import { actor } from '#core/session/session-store.ts';
import { VexlaOnboarding } from '#features/onboarding/onboarding.ts';
import { setupWizardSlot } from '../slots.ts';

/** Only an administrator can save what the wizard asks for. It opens by itself on the dashboard alone. */
export function offerSetupWizard(module: string): void {
  if (!isAdministrator(actor.peek())) return;
  setupWizardSlot.value = VexlaOnboarding;
  if (module === 'dashboard') void VexlaOnboarding.checkAndAutoLaunch();
}
