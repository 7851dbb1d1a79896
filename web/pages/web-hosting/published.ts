/*
 * Gathers the functions this page offers to callers outside its own views. Those that live in a
 * section's module import it when called, so publishing them does not load those screens
 * beforehand.
 */
import type { Id } from '#contract/hosting/billing.ts';
import { showSection } from '#core/page-navigation.ts';
import { copyText } from '#ui/actions/copy-text.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { services } from './account.ts';
import { openSso, payInvoice } from './sign-on.ts';

export { showSection as showTab } from '#core/page-navigation.ts';

export const WebHosting = {
  openSso,
  payInvoice,
  copyText,
  gotoBuy: (domain?: string) => showSection('buy', { domain }),
  // Revealing and hiding work through the section query alone: the credentials screen opens the
  // card whose id matches.
  revealCredentials: (service: Id) => showSection('credentials', { service }),
  hideCredentials: () => showSection('credentials'),
  changePassword: async (serviceId: Id) => (await forDialog(import('./credentials.tsx')))?.changePassword(serviceId),
  revoke: async (userId: string) => (await import('./grant-list.tsx')).revoke(userId),

  async upgrade(serviceId: Id) {
    // The dialog needs the whole service record, so the list is loaded to find it. Ids are
    // compared as text, so 7 matches "7". A failed load or an unknown id ends here without opening
    // anything.
    const held = await services.load();
    const service = held.ok && held.data.find(({ id }) => String(id) === String(serviceId));
    if (service) await (await forDialog(import('./service-list.tsx')))?.upgrade(service);
  },
};
