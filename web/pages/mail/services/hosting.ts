import type { Failure } from '#core/requests/request.ts';
import { openAnsweredPage } from '#ui/actions/answered-page.ts';
import {
  addressOf,
  homeState,
  mailboxIndex,
  notePrefs,
  registeredDomains,
  selectedServiceId,
  serviceDomains,
  services,
} from '../accounts/mailboxes.ts';
import { loadProfiles } from '../accounts/profiles.ts';
import { ingestMailboxRows } from '../accounts/seats.ts';
import { setError } from '../session/banner.ts';
import { isSessionError, mailCall } from '../session/mail-call.ts';
import { me } from '../session/mail-session.ts';

/** Each list reaches the hosting control panel. */
const MOST_INDEXED_SERVICES = 12;

export const isOrgAdmin = () => me.value?.isAdmin === true;
export const showHosting = () => isOrgAdmin() && (me.value?.hasHosting ?? services.value.length > 0);

async function loadMailboxes(whmcsServiceId: number): Promise<Failure | undefined> {
  const result = await mailCall('GET /mail/mailboxes', { query: { whmcsServiceId } });
  if (!result.ok) return result;
  const rows = (result.data.mailboxes ?? []).filter(addressOf);
  mailboxIndex.value = new Map(mailboxIndex.value).set(whmcsServiceId, rows);
  ingestMailboxRows(rows);
  await loadProfiles(rows.map(addressOf));
  return undefined;
}

async function loadDomains(whmcsServiceId: number): Promise<void> {
  const result = await mailCall('GET /mail/mailboxes/domains', { query: { whmcsServiceId } });
  if (selectedServiceId.value === whmcsServiceId) serviceDomains.value = (result.ok && result.data.domains) || [];
}

/** Selects a hosting service. Answers whether its mailboxes could be read. */
export async function loadService(serviceId: number): Promise<boolean> {
  if (selectedServiceId.value !== serviceId) serviceDomains.value = [];
  selectedServiceId.value = serviceId;
  const [failure] = await Promise.all([loadMailboxes(serviceId), loadDomains(serviceId)]);
  if (failure) setError(failure);
  else if (selectedServiceId.value === serviceId && me.value?.prefs?.lastServiceId !== serviceId)
    notePrefs({ lastServiceId: serviceId });
  return !failure;
}

/** Reads the administrator's services, and the mailboxes of each. Other people's addresses come with their account. */
export async function loadRoleHome(): Promise<void> {
  if (!isOrgAdmin()) {
    homeState.value = 'ready';
    return;
  }
  const result = await mailCall('GET /mail/services');
  if (!result.ok) {
    if (!isSessionError(result)) homeState.value = 'failed';
    return setError(result);
  }
  services.value = result.data.services;
  registeredDomains.value = result.data.domains ?? [];

  const ids = services.value.map(({ id }) => id);
  const wanted = selectedServiceId.value ?? me.value?.prefs?.lastServiceId;
  const selected = ids.find((id) => id === wanted) ?? ids[0];
  const others = ids.slice(0, MOST_INDEXED_SERVICES).filter((id) => id !== selected);
  const [isLoaded] = await Promise.all([selected === undefined || loadService(selected), ...others.map(loadMailboxes)]);
  if (me.value) homeState.value = isLoaded ? 'ready' : 'failed';
}

/** Opens one of the provider's panels in a new window, signed in. */
export async function openSso(destination: 'cpanel' | 'webmail' | 'clientarea', serviceId?: number | null) {
  const result =
    destination !== 'clientarea' && serviceId
      ? await mailCall('POST /mail/panel/login', {
          body: { whmcsServiceId: serviceId, service: destination === 'webmail' ? 'webmaild' : 'cpaneld' },
        })
      : await mailCall('POST /mail/sso', { body: { destination, whmcsServiceId: serviceId ?? undefined } });
  if (!result.ok) setError(result);
  else if (!openAnsweredPage(result.data.redirectUrl)) setError('sso_no_redirect');
}
