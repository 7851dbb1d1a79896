import { beforeEach, expect, it, vi } from 'vitest';
import type { InstallerUpdater } from './host/desktop-host.ts';
import { startInstallerUpdates } from './installer-updates.ts';
import { reportRejection } from './unexpected-errors.ts';

beforeEach(() => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
});

it.each([
  [true, new Error('disk full'), [['Vexla Business — Unexpected Error', 'disk full']]],
  [true, new Error("ERR_ABORTED (-3) loading 'vexla-app://-/'"), []],
  [false, new Error('disk full'), []],
])('when packaged is %s, shows the user this of %s: %j', (isPackaged, reason, boxes) => {
  const showErrorBox = vi.fn<(title: string, message: string) => void>();
  reportRejection({ isPackaged, isReady: () => true, showErrorBox }, reason);
  expect(showErrorBox.mock.calls).toEqual(boxes);
});

it.each([
  ['Restart now', 1],
  ['Later', 0],
])('installs a downloaded update at once only when asked to: %s', async (choice, installs) => {
  const installerUpdater = {
    checkAndDownload: () => Promise.reject(new Error('no release')),
    onDownloaded: (listener) => listener('1.1.0'),
    quitAndInstall: vi.fn<() => void>(),
  } satisfies InstallerUpdater;
  startInstallerUpdates({ installerUpdater, showMessageBox: async ({ buttons }) => buttons.indexOf(choice) });

  await vi.waitFor(() => expect(console.warn).toHaveBeenCalledOnce());
  expect(installerUpdater.quitAndInstall).toHaveBeenCalledTimes(installs);
});
