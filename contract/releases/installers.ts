/** The canonical installer files. A bare platform is the business app; the other apps put their product first. */
export const INSTALLER_FILES: Partial<Record<string, string>> = {
  win: 'Vexla_Business_Setup_x64.exe',
  mac: 'Vexla_Business.dmg',
  linux: 'Vexla_Business.AppImage',
  android: 'Vexla_Business.apk',
  'pos-android': 'Vexla_POS.apk',
  'pos-win': 'Vexla_POS_Setup_x64.exe',
  'mail-android': 'Vexla_Mail.apk',
  'mail-win': 'Vexla_Mail_Setup_x64.exe',
  'portal-android': 'Vexla_Portal.apk',
  'solvane-android': 'Vexla_Events.apk',
};

export const MIRROR_PATH = '/downloads/files/';

/** The key changes with the build, so that a browser never hands out an old one from its cache. */
export function mirrorAddress(fileName: string, cacheKey: string | undefined): string {
  return MIRROR_PATH + fileName + (cacheKey ? `?v=${encodeURIComponent(cacheKey)}` : '');
}

/** `manifest.json` of the mirror. */
export interface MirrorManifest {
  files?: Partial<Record<string, { size?: number; version?: string; sha256?: string }>>;
  version?: string;
  syncedAt?: string;
}

export interface ReleaseManifest {
  version?: string;
  releasedAt?: string;
  /** `surface` is the kind of installer, such as `exe` or `apk`. */
  urls?: { surface: string; url?: string }[];
}

/** `action` is `noop` when there is no release for this platform and device. */
export interface ReleaseCheck {
  action: string;
  manifest?: ReleaseManifest;
}

export interface UpdatePolicy {
  forceUpdate?: boolean;
  downloadUrl?: string;
  product?: string;
  minVersion?: string;
}

export interface BundleOffer {
  message?: string;
  version?: string;
  url?: string;
  fileSha256?: string;
}
