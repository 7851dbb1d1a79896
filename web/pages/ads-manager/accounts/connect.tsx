/*
 * Runs the sign-in to an ad platform and the account sync that follows it. A web page leaves for
 * the platform's address and comes back through finishSignIn; the desktop app opens the system's
 * browser, waits in a dialog and syncs when it gets a connection id. A sync that is refused for
 * lack of X Ads authorization leads into a second sign-in through the same goToPlatform.
 */
import { signal } from '@preact/signals';
import { platformLabel } from '#contract/ads-manager/account.ts';
import type { AdAccount } from '#contract/ads-manager/account.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { safeWebUrl } from '#core/outside-text/safe-url.ts';
import { announceChanges } from '#core/requests/changes.ts';
import type { Failure, Result } from '#core/requests/request.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { writeStored } from '#core/storage/storage.ts';
import { desktopBridge } from '#core/surface/surface.ts';
import { goToUnasked } from '#core/unsaved-work.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { vxAlert } from '#ui/overlay/questions.tsx';
import { adsData, PREFERRED_PLATFORM_KEY } from '../ads-data.ts';
import { syncInsights } from '../figures/figure-scope.ts';
import { friendlyError, notLiveText } from '../frame/failures.ts';

/**
 * The address may come at the top level or inside prompt; goToPlatform takes the top-level one
 * first.
 */
type Intent = Result<{ authorizationUrl?: string; prompt?: { authorizationUrl?: string } }>;

/** A sign-in that goes on in the system's browser is told by a change of its connection, so no check may change one. */
export const isSigningIn = signal(false);

const isDesktopApp = () => !!desktopBridge().openExternal;

/**
 * Tells the server who starts the sign-in and, from the desktop app, whether the app can receive a
 * link back. On the web the spread of false adds no fields.
 */
const starter = () => ({
  userId: actingUserId(),
  ...(isDesktopApp() && { client: 'desktop' as const, appLink: !!desktopBridge().onAppLink }),
});

type Visit = (address: string) => unknown;

/**
 * The platform is remembered once there is a usable address, before the page can be left. The
 * visit parameter replaces the way of leaving on the web; the desktop path does not use it.
 */
async function goToPlatform(platform: string, intent: Intent, visit: Visit = goToUnasked): Promise<void> {
  const given = intent.ok ? intent.data.authorizationUrl || intent.data.prompt?.authorizationUrl : undefined;
  const address = safeWebUrl(given);
  // A successful answer without a usable address is told as "not live", and a failed request with
  // its own error.
  if (!given || !address) {
    toast(intent.ok ? notLiveText() : friendlyError(intent), 'error');
    return;
  }
  writeStored(PREFERRED_PLATFORM_KEY, platform);
  if (!isDesktopApp()) return void visit(address);
  // Raised before the wait and lowered before the sync, so checkConnections stands aside just
  // while the dialog watches for a changed connection.
  isSigningIn.value = true;
  // Loaded on demand, so the web path never fetches the dialog and its link listener. No id means
  // the wait ended without a connection, and nothing is synced.
  const connectionId = await (await import('./desktop-wait.tsx')).waitForSignIn(platform, given);
  isSigningIn.value = false;
  if (connectionId) await syncAccounts(connectionId);
}

export async function connectPlatform(platform: string): Promise<void> {
  toast(lang('Opening the sign-in…', 'Inafungua ukurasa wa kuingia…'), 'info');
  await goToPlatform(
    platform,
    await adsData.call('POST /ads-manager/connection-intents', { body: { ...starter(), platform } }),
  );
}

export async function authoriseXAds(visit?: Visit): Promise<void> {
  await goToPlatform('x', await adsData.call('POST /ads-manager/x/ads-authorize', { body: starter() }), visit);
}

function tellSynced(pulled: AdAccount[], elsewhere: number): void {
  // Counts an explicit false; an account that does not say whether it can advertise is not
  // reported as unusable.
  const unusable = pulled.filter(({ canAdvertise }) => canAdvertise === false).length;
  const text = dotted(
    lang(`${counted(pulled.length, 'ad account')} synced`, `Akaunti ${pulled.length} za matangazo zimesawazishwa`),
    unusable > 0 && lang(`${unusable} cannot run ads`, `${unusable} haziwezi kutangaza`),
    elsewhere > 0 &&
      lang(
        `${elsewhere} more on this login belong to the agency or another client — assign them from Ad accounts`,
        `${elsewhere} nyingine ni za wakala au mteja mwingine — zigawe kutoka Akaunti za matangazo`,
      ),
  );
  // With 3 accounts pulled and 3 unusable the toast is an error; with 1 of 3 it stays a success
  // that mentions the one. The first test keeps an empty pull, 0 of 0, from being an error.
  toast(text, unusable > 0 && unusable === pulled.length ? 'error' : 'success');
}

/**
 * Sorts a failed sync three ways: missing X authorization starts that sign-in at once, a 422 with
 * a reason opens an alert, and the rest becomes an error toast.
 */
async function tellRefusal(failure: Failure): Promise<void> {
  const { error, code, detail, platform } = failure.data;
  const reason = typeof detail === 'string' ? detail : '';
  if (failure.status === 409 && error === 'x_ads_needs_authorization') {
    toast(reason);
    return authoriseXAds();
  }
  if (failure.status !== 422 || !reason) {
    toast(friendlyError(failure), 'error');
    return;
  }
  // The member has just been through a sign-in, so the reason stays until it is read.
  const name = typeof platform === 'string' ? platformLabel(platform) : '';
  const title =
    code === 'ads_api_access'
      ? lang(`${name || 'X'}: signed in, ad accounts not yet`, `${name || 'X'}: umeingia, akaunti za matangazo bado`)
      : lang(
          `${name || 'The platform'} did not hand over the ad accounts`,
          `${name || 'Jukwaa'} haikutoa akaunti za matangazo`,
        );
  // Announced before the alert is awaited, so the connections can refresh while the member is
  // still reading.
  announceChanges('/ads-manager/connections');
  await vxAlert(reason, { title });
}

/**
 * Resolves after the outcome has been told, which for a refusal may include a whole further
 * sign-in. The boolean speaks of this sync alone, so it stays false even if that sign-in then
 * leads to a successful one.
 */
export async function syncAccounts(connectionId: string): Promise<boolean> {
  const result = await adsData.call('POST /ads-manager/accounts/sync', { body: { connectionId } });
  if (result.ok) {
    // A missing or non-numeric elsewhere becomes 0, which drops that part of the message.
    tellSynced(result.data.accounts ?? [], Number(result.data.elsewhere) || 0);
    void syncInsights();
  } else {
    await tellRefusal(result);
  }
  return result.ok;
}

/** Ends a sign-in that came back to this page with its key. */
export async function finishSignIn(confirm: string, isForDesktop: boolean): Promise<void> {
  const result = await adsData.call('POST /ads-manager/connections/confirm', { body: { confirm } });
  if (!result.ok) {
    toast(friendlyError(result), 'error');
    return;
  }
  // The browser tab only reports success here; the waiting desktop app sees the new connection and
  // runs the sync itself.
  if (isForDesktop)
    toast(
      lang('Connected. You can go back to the Vexla app.', 'Imeunganishwa. Unaweza kurudi kwenye programu ya Vexla.'),
    );
  else await syncAccounts(result.data.connectionId);
}
