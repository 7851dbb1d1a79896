// Which addresses the person has, on which hosting service each lies, and which one opens first.
import { computed } from '@preact/signals';
import {
  domainOf,
  type HostedMailbox,
  type HostingService,
  mailboxKey,
  type MailPrefs,
  type RegisteredDomain,
  sameMailbox,
  type Seat,
} from '#contract/mail/account.ts';
import { openMailbox } from '../inbox/inbox-state.ts';
import { mailCall } from '../session/mail-call.ts';
import { changeAccount, me, sessionSignal } from '../session/mail-session.ts';

/** How far the person's services and their mailboxes have been read. */
export const homeState = sessionSignal<'loading' | 'ready' | 'failed'>('loading');
export const services = sessionSignal<HostingService[]>([]);
export const registeredDomains = sessionSignal<RegisteredDomain[]>([]);
export const selectedServiceId = sessionSignal<number | null>(null);
/** The domains of the selected service. */
export const serviceDomains = sessionSignal<string[]>([]);
/** The mailboxes of each service that has been asked. */
export const mailboxIndex = sessionSignal<ReadonlyMap<number, HostedMailbox[]>>(new Map());

export const addressOf = (row: Seat) => (row.email || row.emailAddress || '').trim();
export const serviceLabel = ({ id, domain, domainname }: HostingService) => domain || domainname || `#${id}`;
export const selectedService = () => services.value.find(({ id }) => id === selectedServiceId.value);
export const serviceOptions = () =>
  services.value.map((service) => ({ value: service.id, label: serviceLabel(service) }));

const prefs = () => me.value?.prefs ?? {};
const grants = () => me.value?.grants ?? [];
const externalAccounts = () => me.value?.externalAccounts ?? [];

export const externalAccountFor = (address: string) =>
  externalAccounts().find(({ emailAddress }) => sameMailbox(emailAddress, address));

export const isGranted = (address: string) => grants().some(({ emailAddress }) => sameMailbox(emailAddress, address));

export function disconnectedMailboxes(): string[] {
  const listed = prefs().disconnectedMailboxes;
  return Array.isArray(listed) ? [...new Set(listed.map(mailboxKey).filter(Boolean))] : [];
}

export const isDisconnectedMailbox = (address: string) => disconnectedMailboxes().includes(mailboxKey(address));
const defaultMailbox = () => prefs().defaultMailbox ?? '';
export const isDefaultMailbox = (address: string) => sameMailbox(address, defaultMailbox());

export const allKnownMailboxes = computed(() => {
  const hosted = [...mailboxIndex.value.values()].flat();
  const addresses = [...hosted, ...grants(), ...externalAccounts()].map(addressOf).filter(Boolean);
  return [...Map.groupBy(addresses, mailboxKey).values()].flatMap((spellings) => spellings.slice(0, 1)).toSorted();
});

/** The known addresses that are not disconnected. */
export const mailboxList = computed(() => allKnownMailboxes.value.filter((address) => !isDisconnectedMailbox(address)));

/** Until then an administrator's outside accounts would pass for all there is. */
const isListWhole = () => !me.value?.isAdmin || homeState.value !== 'loading';

export function primaryMailbox(): string {
  const [row] = mailboxIndex.value.get(selectedServiceId.value ?? 0) ?? [];
  const first = grants()[0] ?? row ?? (isListWhole() ? externalAccounts()[0] : undefined);
  return first ? addressOf(first) : openMailbox.value || (me.value?.user.email ?? '');
}

/** The hosting client's own address signs in, but is no inbox. */
const isLoginIdentityOnly = (address: string) =>
  sameMailbox(address, me.value?.user.email) && !allKnownMailboxes.value.some((known) => sameMailbox(known, address));

/** The address to open: the default while it is reachable, else the last used, else the primary. */
export function preferredMailbox(): string {
  const wishes = [defaultMailbox(), prefs().lastMailbox, primaryMailbox()].flatMap((wish) => wish?.trim() || []);
  const list = isListWhole() ? mailboxList.value : [];
  const picked = wishes.flatMap((wish) => list.filter((address) => sameMailbox(address, wish)))[0] ?? list[0];
  if (picked) return picked;
  // The preferences name the inbox before the lists are there.
  const [wish = ''] = wishes;
  return isDisconnectedMailbox(wish) || isLoginIdentityOnly(wish) ? '' : wish;
}

export const currentMailbox = () => openMailbox.value || preferredMailbox();

export function serviceIdForMailbox(address: string): number | null {
  if (!mailboxKey(address)) return selectedServiceId.value;
  const domain = domainOf(address);
  const granted = grants().find((grant) => grant.whmcsServiceId && sameMailbox(grant.emailAddress, address));
  const byDomain = services.value.find((service) => serviceLabel(service).toLowerCase() === domain);
  const [listing] =
    [...mailboxIndex.value].find(([, rows]) => rows.some((row) => sameMailbox(addressOf(row), address))) ?? [];
  const selected = serviceDomains.value.some((name) => name.toLowerCase() === domain) && selectedServiceId.value;
  return Number(granted?.whmcsServiceId ?? byDomain?.id ?? listing ?? selected) || null;
}

export function clusterByDomain(addresses: string[]): { domain: string; emails: string[] }[] {
  return Array.from(Map.groupBy(addresses, domainOf), ([domain, emails]) => ({ domain, emails }));
}

export async function savePrefs(changes: MailPrefs) {
  const result = await mailCall('POST /mail/prefs', { body: changes, keepalive: true });
  if (result.ok) changeAccount({ prefs: result.data.prefs ?? { ...prefs(), ...changes } });
  return result;
}

/** For what was merely used last. Mail works without it, so a failure is passed over. */
export function notePrefs(changes: Pick<MailPrefs, 'lastMailbox' | 'lastServiceId'>): void {
  changeAccount({ prefs: { ...prefs(), ...changes } });
  void mailCall('POST /mail/prefs', { body: changes });
}
