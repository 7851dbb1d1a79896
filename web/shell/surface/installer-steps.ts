/*
 * Drives the button, note and progress of an update screen through one signal, `view`. `press`
 * opens the download outside the app or runs the plugin, whose answer goes to `handleResult`;
 * meanwhile `reportProgress` refines the text. The caller passes in the plugin's progress events
 * and calls `recoverAfterInstaller` when the member comes back. Two flags carry how far the last
 * attempt got from one call to the next, and one shared timer brings the button back.
 */
import { signal } from '@preact/signals';
import { lang } from '#core/language.ts';
import { openExternal } from '#core/outside-text/safe-url.ts';
import type { InstallProgress, InstallResult, PhonePlugins } from '#core/surface/phone-plugins.ts';

const INSTALLER_PATIENCE_MS = 12_000;
const RETURN_PAUSE_MS = 500;
const UPDATE_NOW = 'Update now · Sasisha sasa';

export type GatePhase = 'offered' | 'working' | 'installer' | 'permission' | 'retry' | 'failed';

export interface GateView {
  phase: GatePhase;
  button: string;
  note: string;
  isDisabled: boolean;
  /** Absent until a download starts. */
  progress?: number | 'indeterminate';
}

/**
 * Leaves out `phase` and `isDisabled`, so a progress event cannot enable the button that `press`
 * has disabled.
 */
function describeProgress({ phase, percent }: InstallProgress): Omit<GateView, 'isDisabled' | 'phase'> {
  if (phase === 'permission_required') {
    return {
      progress: 100,
      button: lang('Permission needed', 'Ruhusa inahitajika'),
      note: lang(
        'Allow Vexla to install apps, then return and tap Continue.',
        'Ruhusu Vexla kusakinisha programu, kisha rudi uguse Endelea.',
      ),
    };
  }
  if (phase === 'installer_opened' || phase === 'installing') {
    return {
      progress: 100,
      button: lang('Opening Android installer…', 'Inafungua kisakinishi cha Android…'),
      note: lang(
        'Download complete. Approve the Android installation.',
        'Upakuaji umekamilika. Idhinisha usakinishaji wa Android.',
      ),
    };
  }
  const downloading = lang('Downloading…', 'Inapakua…');
  // A missing, infinite, NaN or negative percentage cannot be drawn as a length, so the bar gets
  // no number.
  if (percent === undefined || !Number.isFinite(percent) || percent < 0) {
    return { progress: 'indeterminate', button: downloading, note: 'Downloading update… · Inapakua sasisho…' };
  }
  // Rounded first and capped after: 45.4 shows 45, while 104.6 becomes 105 and then 100.
  const progress = Math.min(100, Math.round(percent));
  return {
    progress,
    button: `${downloading} ${progress}%`,
    note: `Downloaded ${progress}% · Imepakuliwa ${progress}%`,
  };
}

/** The way from "update now" through the download and Android's permission to the system's installer. */
export function createInstallerSteps(url: string, plugin: PhonePlugins['VexlaAppUpdate']) {
  const view = signal<GateView>({ phase: 'offered', button: UPDATE_NOW, note: '', isDisabled: false });
  let reachedInstaller = false;
  let waitsForPermission = false;
  let retryTimer: ReturnType<typeof setTimeout> | undefined;

  // Merges into the last view, so a field that is not named keeps its value, `progress` included.
  function show(changes: Partial<GateView>): void {
    view.value = { ...view.peek(), ...changes };
  }

  function offerRetry(note: string): void {
    clearTimeout(retryTimer);
    // The flag is read when the offer is made, not when it was scheduled, so a permission asked
    // for during the wait still changes the button.
    const button = waitsForPermission ? 'Continue installation · Endelea' : 'Open installer again · Fungua tena';
    show({ phase: waitsForPermission ? 'permission' : 'retry', button, note, isDisabled: false });
  }

  function offerRetryIn(delayMs: number, note: string): void {
    // At most one offer is pending. A return 3 seconds after the installer opened replaces the
    // remaining 9 seconds with half a second.
    clearTimeout(retryTimer);
    retryTimer = setTimeout(() => offerRetry(note), delayMs);
  }

  function handleResult(result: InstallResult): void {
    reachedInstaller = true;
    // Only this one status means permission. Any other answer, even a missing one, counts as an
    // opened installer.
    waitsForPermission = result?.status === 'permission_required';
    show({ progress: 100 });
    if (waitsForPermission) {
      return offerRetry(
        lang(
          'Allow Vexla to install apps in Android settings, then tap Continue.',
          'Ruhusu Vexla kusakinisha programu kwenye mipangilio ya Android, kisha gusa Endelea.',
        ),
      );
    }
    show({
      phase: 'installer',
      isDisabled: true,
      button: lang('Installer opened', 'Kisakinishi kimefunguliwa'),
      note: lang(
        'Complete the installation in the Android window. Return here to retry if it was closed.',
        'Kamilisha usakinishaji kwenye dirisha la Android. Rudi hapa kujaribu tena likifungwa.',
      ),
    });
    offerRetryIn(
      INSTALLER_PATIENCE_MS,
      lang(
        'Still seeing this page? Tap below to open the Android installer again.',
        'Bado unaona ukurasa huu? Gusa hapa chini kufungua kisakinishi cha Android tena.',
      ),
    );
  }

  function runInstaller(): Promise<InstallResult> | undefined {
    // Once permission was the obstacle, the file already downloaded is opened again. A plugin
    // without `openInstaller` has to download it anew.
    if (waitsForPermission && plugin?.openInstaller) {
      show({
        button: lang('Opening installer…', 'Inafungua kisakinishi…'),
        note: lang(
          'Opening the Android installer with the downloaded update.',
          'Inafungua kisakinishi cha Android na sasisho lililopakuliwa.',
        ),
      });
      return plugin.openInstaller();
    }
    show({
      progress: 'indeterminate',
      button: lang('Downloading…', 'Inapakua…'),
      note: lang(
        'Downloading update… Older app versions show an animated bar until the download completes.',
        'Inapakua sasisho… Matoleo ya zamani huonyesha mstari unaosogea hadi upakuaji ukamilike.',
      ),
    });
    return plugin?.downloadAndInstall?.({ url });
  }

  async function press(): Promise<void> {
    // Without a plugin that can download, the link is opened outside and the button stays enabled,
    // since no answer will come back to enable it.
    if (!plugin?.downloadAndInstall) {
      show({ note: lang('Opening download…', 'Inafungua upakuaji…') });
      openExternal(url);
      return;
    }
    // An offer left from the last attempt would otherwise enable the button in the middle of this
    // one.
    clearTimeout(retryTimer);
    // `waitsForPermission` is not reset here, because `runInstaller` still has to read it.
    reachedInstaller = false;
    show({ phase: 'working', isDisabled: true });
    try {
      handleResult(await runInstaller());
    } catch {
      // The next press starts over, in case the downloaded file is what failed.
      waitsForPermission = false;
      // Replaces the whole view instead of merging, which drops the `progress` of the failed
      // attempt.
      view.value = {
        phase: 'failed',
        button: UPDATE_NOW,
        isDisabled: false,
        note: lang(
          'Download failed. Check your connection and try again.',
          'Imeshindwa kupakua. Angalia mtandao wako kisha ujaribu tena.',
        ),
      };
    }
  }

  function reportProgress(event: InstallProgress | undefined): void {
    if (!event) return;
    if (event.phase === 'permission_required') {
      // Set before the plugin's promise settles, so that a return from Android's settings already
      // finds the flags.
      reachedInstaller = true;
      waitsForPermission = true;
    }
    show(describeProgress(event));
  }

  // Does nothing until the permission or the installer has been reached, so coming back during a
  // plain download leaves the view alone.
  function recoverAfterInstaller(): void {
    if (waitsForPermission) {
      const note = lang(
        'After allowing app installs, tap Continue to finish.',
        'Baada ya kuruhusu usakinishaji, gusa Endelea kumaliza.',
      );
      offerRetryIn(RETURN_PAUSE_MS, note);
    } else if (reachedInstaller) {
      const note = lang(
        'Installation was not completed. Tap below to open the installer again.',
        'Usakinishaji haukukamilika. Gusa hapa chini kufungua kisakinishi tena.',
      );
      offerRetryIn(RETURN_PAUSE_MS, note);
    }
  }

  return { view, press, reportProgress, recoverAfterInstaller };
}
