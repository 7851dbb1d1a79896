/*
 * Packages the desktop app: the pages and the shell are built, gathered in one folder, and handed
 * to electron-builder. The API address from the settings goes into both the shell's build and the
 * installer's update address, so it is checked before any work starts.
 */
import { cpSync, rmSync } from 'node:fs';
import path from 'node:path';
import { build as buildInstallers, type Configuration } from 'electron-builder';
import { INSTALLER_FILES, MIRROR_PATH } from '#contract/releases/installers.ts';
import { APP_LINK_SCHEME } from '#desktop/app-links.ts';
import { buildDesktopApp, DESKTOP_DIR } from './build/desktop-app.ts';
import { buildWebApp } from './build/web-app.ts';
import { readSettings, stopWithMessage } from './local-run.ts';

/**
 * `serverUrl` is the base of the update address, so an installed app looks for new versions on the
 * server it was packaged for.
 */
function installerConfiguration(serverUrl: string): Configuration {
  return {
    appId: 'tz.vexla.business',
    productName: 'Vexla Business',
    directories: { app: DESKTOP_DIR, output: 'dist/installers' },
    // The shell's dependencies are bundled into its two scripts.
    files: ['main.js', 'page-start.js', 'web/**', '!node_modules/**'],
    icon: 'web/public/assets/pwa-icon-512.png',
    protocols: [{ name: 'Vexla Business', schemes: [APP_LINK_SCHEME] }],
    electronFuses: {
      runAsNode: false,
      enableCookieEncryption: true,
      enableNodeOptionsEnvironmentVariable: false,
      enableNodeCliInspectArguments: false,
      enableEmbeddedAsarIntegrityValidation: true,
      onlyLoadAppFromAsar: true,
    },
    // The updater looks for `latest.yml` and its kin beside the installers.
    publish: { provider: 'generic', url: new URL(MIRROR_PATH, serverUrl).href },
    win: { target: 'nsis', artifactName: INSTALLER_FILES.win },
    nsis: { oneClick: true, perMachine: false },
    mac: {
      // The updater needs the zip; people download the disk image.
      target: ['dmg', 'zip'],
      category: 'public.app-category.business',
      extendInfo: {
        NSCameraUsageDescription: 'Takes photos of receipts, items and people.',
        NSMicrophoneUsageDescription: 'Takes dictation.',
      },
    },
    dmg: { artifactName: INSTALLER_FILES.mac },
    linux: { target: 'AppImage', category: 'Office', artifactName: INSTALLER_FILES.linux },
  };
}

/** Builds this operating system's installer into `dist/installers`. */
async function packageDesktop(): Promise<void> {
  const { apiUrl } = readSettings();
  // An unset address fails here as well, because the optional call then gives undefined.
  if (!apiUrl?.startsWith('https://')) throw new Error('Set VEXLA_API_URL to the https address of the server.');

  // Emptied before anything is built, so that files left from an earlier run cannot end up in the
  // installer.
  rmSync(DESKTOP_DIR, { recursive: true, force: true });
  await buildWebApp();
  await buildDesktopApp(apiUrl);
  cpSync('dist/web', path.join(DESKTOP_DIR, 'web'), { recursive: true });
  // `never` keeps electron-builder from uploading what it builds; the `publish` entry in the
  // configuration only supplies the address for updates.
  await buildInstallers({ config: installerConfiguration(apiUrl), publish: 'never' });
}

await packageDesktop().catch(stopWithMessage);
