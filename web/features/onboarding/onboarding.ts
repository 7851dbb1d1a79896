/*
 * Opens the setup wizard, on request or by itself, and loads its code only then. The automatic
 * path first asks the browser's own mark, then the company's settings, and ends in the same open
 * as a manual call. The functions are also put on the global object, where code that does not
 * import them can call them.
 */
import { lang } from '#core/language.ts';
import { tenantSettings } from '#core/tenant-settings.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { driveStatus } from '../cloud-backup/drive-status.ts';
import { announceProgress, completionPct, getCompletionPct, refreshCompletion, wizardDone } from './setup-progress.ts';

/** Lets the dashboard finish drawing first. */
const LAUNCH_DELAY_MS = 800;

/**
 * Stays set until showWizard settles, so a second click meanwhile opens nothing.
 */
let isOpen = false;

async function showWizard(startStep: number): Promise<void> {
  // The refresh finishes before the wizard opens, so it starts from current progress.
  const code = await forDialog(Promise.all([import('./wizard.tsx'), refreshCompletion()]));
  await code?.[0].openWizard(startStep);
}

/** `startStep` counts from 1. */
function open(startStep = 1): void {
  if (isOpen) return;
  isOpen = true;
  void showWizard(startStep)
    .catch(() =>
      toast(lang('Could not open this. Check your connection.', 'Imeshindwa kufungua. Angalia mtandao wako.'), 'error'),
    )
    .finally(() => (isOpen = false));
}

const isAtWork = () => document.documentElement.classList.contains('has-modal');
const mayLaunch = () => !wizardDone.read() && !globalThis.__vexlaModuleDenied;

/** Opens the wizard for a company that is not yet set up and has never dismissed it, on any browser. */
async function checkAndAutoLaunch(): Promise<void> {
  if (!mayLaunch()) return;
  // The backup status is awaited although its result is not read here: until it answers, the
  // percentage is unknown and would count as 0.
  const [settings] = await Promise.all([tenantSettings.load(), driveStatus.load()]);
  if (!settings.ok) return;
  announceProgress();
  // Writing the mark spares later visits these requests. Otherwise both conditions are asked again
  // after the delay, since a dialog may have opened in the meantime.
  if (settings.data.onboardingWizardDismissedAt || getCompletionPct() >= 100) wizardDone.write('1');
  else setTimeout(() => mayLaunch() && !isAtWork() && open(), LAUNCH_DELAY_MS);
}

export const VexlaOnboarding = { open, completionPct, getCompletionPct, refreshCompletion, checkAndAutoLaunch };

Object.assign(globalThis, { VexlaOnboarding });
