import type { DesktopBridge, HostRuntime } from '#contract/app/desktop-bridge.ts';
import type { PhonePlugins, ShellRuntime } from './phone-plugins.ts';

declare global {
  var VexlaShellRuntime: ShellRuntime | undefined;
  var VexlaHostRuntime: HostRuntime | undefined;
  var VexlaDesktop: Partial<DesktopBridge> | undefined;
}

type Surface = { cap: ShellRuntime; platform: string };

/** Lets code written for the phone shell see the desktop as a platform that is not native. */
function desktopFacade({ platform, plugins }: HostRuntime): ShellRuntime {
  return {
    getPlatform: () => platform,
    isNativePlatform: () => false,
    isPluginAvailable: (name) => name in plugins,
    plugins,
  };
}

/** The installed shell that this page runs in, or null in a browser. */
export function detectCapacitorSurface(): Surface | null {
  try {
    const runtime = globalThis.VexlaShellRuntime;
    const platform = runtime?.getPlatform?.();
    if (runtime && platform && platform !== 'web') return { cap: runtime, platform };

    const host = globalThis.VexlaHostRuntime;
    if (!host?.platform) return null;
    const cap = desktopFacade(host);
    if (!runtime) Reflect.set(globalThis, 'VexlaShellRuntime', cap);
    return { cap, platform: host.platform };
  } catch {
    return null;
  }
}

/** `android`, `ios`, the desktop host's platform name, or `web`. */
export function shellPlatform(): string {
  return detectCapacitorSurface()?.platform ?? 'web';
}

function isDesktopShell(): boolean {
  return globalThis.VexlaHostRuntime !== undefined;
}

export function isPhoneShell(): boolean {
  return ['android', 'ios'].includes(shellPlatform());
}

/** The page comes from a shell's own file server, even if the shell's runtime is not up yet. */
function isInstalledShellOrigin(): boolean {
  if (isDesktopShell()) return true;
  if (typeof location === 'undefined') return false;
  if (!/^https?:$/.test(location.protocol)) return true;
  return location.protocol === 'https:' && location.hostname === 'localhost' && navigator.userAgent.includes('; wv)');
}

/** The phone or the desktop shell. An installed web app is not one: see `isStandalone`. */
export function isInstalledAppShell(): boolean {
  return detectCapacitorSurface() !== null || isInstalledShellOrigin();
}

/** The page runs as an installed web app: from a home screen, a dock or a browser's install. */
export function isStandalone(): boolean {
  if (typeof matchMedia === 'undefined') return false;
  return (
    ('standalone' in navigator && navigator.standalone === true) ||
    matchMedia('(display-mode: standalone), (display-mode: window-controls-overlay)').matches
  );
}

/** Empty in a browser and on the desktop. */
export function phonePlugins(): PhonePlugins {
  return detectCapacitorSurface()?.cap.plugins ?? {};
}

/** Empty outside the desktop shell. A newer bundle can run in an older shell: test each member. */
export function desktopBridge(): Partial<DesktopBridge> {
  return globalThis.VexlaDesktop ?? {};
}

/** An iPhone or an iPad. The latter calls itself a Mac, but has a touch screen. */
export function isApplePhone(): boolean {
  const { userAgent, maxTouchPoints } = navigator;
  return /iPhone|iPad|iPod/.test(userAgent) || (userAgent.includes('Macintosh') && maxTouchPoints > 1);
}
