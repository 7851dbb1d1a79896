/*
 * Tests the installer steps without a phone: progress events are passed in directly and the plugin
 * is a stub. The checks look only at `view`, which is all that a screen would draw from.
 */
import { expect, it, onTestFinished, vi } from 'vitest';
import { createInstallerSteps } from './installer-steps.ts';

const INSTALLER = 'https://example.com/app.apk';

// The rows cover the cap (104.6 rounds to 105 and is cut to 100), a negative percentage, and a
// phase that outweighs its percentage of 3.
it.each([
  [{ percent: 104.6 }, 100, 'Downloading… 100%'],
  [{ percent: -1 }, 'indeterminate', 'Downloading…'],
  [{ phase: 'installing', percent: 3 }, 100, 'Opening Android installer…'],
])('shows the progress %j', (event, progress, button) => {
  const steps = createInstallerSteps(INSTALLER, {});
  steps.reportProgress(event);
  expect(steps.view.value).toMatchObject({ progress, button });
});

it('leads through a failure and the permission to the installer, and then offers it again', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  // The answers are used in order: the first press fails and the second needs permission. The
  // third press goes to `openInstaller` instead, whose undefined answer counts as an opened
  // installer.
  const downloadAndInstall = vi
    .fn<() => Promise<{ status: string }>>()
    .mockRejectedValueOnce(new Error('offline'))
    .mockResolvedValueOnce({ status: 'permission_required' });
  const steps = createInstallerSteps(INSTALLER, { downloadAndInstall, openInstaller: async () => undefined });

  await steps.press();
  expect(steps.view.value).toMatchObject({ button: 'Update now · Sasisha sasa', isDisabled: false });
  await steps.press();
  steps.recoverAfterInstaller();
  vi.advanceTimersByTime(500);
  expect(steps.view.value).toMatchObject({
    button: 'Continue installation · Endelea',
    note: 'After allowing app installs, tap Continue to finish.',
  });
  await steps.press();
  expect(steps.view.value).toMatchObject({ button: 'Installer opened', isDisabled: true });
  vi.advanceTimersByTime(12_000);
  expect(steps.view.value).toMatchObject({ button: 'Open installer again · Fungua tena', isDisabled: false });
});
