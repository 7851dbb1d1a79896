import { sessionSignal } from '../session/mail-session.ts';

export type Tab = 'email' | 'dashboard' | 'accounts' | 'services' | 'settings';

export const tab = sessionSignal<Tab>('email');
export const servicesTab = sessionSignal<'hosting' | 'domains'>('hosting');
/** The domain that the accounts page is narrowed to; empty for all. */
export const accountDomain = sessionSignal('');

/** On a phone: the rail as a drawer, the folder fan above the Mail tab, and the top bar's search field. */
export const navOpen = sessionSignal(false);
export const fanOpen = sessionSignal(false);
export const searchOpen = sessionSignal(false);
