import { readPublic } from '#core/requests/public-reads.ts';
import { diagnosticError, diagnosticUrl } from './diagnostic-value.ts';
import { recordDiagnostic } from './diagnostics.ts';
import type { DownloadedBundle, PhonePlugins } from './phone-plugins.ts';
import { readAppInfo, resolveProductId } from './product.ts';
import { isPhoneShell, phonePlugins, shellPlatform } from './surface.ts';

type BundleUpdater = NonNullable<PhonePlugins['BundleUpdater']>;

/** Tells the server that this client activates a bundle only at a cold start. */
const OTA_CLIENT = 2;
const UNUSABLE_STATUSES = ['error', 'deleted'];

/** Code that the app will run is never taken over a connection that anyone could alter. */
const isHttps = (address: string) => address.startsWith('https://');

async function recordingFailure<Answer>(type: string, ask: () => Promise<Answer>): Promise<Answer | undefined> {
  try {
    return await ask();
  } catch (error) {
    recordDiagnostic(type, diagnosticError(error));
    return undefined;
  }
}

async function download(updater: BundleUpdater, url: string, version: string): Promise<DownloadedBundle | undefined> {
  try {
    if (!isHttps(url)) throw new Error('bundle url is not https');
    return await updater.download({ url, version });
  } catch (error) {
    recordDiagnostic('ota_download_failed', { version, url: diagnosticUrl(url), error });
    return undefined;
  }
}

/** The running pages are never reloaded, so that no open form or cart is lost. */
async function queueForNextStart(updater: BundleUpdater, id: string): Promise<void> {
  try {
    await updater.next({ id });
    recordDiagnostic('ota_queued', { id });
  } catch (error) {
    recordDiagnostic('ota_queue_failed', { id, error });
  }
}

async function takeOfferedBundle(): Promise<void> {
  const updater = phonePlugins().BundleUpdater;
  if (!updater) return;
  const query = { platform: shellPlatform(), otaClient: OTA_CLIENT, _: Date.now() };
  const offer = await readPublic('GET /releases/capgo/latest', query);
  if (!offer?.url || !offer.version || offer.message === 'no_update') return;

  // The updater cannot take two calls at once.
  const active = await recordingFailure('ota_current_failed', () => updater.current());
  const downloaded = await recordingFailure('ota_list_failed', () => updater.list());
  if (active?.bundle?.version === offer.version) return;

  const atHand = downloaded?.bundles?.find(
    ({ version, status = '' }) => version === offer.version && !UNUSABLE_STATUSES.includes(status),
  );
  const bundle = atHand ?? (await download(updater, offer.url, offer.version));
  if (bundle?.id) await queueForNextStart(updater, bundle.id);
}

let runningCheck: Promise<void> | undefined;

export function checkOnce(): Promise<void> {
  runningCheck ??= recordingFailure('ota_check_failed', takeOfferedBundle).finally(() => {
    runningCheck = undefined;
  });
  return runningCheck;
}

/** The installer that this phone app must be replaced with, if any. A failed check leaves the app usable. */
export async function requiredInstaller(): Promise<string | undefined> {
  if (!isPhoneShell()) return undefined;
  try {
    const app = await readAppInfo();
    const appVersion = app.version || (await phonePlugins().VexlaAppUpdate?.getInstalledVersion?.())?.version;
    if (!appVersion) return undefined;

    const product = resolveProductId(app.id);
    const query = { platform: shellPlatform(), appVersion, product };
    const policy = await readPublic('GET /releases/app-version', query);
    if (!policy?.forceUpdate || (policy.product || product) !== product) return undefined;
    return policy.downloadUrl && isHttps(policy.downloadUrl) ? policy.downloadUrl : undefined;
  } catch {
    return undefined;
  }
}
